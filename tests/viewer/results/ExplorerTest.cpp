#include <filesystem>

#include "common/system/Paths.h"
#include "tests/viewer/results/support/ViewerTest.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ProjectFolders.h"
#include "viewer/results/explorer/MapExplorer.h"
#include "windows/Theme.h"

namespace quorvel {
namespace {

class Explorer : public ViewerTest {
 protected:
  // The explorer's first variable at a cell of the map, picked as the main window does it.
  float ValueAt(int column, int rowFromTop) {
    const TMapLayout& layout = GlobalMap->Maplayout;
    EXPECT_TRUE(exploration.Open({column, layout.OriginAtTop ? rowFromTop : layout.y_grids - 1 - rowFromTop}));
    return exploration.FillDataGrid().At(1, 3).Number().value();
  }
  Exploration exploration;
};

TEST_F(Explorer, ReadsTheCellThatTheMapShows) {
  ResultPair air({"T ()", "Objects ( )"}), soil, other = air;
  air.value = [plain = air.value](int v, int i, int j, int k) {
    return v == 1 ? plain(v, i, j, k) : k < i + 2 * j ? 2 : 0;
  };
  soil.zZeroAtTop = true;
  other.value = [](int, int i, int j, int k) { return i + 3 * j + 6 * k + 0.5f; };
  navigator.options.extract.FollowTerrain = true;
  for (auto [pair, set] : {std::pair(soil, SetA), {air, SetA}, {other, SetB}}) {
    Load(pair.Write(home / (set == SetA ? "a" : "b")), set);
    navigator.SelectSource(set);
    navigator.variables.data = 1;
    for (const bool originAtTop : {false, true})
      for (const CutPlane plane : {PlaneXY, PlaneXZ, PlaneYZ}) {
        navigator.options.originAtTop = originAtTop;
        Cut(plane, 1);
        for (int row = 0; row < MapGridsY; ++row)
          for (int column = 0; column < MapGridsX; ++column)
            ASSERT_EQ(ValueAt(column, row), Shown()[row][column])
                << plane << originAtTop << " " << column << "," << row;
      }
  }
}

TEST_F(Explorer, FindsTheCellsOfAReopenedMapThatWasCutToAWindow) {
  Load(ResultPair().Write(home.Path()));
  Cut(PlaneXZ, 0);
  ExtractConnection.Cells = {};
  TMapLayout& layout = GlobalMap->Maplayout;
  layout.x_grids = layout.y_grids = 1;
  layout.XAxisStyle.Origin = layout.YAxisStyle.Origin = 3;
  EXPECT_EQ(ValueAt(0, 0), 1202);
  layout.XAxisStyle.Origin = 500000;
  EXPECT_THROW(exploration.Open({}), std::runtime_error);
}

TEST_F(Explorer, LeavesOutResultsOfAnotherGrid) {
  ResultPair pair, later;
  later.sizedz.front() = 9;
  later.Write(home.Path(), "01.07.2025", "13.00.00");
  for (const bool reopened : {false, true}) {
    Load(pair.Write(home.Path()));
    Cut(PlaneXY, 2);
    if (reopened) {
      ExtractConnection.CellSizes = {};
      navigator.RestoreLastAction();
    }
    EXPECT_EQ(ValueAt(0, 0), 1012);
    EXPECT_EQ(exploration.dataSheet.nrDataRecords, 1);
    later.Write(home.Path());
    EXPECT_THROW(exploration.Open({}), std::runtime_error);
  }
}

TEST_F(Explorer, NamesAWallOfAResultWithoutASeries) {
  ResultPair walls = FacadePair();
  walls.fileContent = fcFacadeStatic;
  Load(walls.Write(home.Path()));
  navigator.Create3D(false);
  ASSERT_TRUE(exploration.Open({2, 1, 3, 1}));
  EXPECT_EQ(exploration.dataSheet.Name, "Park_AT__2_1_3_y");
  EXPECT_EQ(exploration.ElementType(), "Facade type: y-Wall");
  EXPECT_EQ(exploration.FillDataGrid().At(1, 4).Number(), 2213.25);
}

TEST_F(Explorer, ChartsAndExportsTheChosenRange) {
  ResultPair pair({"T (°C)", "Q (g/kg)"});
  const std::string first = pair.Write(home.Path(), "31.12.2025", "23.30.00");
  std::filesystem::remove(WithExtension(pair.Write(home.Path(), "01.01.2026", "00.00.00"), ".QDT"));
  ResultPair({"T (°C)"}).Write(home.Path(), "01.01.2026", "00.30.00");
  Load(first);
  Cut(PlaneXY, 2);

  TDlgMapExplorer window;
  window.startup(1, 0, 0, 0);
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("Cannot access data file")));
  EXPECT_EQ(Control<QLabel>(window, "L_elementtype").text(), " XY-Cut at k=2");
  const Sheet& table = Control<SheetView>(window, "datavars_grid").Content();
  EXPECT_EQ(table.RowCount(), 2);

  Control<QAction>(window, "mn_SetSeriesMax").trigger();
  ASSERT_EQ(table.RowCount(), 4);
  EXPECT_EQ(table.At(2, 3).Number(), -999) << "no data file";
  EXPECT_EQ(table.At(3, 4).Number(), -999) << "fewer variables";

  Control<QListWidget>(window, "clVariables").item(0)->setCheckState(Qt::Checked);
  Click(window, "btRightAxis");
  Click(window, "btShowSelectedVar");
  const ChartContent& chart = Control<Chart>(window, "Chart").Content();
  ASSERT_EQ(chart.series.size(), 1u);
  EXPECT_EQ(chart.right.title, "°C");
  EXPECT_THAT(chart.series[0].points,
              ElementsAre(testing::FieldsAre(0, 1102, "23.30.00"), testing::FieldsAre(60, 1102, "00.30.00")));

  const ScriptedUser exporting({home / "course.csv"});
  Click(window, "btExport");
  const auto lines = ReadTextLines(home / "course.csv").value();
  EXPECT_EQ(lines.size(), 4u);
  EXPECT_EQ(lines[1], "31.12.2025,23.30.00,1102");
}

TEST_F(Explorer, EveryLineShowsOnWhiteAndOnBlack) {
  PalettesDir = ShippedData("sys.colors/palettes");
  const Exploration shipped;
  for (int variable = 0; variable < 60; ++variable) {
    EXPECT_NEAR(qGray(ToQColor(shipped.ColourOf(variable)).rgb()), 128, 70) << variable;
    EXPECT_NE(shipped.ColourOf(variable), shipped.ColourOf(variable + 1));
  }
}

TEST_F(Explorer, StaysClosedWithoutReadableFiles) {
  TDlgMapExplorer window;
  window.startup(0, 0, 0, 0);
  const std::string header = ResultPair().Write(home.Path());
  Load(header);
  Cut(PlaneXY, 0);
  WriteFileBytes(header, "damaged");
  window.startup(0, 0, 0, 0);
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("valid Live! connection"), HasSubstr("Could not open")));
  EXPECT_EQ(mainWindow.Mode, wmIdle);
  EXPECT_TRUE(std::ranges::none_of(QApplication::topLevelWidgets(), &QWidget::isVisible));
}

}  // namespace
}  // namespace quorvel
