#include <gmock/gmock.h>

#include <QTest>
#include <map>

#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "kernel/window/KernelWindow.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/EmptyInstallation.h"
#include "tests/windows/support/Environment.h"
#include "tests/windows/support/ProjectFolders.h"
#include "tests/windows/support/ScriptedUser.h"
#include "windows/process/Launcher.h"

namespace quorvel {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

class KernelWindow : public testing::Test {
 protected:
  KernelWindow() {
    fs::copy(ShippedData("sys.basedata"), root / "sys.basedata", fs::copy_options::recursive);
    fs::copy(ShippedData("Workspace"), root / "Workspace", fs::copy_options::recursive);
    fs::copy(BuiltProgram("Quorvel4Window"), ProgramFile());
    CreateFolder(root / "sys.workbench");
    GetWorkspace().SetPath(root / "Workspace");
  }

  // The example with one text replaced by another.
  std::string Variant(const std::string& name, const std::string& from, const std::string& to) {
    return root.Write("Workspace/Example/" + name, ReplaceAll(root.Read("Workspace/Example/Courtyard.vozo"), from, to));
  }

  static void Do(Tgui& window, const char* command) {
    Click(window, command);
    ASSERT_TRUE(QTest::qWaitFor([&] { return Control<QComboBox>(window, "cb_Project").isEnabled(); }, 300000));
  }
  static std::string Log(const Tgui& window) { return Control<QTextEdit>(window, "tasks").toPlainText().toStdString(); }

  std::map<std::string, std::string> TakeDataFiles() {
    std::map<std::string, std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(root / "Workspace/Example/Courtyard_output"))
      if (entry.path().extension() == ".QDT") files[entry.path()] = *ReadFileBytes(entry.path());
    fs::remove_all(root / "Workspace/Example/Courtyard_output");
    return files;
  }

  EmptyInstallation root;
};

TEST_F(KernelWindow, ASecondCheckWritesWhatTheFirstDid) {
  ScriptedUser user({root / "Workspace/Example/Courtyard.vozo"});
  Tgui window;
  window.Begin({});
  EXPECT_FALSE(Control<QAction>(window, "btLoadSim").isEnabled());
  Control<QComboBox>(window, "cb_Project").setCurrentIndex(0);
  Do(window, "btLoadSim");
  EXPECT_EQ(window.windowTitle(), "Quorvel: Courtyard.vozo");
  EXPECT_EQ(Control<QToolButton>(window, "btRun").text(), "Run \"Courtyard.vozo\"");

  Do(window, "btCheck");
  EXPECT_THAT(Log(window), testing::EndsWith("** Check done, Please see output for errors & warnings ! **"));
  EXPECT_THAT(Log(window), HasSubstr("$$ Checking Grid Structure..."));
  EXPECT_EQ(Control<QLabel>(window, "header3").text(), "Check done.");
  const auto first = TakeDataFiles();
  Do(window, "btCheck");
  EXPECT_FALSE(first.empty());
  EXPECT_TRUE(TakeDataFiles() == first);
}

TEST_F(KernelWindow, ACheckLeavesTheSeriesOfTheLastRun) {
  const std::string output = "Workspace/Example/Courtyard_output/",
                    series = "receptors/Street/ATM Courtyard Street.1DT";
  CreateFolder(FolderOf(root / (output + series)));
  root.Write(output + series, "three days");
  ScriptedUser user({root / "Workspace/Example/Courtyard.vozo"});
  Tgui window;
  window.Begin({"-guide", "0"});
  Do(window, "btLoadSim");
  Do(window, "btCheck");
  EXPECT_EQ(root.Read(output + series), "three days");
  EXPECT_TRUE(FileExists(root / (output + "check/" + series)));
}

TEST_F(KernelWindow, RefusesASimulationThatCannotRun) {
  const std::string damaged = root.Write("damaged.VOZO", "no description"),
                    noArea = Variant("a.vozo", "Courtyard.INX", "none.INX");
  ScriptedUser user({damaged, noArea});
  Tgui window;
  window.Begin({"-guide", "0"});
  Do(window, "btLoadSim");
  EXPECT_EQ(user.Seen.back(), "Could not open " + damaged + "!");
  Do(window, "btLoadSim");
  EXPECT_EQ(user.Seen.back(), "There are errors in  " + noArea + "!");
  EXPECT_FALSE(Control<QAction>(window, "btRun").isEnabled());
}

// Copied projects have simulations of the same names. What can't run changes nothing.
TEST_F(KernelWindow, ASimulationBringsItsProject) {
  Tgui window;
  window.Begin({"-guide", "0"});
  for (const char* copy : {"Workspace/Town", "Elsewhere"})
    fs::copy(root / "Workspace/Example", root / copy, fs::copy_options::recursive);
  CreateFolder(root / "Workspace/Town/summer");
  const std::string simulation = root.Read("Workspace/Town/Courtyard.vozo"),
                    inTown = root.Write("Workspace/Town/summer/Courtyard.vozo", simulation),
                    inNoProject = root / "Courtyard.vozo",
                    damaged = root.Write("Workspace/Example/damaged.vozo", "no description");
  fs::create_symlink(inTown, root / "link.vozo");
  fs::create_symlink(root.Write("shared.vozo", simulation), inNoProject);
  ScriptedUser user({inTown, inNoProject, damaged, root / "Elsewhere/Courtyard.vozo", "No",
                     root / "Workspace/Example/Courtyard.vozo", root / "link.vozo"});
  for (const char* project : {"Town", "Town", "Town", "Town", "Example", "Town"}) {
    Do(window, "btLoadSim");
    EXPECT_EQ(GetWorkspace().GetProject(Control<QComboBox>(window, "cb_Project").currentIndex())->FolderName(),
              project);
    EXPECT_EQ(window.windowTitle(), "Quorvel: Courtyard.vozo");
  }
  EXPECT_THAT(user.Seen, testing::Contains("Could not open " + damaged + "!"));

  fs::remove_all(root / "Workspace/Town");
  const ScriptedUser later({inNoProject});
  Do(window, "btLoadSim");
  EXPECT_THAT(later.Seen.back(), testing::HasSubstr("no longer in the workspace"));
  EXPECT_FALSE(Control<QAction>(window, "btRun").isEnabled());
}

TEST_F(KernelWindow, SaysWhatTheCommandLineGetsWrong) {
  ScriptedUser user;
  const std::string project = GetWorkspace().GetProject(0)->Name();
  Tgui window;
  window.Begin({root / "Workspace", "Other", "Courtyard.vozo"});
  window.Begin({root / "Workspace", project, "other.vozo"});
  EXPECT_THAT(user.Seen,
              ElementsAre("could not find a project called Other", "could not find a vozo file called other.vozo"));
  EXPECT_FALSE(KernelSession::OpenWorkspace({root / "mistyped"}));
  EXPECT_FALSE(KernelSession::OpenWorkspace({root / "sys.workbench"}));
  EXPECT_THAT(user.Seen.back(), HasSubstr("You have not created any project"));
}

TEST_F(KernelWindow, ClosingAsksAndEndsTheRun) {
  Variant("long.vozo", "<simDuration> 3", "<simDuration> 2400");
  ScriptedUser user({"Cancel", "Yes"});
  Tgui window;
  window.show();
  window.Begin({root / "Workspace", GetWorkspace().GetProject(0)->Name(), "long.vozo"});
  ASSERT_TRUE(
      QTest::qWaitFor([&] { return Log(window).find("Registering simulation as") != std::string::npos; }, 300000));
  EXPECT_FALSE(Control<QAction>(window, "btRun").isEnabled());
  EXPECT_FALSE(window.close());
  EXPECT_TRUE(window.close());
}

TEST_F(KernelWindow, AJobThatDiesIsNotTakenForDone) {
  WriteScript(root, "win32/Program", R"(printf 'c0\tBusy\0a4\tcut o'; kill -9 $$)");
  ScriptedUser user({root / "Workspace/Example/Courtyard.vozo"});
  Tgui window;
  window.Begin({"-guide", "0"});
  Do(window, "btLoadSim");
  EXPECT_THAT(Log(window), HasSubstr("** Error in Busy **"));
  EXPECT_THAT(Log(window), HasSubstr("** Thread raised exception in : ["));
  EXPECT_FALSE(Control<QAction>(window, "btRun").isEnabled());
}

TEST_F(KernelWindow, TheHeadingSaysHowARunHasEnded) {
  ScriptedUser user({root / "Workspace/Example/Courtyard.sim"});
  Tgui window;
  window.Begin({"-guide", "0"});
  Do(window, "btLoadSim");
  for (const auto& [job, heading] : {std::pair{"exit 0", "The simulation is finished."},
                                     {"exit 1", "The simulation has not reached its end."},
                                     {"exit 4", "The simulation is finished, but result files are missing."}}) {
    WriteScript(root, "win32/Program", job);
    Do(window, "btRun");
    EXPECT_EQ(Control<QLabel>(window, "header2").text(), heading);
  }
}

TEST_F(KernelWindow, SaysSoWhenThereIsNoDisplay) {
  const ScopedVariable display("DISPLAY", ""), platform("QT_QPA_PLATFORM", "xcb");
  std::string output;
  EXPECT_EQ(RunWithOutput(ProgramFile(), {}, "", [&](const std::string& text) { output += text; }).exitCode, 1);
  EXPECT_EQ(output, "Quorvel needs a graphical desktop, but no display could be opened.\n");
}

}  // namespace
}  // namespace quorvel
