#include <QtTest/QTest>

#include "common/text/Strings.h"
#include "tests/viewer/results/support/ViewerTest.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/EmptyInstallation.h"
#include "tests/windows/support/ProjectFolders.h"
#include "viewer/results/navigator/Dataassistent.h"

namespace quorvel {
namespace {

class NavigatorWindow : public ViewerTest, protected WorksWindow {
 protected:
  const QObject& Window() const override { return window; }
  bool Enabled(const char* name) { return Control<QWidget>(window, name).isEnabled(); }
  void Select(const std::string& header) {
    const ScriptedUser chooser({header});
    Click("selectpool");
  }

  TDataassistent window{navigator};
};

TEST_F(NavigatorWindow, ADoubleClickStepsThroughARunOverNewYear) {
  ResultPair pair({"Objects ( )", "T (°C)"});
  pair.ModelRotation = 30;
  const std::string first = pair.Write(home.Path(), "31.12.2025", "23.00.00");
  pair.value = [](int, int, int, int k) { return 7 + k; };
  pair.Write(home.Path(), "01.01.2026", "00.00.00");
  EXPECT_FALSE(Enabled("bt_create2D"));
  Select(first);
  EXPECT_EQ(Text("L_datasizeMain"), "3 x 2 x 4 grids");
  EXPECT_EQ(Text("l_datatype"), "File type: Atmosphere Data");
  EXPECT_EQ(Control<QComboBox>(window, "cbSpecial").currentIndex(), 1);

  Click("btShow2D");
  Control<QComboBox>(window, "cbData").setCurrentIndex(2);
  Control<QSpinBox>(window, "se_cut").setValue(1);
  EXPECT_EQ(Text("l_metercut"), "=2.0000 meter");
  Click("cbImportRotation");
  Click("bt_create2D");
  EXPECT_EQ(Shown()[1][0], 2001);
  EXPECT_EQ(GlobalMap->Maplayout.NorthArrow.mapRotation, 0) << "the switch is off";

  Click("btShowFilesA");
  EXPECT_EQ(Text("l_actionDblClick"), "Double-Click: Extract 2D cut");
  auto& fileMap = Control<QWidget>(window, "imgFileMatrix");
  QTest::mouseDClick(&fileMap, Qt::LeftButton, {}, TDatafilemapGraphics::BoxOf({1, 5, 0}, 60).center());
  EXPECT_EQ(Shown()[1][0], 2001) << "an empty slot";
  QTest::mouseDClick(&fileMap, Qt::LeftButton, {}, TDatafilemapGraphics::BoxOf({1, 0, 0}, 60).center());
  EXPECT_EQ(Shown()[1][0], 8);
  EXPECT_EQ(Text("L_maindatafile"), "Park_AT_2026-01-01_00.00.00.QDX");
}

TEST_F(NavigatorWindow, OffersOnlyWhatTheFilesAllow) {
  ResultPair surface;
  surface.sizedz = {1};
  Select(ResultPair().Write(home / "a"));
  Click("btShowFilesB");
  Select(ResultPair().Write(home / "b"));
  Click("sb_xz");
  Click("bt_compare2D");
  Click("btSelectSetB");
  Click("btSwapRefObs2D");
  EXPECT_EQ(Text("l_compare2D"), "Compare Absolute B with Ref A");
  EXPECT_EQ(Text("l_extract2D"), "Extract Set B to 2D map");
  EXPECT_EQ(Text("l_actionDblClick"), "Double-Click: Get file");

  Click("btShowFilesA");
  Select(surface.Write(home / "flat"));
  for (const char* name : {"bt_compare2D", "bt_create3D", "btShow3D", "sb_xz", "se_cut", "btSelectSetB"})
    EXPECT_FALSE(Enabled(name)) << name;
  EXPECT_EQ(Text("L_cutname"), "k=");
  EXPECT_EQ(Text("l_extract2D"), "Extract Set A to 2D map");
  EXPECT_EQ(navigator.LastAction(), acNothing);

  Select(FacadePair().Write(home / "walls"));
  EXPECT_EQ(Control<QToolButton>(window, "bt_create3D").text(), "Extract 3D Facade...");
  EXPECT_FALSE(Enabled("cbData"));
  EXPECT_TRUE(Enabled("cbFacades"));

  EXPECT_FALSE(Load(home.Write("broken.qdx", "nonsense")));
  EXPECT_THAT(user.Seen, ElementsAre("Could not open QDX/QDT file " + home / "broken.qdx" + " !"));
  EXPECT_FALSE(Enabled("bt_create2D"));
  EXPECT_EQ(mainWindow.Mode, wmIdle);
}

TEST_F(NavigatorWindow, HelpNeedsAnAddress) {
  const EmptyInstallation installation;
  Click("btHelpFile");
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("Could not open online help")));
  const std::string shipped = ReadFileBytes(ShippedData("online.infox")).value();
  installation.Write("sys.basedata/online.infox", ReplaceAll(shipped, "<helpHost>", "<helpHost>example.org"));
  Select(ResultPair().Write(home.Path()));
  Click("btHelpFile");
  EXPECT_THAT(mainWindow.Calls, ElementsAre("ShowWWW http://example.org/help/output/atmosphere"));
}

}  // namespace
}  // namespace quorvel
