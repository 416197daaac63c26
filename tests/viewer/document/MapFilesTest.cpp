#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>
#include <sstream>

#include "common/system/Paths.h"
#include "tests/viewer/base/Bytes.h"
#include "tests/viewer/base/RecordingMainWindow.h"
#include "tests/viewer/base/ViewerHome.h"
#include "tests/viewer/document/support/DamagedFiles.h"
#include "viewer/base/ValueStream.h"
#include "viewer/document/files/MapFiles.h"
#include "viewer/document/files/MapFormat.h"
#include "viewer/document/files/MapIndex.h"
#include "viewer/scene3d/path/AnimationScript.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class MapFiles : public testing::Test {
 protected:
  ~MapFiles() override { GlobalMap.reset(); }

  std::string Saved(TVistrelMap& map) {
    SaveMap(map, file, {});
    return home.Read("map.VSMX");
  }

  // The same file with a preview of no pixels, which is quicker to read.
  static std::string WithoutPreview(std::string bytes) {
    return bytes.replace(12, 6 + 5 * 290 * 210, Bytes("0200 0200"));
  }

  // The values of a file behind its preview.
  static std::vector<std::string> Values(const std::string& whole) {
    const std::string bytes = WithoutPreview(whole).substr(16);
    std::istringstream source(bytes);
    std::vector<std::string> values;
    for (TReader reader(source); reader.Remaining() > 0;) {
      const char tag = bytes[bytes.size() - reader.Remaining()];
      values.push_back(tag <= 4               ? Listing::Text(reader.ReadInteger())
                       : tag == 5             ? Listing::Text(static_cast<float>(reader.ReadFloat()))
                       : tag == 8 || tag == 9 ? Listing::Text(reader.ReadBoolean())
                                              : Listing::Text(reader.ReadString()));
    }
    return values;
  }

  static void Replace(std::string& bytes, const std::string& from, const std::string& to) {
    bytes.replace(bytes.rfind(from), from.size(), to);
  }

  ViewerHome home;
  RecordingMainWindow window;
  const std::string file = home / "map.VSMX";
};

TEST_F(MapFiles, EveryStoredValueStandsInItsPlaceAndComesBack) {
  for (const int z : {0, 2}) {
    for (int variant = 0; variant < 8; ++variant) {
      const Listing before(SampleMap(4, 3, z, variant));
      const std::string bytes = Saved(*GlobalMap);
      ASSERT_EQ(Values(bytes), before.all);
      TVistrelMap& loaded = SampleMap(2, 6, 3 - z, variant + 1);
      ASSERT_TRUE(LoadMap(loaded, file, false));
      ASSERT_EQ(Listing(loaded).all, before.all);
      EXPECT_TRUE(ArraysFitTheGrid(loaded));
      EXPECT_EQ(loaded.Datalayer3D.Data.IsSized(), z > 0);
      EXPECT_TRUE(Saved(loaded) == bytes);
    }
  }
}

TEST_F(MapFiles, AreRightToTheByte) {
  TVistrelMap& map = FreshMap();
  map.SetDefault3Dmap(1, 1, 1, 1, 1, 1);
  map.Vectorlayer.Data2(0, 0) = -2;
  QImage preview(290, 210, QImage::Format_RGB32);
  preview.fill(Qt::black);
  preview.setPixel(0, 1, qRgb(1, 2, 3));
  SaveMap(map, file, preview);
  const std::string bytes = home.Read("map.VSMX");
  EXPECT_THAT(bytes, testing::StartsWith(Bytes("060456534D58 0411C53301 09 032201 03D200 0200 0401020300 0200")));

  const char* const records[] = {
      // no description, both titles, the layout's version and its first text
      "0200 0608203C5449544C453E 060B203C5355425449544C453E 0264 0264 0608203C5449544C453E 06065461686F6D61 0232 0200 "
      "0200",
      // the y axis
      "0264 060159 0201 0500000000000000A00240 0500000000000000000000 050000000000000080FF3F 0278",
      // the 3D layout's version and the start of its camera
      "0264 0264 0500000000000000B404C0 0500000000000000000000",
      // an empty data layer with its first helper
      "0265 09 08 1200000000 1200000000 0500000000000000000000 1200000000",
      // an empty special layer with its mask, and the start of its legend
      "0264 09 08 0264 08 0264 08 08 0615",
      // the vector layer
      "0264 08 09 0500000000000000000000 0500000000000000000000 0500000000000000000000 0264 09 05000000000000008000C0",
      // the end of its legend, particles and overlay
      "0264 08 0205 031027 050000000000CDCCCCFC3F 0200 080808"
      "0264 0200 0208 03E803 050000000000000080FF3F 0200 09090808 03C800 0201 0228 03FF00 08"
      "0264 08 0200 0200 0200 0200 0200 0200 08",
      // contours
      "0264 08 08 0264 0200 0200 0200 0201 0201 0201 0200 0200 0201 09 020A 0202 0201 09 08 08 09 0201",
      // the facades' settings
      "0264 0200 09 09 09 08"};
  for (const char* record : records) EXPECT_NE(bytes.find(Bytes(record)), std::string::npos) << record;
  EXPECT_THAT(bytes, testing::EndsWith(Bytes("0264 1200000000 1200000000 1200000000 0200 0200 0200 0808080808080808"
                                             "0500000000000000000000 08 0200")));
  EXPECT_EQ(ReadMapPreview(file)->picture, preview);
}

TEST_F(MapFiles, AStyleChangesTheLookAndNothingElse) {
  for (const int styleZ : {0, 3}) {
    const Listing style(SampleMap(6, 2, styleZ, 1));
    const TMapNorthArrow styleArrow = GlobalMap->Maplayout.NorthArrow;
    Saved(*GlobalMap);
    for (const int z : {0, 2}) {
      TVistrelMap& map = SampleMap(4, 3, z);
      const Listing before(map);
      ASSERT_TRUE(LoadMap(map, file, true));
      EXPECT_EQ(std::tuple(MapGridsX, MapGridsY, MapGridsZ, map.is3DMode), std::tuple(4, 3, std::max(z, 1), z > 0));
      EXPECT_THAT(Listing(map).own, testing::ElementsAreArray(before.own));
      EXPECT_NE(Listing(map).look, before.look);
      if (styleZ > 0) {  // a scene shows no arrows, so these two are not its look
        map.Maplayout.NorthArrow.Show = styleArrow.Show;
        map.Maplayout.NorthArrow.ShowSecondary = styleArrow.ShowSecondary;
      }
      EXPECT_TRUE((z > 0) != (styleZ > 0) || Listing(map).look == style.look);
    }
  }
  const TViewport3D cells = SampleMap(4, 3, 2, 1).Datalayer3D.Settings.Viewport;
  Saved(*GlobalMap);
  LoadMap(SampleMap(4, 3, 2), file, true);
  EXPECT_EQ(GlobalMap->Datalayer3D.Settings.Viewport, cells) << "the same grid";
}

TEST_F(MapFiles, AStyleBringsNoOverlayAndLeavesTheMapsOwn) {
  TVistrelMap& style = FreshMap(4, 3);
  style.maptoWMF(home / "theirs.wmf");
  style.maptoWMF(home / "plan.wmf");
  style.WMFlayer.AssignWMFFile(home / "theirs.wmf");
  Saved(style);
  ScriptedUser user;
  for (const bool hasPlan : {false, true}) {
    TWMFlayer& overlay = FreshMap(4, 3).WMFlayer;
    if (hasPlan) overlay.AssignWMFFile(home / "plan.wmf");
    const auto before = overlay.overlayWMF;
    ASSERT_TRUE(LoadMapFile(file, true, *GlobalMap));
    EXPECT_EQ(std::tuple(overlay.WMFpresent, overlay.Visible, overlay.overlayWMF), std::tuple(hasPlan, false, before));
  }
}

TEST_F(MapFiles, TheStyleOfASceneLeavesAPlanItsNorthArrow) {
  TVistrelMap& scene = SampleMap(4, 3, 2);
  scene.Maplayout.NorthArrow.Show = false;
  Saved(scene);
  ASSERT_TRUE(LoadMap(FreshMap(4, 3), file, true));
  EXPECT_TRUE(GlobalMap->Maplayout.NorthArrow.Show);
}

TEST_F(MapFiles, NothingOfTheMapBeforeStaysInEmptyLayers) {
  TVistrelMap& empty = FreshMap();
  MapGridsX = 4, MapGridsY = 3, MapGridsZ = 2;
  empty.SetDefault3Dmap(4, 3, 2, 1, 1, 1);
  empty.Maplayout3D.Camera.UpdateCameralocation();
  const std::string bytes = Saved(empty);
  const auto unsaved = UnsavedSettings(empty);
  ChangeUnsavedSettings(SampleMap(4, 3, 2));
  LoadMap(*GlobalMap, file, false);
  EXPECT_TRUE(Saved(*GlobalMap) == bytes);
  EXPECT_EQ(UnsavedSettings(*GlobalMap), unsaved);
}

TEST_F(MapFiles, ReadsTheFirstFormOfTheFormat) {
  TVistrelMap& map = FreshMap();
  map.SetDefault3Dmap(1, 1, 1, 1, 1, 1);
  ExtractConnection.Server = "link";
  std::string bytes = Saved(map);
  const std::string helper = Bytes("1200000000 1200000000 0500000000000000000000");
  Replace(bytes, Bytes("0411C53301"), Bytes("0410C53301"));
  Replace(bytes, Bytes("0265 09 08") + helper + helper, Bytes("0264 09 08"));
  const std::size_t tubes = bytes.rfind(Bytes("0264 08 08 0266"));
  bytes.erase(tubes, bytes.rfind(Bytes("0264 1200000000 1200000000")) - tubes);
  ASSERT_TRUE(LoadMap(SampleMap(2, 2, 2), home.Write("first.VSMX", bytes), false));
  EXPECT_EQ(std::tuple(GlobalMap->TubeLayer3D.NrActiveTubes(), ExtractConnection.Server), std::tuple(0, "link"));
}

TEST_F(MapFiles, EntriesBeyondATableAreDroppedAndFalseCountsRefused) {
  const std::string whole = WithoutPreview(Saved(FreshMap()));
  const auto withLines = [&](const char* count, int lines) {
    std::string description = Bytes(count);
    while (lines-- > 0) description += "\x06\x01x";
    return home.Write("lines.VSMX", std::string(whole).replace(16, 2, description));
  };
  ASSERT_TRUE(LoadMap(*GlobalMap, withLines("039600", 150), false));
  EXPECT_EQ(GlobalMap->MapDescriptionLines, 101);
  for (const char* count : {"02FF", "04FFFFFF7F"})
    EXPECT_THROW(LoadMap(*GlobalMap, withLines(count, 0), false), StreamReadError);

  std::string huge = whole;
  Replace(huge, Bytes("0808 0201 0201 05"), Bytes("0808 03F401 03F401 05"));
  EXPECT_THROW(LoadMap(*GlobalMap, home.Write("huge.VSMX", huge), false), StreamReadError);
  EXPECT_EQ(MapGridsX, 1);
}

TEST_F(MapFiles, DamagedOnesLeaveAUsableMap) {
  ExpectDamageToBeSurvived(WithoutPreview(Saved(SampleMap(3, 2, 1))), 0, ".VSMX");
}

// Puts one of the worst numbers into every fourth field.
struct Saboteur {
  void Set(int& value) { Choose(value, {INT_MIN, -1, 0, INT_MAX}); }
  void Set(float& value) { Choose(value, {NAN, INFINITY, -3e38f, 3e38f, 1e-38f, 0.f, -1.f}); }
  void Set(bool& value) { value = random() % 4 != 0; }
  void Set(auto&) {}
  template <class Number>
  void Choose(Number& value, std::initializer_list<Number> worst) {
    if (random() % 4 == 0) value = worst.begin()[random() % worst.size()];
  }

  void Fixed(auto...) {}
  void Look(auto&... fields) { (Set(fields), ...); }
  void Own(auto&... fields) { (Set(fields), ...); }

  std::mt19937 random;
};

TEST_F(MapFiles, AnyNumbersCanBeDrawn) {
  Saboteur saboteur;
  ScriptedUser user;
  QImage picture(58, 42, QImage::Format_RGB32);
  for (int round = 0; round < 120; ++round) {
    TVistrelMap& map = SampleMap(4, 3, round % 4 == 0 ? 2 : 0);
    map.Maplayout.SetDisplayArea(0, 0, 3, 2);
    map.Datalayer.Legend.classifieddata = round % 3 == 0;
    map.Speciallayer.Data(1, 1) = map.Speciallayer.legend.SpecialDefinitions[1].ID;
    StoredValues(map, saboteur);
    Saved(map);
    ASSERT_TRUE(LoadMap(map, file, false));
    for (int* slow : {&map.Particlelayer.ParticleAnimationLoops, &map.Vectorlayer.Legend.NrRandomVectors})
      *slow = std::min(*slow, 5);
    map.PlotOn(picture);
  }
}

TEST_F(MapFiles, NumbersToCountWithAreBounded) {
  TVistrelMap& map = SampleMap(4, 3, 2);
  const auto numbers = [&] {
    TMapLayout& layout = map.Maplayout;
    return std::vector<int*>{&layout.PlotArea.y1,
                             &layout.language,
                             &layout.AxisLabelstyle,
                             &layout.XAxisStyle.labeloffset,
                             &layout.NorthArrow.ArrowStyle,
                             &map.Maplayout3D.Sunheight3D,
                             &map.Maplayout3D.SunPosition3D,
                             &map.WMFlayer.wmf_left,
                             &map.Datalayer3D.Settings.Viewport.z1,
                             &map.Particle3D.ParticleArealimit.x2,
                             &map.IsoSurfaceLayer3D.settings.viewport.y2,
                             &map.Symbollayer.legend.drawoptionexceeing,
                             &map.Particle3D.Particle.Form,
                             &ExtractConnection.UsedExtractOptions.CutLevel};
  };
  for (const int worst : {INT_MIN, INT_MAX}) {
    for (int* number : numbers()) *number = worst;
    map.Maplayout.xspacing[1] = map.Maplayout.yspacing[0] = map.Maplayout3D.zspacing[1] = NAN;
    Saved(map);
    ASSERT_TRUE(LoadMap(map, file, false));
    EXPECT_EQ(map.Maplayout.xspacing[1] + map.Maplayout.yspacing[0] + map.Maplayout3D.zspacing[1], 3);
    EXPECT_GE(ExtractConnection.UsedExtractOptions.CutLevel, 0);
    for (int n = 0; const int* number : numbers()) EXPECT_LE(std::abs(double(*number)), 1e6) << n++;
  }
}

TEST_F(MapFiles, PathsMustNameRegularFiles) {
  TVistrelMap& map = FreshMap();
  map.WMFlayer.WMFpresent = true;
  map.WMFlayer.WMFName = ExtractConnection.FilenameA = "/dev/zero";
  ExtractConnection.LastActionDone = acExtract2D;
  Saved(map);
  ScriptedUser user;
  ASSERT_TRUE(LoadMapFile(file, false, map));
  EXPECT_FALSE(map.WMFlayer.WMFpresent);
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("The linked metafile zero could not be opened !")));
  CheckExtractConnection(ExtractConnection);
  EXPECT_FALSE(ExtractConnection.isAlive);
}

TEST_F(MapFiles, AForeignFileAndATorsoLeaveTheOpenMapAndItsName) {
  const std::string whole = Saved(SampleMap(4, 3, 0));
  const Listing before(*GlobalMap);
  MapFileName = file;
  ScriptedUser user;
  EXPECT_FALSE(LoadMapFile(home / "missing.VSMX", false, *GlobalMap));
  EXPECT_FALSE(LoadMapFile(home.Write("text.VSMX", "Dear planner"), false, *GlobalMap));
  EXPECT_THAT(user.Seen, ElementsAre("This is not a valid VISTREL map!!"));
  EXPECT_FALSE(LoadMapFile(home.Write("cut.VSMX", whole.substr(0, whole.size() - 500)), false, *GlobalMap));
  EXPECT_THAT(user.Seen.back(), HasSubstr("cut.VSMX could not be read: it is incomplete or damaged"));
  EXPECT_EQ(Listing(*GlobalMap).all, before.all);
  EXPECT_EQ(MapFileName, file);
}

TEST_F(MapFiles, AFailedSaveLeavesTheOldFile) {
  const std::string old = Saved(FreshMap());
  ScriptedUser user;
  rlimit usual{};
  getrlimit(RLIMIT_FSIZE, &usual);
  const rlimit full{100'000, usual.rlim_max};
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &full);
  const bool saved = SaveMapFile(file, SampleMap(4, 3, 0));
  setrlimit(RLIMIT_FSIZE, &usual);
  std::signal(SIGXFSZ, handler);

  EXPECT_FALSE(saved);
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr(file)));
  EXPECT_THAT(window.Statuses, ElementsAre("Saving map to map.VSMX...", ""));
  EXPECT_TRUE(home.Read("map.VSMX") == old);
  EXPECT_EQ(QDir(QString::fromStdString(home.Path())).entryList(QDir::Files).size(), 1);
}

TEST_F(MapFiles, TheOverlayIsSoughtBesideTheMap) {
  TVistrelMap& map = FreshMap();
  map.maptoWMF(home / "plan.wmf");
  map.WMFlayer.WMFpresent = true;
  map.WMFlayer.WMFName = "D:\\Elsewhere\\PLAN.WMF";
  Saved(map);
  ScriptedUser user;
  ASSERT_TRUE(LoadMapFile(file, false, FreshMap()));
  EXPECT_TRUE(GlobalMap->WMFlayer.WMFpresent && GlobalMap->WMFlayer.overlayWMF && GlobalMap->WMFlayer.Visible);
  std::filesystem::remove(home / "plan.wmf");
  ASSERT_TRUE(LoadMapFile(file, false, *GlobalMap));
  EXPECT_FALSE(GlobalMap->WMFlayer.WMFpresent);
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("The linked metafile PLAN.WMF could not be opened !")));
}

TEST_F(MapFiles, OnlyA3DMapKeepsItsCameraPath) {
  ScriptedUser user;
  for (const int z : {0, 2}) {
    SampleMap(4, 3, z).WMFlayer.WMFpresent = false;
    AnimationScript.AddPosition(2, {});
    ASSERT_TRUE(SaveMapFile(file, *GlobalMap));
    EXPECT_EQ(FileExists(home / "map.ANIX"), z > 0);
    AnimationScript.AddPosition(5, {});
    LoadMapFile(file, true, *GlobalMap);
    EXPECT_EQ(AnimationScript.NrPathpoints(), 2);
    LoadMapFile(file, false, *GlobalMap);
    EXPECT_EQ(AnimationScript.NrPathpoints(), z > 0 ? 1 : 0);
  }
  EXPECT_EQ(window.Statuses.back(), "Done.");
  AnimationScript.resetanimation();
}

TEST_F(MapFiles, DeletedScenesDoNotComeBack) {
  ScriptedUser user;
  SampleMap(4, 3, 2).WMFlayer.WMFpresent = false;
  AnimationScript.AddPosition(2, {});
  ASSERT_TRUE(SaveMapFile(file, *GlobalMap));
  std::filesystem::rename(home / "map.ANIX", home / "map.anix");  // as "Save scene list" writes it
  AnimationScript.resetanimation();
  ASSERT_TRUE(SaveMapFile(file, *GlobalMap));
  ASSERT_TRUE(LoadMapFile(file, false, *GlobalMap));
  EXPECT_EQ(AnimationScript.NrPathpoints(), 0);

  const std::string damaged = home.Write("map.ANIX", "damaged");
  ASSERT_TRUE(SaveMapFile(file, *GlobalMap));
  EXPECT_TRUE(FileExists(damaged));
}

TEST_F(MapFiles, TheIndexKnowsMapsInAnyLetterCaseAndLosesNone) {
  EXPECT_TRUE(FigureNumberIsFree(home.Path(), "1"));
  std::string pairs;
  for (int n = 0; n < 300; ++n) pairs += "M" + IntText(n) + ".VSMX\r\n" + IntText(n) + "\r\n";
  home.Write("MapIndex.dat", "anything\r\n\r\n\r\n" + pairs);
  SetFigureNumberInIndex(home.Path(), "/any/where/new.vsmx", "2a");
  SetFigureNumberInIndex(home.Path(), "NEW.vsmx", "2b");
  EXPECT_EQ(home.Read("MapIndex.dat"),
            "Quorvel VISTREL Map index file ------------------------\r\n" + pairs + "NEW.VSMX\r\n2b\r\n");
  RenameMapInIndex(home.Path(), "m299.vsmx", "M5.VSMX");
  EXPECT_EQ(GetFigureNumberFromIndex(home.Path(), "m5.vsmx"), "299");
  EXPECT_FALSE(FigureNumberIsFree(home.Path(), "2b"));
  EXPECT_TRUE(FigureNumberIsFree(home.Path(), "2B"));
}

}  // namespace
}  // namespace quorvel
