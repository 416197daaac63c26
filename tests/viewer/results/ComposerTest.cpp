#include <numeric>

#include "tests/viewer/results/support/ViewerTest.h"
#include "tests/windows/support/Controls.h"
#include "viewer/results/composer/MapComposer.h"

namespace quorvel {
namespace {

class Composer : public ViewerTest {
 protected:
  Composer() { FreshMap(4, 3, 2); }

  // 2 x 2 x 2 cells of 2 m; the first variable counts from the start.
  std::string Pool(const std::string& stamp, float start) {
    std::vector<float> values(16);
    std::iota(values.begin(), values.end(), start);
    WriteFloats(home / ("Old_" + stamp + ".QDT"), values);
    return home.Write("Old_" + stamp + ".QDI",
                      "F_3D+1\nOld run\n2\n2\n2\n2\nWind Speed (m/s)\nFlow u\n\n2\n2\n2\n2\n2\n2\n");
  }
};

TEST_F(Composer, WritesPoolsSideBySideAndStepsThroughTheirTimes) {
  Pool("06.00.00_02.07.2010", 101);
  Pool("xx.00.00_01.07.2010", 201);
  PoolComposer composer;
  composer.ii = 4, composer.jj = 3, composer.kk = 2;
  composer.originAtTop = true;
  composer.OpenPool(Pool("12.00.00_01.07.2010", 1));
  composer.assigned[PoolComposer::Data] = 1;
  composer.Create2D();
  EXPECT_EQ(GlobalMap->Datalayer.Legend.Title, "Wind Speed ");
  EXPECT_EQ(GlobalMap->Vectorlayer.Legend.nameDataUnit, "[??]");

  composer.insertX = 2, composer.insertY = 1;
  for (const int step : {-1, 1, 1}) composer.Step(step);
  EXPECT_EQ(Shown(), (Rows{{0, 0, 103, 104}, {3, 4, 101, 102}, {1, 2, 0, 0}}));
  EXPECT_EQ(mainWindow.Count("DisplayNewlyLoadedMap false"), 2) << "steps beyond the ends do nothing";

  composer.Create3D();
  EXPECT_EQ(GlobalMap->Datalayer3D.Data(3, 2, 1), 108);
  EXPECT_THAT(user.Seen, IsEmpty());
}

TEST_F(Composer, StaysInsideTheArraysOfTheMap) {
  TMapComposer window;
  EXPECT_FALSE(Control<QToolButton>(window, "bt_create2D").isEnabled());
  const ScriptedUser choosing({Pool("12.00.00_01.07.2010", 1)});
  Click(window, "selectpool");
  Control<QListWidget>(window, "varlistbox").setCurrentRow(1);
  Click(window, "bt_put2Data");
  Click(window, "bt_create2D");
  EXPECT_THAT(choosing.Seen.back(), HasSubstr("only grids up to 4 x 3"));

  Control<QSpinBox>(window, "e_cutx").setValue(296);
  Control<QSpinBox>(window, "E_cuty").setValue(297);
  Click(window, "bt_create2D");
  EXPECT_EQ(GlobalMap->Datalayer.Legend.nameDataUnit, "m/s");
  EXPECT_EQ(GlobalMap->Maplayout.yspacing.size(), 4u);
}

}  // namespace
}  // namespace quorvel
