#include <gmock/gmock.h>

#include <QTest>
#include <filesystem>
#include <set>

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "tests/viewer/base/RecordingMainWindow.h"
#include "tests/viewer/base/ViewerHome.h"
#include "tests/viewer/scene3d/support/SceneWorld.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/Environment.h"
#include "tests/windows/support/ProjectFolders.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/base/ViewerSettings.h"
#include "viewer/shell/animation/MapsAndScenesWindow.h"
#include "viewer/shell/animation/MovieMaker.h"
#include "viewer/shell/animation/Playback.h"
#include "viewer/shell/animation/SceneList.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

class Animation : public testing::Test, protected WorksWindow {
 protected:
  Animation() {
    AnimationScript.resetanimation();
    world.Datalayer3D.Visible = true;
    world.Fill(world.Datalayer3D, world.Grid(), 0);
    ZoomFactor = 20.5f;  // 95 x 93 pixels, which not every encoder likes
    GlobalSettings.renderCompleteMap2Movie = false;
    MapsDir = home.Path();
    window.emplace();
  }

  // From a box in the middle of the view to one far aside, in 0.2 s.
  void AddTwoScenes() {
    AnimationScript.AddPosition(0, {});
    AnimationScript.AddPosition(0.2f, {{.tx = 500}, {.Transparency = 0.5f}});
  }
  QToolButton& Tool(const char* name) { return Control<QToolButton>(*window, name); }
  const QObject& Window() const override { return *window; }
  QListWidget& List() { return Control<QListWidget>(*window, "PositionLB"); }
  static int Frames() { return QDir(MovieFrameFolder().c_str()).entryList(QDir::Files).size(); }

  static MovieJob Job(const TVideoPreset& preset, const std::string& file) {
    const auto run = [](const auto& program, const auto& arguments, const auto& folder) {
      return RunWithOutput(program, arguments, folder, [](const std::string&) {});
    };
    return {preset, file, false, [](auto) {}, run};
  }

  ViewerHome home;
  RecordingMainWindow main;
  SceneWorld world{4, 4, 4, 10};
  std::optional<TfrmMapsAndScenes> window;
};

TEST_F(Animation, ScenesAreAddedVisitedReplacedAndDeleted) {
  const ScriptedUser user;
  Click("AddPos3DBt");
  EXPECT_EQ(Edit("TimestampEdt").text(), " 5");
  Edit("TimestampEdt").setText("5,0");
  Edit("e_IncrementAnimation").setText("0.4");
  world.Eye().tx = 20;
  world.Maplayout3D.Camera.Switchviewmode();
  Click("AddPos3DBt");
  Click("AddPos3DBt");
  ASSERT_EQ(List().count(), 3);
  EXPECT_EQ(List().item(2)->text(), "[5.4 s]");
  EXPECT_NEAR(AnimationScript.Pathpoints[1].camera.tz, -150, 1e-3) << "in terms of the global view";
  EXPECT_NE(AnimationScript.Pathpoints[0].thumbnail, AnimationScript.Pathpoints[1].thumbnail);

  emit List().itemClicked(List().item(0));
  EXPECT_FALSE(world.Maplayout3D.Camera.globalview);
  EXPECT_NEAR(world.Eye().tx, 0, 1e-3);
  EXPECT_EQ(main.Count("Update3DViewData"), 10);

  List().setCurrentRow(1);
  EXPECT_EQ(Tool("btReplaceScene").text(), "Replace scene at 5 s");
  Edit("e_scenename").setText("Yard");
  Click("btReplaceScene");
  EXPECT_EQ(Tool("btDeleteScene").text(), "Delete scene at 0 s");
  Click("btDeleteScene");
  EXPECT_EQ(List().item(0)->text(), "Yard");
  Click("btNewScript");
  EXPECT_EQ(List().count(), 0);
}

TEST_F(Animation, ATimeThatIsNoneReplacesNoScene) {
  const ScriptedUser user;
  AnimationScript.AddPosition(0, {.name = "kept"});
  for (const char* typed : {"", "abc", "1,000,000", "1e30"}) {
    Edit("TimestampEdt").setText(typed);
    Click("AddPos3DBt");
  }
  EXPECT_THAT(user.Seen, testing::AllOf(testing::SizeIs(4), testing::Each(HasSubstr("number of seconds"))));
  EXPECT_THAT(AnimationScript.Pathpoints, ElementsAre(testing::Field(&TPathpoint::name, "kept")));
}

TEST_F(Animation, OpeningKeepsTheViewAndABadFileKeepsTheScenes) {
  const ScriptedUser user({home / "path.txt", home / "path.anix", home.Write("bad.anix", "nothing")});
  AddTwoScenes();
  Click("btSaveAsAnimation");
  Click("btNewScript");
  world.Maplayout3D.Camera = {{.tx = 7}, false};
  Click("btOpenAnimation");
  EXPECT_EQ(AnimationScript.Pathpoints.at(1).thumbnail.size(), QSize(96, 70));
  EXPECT_EQ(std::tuple(world.Eye().tx, world.Maplayout3D.Camera.globalview, world.Datalayer3D.Settings.Transparency),
            std::tuple(7, false, 0));
  Click("btOpenAnimation");
  EXPECT_THAT(user.Seen.back(), HasSubstr("bad.anix"));
  EXPECT_EQ(List().count(), 2);
}

TEST_F(Animation, TheFileOfTheMapsOwnScenesIsReplacedAfterOneQuestion) {
  MapFileName = home.Write("own.VSMX", "");
  home.Write("own.ANIX", "of the map");
  home.Write("other.ANIX", "of the user");
  AddTwoScenes();
  const ScriptedUser user(
      {home / "OWN.anix", "No", home / "own", "Yes", home / "other.anix", "Yes", home / "new.anix"});
  Click("btSaveAsAnimation");
  EXPECT_EQ(home.Read("own.ANIX"), "of the map");
  EXPECT_THAT(user.Seen.back(), HasSubstr("\"Save map\" will replace"));
  for (const char* name : {"own.ANIX", "other.ANIX", "new.anix"}) {
    Click("btSaveAsAnimation");
    EXPECT_THAT(home.Read(name), HasSubstr("<pathpoint>"));
  }
  EXPECT_EQ(FilesWithExtension(home.Path(), ".anix").size(), 3u) << "one of each name, whatever its letter case";
}

TEST_F(Animation, TubesFollowTheLegendFromSceneToScene) {
  const ScriptedUser user;
  world.Fill(world.Datalayer3D, world.Grid(), 5);
  world.Fill(world.Datalayer3D, {0, 3, 0, 3, 0, 0}, 0);
  world.Fill(world.Particle3D, world.Grid(), {1, 0, 0});
  world.Datalayer3D.Legend.autoscale = true;
  world.TubeLayer3D.Visible = true;
  const TDatalayer3DSettings air{.Viewport = {.z1 = 1}, .SelectByLocation = true};
  AnimationScript.AddPosition(0, {});
  AnimationScript.AddPosition(1, {.settingsData3D = air});
  const auto colours = [&](int scene) {
    GotoPathpoint(scene, false);
    std::set<float> reds;
    const SharedMesh tubes = world.TubeLayer3D.DrawLayer(false);
    for (const Vertex& vertex : tubes->at(0).vertices) reds.insert(vertex.colour.r);
    return reds;
  };
  EXPECT_EQ(colours(0), (std::set<float>{0, 255}));
  EXPECT_EQ(colours(1).size(), 1u) << "all air has one value";
}

TEST_F(Animation, ThePreviewNeedsASceneAndEndsByItself) {
  const ScriptedUser user;
  QToolButton& preview = Tool("bt_PreviewAnimation");
  preview.click();
  EXPECT_FALSE(preview.isChecked());
  EXPECT_EQ(world.Eye().tz, -150);

  AddTwoScenes();
  preview.click();
  preview.click();
  EXPECT_FALSE(Control<QTimer>(*window, "FlightTimer").isActive());
  preview.click();
  EXPECT_TRUE(QTest::qWaitFor([&] { return !preview.isChecked(); }, 60'000));
  EXPECT_GT(world.Eye().tx, 440);
  EXPECT_GT(world.Datalayer3D.Settings.Transparency, 0.44);
}

TEST_F(Animation, FramesFollowThePathAndReplaceOnlyFrames) {
  AddTwoScenes();
  CreateFolder(MovieFrameFolder());
  for (const char* name : {"frame_00900.bmp", "frame_notes.bmp", "logo.bmp"})
    WriteFileBytes(MovieFrameFolder() + "/" + name, "x");
  const auto frame = [](const char* name) { return QImage((MovieFrameFolder() + name).c_str()); };
  RenderMovieFrames(MovieFrameFolder(), [](int, int) {});
  EXPECT_EQ(Frames(), 2 + 5 + 2);
  EXPECT_EQ(frame("/frame_00000.bmp").pixelColor(47, 46), Qt::blue);
  EXPECT_EQ(frame("/frame_00006.bmp").pixelColor(47, 46), Qt::white);

  GlobalSettings.renderCompleteMap2Movie = true;
  MapBitmap = QImage(290, 210, QImage::Format_RGB32);
  MapBitmap.fill(Qt::green);
  RenderMovieFrames(MovieFrameFolder(), [](int, int) {});
  EXPECT_EQ(frame("/frame_00000.bmp").pixelColor(105, 102), Qt::blue);
  EXPECT_EQ(frame("/frame_00000.bmp").pixelColor(250, 102), Qt::green);
  DeleteMovieFrames(MovieFrameFolder());
  EXPECT_EQ(Frames(), 2);
}

TEST_F(Animation, EveryShippedPresetMakesAMovie) {
  SysDir = ShippedData("sys.vistrel");
  const auto presets = LoadVideoPresets();
  EXPECT_EQ(presets.size(), 5u);
  SysDir = home / "100% sys";
  GlobalSettings.ffmpegpath = QStandardPaths::findExecutable("ffmpeg").toStdString();
  AddTwoScenes();
  for (const TVideoPreset& preset : presets) {
    const std::string name = "-it's a \"$(movie)\"" + preset.FileExt;
    MakeMovie(Job(preset, name));
    EXPECT_EQ(main.Statuses.back(), "Done.");
    std::string found;
    RunWithOutput("ffprobe",
                  {"-v", "error", "-count_frames", "-show_entries", "stream=nb_read_frames,r_frame_rate", "-of",
                   "csv=p=0", home / name},
                  home.Path(), [&](const std::string& text) { found += text; });
    EXPECT_EQ(found, "25/1,7\n") << preset.name;
    std::filesystem::remove(home / name);
  }
}

TEST_F(Animation, AFailureIsNeverDone) {
  AddTwoScenes();
  home.Write("old.avi", "of an earlier run");
  const ScriptedUser user({"Yes", "Yes", "No", "Yes"});
  const std::string lastWriteFails = "for last; do :; done; echo torso >\"$last\"; echo 'Error closing file x: full'";
  for (const auto& [commands, file] :
       {std::pair<std::string, std::string>("exit 1", "old.avi"), {"exit 0", "new.avi"}, {lastWriteFails, "old.avi"}}) {
    GlobalSettings.ffmpegpath = WriteScript(home, "ffmpeg", commands);
    EXPECT_THROW(MakeMovie(Job({}, file)), std::runtime_error);
    EXPECT_EQ(main.Statuses.back(), "The movie was not made.");
  }
  GlobalSettings.ffmpegpath = WriteScript(home, "ffmpeg", "for last; do :; done; echo new >\"$last\"");
  MakeMovie(Job({}, "old.avi"));
  EXPECT_EQ(home.Read("old.avi"), "of an earlier run") << "the user has said no";

  DeleteMovieFrames(MovieFrameFolder());
  CreateFolder(MovieFrameFolder() + "/frame_00003.bmp");  // can't be written
  MovieJob job = Job({}, "old.avi");
  bool showsProgress = false;
  job.progress = [&](auto done) { showsProgress = done.has_value(); };
  EXPECT_THROW(MakeMovie(job), std::runtime_error);
  EXPECT_EQ(Frames(), 3);
  EXPECT_FALSE(MovieRendering3D || showsProgress || main.Mode == wmBusyGeneral);
}

TEST_F(Animation, TheMovieMakerOpensWhenAllIsThereAndIsLockedWhileItWorks) {
  const ScriptedUser user;
  const std::string ffmpeg = WriteScript(home, "my ffmpeg/ffmpeg", "for last; do :; done; echo \"$@\" >\"$last\"");
  for (const std::string& path : {std::string(), home / "none", ffmpeg}) {
    GlobalSettings.ffmpegpath = path;
    Click("btMakeMovie");
  }
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("To create videos"), HasSubstr("is invalid."), HasSubstr("no scene")));
  EXPECT_EQ(PlayerBeside(ffmpeg), home / "my ffmpeg/ffplay");

  AddTwoScenes();
  bool locked = false;
  QTimer::singleShot(0, [&] {
    EXPECT_EQ(Control<QLabel>("l_SourceSize").text(), "95x93");
    Control<QLineEdit>("ed_outfilename").setText("flight.mov");
    auto& create = Control<QPushButton>("btMakeMovie");
    QTimer::singleShot(0, [&] { locked = !create.isEnabled() && !create.window()->close(); });
    create.click();
    Control<QPushButton>("AdvGlowButton3").click();
  });
  Click("btMakeMovie");
  EXPECT_TRUE(locked);
  EXPECT_THAT(home.Read("flight.avi"), testing::AllOf(StartsWith("-f image2 -y -i " + MovieFrameFolder() +
                                                                 "/frame_%05d.bmp -qscale 1 " + home / ""),
                                                      EndsWith("/flight.avi\n")));
  EXPECT_EQ(Frames(), 0);
}

}  // namespace
}  // namespace quorvel
