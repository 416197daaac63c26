#include "kernel/runcontrol/Terminal.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <filesystem>
#include <iostream>
#include <memory>
#include <optional>

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "common/workspace/Workspace.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/output/LostFiles.h"
#include "kernel/runcontrol/DefaultConfig.h"
#include "kernel/runcontrol/Events.h"
#include "kernel/runcontrol/RunModel.h"
#include "kernel/runcontrol/reports/Banner.h"
#include "kernel/setup/description/ApplyDescription.h"
#include "kernel/setup/description/VOZOFile.h"

namespace quorvel {

namespace {

constexpr int Success = 0, Failure = 1;

constexpr const char* Usage = R"(Usage: Quorvel4 WORKSPACE PROJECT SIMULATION
       Quorvel4

Simulates the micro-climate of an area.

  WORKSPACE    the folder that holds the folders of the projects; it becomes the current workspace
  PROJECT      the name that the project has in its project.infox
  SIMULATION   a simulation description (*.vozo) in the project's folder

Without arguments it lists the projects of the current workspace and asks.
The exit code is 0 when the simulation reached its end and all its results are written, else 1.
The files of a project are described in docs/ProjectFiles.md.
)";

void Say(const std::string& line) { PostLogLine(line); }

// Thrown where the user, or the end of the input, ends the program in the middle of a question.
struct Leave {
  int exitCode;
};

std::string Ask(const std::string& question) {
  Say(question);
  std::string answer;
  if (!std::getline(std::cin, answer)) throw Leave{Failure};
  answer = Trim(answer);
  if (EqualsIgnoringCase(answer, "X")) throw Leave{Success};
  return answer;
}

// A number from 0 to count - 1, or nothing.
std::optional<int> AskForNumber(const std::string& question, int count) {
  const auto number = StrictInt(Ask(question));
  return number && *number >= 0 && *number < count ? number : std::nullopt;
}

// Keeps the console open for somebody who sits there.
void WaitForKey() {
  std::string ignored;
  if (isatty(STDIN_FILENO)) std::getline(std::cin, ignored);
}

void WaitToFinish() {
  Say("");
  Say("<Press any key to finish>");
  WaitForKey();
}

// --- Workspace and projects ------------------------------------------------------------------------------------------

void RemindOfWorkspace(bool mayAsk) {
  tQvWorkspace& workspace = GetWorkspace();
  if (workspace.Valid()) return;
  Say("Quorvel needs a central place to store the model files.");
  Say("Please define a Workspace where the projects and files are located...");
  while (mayAsk && isatty(STDIN_FILENO) && !workspace.Valid())
    workspace.SetPath(AbsolutePath(Ask("Please enter the folder of your workspace or <X> to exit:")));
}

// False, with a message, when the workspace holds no project.
bool TerminalPrepare() {
  if (GetWorkspace().Count() > 0) return true;
  ShowTitle();
  Say("");
  Say("ERROR: There is no workspace defined to work with.....");
  Say("       Please define a workspace using Hubstead!");
  WaitToFinish();
  return false;
}

// The project that CurrentProject points to, kept while the program runs.
std::shared_ptr<tQvProject> chosenProject;

void ChooseProject(std::shared_ptr<tQvProject> project) {
  chosenProject = std::move(project);
  CurrentProject = chosenProject.get();
}

// --- Simulation ------------------------------------------------------------------------------------------------------

// Makes the settings of the run from a simulation file; false when it can't, with one of the texts.
bool PrepareSimulation(const std::string& file, const std::string& notLoaded, const std::string& notApplied) {
  tVOZOFile description;
  if (!description.LoadFromFile(file, false)) {
    Say(notLoaded);
    return false;
  }
  if (ApplyVOZOFile(description)) return true;
  Say(notApplied + FaultyFile);
  return false;
}

int TerminalRun() {
  const RunEnd end = RunModel();
  // On standard error too: whoever keeps the log in a file still sees it. On one screen once is enough.
  if (!isatty(STDOUT_FILENO) || !isatty(STDERR_FILENO))
    for (const std::string& line : LostFilesReport()) std::cerr << line << std::endl;
  return end == RunEnd::Complete ? Success : Failure;
}

int RunFromArguments(const std::vector<std::string>& arguments) {
  const auto argument = [&](std::size_t n) { return n < arguments.size() ? arguments[n] : std::string(); };
  if (!FolderExists(AbsolutePath(argument(0)))) {  // or the project of that name in the last workspace would run
    Say("!! could not find a workspace folder called " + argument(0));
    return Failure;
  }
  tQvWorkspace& workspace = GetWorkspace();
  workspace.SetPath(AbsolutePath(argument(0)));
  if (!TerminalPrepare()) return Failure;
  ShowBanner();

  const std::string line(56, '-');
  for (const std::string& text :
       {line, "Quorvel Workspace: " + argument(0), line, std::string("Available Projects in Workspace:")})
    Say(text);
  for (int n = 0; n < workspace.Count(); ++n) {
    Say("<" + workspace.GetProject(n)->Name() + ">");
    if (EqualsIgnoringCase(workspace.GetProject(n)->Name(), argument(1))) ChooseProject(workspace.GetProject(n));
  }
  if (!CurrentProject) {
    for (int n = 0; n < workspace.Count(); ++n) CheckProjectFile(*workspace.GetProject(n));  // its name may be lost
    Say("could not find a project called " + argument(1));
    return Failure;
  }

  if (!SetDatabaseFiles()) return Failure;
  const std::string file = CurrentProject->AbsolutePath() + "/" + PathFromText(argument(2));
  if (!FileExists(file)) {
    Say("could not find a vozo file called " + argument(2));
    return Failure;
  }
  return PrepareSimulation(ExistingPath(file), "could not load vozo correctly, please run QuorGuide again",
                           "There are format errors in  ")
             ? TerminalRun()
             : Failure;
}

void ChooseProjectFromMenu() {
  const tQvWorkspace& workspace = GetWorkspace();
  while (!CurrentProject) {
    const std::string stars(46, '*');
    Say(stars);
    Say("*  Listing all registered Quorvel Projects  *");
    Say(stars);
    Say("Workspace: " + workspace.Path());
    for (int n = 0; n < workspace.Count(); ++n) Say("ID: " + IntText(n) + " Name: " + workspace.GetProject(n)->Name());
    const auto number =
        AskForNumber("Please enter the project ID of the project you want to model or <X> to exit:", workspace.Count());
    if (number) ChooseProject(workspace.GetProject(*number));
  }
}

std::vector<std::string> SimulationFiles(const std::string& folder) {
  std::vector<std::string> files;
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.is_regular_file() && ContainsIgnoringCase(entry.path().string(), ".VOZO"))
      files.push_back(entry.path().string());
  std::sort(files.begin(), files.end());
  return files;
}

int TerminalInteractive() {
  ChooseProjectFromMenu();
  for (;;) {
    const std::string stars(59, '*');
    Say(stars);
    Say("*  Listing all simulation files for the selected project  *");
    Say(stars);
    if (!FolderExists(CurrentProject->AbsolutePath())) return Failure;
    const std::vector<std::string> files = SimulationFiles(CurrentProject->AbsolutePath());
    for (std::size_t n = 0; n < files.size(); ++n) Say("ID: " + IntText(n) + " Name: " + files[n]);
    if (files.empty()) {
      Say("There are no *.VOZO files in the project folder, please create a new *.VOZO file using the QuorGuide");
      WaitToFinish();
      return Failure;
    }

    const auto number = AskForNumber(
        "Please enter the simulation ID of the simulation that you want to start or <X> to Exit:", files.size());
    if (!number) continue;
    if (!SetDatabaseFiles()) return Failure;
    const std::string& file = files[*number];
    if (!PrepareSimulation(file, "There are errors in  " + file, "There are errors in  ")) return Failure;
    Say("All inputs complete!");
    const int result = TerminalRun();
    WaitForKey();
    return result;
  }
}

int TerminalMain(const std::vector<std::string>& arguments) {
  const bool askUser = arguments.empty() || arguments[0].empty();
  RemindOfWorkspace(askUser);
  if (!askUser) return RunFromArguments(arguments);
  if (!TerminalPrepare()) return Failure;
  ShowBanner();
  return TerminalInteractive();
}

// The next file that is opened takes the place of a closed console, and would get the log.
void ReplaceClosedConsole() {
  for (const int descriptor : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
    if (fcntl(descriptor, F_GETFD) < 0) open("/dev/null", O_RDWR);
}

}  // namespace

int RunProgram(const std::vector<std::string>& arguments) try {
  if (!arguments.empty() && (arguments[0] == "--help" || arguments[0] == "-h")) {
    std::cout << Usage;
    return Success;
  }
  ReplaceClosedConsole();
  std::signal(SIGPIPE, SIG_IGN);  // a run goes on when nobody reads its log any more
  EventScheduler.loadFromFile();
  InitDefaultConfig();
  return TerminalMain(arguments);
} catch (const Leave& leave) {
  return leave.exitCode;
} catch (const std::exception& error) {
  std::cerr << "!! " << error.what() << std::endl;
  return Failure;
}

}  // namespace quorvel
