#include <numeric>

#include "common/text/Strings.h"
#include "tests/viewer/base/GridRows.h"
#include "tests/viewer/results/support/ViewerTest.h"
#include "tests/windows/support/Controls.h"
#include "viewer/document/files/MapFiles.h"
#include "viewer/results/explorer/Exploration.h"
#include "viewer/shell/tools/CutToWindow.h"
#include "viewer/shell/tools/FrondelDialog.h"
#include "viewer/shell/tools/HistogramWindow.h"
#include "viewer/shell/tools/LayerCalculator.h"
#include "viewer/shell/tools/LayerCalculatorBar.h"
#include "viewer/shell/tools/MaskTool.h"
#include "viewer/shell/tools/Normalize.h"
#include "viewer/shell/tools/PETClasses.h"

namespace quorvel {
namespace {

class Tools : public ViewerTest {
 protected:
  static void MapOf(const Rows& rows) {
    FreshMap(rows[0].size(), rows.size());
    SetRows(GlobalMap->Datalayer.Data, rows);
    MapChanged = false;
  }
};

using Masks = Tools;

TEST_F(Masks, MoveBetweenMapMemoryAndFiles) {
  FreshMap(3, 2);
  auto& mask = GlobalMap->Speciallayer.Mask;
  mask(0, 0) = 1;
  TdlgMaskTool::StoreMask();
  TdlgMaskTool::ClearMask();
  EXPECT_FALSE(mask(0, 0));
  mask(2, 1) = 1;
  TdlgMaskTool::MergeWithMemory();
  mask(1, 0) = 1;
  TdlgMaskTool::MergeMaskfromMemory();
  EXPECT_TRUE(mask(0, 0) && mask(1, 0) && mask(2, 1));
  TdlgMaskTool::GetMaskfromMemory();
  EXPECT_FALSE(mask(1, 0));

  const std::string name = home / "27.12.2026", path = name + ".MASKX";
  const ScriptedUser choosing({name, path, "No", path, "Yes"});
  TdlgMaskTool::SaveMask(TdlgMaskTool::InMemory);
  FreshMap(2, 4);
  auto& other = GlobalMap->Speciallayer.Mask;
  other(1, 1) = other(1, 3) = 1;
  TdlgMaskTool::LoadMask(TdlgMaskTool::InMap);
  EXPECT_FALSE(other(0, 0));
  TdlgMaskTool::LoadMask(TdlgMaskTool::InMap);
  EXPECT_THAT((std::array{other(0, 0), other(1, 1), other(1, 3)}), ElementsAre(1, 0, 1));
  EXPECT_EQ(mainWindow.Statuses.back(), "Mask loaded from file.");
}

TEST_F(Masks, AFileWithoutFlagsChangesNothing) {
  const std::string path = home / "m.MASKX";
  const ScriptedUser choosing({path, path});
  TdlgMaskTool::SaveMask(TdlgMaskTool::InMap);
  home.Write("m.MASKX", ReplaceAll(home.Read("m.MASKX"), "maskflags", "other"));
  GlobalMap->Speciallayer.Mask(0, 0) = 1;
  TdlgMaskTool::LoadMask(TdlgMaskTool::InMap);
  EXPECT_THAT(choosing.Seen.back(), HasSubstr("could not be paresed"));
  EXPECT_TRUE(GlobalMap->Speciallayer.Mask(0, 0));
}

using Normalizing = Tools;

TEST_F(Normalizing, KeepsMissingCellsAndRefusesUselessReferences) {
  using N = Normalization;
  const Rows start{{2, 4, 8}, {1, -999, 0}};
  const std::pair<N, Rows> cases[] = {{{.x = 1}, {{50, 100, 200}, {25, -999, 0}}},
                                      {{.mode = N::ReferenceRow, .x = 99}, {{100, 100, 100}, {50, -999, 0}}},
                                      {{.mode = N::ReferenceColumn, .kind = N::Difference}, {{0, 2, 6}, {0, -999, -1}}},
                                      {{.mode = N::GivenValue, .x = 200, .y = 99}, {{1, 2, 4}, {0.5, -999, 0}}},
                                      {{.x = 2, .y = 1}, start},
                                      {{.kind = N::Difference, .x = 1, .y = 1}, start},
                                      {{.x = 3}, start}};
  for (const auto& [how, expected] : cases) {
    MapOf(start);
    GlobalMap->Datalayer.Legend.nameDataUnit = "K";
    EXPECT_EQ(NormalizeLayer(how), expected != start);
    EXPECT_EQ(GlobalMap->Datalayer.Legend.nameDataUnit, expected != start && how.kind == N::Percent ? "%" : "K");
    EXPECT_EQ(Shown(), expected);
    EXPECT_EQ(MapChanged, expected != start);
  }
}

TEST_F(Normalizing, TheDialogTurnsRowsButNoGivenValue) {
  MapOf({{2}, {4}});
  InNextDialog([] {}, QDialogButtonBox::Ok);
  EXPECT_TRUE(Tnorm2ddlg::Execute());
  EXPECT_EQ(Shown(), (Rows{{50}, {100}}));

  GlobalMap->Vectorlayer.Data2.Fill(-10);
  GlobalMap->Vectorlayer.Legend.Title = "Wind";
  const auto steps = [] {
    Control<QComboBox>("Cb_layerselect").setCurrentIndex(1);
    Control<QWidget>("rg_mode").findChildren<QRadioButton*>().back()->click();
    Type(Control<QLineEdit>("E_xref"), "3");
    Type(Control<QLineEdit>("E_yref"), "4");
  };
  InNextDialog(steps, QDialogButtonBox::Ok);
  EXPECT_TRUE(Tnorm2ddlg::Execute());
  EXPECT_EQ(Shown(), (Rows{{200}, {200}}));
  EXPECT_EQ(GlobalMap->Datalayer.Legend.Title, "Wind");
}

using Cutting = Tools;

TEST_F(Cutting, CellsKeepAllTheyHave) {
  for (const bool originAtTop : {false, true})
    for (const bool animated : {false, true}) {
      Rows rows(6, std::vector<float>(5));
      for (int j = 0; j < 6; ++j)
        for (int i = 0; i < 5; ++i) rows[j][i] = 10 * j + i;
      rows[3][3] = -999;
      MapOf(rows);
      TMapLayout& layout = GlobalMap->Maplayout;
      layout.OriginAtTop = originAtTop;
      layout.xspacing = {1, 2, 3, 4, 5, 0};
      layout.yspacing = {10, 20, 30, 40, 50, 70, 0};
      layout.xlabels[4] = "east";
      GlobalMap->Speciallayer.Mask(4, 4) = 1;
      GlobalMap->Datalayer.HelperData2.Data(3, 3) = 5;
      layout.PlotArea = {9, 4, 2, 3};
      if (animated)
        TdlgCut2window::DoCutMapAnimation();
      else
        TdlgCut2window::DoCutMap(layout.PlotArea);

      EXPECT_EQ(Shown(), (Rows{{32, -999, 34}, {42, 43, 44}}));
      EXPECT_EQ(layout.XAxisStyle.Origin, 3);
      EXPECT_EQ(layout.YAxisStyle.Origin, originAtTop ? 60 : 70);
      EXPECT_EQ(layout.yspacing[1], 50);
      EXPECT_EQ(layout.xlabels[2], "east");
      EXPECT_TRUE(GlobalMap->Speciallayer.Mask(2, 1));
      EXPECT_EQ(GlobalMap->Datalayer.HelperData2.Data(1, 0), 5);
      EXPECT_EQ(layout.PlotArea, (TMapRect{0, 0, 2, 1}));
      EXPECT_TRUE(MapChanged);
    }
}

TEST_F(Cutting, TheExplorerStillFindsTheCellsWhateverTheOriginSays) {
  Load(ResultPair().Write(home.Path()));
  navigator.variables.data = 1;
  for (const bool reopened : {false, true})
    for (const CutPlane plane : {PlaneXY, PlaneYZ}) {
      Cut(plane, 1);
      if (reopened) ExtractConnection.Cells = {};
      TdlgCut2window::DoCutMap({1, 0, 1, 0});
      Exploration exploration;
      ASSERT_TRUE(exploration.Open({}));
      EXPECT_EQ(exploration.dataSheet.VariableSeries[0].DataRecord[0].Value, Shown()[0][0]);

      GlobalMap->Maplayout.XAxisStyle.Origin = GlobalMap->Maplayout.YAxisStyle.Origin = 0;
      if (reopened)
        EXPECT_THROW(exploration.Open({}), std::runtime_error);
      else
        EXPECT_TRUE(exploration.Open({}));
      EXPECT_EQ(exploration.dataSheet.VariableSeries[0].DataRecord[0].Value, Shown()[0][0]);
    }
}

TEST_F(Cutting, OnlyWhenTheUserAgrees) {
  MapOf({{1, 2}});
  GlobalMap->Maplayout.PlotArea = {1, 0, 1, 0};
  InNextDialog([] { EXPECT_EQ(Control<QLabel>("l_window").text(), "[1,0] - [1,0]"); }, QDialogButtonBox::Cancel);
  EXPECT_FALSE(TdlgCut2window::execute());
  EXPECT_EQ(MapGridsX, 2);
  InNextDialog([] {}, QDialogButtonBox::Ok);
  EXPECT_TRUE(TdlgCut2window::execute());
  EXPECT_EQ(Shown(), (Rows{{2}}));
}

using Calculator = Tools;

TEST_F(Calculator, LeavesMissingCellsMissing) {
  const std::pair<LayerCalculation, std::vector<float>> cases[] = {
      {{0, "0,5", '+', "[Datalayer]"}, {8.5, -999, 6.5}},
      {{0, "[Datalayer]", '/', "[Datalayer_Helper2]"}, {4, -999, 6}},
      {{0, "[Datalayer_Helper2]", '*', "[Datalayer]"}, {16, -999, 0}},
      {{0, "[Datalayer_Helper2]", '-', "-999"}, {1001, 1002, 999}},
      {{0, "[Datalayer_Helper2]", ' ', "[Datalayer]"}, {2, 3, 0}}};
  for (const auto& [calculation, expected] : cases) {
    MapOf({{8, -999, 6}});
    SetRows(GlobalMap->Datalayer.HelperData2.Data, {{2, 3, 0}});
    CalculateBetweenLayers(calculation);
    EXPECT_EQ(Shown()[0], expected) << calculation.operation;
    EXPECT_TRUE(MapChanged);
  }
  EXPECT_THROW(CalculateBetweenLayers({0, "[Data3D]"}), std::runtime_error);
}

TEST_F(Calculator, SubtractsASavedMapFromAnother) {
  const std::string noon = home / "noon.VSMX", section = home / "section.VSMX", evening = home / "evening.VSMX";
  for (const bool is3D : {false, true}) {
    const std::string data = is3D ? "[Data3D]" : "[Datalayer]", memory = is3D ? "[Temp Memory3D]" : "[Temp Memory]";
    const int toMemory = is3D ? 3 : 6;
    const auto save = [&](const std::string& file, int columns, const std::string& value) {
      FreshMap(columns, 2);
      MapGridsZ = 2;
      if (is3D) GlobalMap->SetDefault3Dmap(columns, 2, 2, 1, 1, 1);
      CalculateBetweenLayers({0, value});
      ASSERT_TRUE(SaveMapFile(file, *GlobalMap));
    };
    save(noon, 3, "30");
    save(section, 2, "5");
    save(evening, 4, "22");
    ASSERT_TRUE(LoadMapFile(noon, false, *GlobalMap));
    CalculateBetweenLayers({toMemory, data});
    ASSERT_TRUE(LoadMapFile(section, false, *GlobalMap));
    ASSERT_TRUE(LoadMapFile(evening, false, *GlobalMap));
    CalculateBetweenLayers({toMemory, data, '-', memory});
    CalculateBetweenLayers({0, memory});
    const auto shown = [&](int i) {
      return is3D ? GlobalMap->Datalayer3D.Data(i, 1, 1) : GlobalMap->Datalayer.Data(i, 1);
    };
    EXPECT_EQ(std::tuple(shown(2), shown(3)), std::tuple(-8, MissingValue))
        << data << ", of which noon has three columns";
  }
}

TEST_F(Calculator, RemembersAWindowAndMissingCellsOfAnotherMap) {
  for (const bool cutAfterwards : {false, true}) {
    MapOf({{1, 30, -995, 31}});
    GlobalMap->Datalayer.Legend.NoDataID = -995;
    if (!cutAfterwards) TdlgCut2window::DoCutMap({1, 0, 3, 0});
    CalculateBetweenLayers({6, "[Datalayer]"});
    GlobalMap->Maplayout.PlotArea = {1, 0, 3, 0};
    if (cutAfterwards) TdlgCut2window::DoCutMapAnimation();
    MapGridsX = 4;
    GlobalMap->SetDefault2DMap(4, 1, 1, 1);
    SetRows(GlobalMap->Datalayer.Data, {{1, 20, 20, 20}});
    GlobalMap->Datalayer.Legend.NoDataID = MissingValue;
    TdlgCut2window::DoCutMap({1, 0, 3, 0});
    CalculateBetweenLayers({0, "[Datalayer]", '-', "[Temp Memory]"});
    EXPECT_EQ(Shown(), (Rows{{-10, MissingValue, -11}}));
  }
}

TEST_F(Calculator, FollowsTheKindOfMap) {
  LayerCalculatorBar bar;
  bar.FillLayerCalcLists();
  EXPECT_EQ(Control<QComboBox>(bar, "cbTargetlayer").count(), 9);
  Load(ResultPair().Write(home.Path()));
  navigator.variables.data = 1;
  navigator.Create3D(false);
  bar.FillLayerCalcLists();
  Control<QComboBox>(bar, "cbTargetlayer").setCurrentText("[Isosurface3D]");
  Control<QComboBox>(bar, "cbSourcelayer").setCurrentText("[Data3D]");
  Control<QComboBox>(bar, "cbOperation").setCurrentText("-");
  Control<QComboBox>(bar, "cbsourcelayer2").setCurrentText("1000");
  Click(bar, "btCalcLayer");
  EXPECT_EQ(GlobalMap->IsoSurfaceLayer3D.Data(2, 1, 3), 213);
}

using Distribution = Tools;

TEST_F(Distribution, FitsItsClassesAroundAllValues) {
  for (const Rows& rows : {Rows{{-20, -10, -999}}, Rows{{0.01, 0.02, -999}}, Rows{{1000, 2000, -999}},
                           Rows{{-0.8, 0, -999}}, Rows{{0, 0, -999}}}) {
    MapOf(rows);
    Histogram histogram;
    histogram.TakeLayer(lcData);
    histogram.CountData();
    const HistogramSet& set = histogram.sets[0];
    EXPECT_EQ(set.minimum, rows[0][0]);
    EXPECT_EQ(set.maximum, rows[0][1]);
    EXPECT_EQ(std::accumulate(set.counts.begin(), set.counts.end(), 0), 2) << rows[0][0];
  }
}

TEST_F(Distribution, CountsAndExportsTwoSets) {
  MapOf({{-1, 0, 3, 4, 9, 11, 5}});
  GlobalMap->Speciallayer.Data(6, 0) = 1;
  GlobalMap->Datalayer.Legend.ignorespecials = true;
  GlobalMap->Datalayer.Legend.Title = "Air T";
  GlobalMap->Datalayer.Legend.nameDataUnit = "°C";
  TfrmHistogram window;
  window.BuildLayerHistogram(lcData);
  Type(Control<QLineEdit>(window, "e_first"), "0");
  Type(Control<QLineEdit>(window, "e_last"), "10");
  Type(Control<QLineEdit>(window, "e_width"), "3");
  Click(window, "btCount");
  const ChartContent& chart = Control<Chart>(window, "Chart").Content();
  EXPECT_THAT(chart.series.at(0).points, ElementsAre(testing::FieldsAre(1.5, 1, ""), testing::FieldsAre(4.5, 2, ""),
                                                     testing::FieldsAre(7.5, 0, "")));
  EXPECT_EQ(chart.left.maximum, 12);
  EXPECT_THAT(TextOf(window, "l_set1"), HasSubstr("1 below first, 1 above last"));

  Click(window, "btCopyTo2");
  const ScriptedUser exporting({home / "h.txt"});
  Click(window, "btExport");
  const auto lines = ReadTextLines(home / "h.txt").value();
  EXPECT_EQ(lines[0],
            "#Class_Range(°C) Class_Center(°C)  Air_T(%) Air_T(N)  Air_T(%) Air_T(N)  Delta1-2(%) Delta1-2(N) ");
  EXPECT_EQ(lines[2], "3.0000-6.0000 4.5000 33.33 2 33.33 2 0.00 0.0");
  Histogram unlike;
  unlike.last = 2;
  unlike.sets[1].shown = true;
  for (const float value : {0.5f, 0.6f, 1.5f, 1.6f}) unlike.sets[0].AddData(value);
  unlike.sets[1].AddData(0.5);
  unlike.CountData();
  EXPECT_EQ(unlike.TextLines()[1], "0.0000-1.0000 0.5000 50.00 2 100.00 1 -50.00 1.0");

  Click(window, "btClipboard");
  EXPECT_EQ(QApplication::clipboard()->mimeData()->data("image/x-emf").mid(40, 4), " EMF");
}

using Comfort = Tools;

TEST_F(Comfort, ClassesBeginAtTheirBounds) {
  for (const auto& [value, expected] : {std::pair(18.0, 4), {17.999, 3}, {999, -1}, {-999, 0}})
    EXPECT_EQ(ClassifyPET(value), expected) << value;
}

TEST_F(Comfort, ReportsOpenGroundWithDataAndWritesItsClassesBack) {
  MapOf({{30, 20, -999, 50}});
  GlobalMap->Speciallayer.Data(3, 0) = 1;
  SetRows(GlobalMap->Datalayer.HelperData1.Data, Shown());
  SetRows(GlobalMap->Datalayer.HelperData2.Data, {{20, -999, 20, 50}});
  GlobalMap->Datalayer.HelperData1.Name = "/runs/a.QDT";
  const auto steps = [] {
    const auto report = [] { return Control<QPlainTextEdit>("meResults").toPlainText().toStdString(); };
    Click("btFrondelSingle");
    EXPECT_THAT(report(), HasSubstr("Valid cells: 2\nPET min:   20.000\n"));
    EXPECT_THAT(report(), HasSubstr(":: Warm          Weight: 0.75 Frequency: 50.00%  Points: 37.50\n"));
    Click("btFrondelCompare");
    EXPECT_THAT(report(), HasSubstr("Frequency: 50.00% | 100.00%  Points: 50.00 | 100.00\n"));
    EXPECT_THAT(report(), testing::EndsWith("87.50 | 100.00\n:: Points Difference Scenario-Reference:   12.500"));
    EXPECT_EQ(Control<QLabel>("l_percScenClass4").text(), "100.00%");
    Click("btWriteBackMap");
  };
  InNextDialog(steps, QDialogButtonBox::Ok);
  TfrmFrondel::Execute();
  EXPECT_EQ(Shown(GlobalMap->Speciallayer.Data), (Rows{{26, 24, 19, 1}}));
  EXPECT_TRUE(MapChanged);
  EXPECT_TRUE(ExtractConnection.SpecialsAreClasses) << "and go with the data";
}

}  // namespace
}  // namespace quorvel
