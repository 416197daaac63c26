#include <filesystem>

#include "common/system/Paths.h"
#include "tests/viewer/results/support/ViewerTest.h"
#include "viewer/document/files/MapFiles.h"
#include "viewer/results/import/DataImport.h"
#include "viewer/results/navigator/NavigatorTexts.h"

namespace quorvel {
namespace {

class Extraction : public ViewerTest {
 protected:
  std::string Open(ResultPair pair, FileSetID set = SetA) {
    const std::string header = pair.Write(home / (set == SetA ? "a" : "b"));
    EXPECT_TRUE(Load(header, set));
    navigator.variables.data = 1;
    return header;
  }
  static std::vector<float> RowHeights() {
    return {layout().yspacing.begin(), layout().yspacing.begin() + layout().y_grids};
  }
  static TMapLayout& layout() { return GlobalMap->Maplayout; }
};

TEST_F(Extraction, NorthAndTheSkyAreUp) {
  ResultPair pair;
  pair.WindInflow = 90;
  pair.ModelRotation = 30;
  Open(pair);
  navigator.options.secondaryArrow = ArrowWind;
  Cut(PlaneXY, 3);
  EXPECT_EQ(Shown(), (Rows{{1013, 1113, 1213}, {1003, 1103, 1203}}));
  EXPECT_THAT(RowHeights(), ElementsAre(5, 4));
  EXPECT_EQ(layout().subtitle.caption, "x/y Cut at k=3 (z=12.5000 m)");
  EXPECT_EQ(layout().Maintitle.caption, "%N: Park");
  EXPECT_EQ(layout().NorthArrow.SecondaryRotation, 270);
  EXPECT_EQ(layout().NorthArrow.mapRotation, 30);
  EXPECT_EQ(GlobalMap->Datalayer.Legend.nameDataUnit, "°C");
  EXPECT_TRUE(MapChanged);

  navigator.options.labelInGrids = false;
  Cut(PlaneXZ, 99);
  EXPECT_EQ(Shown(), (Rows{{1013, 1113, 1213}, {1012, 1112, 1212}, {1011, 1111, 1211}, {1010, 1110, 1210}}));
  EXPECT_THAT(RowHeights(), ElementsAre(7, 6, 2, 1));
  EXPECT_EQ(layout().delta_y, 1);
  EXPECT_EQ(layout().subtitle.caption, "x/z Cut at y=6.5000 m");

  Cut(PlaneYZ, 2);
  EXPECT_EQ(Shown(), (Rows{{1203, 1213}, {1202, 1212}, {1201, 1211}, {1200, 1210}}));
  EXPECT_EQ(layout().XAxisStyle.name, "Y (m)");
  EXPECT_EQ(mainWindow.Count("DisplayNewlyLoadedMap true"), 3);
  EXPECT_EQ(mainWindow.Mode, wmIdle);
}

TEST_F(Extraction, VectorsTakeTheComponentsOfThePlane) {
  Open(ResultPair({"Flow u (m/s)", "Flow v (m/s)", "Flow w (m/s)"}));
  for (const auto& [plane, across, up] :
       {std::tuple(PlaneXY, 1000, 2000), {PlaneXZ, 1000, 3000}, {PlaneYZ, 2000, 3000}}) {
    Cut(plane, 0);
    EXPECT_EQ(Shown(GlobalMap->Vectorlayer.Data).back().front(), across);
    EXPECT_EQ(Shown(GlobalMap->Vectorlayer.Data2).back().front(), up);
    EXPECT_EQ(GlobalMap->Vectorlayer.Legend.Title, "Flow");
  }
}

TEST_F(Extraction, TheTopLayerOfTheSoilIsLevelZeroAndOnTop) {
  ResultPair soil;
  soil.zZeroAtTop = true;
  Open(soil);
  Cut(PlaneXY, 0);
  EXPECT_EQ(Shown()[1][0], 1000);
  Cut(PlaneYZ, 0);
  EXPECT_EQ(Shown(), (Rows{{1000, 1010}, {1001, 1011}, {1002, 1012}, {1003, 1013}}));
  EXPECT_THAT(RowHeights(), ElementsAre(1, 2, 6, 7));
}

TEST_F(Extraction, FollowsTheTerrainOrLooksFromAbove) {
  ResultPair pair({"T ()", "Objects ( )"});
  pair.sizedx = {1, 2, 3, 4};
  pair.sizedz = {0.8f, 0.8f, 0.8f, 0.8f, 0.8f, 2, 2, 3};  // split and growing
  pair.value = [](int v, int i, int, int k) {
    return v == 1 ? (k == 1 ? -999 : 10 + k) : k < std::array{0, 5, 6, 8}[i] ? 2 : 0;
  };
  Open(pair);
  navigator.variables.contour = 1;
  navigator.options.extract.FollowTerrain = true;
  Cut(PlaneXY, 2);
  EXPECT_THAT(Shown()[0], ElementsAre(12, 15, 16, -999)) << "2 m up; in the second column 1 m and 3 m are as near";
  EXPECT_THAT(layout().subtitle.caption, testing::EndsWith(" above terrain"));
  Cut(PlaneXY, 6);
  EXPECT_THAT(Shown()[0], ElementsAre(16, 17, -999, -999)) << "7 m up";
  EXPECT_EQ(Shown(GlobalMap->Contourlayer.Data), Shown());

  navigator.options.extract.BirdEyeMode = true;
  Cut(PlaneXY, 1);
  EXPECT_THAT(Shown()[0], ElementsAre(10, 10, 10, 10));
  EXPECT_THAT(Shown(GlobalMap->Speciallayer.Data)[0], ElementsAre(0, 2, 2, 2));
  EXPECT_EQ(layout().subtitle.caption, " Birds Eye view from k=1 (z=1.2000 m)");

  navigator.options.extract.BirdEyeMode = false;
  Open(ResultPair());
  Cut(PlaneXY, 1);
  EXPECT_EQ(layout().subtitle.caption, "x/y Cut at k=1 (z=2.0000 m)") << "no terrain in the file";
}

TEST_F(Extraction, FillsTheVolumeAndTheFacades) {
  Open(ResultPair({"T (K)", "Flow w (m/s)"}));
  navigator.options.extract.ConvertToC = false;
  navigator.Create3D(false);
  EXPECT_TRUE(GlobalMap->is3DMode);
  EXPECT_EQ(GlobalMap->Datalayer3D.Data(2, 1, 3), 1213);
  EXPECT_EQ(GlobalMap->Particle3D.Data(2, 1, 3)[2], 2213);
  EXPECT_EQ(GlobalMap->Maplayout3D.zspacing[3], 7);
  EXPECT_THAT(RowHeights(), ElementsAre(5, 4)) << "the northern row is on top";

  Load(FacadePair().Write(home / "walls"));
  navigator.variables.facade = 2;
  navigator.Create3D(false);
  EXPECT_THAT(GlobalMap->FacadeLayer3D.Data(2, 1, 3), ElementsAre(2213, 2213.25, 2213.5));
  EXPECT_EQ(GlobalMap->Special3D.Data(2, 1, 3), 213);
  EXPECT_EQ(GlobalMap->Datalayer3D.Data(2, 1, 3), 1213) << "stays";
  EXPECT_EQ(ExtractConnection.LastActionDone, acExtractFacade3D);

  navigator.Create2D(false);
  EXPECT_THAT(user.Seen, ElementsAre("Reading Facade-Data to a 2D map is not implemented yet!"));
  EXPECT_TRUE(GlobalMap->is3DMode);
}

TEST_F(Extraction, ComparesTwoRuns) {
  ResultPair a({"T (°C)", "Flow u (m/s)"}), b = a;
  a.sizedx = b.sizedx = {1, 1, 1, 1, 1};
  a.value = [](int, int i, int, int) { return std::array{30.f, -999.f, -999.f, 5.f, 5.f}[i]; };
  b.value = [](int, int i, int, int) { return std::array{20.f, 20.f, -999.f, 0.f, 0.005f}[i]; };
  b.Title = "Square";
  Open(a);
  Open(b, SetB);
  Cut(PlaneXY, 0, true);
  EXPECT_THAT(Shown()[0], ElementsAre(10, -999, 0, 5, 4.995f));
  EXPECT_THAT(Shown(GlobalMap->Vectorlayer.Data)[0], ElementsAre(10, 0, 0, 5, 4.995f));
  const TDatalayer& data = GlobalMap->Datalayer;
  EXPECT_EQ(Shown(data.HelperData1.Data)[0][0], 20) << "the reference";
  EXPECT_EQ(Shown(data.HelperData2.Data)[0][0], 30);
  EXPECT_EQ(GlobalMap->Datalayer.Legend.Title, "absolute difference T ");
  EXPECT_EQ(GlobalMap->Datalayer.Legend.nameDataUnit, "K");
  EXPECT_EQ(layout().Maintitle.caption, "%N: Comparison Park with Square");
  Load(FacadePair().Write(home / "wallsA"));
  Load(FacadePair().Write(home / "wallsB"), SetB);
  navigator.variables.facade = 1;
  navigator.Create3D(true);
  EXPECT_EQ(GlobalMap->FacadeLayer3D.Legend.Title, "absolute difference Wall ");
  EXPECT_EQ(GlobalMap->FacadeLayer3D.Legend.nameDataUnit, "K");
  Open(a);
  Open(b, SetB);

  navigator.options.extract.Compare_percent = true;
  Cut(PlaneXY, 0, true);
  EXPECT_THAT(Shown()[0], ElementsAre(50, -999, 0, 0, 0));
  navigator.options.extract.Compare_inverted = navigator.options.extract.BirdEyeMode = true;
  Cut(PlaneXY, 0, true);
  EXPECT_THAT(Shown()[0], ElementsAre(testing::FloatNear(-33.333f, 1e-3), 0, 0, -100, -99.9f))
      << "nothing stays behind";
  EXPECT_EQ(layout().Maintitle.caption, "%N: Comparison Square with Park");
  EXPECT_EQ(FolderOf(data.HelperData1.Name), home / "a") << "now A is the reference";
  EXPECT_EQ(Shown(data.HelperData1.Data)[0][0], 30);

  Cut(PlaneXY, 0);
  EXPECT_EQ(data.HelperData1.Name + data.HelperData2.Name, "") << "no longer a comparison";
}

TEST_F(Extraction, AShortFileShowsNoForeignValuesAndIsNotRecorded) {
  const std::string header = Open(ResultPair({"T (°C)", "Q (g/kg)"}));
  std::filesystem::resize_file(WithExtension(header, ".QDT"), 4 * 47);
  Cut(PlaneXY, 0);
  navigator.variables.data = 2;
  Cut(PlaneXY, 1);
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("Cannot access data file")));
  EXPECT_EQ(Shown(), (Rows{{0, 0, 0}, {0, 0, 0}}));
  EXPECT_EQ(GlobalMap->Datalayer.Legend.Title, "T ");
  EXPECT_EQ(ExtractConnection.UsedExtractOptions.CutLevel, 0);
  EXPECT_EQ(mainWindow.Mode, wmIdle);

  navigator.variables.contour = 1;
  Cut(PlaneXY, 2);
  EXPECT_EQ(Shown(GlobalMap->Contourlayer.Data)[1][0], 1002);
  EXPECT_EQ(ExtractConnection.UsedExtractOptions.CutLevel, 2);
}

TEST_F(Extraction, AMissingFileIsToldOnceInEachRun) {
  std::filesystem::remove(WithExtension(Open(ResultPair({"Flow u ()", "Flow v ()"})), ".QDT"));
  Cut(PlaneXY, 0);
  EXPECT_EQ(user.Seen.size(), 1u);
  navigator.Create3D(false);
  EXPECT_EQ(user.Seen.size(), 2u);
}

TEST_F(Extraction, AnUnchangedLayerStaysUntilTheMapShowsAnotherCut) {
  const TContourLayer& contours = GlobalMap->Contourlayer;
  ResultPair pair;
  pair.sizedz = {1, 2};  // a cut from west to east has as many cells as the plan
  Open(pair);
  navigator.variables.contour = 1;
  Cut(PlaneXY, 0);
  EXPECT_EQ(contours.legend.nameDataUnit, "<Place unit>") << "isolines keep theirs";
  navigator.variables.contour = 0;
  Load(pair.Write(home / "a", "01.07.2025", "13.00.00"));
  navigator.Create3D(false);
  EXPECT_EQ(layout().subtitle.caption, "") << "a scene is no cut";
  Cut(PlaneXY, 1);
  EXPECT_EQ(contours.Data(0, 0), 1010) << "another time and level";
  EXPECT_THAT(mainWindow.Statuses, testing::Contains("Left as they were: Contour."));
  mainWindow.Statuses.clear();
  pair.SimGUID = "another";
  Load(pair.Write(home / "b"));
  Cut(PlaneXY, 1);
  EXPECT_THAT(mainWindow.Statuses, testing::Contains("Left as they were: Contour.")) << "another simulation";
  mainWindow.Statuses.clear();
  ExtractConnection = {};
  navigator.RestoreLastAction();
  Cut(PlaneXY, 1);
  EXPECT_THAT(mainWindow.Statuses, testing::Contains("Left as they were: Contour.")) << "of a map without a link";
  Cut(PlaneXZ, 0);
  EXPECT_EQ(contours.Data(0, 0), 0) << "another plane";

  navigator.variables.contour = 1;
  Cut(PlaneXZ, 0);
  navigator.variables = {};
  pair.sizedx = {1, 2};
  Open(pair, SetA);
  navigator.variables = {};
  mainWindow.Statuses.clear();
  Cut(PlaneXZ, 0);
  EXPECT_EQ(contours.Data(0, 0), 0) << "another grid";
  EXPECT_EQ(Shown()[0][0], MissingValue) << "which 0 °C would not be";
  EXPECT_THAT(mainWindow.Statuses, testing::Each(testing::Not(HasSubstr("Left"))));
}

TEST_F(Extraction, ReadsAnewWhatARunHasWrittenSince) {
  const auto later = [](const std::string& header) {
    const auto time = std::filesystem::last_write_time(header) + std::chrono::seconds(1);
    std::filesystem::last_write_time(header, time);
  };
  ResultPair pair({"Objects ( )", "T ()"});
  Open(pair);
  navigator.variables.data = 2;
  pair.sizedx = {1, 2};
  later(pair.Write(home / "a"));
  Cut(PlaneXY, 0);
  EXPECT_EQ(Shown(), (Rows{{2010, 2110}, {2000, 2100}}));

  pair.nameVars = {"Flow u (m/s)", "Objects ( )", "T ()"};
  later(pair.Write(home / "a"));
  const Rows before = Shown();
  Cut(PlaneXY, 1);
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("hold other variables now")));
  EXPECT_EQ(Shown(), before);

  pair.sizedx = {1, 2, 3};
  std::filesystem::rename(WithExtension(pair.Write(home / "b"), ".QDT"),
                          WithExtension(navigator.Source().Header().InfoFilename, ".QDT"));
  navigator.variables.data = 1;
  Cut(PlaneXY, 1);
  EXPECT_THAT(user.Seen.back(), HasSubstr("is not the one that its header describes"));
  EXPECT_EQ(Shown(), before);
}

TEST_F(Extraction, AHugeGridWithoutDataDoesNotSizeTheMap) {
  const std::string header = home.Write("a.QDI", "\n5001\n5001\n5001\n1\nT\n");
  ASSERT_TRUE(Load(header));
  for (const bool in3D : {false, true}) in3D ? navigator.Create3D(false) : navigator.Create2D(false);
  EXPECT_EQ(user.Seen, std::vector<std::string>(2, "I/O Error TQuorvelDatafile: Cannot access data file " +
                                                       WithExtension(header, ".QDT") + " !"));
  EXPECT_EQ(MapGridsX, 1);
}

TEST_F(Extraction, ChoicesStayWhereTheNewFileHasTheVariables) {
  const std::vector<std::string> names{"T (°C)", "Flow u (m/s)", "Flow v (m/s)", "Objects ( )"};
  const auto choices = [&] {
    const VariableAssignment& v = navigator.variables;
    return std::vector{v.data, v.special, v.vectorX, v.vectorY, v.contour};
  };
  Open(ResultPair(names));
  EXPECT_THAT(choices(), ElementsAre(1, 4, 2, 3, 0));
  navigator.variables = {.data = 2, .special = 1, .vectorY = 3, .contour = 4};
  const std::string next = ResultPair(names).Write(home / "a", "01.07.2025", "13.00.00");
  Load(next);
  Load(next);
  Load(next, SetB);
  EXPECT_THAT(choices(), ElementsAre(2, 1, 0, 3, 4));
  Load(ResultPair({"Objects ( )", "Flow u (m/s)", "T (°C)"}).Write(home / "b"));
  EXPECT_THAT(choices(), ElementsAre(2, 3, 0, 0, 1));
  Load(next);
  EXPECT_THAT(choices(), ElementsAre(2, 1, 0, 3, 4)) << "the default of what the file before lacked";
}

TEST_F(Extraction, WhatTellsOfAVariableGoesWithIt) {
  Open(ResultPair({"T (°C)", "Humidity (%)"}));
  TVistrelMap& map = *GlobalMap;
  const std::vector<TBaseLayerLegend*> legends{&map.Contourlayer.legend, &map.Symbollayer.legend,
                                               &map.IsoSurfaceLayer3D.legend, &map.Datalayer.Legend};
  const auto run = [&](int v) {
    navigator.variables = {.data = v, .contour = v, .symbol = v};
    navigator.Create3D(false);
    Cut(PlaneXY, 0);
  };
  run(1);
  for (TBaseLayerLegend* legend : legends) legend->Title = "Heat", legend->nameDataUnit = "°C", legend->NoDataID = 0;
  run(1);
  for (const TBaseLayerLegend* legend : legends) {
    EXPECT_EQ(legend->nameDataUnit, "°C");
    EXPECT_EQ(legend->NoDataID, 0);
  }
  EXPECT_EQ(map.Contourlayer.legend.Title, "Heat");
  run(2);
  for (const TBaseLayerLegend* legend : legends) {
    EXPECT_NE(legend->Title, "Heat");
    EXPECT_NE(legend->nameDataUnit, "°C");
    EXPECT_EQ(legend->NoDataID, MissingValue);
  }
}

TEST_F(Extraction, AReopenedMapKeepsTypedTextsUnlessTheyTellOfAnotherVariable) {
  Open(ResultPair({"T (°C)", "Humidity (%)", "Q (g/kg)"}));
  navigator.options.extract.useVarnames = false;
  navigator.variables.symbol = 1;
  const std::string file = home / "typed.VSMX";
  TBaseLayerLegend &data = GlobalMap->Datalayer.Legend, &symbols = GlobalMap->Symbollayer.legend;
  for (const auto& [title, unit, unitOfSymbols, stays] : {std::tuple("Heat", "°C", "%", true),
                                                          {"Hitze", "Grad", "Grad", true},
                                                          {"Heat", "%", "g/kg", false},
                                                          {"absolute difference Humidity ", "", "", false}}) {
    data.Title = symbols.Title = title;
    data.nameDataUnit = unit;
    symbols.nameDataUnit = unitOfSymbols;
    ASSERT_TRUE(SaveMapFile(file, *GlobalMap) && LoadMapFile(file, false, *GlobalMap));
    Cut(PlaneXY, 0);
    EXPECT_EQ(data.Title == title, stays) << title << unit;
    EXPECT_EQ(symbols.Title == title, stays) << title << unitOfSymbols;
  }
}

TEST_F(Extraction, ASceneDropsWhatBelongsToAnotherPlace) {
  TVistrelMap& map = *GlobalMap;
  Open(ResultPair({"T (°C)", "Flow u (m/s)"}));
  navigator.Create3D(false);
  map.Particle3D.StartFrom(StartEast);
  map.TubeLayer3D.Tubes3D.resize(3);
  Cut(PlaneXZ, 0);
  Load(FacadePair().Write(home / "walls"));
  navigator.variables.facade = 1;
  navigator.Create3D(false);
  EXPECT_EQ(map.Datalayer3D.Data(2, 1, 3), 1213) << "the same place";
  EXPECT_EQ(map.TubeLayer3D.NrActiveTubes(), 0) << "switched off";

  ResultPair larger = FacadePair();
  larger.sizedx = {3, 3, 3, 3, 3};
  Load(larger.Write(home / "larger"));
  navigator.Create3D(false);
  EXPECT_EQ(map.Datalayer3D.Data(2, 1, 3), MissingValue);
  EXPECT_EQ(map.Particle3D.Data(2, 1, 3)[0], 0);
  EXPECT_EQ(map.Particle3D.ParticleArealimit, (TViewport3D{4, 4, 1, 1, 1, 4})) << "its eastern edge";
}

TEST_F(Extraction, APlanAfterASceneHasItsArrow) {
  Open(ResultPair());
  for (const bool shown : {true, false}) {
    layout().NorthArrow.Show = layout().NorthArrow.ShowSecondary = shown;
    navigator.Create3D(false);
    EXPECT_EQ(layout().NorthArrow.Show, shown);
    EXPECT_EQ(layout().NorthArrow.ShowSecondary, shown);
  }
  DataNavigator().RestoreLastAction();
  EXPECT_TRUE(layout().NorthArrow.Show) << "earlier versions have saved scenes without";
}

TEST_F(Extraction, LabelsFootnoteAndClassesOfEarlierDataGo) {
  Open(ResultPair());
  Cut(PlaneXY, 0);
  layout().AxisLabelstyle = TMapLayout::UserLabels;
  layout().xlabels[1] = "Oak Street";
  TDatalayerLegend& legend = GlobalMap->Datalayer.Legend;
  legend.NoDataID = 5;  // the user knows the file
  ReadDataFile2Layer({.format = TextTable, .fileA = home.Write("noise.txt", "0 0 5")});
  EXPECT_EQ(legend.NoDataID, 5);
  EXPECT_EQ(legend.Title, "<Place title data>") << "the run's told of its variable";
  legend.Title = "Noise";
  ReadDataFile2Layer({.format = TextTable, .fileA = home.Write("noise.txt", "0 0 60")});
  EXPECT_EQ(legend.Title, "Noise");
  GlobalMap->Speciallayer.Data(1, 1) = FirstPETClassCode;
  GlobalMap->Speciallayer.Data(2, 1) = 1;
  ExtractConnection.SpecialsAreClasses = true;
  Cut(PlaneXY, 1);
  EXPECT_EQ(legend.NoDataID, MissingValue);
  EXPECT_EQ(layout().bodytext1.caption, TMapLayout().bodytext1.caption);
  EXPECT_EQ(Shown(GlobalMap->Speciallayer.Data)[1], (std::vector<float>{0, 0, 1}));
  EXPECT_EQ(layout().xlabels[1], "Oak Street") << "of the same cells";

  layout().bodytext1.caption = "Our own";
  Cut(PlaneYZ, 0);
  EXPECT_EQ(layout().AxisLabelstyle, TMapLayout::GridLabels);
  EXPECT_EQ(layout().xlabels[1], "4.00");
  EXPECT_EQ(layout().ylabels[0], "16.00");
  EXPECT_EQ(layout().bodytext1.caption, "Our own");

  GlobalMap->Speciallayer.legend.spec_name = "/PETClasses.sldx";
  navigator.RestoreLastAction();
  EXPECT_TRUE(ExtractConnection.SpecialsAreClasses) << "in a reopened map, too";
}

TEST_F(Extraction, TheNamesOfSpecialsLieBesideTheirFile) {
  const std::vector<std::string> names{"T ()", "Objects ()"};
  Open(ResultPair(names));
  Open(ResultPair(names), SetB);
  home.Write("a/Soils.sldx", "");
  home.Write("b/Plants.sldx", "");
  const auto namesAfterRun = [&](FileSetID source, bool compare) {
    navigator.SelectSource(source);
    Cut(PlaneXY, 0, compare);
    return SimSLDXName;
  };
  EXPECT_EQ(namesAfterRun(SetB, false), "Plants");
  EXPECT_EQ(namesAfterRun(SetA, true), "Soils");
  navigator.variables.special = 0;
  EXPECT_EQ(namesAfterRun(SetB, false), "Soils") << "of the layer that stays";
  navigator.variables.special = 2;
  std::filesystem::remove(home / "b/Plants.sldx");
  EXPECT_EQ(namesAfterRun(SetB, false), "") << "not those of another file";
}

TEST_F(Extraction, TheLinkForgetsTheFileOfAnEarlierComparison) {
  Open(ResultPair());
  Open(ResultPair(), SetB);
  Cut(PlaneXY, 0, true);
  EXPECT_NE(ExtractConnection.FilenameB, "");
  Cut(PlaneXY, 0);
  EXPECT_EQ(ExtractConnection.FilenameB, "");
}

TEST_F(Extraction, AnotherTopicStartsWithItsOwnDefaults) {
  Open(ResultPair({"T (°C)", "Flow u (m/s)", "Objects ( )"}));
  ResultPair sun({"z Topo (m)", "Buildings (Flag)", "Sun hours (h)"});
  sun.fileContent = fcSolarAccess;
  Load(sun.Write(home / "sun"));
  EXPECT_EQ(navigator.variables.data, 0);
  EXPECT_EQ(navigator.variables.vectorX, 0);
  EXPECT_EQ(navigator.variables.special, 2);
}

TEST_F(Extraction, VariablesOfOneNameAreToldApartByUnitAndPlace) {
  const std::vector<std::string> names{"NO2 (g)", "CO2 (mg)", "CO2 (ppm)", "NO2 (g)"};
  Open(ResultPair(names));
  for (const bool moved : {false, true}) {
    ResultPair other(names);
    if (moved) other.nameVars.insert(other.nameVars.begin(), "T (K)");
    Open(other, SetB);
    for (int v = 1; v <= 4; ++v) {
      navigator.variables.data = v;
      navigator.SelectSource(SetB);
      Cut(PlaneXY, 0);
      EXPECT_EQ(Shown()[1][0], 1000 * (v + moved)) << names[v - 1];
      Cut(PlaneXY, 0, true);
      EXPECT_EQ(Shown()[1][0], -1000 * moved) << names[v - 1];
      navigator.SelectSource(SetA);
      Cut(PlaneXY, 0);
      DataNavigator later;
      later.RestoreLastAction();
      EXPECT_EQ(later.variables.data, v) << "in a reopened map";
    }
  }
}

TEST_F(Extraction, SetBIsAskedForTheSameVariableWhereverItLists) {
  Open(ResultPair({"T (°C)", "Energy (W)"}));
  Open(ResultPair({"Spray (K/s)", "T (°C)"}), SetB);
  Cut(PlaneXY, 0, true);
  EXPECT_EQ(Shown()[1][0], 1000 - 2000);
  navigator.SelectSource(SetB);
  Cut(PlaneXY, 0);
  EXPECT_EQ(GlobalMap->Datalayer.Legend.Title, "T ");
  navigator.variables.data = 2;
  Cut(PlaneXY, 0, true);
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("not available in File Set B")));
}

TEST_F(Extraction, SetsOfOtherCellsAreNotCompared) {
  ResultPair high;
  high.sizedz = {3, 3, 3, 3};
  Open(ResultPair());
  Open(high, SetB);
  navigator.SelectSource(SetB);
  EXPECT_FALSE(navigator.SetsAreComparable());
  EXPECT_EQ(navigator.SourceID(), SetA);
  EXPECT_THAT(WhyNotComparable(navigator), HasSubstr("sizes"));
  high.sizedz = {1, 2.003f, 6, 7};
  Open(high, SetB);
  EXPECT_TRUE(navigator.SetsAreComparable()) << "headers round";
}

TEST_F(Extraction, AVariableThatSetBLacksLeavesTheLayer) {
  Open(ResultPair({"T ()", "Q ()"}));
  Open(ResultPair({"T ()"}), SetB);
  Cut(PlaneXY, 0);
  const Rows before = Shown();
  navigator.variables.data = 2;
  Cut(PlaneXY, 0, true);
  navigator.SelectSource(SetB);
  Cut(PlaneXY, 0);
  EXPECT_EQ(Shown(), before);
  EXPECT_EQ(user.Seen, std::vector<std::string>(2, "Error: The requested variable is not available in File Set B"));
  EXPECT_EQ(navigator.LastAction(), acExtract2D);
}

TEST_F(Extraction, TheLinkBringsFilesAndOptionsBack) {
  const std::string a = Open(ResultPair()), b = Open(ResultPair(), SetB);
  navigator.SelectSource(SetB);
  Cut(PlaneYZ, 2);
  const Rows saved = Shown();

  DataNavigator later;
  later.RestoreLastAction();
  EXPECT_EQ(later.Source().Header().InfoFilename, b);
  EXPECT_EQ(later.sets[SetA].Header().InfoFilename, a);
  EXPECT_EQ(later.cutPlane, PlaneYZ);
  EXPECT_EQ(later.CutLevel(), 2);
  EXPECT_EQ(later.variables.data, 1) << "by the legend's title";
  EXPECT_TRUE(later.RepeatsExtraction());
  EXPECT_EQ(Shown(), saved) << "loading leaves the map alone";
  EXPECT_EQ(GetConnectionState(), 2);

  std::filesystem::remove(b);
  DataNavigator withoutB;
  withoutB.RestoreLastAction();
  EXPECT_FALSE(withoutB.CanExtract());
  EXPECT_EQ(GetConnectionState(), 1);
  ExtractConnection.UsedExtractOptions.SourceIsFileB = false;
  withoutB.RestoreLastAction();
  EXPECT_EQ(GetConnectionState(), 2);
  EXPECT_EQ(ExtractConnection.FilenameB, "");

  withoutB.options.storeLink = false;
  withoutB.Create2D(false);
  EXPECT_EQ(ExtractConnection.LastActionDone, acNothing);
}

}  // namespace
}  // namespace quorvel
