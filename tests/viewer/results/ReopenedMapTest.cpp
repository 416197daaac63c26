#include <filesystem>

#include "common/text/Strings.h"
#include "tests/viewer/results/support/ViewerTest.h"
#include "viewer/document/files/MapFiles.h"

namespace quorvel {
namespace {

// A map that is saved and opened in a new sitting goes on like one that stays open.
class ReopenedMap : public ViewerTest {
 protected:
  // Two hours of a run, whose values tell run, hour and variable apart. Returns the header of the first.
  std::string Simulate(const std::string& folder, float run, ResultPair pair = ResultPair(Variables)) {
    std::string header;
    for (const int hour : {13, 12}) {
      pair.value = [=](int v, int i, int j, int k) {
        return 1000 * v + 100 * i + 10 * j + k + v * run + (hour - 12) / 4.f;
      };
      pair.WindInflow = 10 * hour;
      pair.Sunposition = 15 * hour;
      header = pair.Write(home / folder, "01.07.2025", std::to_string(hour) + ".00.00");
    }
    return header;
  }
  static std::string NextHour(const std::string& header) { return ReplaceAll(header, "12.00.00", "13.00.00"); }

  void StartViewer() {
    FreshMap(1, 1);
    navigator = DataNavigator();
  }
  void Save() { ASSERT_TRUE(SaveMapFile(home / "map.VSMX", *GlobalMap)); }
  void Open() {
    ASSERT_TRUE(LoadMapFile(home / "map.VSMX", false, *GlobalMap));
    navigator.RestoreLastAction();
  }
  void Reopen() {
    Save();
    StartViewer();
    Open();
  }
  void GoOn() { navigator.StepTo({0, 13, 0}); }

  static inline const std::vector<std::string> Variables{"T (K)", "Relative Humidity (%)", "Wind (m/s)", "Sun (W/m²)"};
};

TEST_F(ReopenedMap, GoesOnUnderTypedTitles) {
  const std::string a = Simulate("a", 0), b = Simulate("b", 0.125);
  struct Case {
    const char* what;
    bool scene = false, sourceIsB = false, compare = false, fahrenheit = false, named = true;
  };
  for (const Case& c :
       {Case{.what = "a plan"}, Case{.what = "a scene", .scene = true}, Case{.what = "of set B", .sourceIsB = true},
        Case{.what = "a comparison", .compare = true},
        Case{.what = "a comparison of scenes", .scene = true, .compare = true},
        Case{.what = "degrees Fahrenheit", .fahrenheit = true}, Case{.what = "no names copied", .named = false}}) {
    SCOPED_TRACE(c.what);
    const std::vector<int> layers =
        c.scene ? std::vector<int>{lcData3D, lcIsoSurface} : std::vector<int>{lcData, lcContour, lcSymbol};
    const auto run = [&] {
      navigator.options.extract.useVarnames = c.named;
      c.scene ? navigator.Create3D(c.compare) : navigator.Create2D(c.compare);
    };
    std::vector<std::string> titles[2];
    std::vector<float> values[2];
    const auto note = [&](bool reopened) {
      for (const int code : layers) {
        titles[reopened].push_back(GlobalMap->LegendOf(code)->Title);
        GlobalMap->ForEachValue(code, [&](float value) { values[reopened].push_back(value); });
      }
    };
    for (const bool reopened : {false, true}) {
      StartViewer();
      Load(a);
      if (c.sourceIsB || c.compare) Load(b, SetB);
      navigator.SelectSource(c.sourceIsB ? SetB : SetA);
      navigator.options.extract.ConvertToF = c.fahrenheit;
      navigator.variables = {.data = 1, .contour = 2, .symbol = 3};
      run();
      for (const int code : layers) GlobalMap->LegendOf(code)->Title = "Klima";
      if (reopened) Reopen();
      Load(NextHour(c.sourceIsB ? b : a), c.sourceIsB ? SetB : SetA);
      run();
      note(reopened);
      navigator.variables = {.data = 3, .contour = 3, .symbol = 1};
      run();
      note(reopened);
    }
    EXPECT_EQ(values[true], values[false]);
    EXPECT_EQ(titles[true], titles[false]);
  }
}

TEST_F(ReopenedMap, SunshineOfTheNightRisesInTheMorning) {
  ResultPair pair({"Sun (W/m²)", "Shade (W/m²)"});
  pair.value = [](int, int, int, int) { return 0; };
  const std::string night = pair.Write(home / "a", "01.07.2025", "01.00.00");
  pair.value = [](int v, int, int, int) { return 100 * v; };
  pair.Write(home / "a", "01.07.2025", "13.00.00");
  Load(night);
  navigator.variables = {.data = 1, .contour = 2};
  Cut(PlaneXY, 0);
  Reopen();
  GoOn();
  EXPECT_EQ(Shown()[0][0], 100);
  EXPECT_EQ(Shown(GlobalMap->Contourlayer.Data)[0][0], 200);
}

TEST_F(ReopenedMap, OnlyArrowsOfWindAndSunFollow) {
  Load(Simulate("a", 0));
  navigator.variables.data = 1;
  for (const auto& [label, direction] : {std::pair("Wind", 310), {"Hauptwind", 7}, {"Sonne", 15}, {"Vent", 310}}) {
    Cut(PlaneXY, 0);
    TMapNorthArrow& arrow = GlobalMap->Maplayout.NorthArrow;
    arrow.SecondaryText = label;
    arrow.SecondaryRotation = 7;
    Reopen();
    GoOn();
    EXPECT_EQ(GlobalMap->Maplayout.NorthArrow.SecondaryRotation, direction) << label;
  }
}

TEST_F(ReopenedMap, GoesOnWithARunOfTheNextMorning) {
  Load(Simulate("a", 0));
  navigator.variables = {.data = 1, .special = 4, .contour = 2, .symbol = 3};
  Cut(PlaneXY, 0);
  Simulate("a", 0.5);
  const auto shown = [] {
    std::vector<float> values;
    for (const int code : {lcData, lcSpecial, lcContour, lcSymbol}) values.push_back((*GlobalMap->Grid2D(code))(0, 1));
    return values;
  };
  Reopen();
  GoOn();
  EXPECT_THAT(shown(), ElementsAre(1000.75f - 273.15f, 4002.25f, 2001.25f, 3001.75f));

  Save();
  std::filesystem::rename(home / "a", home / "renamed");
  Load(Simulate("another", 5));
  Cut(PlaneXY, 1);
  Open();
  EXPECT_FALSE(navigator.CanExtract()) << "with files of another project";
  const ScriptedUser chooser({home / "renamed/Park_AT_2025-07-01_12.00.00.QDX"});
  navigator.SelectFile();
  navigator.Create2D(false);
  EXPECT_THAT(shown(), ElementsAre(1000.5f - 273.15f, 4002, 2001, 3001.5f));
}

TEST_F(ReopenedMap, ShowsNothingOfAnotherPlace) {
  Load(Simulate("a", 0));
  navigator.variables = {.data = 1, .symbol = 3};
  Cut(PlaneXY, 0);
  Reopen();
  ResultPair larger(Variables);
  larger.sizedx = {1, 2, 3, 4};
  Load(Simulate("larger", 0, larger));
  navigator.variables = {.special = 4};
  Cut(PlaneXY, 0);
  for (const int code : {lcData, lcSymbol})
    GlobalMap->ForEachValue(code, [](float value) { EXPECT_EQ(value, MissingValue); });
}

TEST_F(ReopenedMap, KnowsAVariableWhoseNameIsTypedInOtherLetters) {
  Load(Simulate("a", 0));
  navigator.variables.data = 2;
  Cut(PlaneXY, 0);
  GlobalMap->Datalayer.Legend.Title = "Relative humidity";
  Reopen();
  EXPECT_EQ(navigator.variables.data, 2);
  navigator.options.extract.useVarnames = false;
  GoOn();
  EXPECT_EQ(GlobalMap->Datalayer.Legend.Title, "Relative humidity");
  navigator.variables.data = 3;
  Cut(PlaneXY, 0);
  EXPECT_NE(GlobalMap->Datalayer.Legend.Title, "Relative humidity");
}

TEST_F(ReopenedMap, KeepsTheSurfacesUnderTheTemperatureOfTheAir) {
  Load(Simulate("surfaces", 0));
  navigator.variables.special = 4;
  Cut(PlaneXY, 0);
  ResultPair air({"Objects ()", "Air Temperature (°C)"});
  air.fileContent = fcPollutants;
  Load(Simulate("air", 0, air));
  navigator.variables = {.data = 2};
  Cut(PlaneXY, 0);
  Reopen();
  GoOn();
  EXPECT_EQ(GlobalMap->Speciallayer.Data(0, 1), 4000);
  EXPECT_EQ(GlobalMap->Datalayer.Data(0, 1), 2000.25f);
}

TEST_F(ReopenedMap, FollowsTheTreesOfANewRunButKeepsOwnZones) {
  constexpr float Building = 1, Leaves = 14;
  using Row = std::vector<float>;
  ResultPair run({"Objects ()", "Air Temperature (°C)"});
  const auto simulate = [&](const Row& objects) {
    run.value = [=](int v, int i, int, int) { return v == 1 ? objects[i] : 20 + i; };
    return run.Write(home / "a");
  };
  const Row withTree{Building, Leaves, 0}, felled{Building, 0, 0}, marked{Building, Leaves, 7}, zones{3, 2, 1};
  for (const auto& [specials, after] : {std::pair(withTree, felled), {marked, marked}, {zones, zones}}) {
    StartViewer();
    Load(simulate(withTree));
    navigator.variables.data = 2;
    Cut(PlaneXY, 0);
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 2; ++j) GlobalMap->Speciallayer.Data(i, j) = specials[i];
    GlobalMap->Speciallayer.legend.Title = "What stands here";
    simulate(felled);
    Reopen();
    Cut(PlaneXY, 0);
    EXPECT_EQ(Shown(GlobalMap->Speciallayer.Data)[0], after);
  }
}

TEST_F(ReopenedMap, TakesTheNamesOfSpecialsFromItsOwnRun) {
  Load(Simulate("a", 0));
  home.Write("a/Alpha_Surfaces.SLDX", "");
  home.Write("a/Park_AT_Surfaces.SLDX", "");
  home.Write("a/Park_Surfaces.SLDX", "");
  home.Write("a/Soils.SLDX", "");
  navigator.variables.special = 4;
  Cut(PlaneXY, 0);
  Reopen();
  GoOn();
  EXPECT_EQ(SimSLDXName, "Park_AT_Surfaces");
}

}  // namespace
}  // namespace quorvel
