#include <gtest/gtest.h>

#include "tests/viewer/base/RecordingMainWindow.h"
#include "tests/viewer/base/ViewerHome.h"
#include "viewer/base/ViewerSettings.h"

namespace quorvel {
namespace {

TEST(ViewerSettings, ComeBackInTheNextSessionButForFoldersThatAreGone) {
  const ViewerHome home;
  MapsDir = SpecialsDir;
  DataDir1 = home / "deleted";
  DataDir2 = ColorsDir;
  GlobalSettings.ffmpegpath = "/opt/ffmpeg";
  SaveGlobalSettings();
  EXPECT_NE(home.Read("sys.vistrel/lastrun.infx").find("<vistrel_settings>"), std::string::npos);

  SetViewerHome(home.Path());
  LoadGlobalSettings();
  EXPECT_EQ(MapsDir, SpecialsDir);
  EXPECT_EQ(DataDir1, HomeDir);
  EXPECT_EQ(DataDir2, ColorsDir);
  EXPECT_EQ(GlobalSettings.ffmpegpath, "/opt/ffmpeg");
}

TEST(ViewerSettings, AFileOfAnotherKindLeavesTheDefaults) {
  const ViewerHome home;
  home.Write("sys.vistrel/lastrun.infx", "<vistrel_settings>\n<mapsdir> /tmp </mapsdir>\n</vistrel_settings>\n");
  MapsDir = "elsewhere";
  LoadGlobalSettings();
  EXPECT_EQ(MapsDir, HomeDir);
}

TEST(MainWindowPort, ThePortMadeLastListensUntilItIsGone) {
  MainWindow().Redrawmap();  // nobody is there
  RecordingMainWindow outer;
  {
    RecordingMainWindow inner;
    MainWindow().Redrawmap();
    EXPECT_EQ(inner.Count("Redrawmap"), 1);
  }
  MainWindow().BuildMapTree();
  EXPECT_EQ(outer.Calls, std::vector<std::string>{"BuildMapTree"});
}

}  // namespace
}  // namespace quorvel
