#include "tests/viewer/shell/ViewerFixture.h"
#include "viewer/base/ViewerSettings.h"
#include "viewer/scene3d/render/SceneView.h"
#include "viewer/shell/dialogs/TipsWindow.h"

namespace quorvel {
namespace {

TEST_F(Viewer, CancelInTheSettingsKeepsOnlyTheGlassesAlreadyApplied) {
  for (const auto button : {QDialogButtonBox::Cancel, QDialogButtonBox::Ok}) {
    InNextDialog(
        [] {
          Control<QComboBox>("glasscolor_cb").setCurrentIndex(0);
          Type(Control<QLineEdit>("e_ffmpegpath"), "/opt/ffmpeg");
          Type(Control<QLineEdit>("e_sensitivity"), "fast");
        },
        button);
    Run("btSettings");
    const bool ok = button == QDialogButtonBox::Ok;
    EXPECT_EQ(GlobalSettings.rightglassRGB, (std::array{true, false, false}));
    EXPECT_EQ(GlobalSettings.RightGlassColor, ok ? 0 : 2);
    EXPECT_EQ(GlobalSettings.ffmpegpath.empty(), !ok);
    EXPECT_EQ(GlobalMap->Maplayout3D.mouse2ShiftFactor, 300);
  }
}

TEST_F(Viewer, TheLinkIsClearedOnlyByOK) {
  ExtractConnection = {true, "/results/a.QDX", "", "", fcAtmosphere, {}, acCompare2D, {}, {}};
  window->UpdateMapGUIElements();
  for (const auto button : {QDialogButtonBox::Cancel, QDialogButtonBox::Ok}) {
    EXPECT_EQ(Text("btLiveConnection") + " " + Text("l_LiveFileA"), "Live! Connection a.QDX");
    EXPECT_FALSE(MapChanged);
    InNextDialog(
        [] {
          const auto texts = [] {
            QStringList shown;
            for (const char* name : {"lLastExtract", "l_fileA", "l_fileB", "l_filetype"})
              shown << Control<QLabel>(name).text();
            return shown.join('|').toStdString();
          };
          EXPECT_EQ(texts(), "2D Extract: Compare Data|a.QDX|(No File)|Atmosphere Data (3D)");
          Control<QAction>("btClearLink").trigger();
          EXPECT_EQ(texts(), "No Action stored|(No File)|(No File)|(No File)");
        },
        button);
    Run("btLiveConnection");
  }
  EXPECT_EQ(Text("btLiveConnection"), "No Live! Connection");
  EXPECT_TRUE(MapChanged);
}

TEST_F(Viewer, ThePrintDialogMakesAPDF) {
  setenv("CUPS_SERVER", "/nowhere", 1);  // or a printer of this machine would print the test
  const ScriptedUser user({home / "map.pdf"});
  QTimer::singleShot(0, [] {
    EXPECT_EQ(Control<QLabel>("l_printer").text(), "PDF file");
    Control<QAction>("btPrintVector").trigger();
  });
  Run("Grafikdrucken1");
  EXPECT_TRUE(home.Read("map.pdf").starts_with("%PDF"));
}

TEST_F(Viewer, TheHelpWindowHandsItsAddressToTheBrowser) {
  window->ShowWWW("https://example.org/help");
  Run("btOpenInBrowser");
  silentUser.CanOpen = false;
  Run("btOpenInBrowser");
  EXPECT_EQ(silentUser.Opened.at(0), "https://example.org/help");
  EXPECT_EQ(silentUser.Seen.size(), 1u);
}

TEST_F(Viewer, TheTipsWindowStandsAboveTheLowerEdge) {
  auto& tips = window->Tool<Tassistent>();
  EXPECT_EQ(tips.y() + tips.height() + 10, window->geometry().y() + window->height());
  tips.Show();
  tips.HideTip();
  EXPECT_FALSE(tips.isVisible());
}

}  // namespace
}  // namespace quorvel
