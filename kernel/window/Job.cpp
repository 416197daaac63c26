#include "kernel/window/Job.h"

#include <cxxabi.h>
#include <sys/resource.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <memory>

#include "common/system/Host.h"
#include "common/text/Numbers.h"
#include "common/workspace/Workspace.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/runcontrol/DefaultConfig.h"
#include "kernel/runcontrol/Events.h"
#include "kernel/runcontrol/RunModel.h"
#include "kernel/setup/description/ApplyDescription.h"
#include "kernel/setup/description/VOZOFile.h"

namespace quorvel {
namespace {

constexpr std::array TaskSwitches{"--validate-job", "--check-job", "--run-job"};

// A report travels as one letter for its kind, a detail, a tab, its text and a zero byte.
constexpr char FirstRunReport = 'a', Message = 'M', Exception = 'X';

void Send(std::FILE* window, char kind, const std::string& detail, const std::string& text) {
  const bool sent = std::fprintf(window, "%c%s\t%s%c", kind, detail.c_str(), text.c_str(), '\0') > 0;
  if (!sent || std::fflush(window) != 0) std::_Exit(EXIT_FAILURE);  // the window is gone
}

JobReport Decoded(std::string_view record) {
  const std::size_t tab = record.find('\t');
  const std::string detail(record.substr(1, tab - 1)), text(record.substr(tab + 1));
  if (record[0] == Message) return JobMessage{text};
  if (record[0] == Exception) return JobException{detail, text};
  return tRunReport{static_cast<tRunReport::Kind>(record[0] - FirstRunReport), text, ReadInt(detail)};
}

// Standard output is kept for the reports; what a library prints there goes to standard error from now on.
std::FILE* TakeStandardOutput() {
  std::FILE* output = fdopen(dup(STDOUT_FILENO), "w");
  dup2(STDERR_FILENO, STDOUT_FILENO);
  return output;
}

std::string ClassName(const std::exception& error) {
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(typeid(error).name(), nullptr, nullptr, nullptr), std::free);
  return name ? name.get() : typeid(error).name();
}

// An ordinary user can only give way to other programs. The threads of the loops, made later, inherit it.
void ApplyPriority() {
  constexpr std::array niceness{19, 10, 5};
  if (RunThreadPriority >= tpIdle && RunThreadPriority < tpNormal)
    setpriority(PRIO_PROCESS, 0, niceness[RunThreadPriority]);
}

JobResult Work(const Job& job) {
  EventScheduler.loadFromFile();
  InitDefaultConfig();
  tQvWorkspace& workspace = GetWorkspace();
  workspace.Visit(job.workspace);
  CurrentProject = workspace.GetProject(workspace.IndexOfFolderName(job.projectFolder)).get();
  if (!CurrentProject) throw std::runtime_error("could not find a project called " + job.projectFolder);
  if (!SetDatabaseFiles()) return JobResult::Failed;

  tVOZOFile description;
  if (!description.LoadFromFile(job.file, false)) return JobResult::NotLoaded;
  if (!ApplyVOZOFile(description)) {
    PostLogLine("!! The fault lies in " + FaultyFile, fStError);
    return JobResult::NotApplied;
  }
  if (job.task == Job::Validate) return JobResult::Done;

  ConfigName = job.file;
  CheckRun = job.task == Job::Check;
  if (CheckRun) SimOutputFolder += "/check";  // it begins every series anew, which would wipe those of the last run
  ApplyPriority();
  const RunEnd end = RunModel();
  if (end == RunEnd::Stopped) return JobResult::Failed;
  if (!CheckRun) ShowHeader3("The results are in " + SimOutputFolder);
  return end == RunEnd::Complete ? JobResult::Done : JobResult::FilesMissing;
}

}  // namespace

std::vector<std::string> Job::Arguments() const { return {TaskSwitches[task], workspace, projectFolder, file}; }

std::optional<Job> Job::FromArguments(const std::vector<std::string>& arguments) {
  for (const Task task : {Validate, Check, Run})
    if (arguments.size() == 4 && arguments[0] == TaskSwitches[task])
      return Job{task, arguments[1], arguments[2], arguments[3]};
  return std::nullopt;
}

JobResult DoJob(const Job& job) {
  std::FILE* window = TakeStandardOutput();
  SetRunDisplay([=](const tRunReport& report) {
    Send(window, FirstRunReport + report.kind, IntText(report.number), report.text);
  });
  SetMessageReceiver([=](const std::string& text) { Send(window, Message, "", text); });
  try {
    return Work(job);
  } catch (const std::exception& error) {
    Send(window, Exception, ClassName(error), error.what());
    return JobResult::Failed;
  }
}

std::vector<JobReport> TakeReports(std::string& bytes) {
  std::vector<JobReport> reports;
  std::size_t start = 0;
  for (std::size_t end; (end = bytes.find('\0', start)) != std::string::npos; start = end + 1)
    reports.push_back(Decoded(std::string_view(bytes).substr(start, end - start)));
  bytes.erase(0, start);
  return reports;
}

}  // namespace quorvel
