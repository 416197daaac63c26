#include <gmock/gmock.h>

#include <QTest>

#include "common/workspace/Workspace.h"
#include "hub/StartBarWindow.h"
#include "tests/hub/support/HubInstallation.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

class StartBar : public testing::Test {
 protected:
  void Press(const char* command) { Click(bar, command); }
  bool Starts(const char* command, const std::string& noted) {
    root.Write("started", "");
    Press(command);
    return QTest::qWaitFor([&] { return root.Read("started") == noted + "\n"; }, 30000);
  }
  void Install(const std::string& path) { WriteScript(root, path, "echo " + path + " $# >../started"); }

  HubInstallation root;
  ScriptedUser user;
  TfrmStartBar bar;
};

TEST_F(StartBar, StartsAProgramInItsFolderOrSaysThatItIsMissing) {
  const std::array<const char*, 3> cases[] = {
      {"btRunOrdamo", "win32/Ordamo", "Can not find Quorvel Ordamo in the system folder!"},
      {"bt_StartPlazeno", "win64/Plazeno", "Can not find Quorvel (win64/Plazeno) in the system folder!"},
      {"bt_startview", "win64/Vistrel4", "Can not find VISTREL (win64/Vistrel4)in the system folder!"},
      {"btEditDatabase", "win32/Armarium", "Can not find Quorvel Armarium in the system folder!"}};
  for (const auto& [command, path, message] : cases) {
    user.Seen.clear();
    Press(command);
    Install(path);
    EXPECT_TRUE(Starts(command, std::string(path) + " 0")) << path;
    EXPECT_THAT(user.Seen, ElementsAre(message));
  }
}

TEST_F(StartBar, TheKernelGetsATerminalOrElseItsWindow) {
  const ScopedVariable path("PATH", root / "bin");
  Install("win64/Quorvel4");
  Install("win64/Quorvel4Window");
  EXPECT_TRUE(Starts("btRunQuorvel", "win64/Quorvel4Window 0"));
  WriteScript(root, "bin/x-terminal-emulator", "shift; exec \"$@\"");
  EXPECT_TRUE(Starts("btRunQuorvel", "win64/Quorvel4 0"));
}

TEST_F(StartBar, OpensTheSitesThatAreSet) {
  root.SetOnline({{"helpHost", "help.invalid"}, {"youtubeChannel", "tube.invalid/us"}});
  for (const char* command : {"btHelf", "ribbonHelp", "btDownload", "bt_GotoYoutube", "btGoForum"}) Press(command);
  EXPECT_THAT(user.Opened, ElementsAre("http://help.invalid", "http://help.invalid/help",
                                       "http://help.invalid/help/files", "https://tube.invalid/us"));
  EXPECT_THAT(
      user.Seen,
      ElementsAre(
          "Could now open Quorvel forum at help.invalid. Please check your Internet connection or come back later!"
          "\n\nNo address for it is set in sys.basedata/online.infox."));
}

TEST_F(StartBar, ShowsTheChosenWorkspaceAndRenamesItsActiveProject) {
  ScriptedUser chooser({root / "Workspace", "Yes"});
  const auto createProject = [] {
    for (const char* action : {"A_ChangeWorkspace", "A_NewProject", "A_ApplyChanges"})
      Control<QAction>(action).trigger();
  };
  InNextDialog(createProject, QDialogButtonBox::Ok);
  Press("btProjectManager");
  EXPECT_EQ(TextOf(bar, "l_actWorkspace"), root / "Workspace");

  tQvWorkspace other;  // of another program
  other.GetProject(0)->ApplyChanges("New Project", "New Project", "Trees", true);
  for (const bool ok : {false, true}) {
    const auto rename = [] {
      EXPECT_EQ(Control<QLabel>("l_oldname").text(), "New Project");
      Type(Control<QLineEdit>("e_newname"), "Park");
    };
    InNextDialog(rename, ok ? QDialogButtonBox::Ok : QDialogButtonBox::Cancel);
    Press("btRenameProject");
  }
  const tQvWorkspace reread;
  ASSERT_EQ(reread.Count(), 1);
  EXPECT_EQ(reread.GetProject(0)->Name(), "Park");
  EXPECT_EQ(reread.GetProject(0)->FolderName(), "New Project");
  EXPECT_EQ(reread.GetProject(0)->Description(), "Trees");
  EXPECT_TRUE(reread.GetProject(0)->UseProjectDB());
}

TEST_F(StartBar, ShrinksAndGrowsWithItsRibbon) {
  bar.show();
  Press("ribbonCollaps");
  EXPECT_LT(bar.height(), 50);
  Press("ribbonCollaps");
  EXPECT_EQ(bar.size(), QSize(1010, 132));
  Press("ribbonCollaps");
  QTabBar* tabs = Control<QTabWidget>(bar, "ribbon").tabBar();
  QTest::mouseClick(tabs, Qt::LeftButton, {}, tabs->tabRect(1).center());
  EXPECT_EQ(bar.height(), 132);
}

}  // namespace
}  // namespace quorvel
