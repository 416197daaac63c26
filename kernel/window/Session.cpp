#include "kernel/window/Session.h"

#include <filesystem>
#include <iostream>

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "kernel/model/RunInfo.h"
#include "kernel/runcontrol/DefaultConfig.h"
#include "kernel/runcontrol/RunModel.h"
#include "kernel/runcontrol/reports/Banner.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

std::string Argument(const std::vector<std::string>& arguments, std::size_t index) {
  return index < arguments.size() ? arguments[index] : "";
}

// The innermost folder above a file for which isSought holds; empty without one.
std::string FolderAbove(const std::string& file, const std::function<bool(const std::string&)>& isSought) {
  for (std::string above = FolderOf(file), inner = file; above != inner; inner = above, above = FolderOf(above))
    if (isSought(above)) return above;
  return "";
}

std::string ProjectFolderAbove(const std::string& file) {
  return FolderAbove(file, [](const std::string& folder) { return FileExists(folder + "/project.infox"); });
}

bool NamesASimulation(const std::vector<std::string>& arguments) {
  return !Argument(arguments, 0).empty() && arguments[0] != "-guide";
}

void ShowEndOfRun(JobResult result) {
  const bool finished = result == JobResult::Done || result == JobResult::FilesMissing;
  const std::string end = result == JobResult::Done ? "The simulation is finished."
                          : finished                ? "The simulation is finished, but result files are missing."
                                                    : "The simulation has not reached its end.";
  if (result != JobResult::Done) PostLogLine("!! " + end, fStError);
  ShowHeader2(end);
  ShowHeader1("");
  ShowEstimate(finished ? "finished" : "stopped");
  SetupProgress(1);
  ShowProgress(finished);
}

}  // namespace

KernelSession::KernelSession(Display display) : display_(std::move(display)) {
  InitDefaultConfig();
  SetRunDisplay(display_.show);
}

KernelSession::~KernelSession() {
  SetRunDisplay({});
  CurrentProject = nullptr;
}

bool KernelSession::OpenWorkspace(const std::vector<std::string>& arguments) {
  tQvWorkspace& workspace = GetWorkspace();
  if (NamesASimulation(arguments)) {
    if (!FolderExists(AbsolutePath(arguments[0]))) {  // or the project of that name in the last workspace would run
      User().Tell(Severity::Error, "could not find a workspace folder called " + arguments[0]);
      return false;
    }
    workspace.SetPath(arguments[0]);
  }
  if (workspace.Count() > 0) return true;
  User().Tell(Severity::Information, "You have not created any project in your active workspace (" + workspace.Path() +
                                         ") so far!\nPlease create at least one project or change the workspace in the "
                                         "Quorvel Hubstead App");
  return false;
}

void KernelSession::Begin(const std::vector<std::string>& arguments) {
  if (NamesASimulation(arguments)) return RunFromArguments(Argument(arguments, 1), Argument(arguments, 2));
  const bool guided = Argument(arguments, 0) == "-guide" && !Argument(arguments, 1).empty();
  ChooseProject(guided ? ReadInt(arguments[1]) : -1);
}

void KernelSession::RunFromArguments(const std::string& projectName, const std::string& fileName) {
  int index = GetWorkspace().Count() - 1;
  while (index >= 0 && GetWorkspace().GetProject(index)->Name() != projectName) --index;
  ChooseProject(index);
  PostLogLine("Quorvel started with parameters");
  if (!CurrentProject) return User().Tell(Severity::Error, "could not find a project called " + projectName);
  const std::string file = CurrentProject->AbsolutePath() + "/" + PathFromText(fileName);
  if (!FileExists(file)) return User().Tell(Severity::Error, "could not find a vozo file called " + fileName);
  file_ = ExistingPath(file);
  givenFileName_ = fileName;
  RunSimulation();
}

void KernelSession::ChooseProject(int index) {
  CurrentProject = GetWorkspace().GetProject(index).get();
  projectIndex_ = CurrentProject ? index : -1;
  file_.clear();  // it would look for its area and databases in the wrong project
  if (CurrentProject) SetDatabaseFiles();
  ShowBanner();
  display_.refresh();
}

int KernelSession::ProjectOf(const std::string& file) const {
  const auto holds = [&](int index) {
    const std::string folder = GetWorkspace().GetProject(index)->AbsolutePath();
    return !FolderAbove(file, [&](const std::string& above) { return IsSameFile(above, folder); }).empty();
  };
  if (projectIndex_ >= 0 && holds(projectIndex_)) return projectIndex_;
  for (int index = 0; index < GetWorkspace().Count(); ++index)
    if (holds(index)) return index;
  return projectIndex_;
}

void KernelSession::TakeSimulation(const std::string& file) {
  projectIndex_ = ProjectOf(file);
  CurrentProject = GetWorkspace().GetProject(projectIndex_).get();
  file_ = file;
}

// Projects may have come and gone since the window was opened, such as a copy of one.
void KernelSession::RenewProjects() {
  const std::string chosen = CurrentProject->FolderName();
  GetWorkspace().ScanProjects();
  projectIndex_ = GetWorkspace().IndexOfFolderName(chosen);
  CurrentProject = GetWorkspace().GetProject(projectIndex_).get();
  if (!CurrentProject) file_.clear();  // it has gone with its project
}

// A project that the workspace doesn't list can't be chosen, and its simulation would get the area of another.
bool KernelSession::MayTakeFromOutside(const std::string& file) const {
  const auto project = GetWorkspace().GetProject(ProjectOf(file));
  if (!project) {
    User().Tell(Severity::Error, "The selected project is no longer in the workspace. Please select another one.");
    return false;
  }
  const std::string own = ProjectFolderAbove(file);
  return own.empty() || IsSameFile(own, project->AbsolutePath()) ||
         Confirmed("The simulation belongs to the project in " + own +
                   ", which is not one of this workspace's projects.\nDo you want to compute it with the area and the "
                   "databases of \"" +
                   project->Name() + "\"?");
}

void KernelSession::LoadSimulation() {
  auto file = User().ChooseFile({.title = "Open Quorvel Simulation File...",
                                 .filter = "Quorvel Simulation (*.SIM) / (*.VOZO) (*.SIM *.VOZO);;All other files (*)",
                                 .start = CurrentProject->AbsolutePath()});
  if (!file) return;
  // A link may lead into a project. The results of any other stay beside it.
  const std::string target = std::filesystem::weakly_canonical(*file);
  if (ProjectFolderAbove(*file).empty() && !ProjectFolderAbove(target).empty()) file = target;
  RenewProjects();
  if (!MayTakeFromOutside(*file)) return display_.refresh();
  if (HasExtension(*file, ".VOZO")) return runQuorvel(Job::Validate, *file);
  TakeSimulation(*file);
  display_.refresh();
}

void KernelSession::CheckSimulation() {
  display_.clearLog();
  runQuorvel(Job::Check, file_);
}

bool KernelSession::MayClose() const {
  return !running_ || task_ == Job::Validate ||
         Confirmed("Simulation is running, do you really want to quit?", Answers::YesCancel);
}

void KernelSession::runQuorvel(Job::Task task, const std::string& file) {
  const Job job{task, GetWorkspace().Path(), GetWorkspace().GetProject(ProjectOf(file))->FolderName(), file};
  thread_ = std::make_unique<tCallMainThrd>(
      job, [this](const JobReport& report) { Take(report); }, [this, job](JobResult result) { Finish(job, result); });
  running_ = true;
  task_ = task;
  ++threadNumber_;
  headers_ = {};
  ShowEstimate("(available after first simulation hour)");
  SetupProgress(1);
  display_.refresh();
}

void KernelSession::Take(const JobReport& report) {
  if (const auto* message = std::get_if<JobMessage>(&report)) return messages_.push_back(message->text);
  if (const auto* exception = std::get_if<JobException>(&report)) return LogException(*exception);
  const auto& update = std::get<tRunReport>(report);
  if (update.kind >= tRunReport::Header1 && update.kind <= tRunReport::Header3)
    headers_[update.kind - tRunReport::Header1] = update.text;
  display_.show(update);
}

void KernelSession::LogException(const JobException& exception) const {
  const auto log = [](const std::string& text) { PostLogLine("** " + text + " **", fStError); };
  for (const std::string& header : headers_) log("Error in " + header);
  log("Terminating thread " + IntText(threadNumber_));
  log("Error in " + exception.className);
  log("Additional Info: tCallMainThrd");
  log("Thread raised exception in : [" + exception.className + "] " + exception.text + " ");
}

void KernelSession::Finish(const Job& job, JobResult result) {
  const std::string given = std::exchange(givenFileName_, {});
  running_ = false;
  if (result == JobResult::Done) TakeSimulation(job.file);
  if (result == JobResult::Crashed) LogException({"Process", "The run was ended from outside, or has crashed."});
  if (result == JobResult::NotLoaded && !given.empty())
    std::cout << "could not load vozo correctly, please run QuorGuide again" << std::endl;
  if (result == JobResult::NotLoaded) messages_.push_back("Could not open " + job.file + "!");
  if (result == JobResult::NotApplied)
    messages_.push_back("There are errors in  " + (given.empty() ? job.file + "!" : given));
  ShowHeader2("");  // or it would go on asking to wait
  if (job.task == Job::Check) PostLogLine("** Check done, Please see output for errors & warnings ! **");
  if (job.task == Job::Run) ShowEndOfRun(result);
  display_.refresh();
  for (const std::string& message : std::exchange(messages_, {})) User().Tell(Severity::Error, message);
}

}  // namespace quorvel
