#include <gtest/gtest.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/Ruzazedu.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/PollutantWorld.h"

namespace quorvel {
namespace {

TEST(RuzazeduRates, ByMaterialAndLight) {
  const float C = 10 / AirDensity;  // 10 µg/m³
  const struct {
    int species, material;
    double light, sunHeight, RH, rate;
  } cases[] = {
      {SpNO, 1, 500, 50, 50, 0.1757},
      {SpNO, 1, 2000, 50, 20, 0.0042 * 4 * 1.47150 * 2.5 * 10},  // light and humidity at their limits
      {SpNO, 2, 500, 50, 50, 0.00945 * 2.5 * 1.011125 * 10},
      {SpNO, 3, 500, 50, 50, 0.00975 * 6.978 * 10},
      {SpNO, 3, 4, 0, 50, 0},
      {SpNO, 4, 500, 50, 50, 0.04095},
      {SpNO, 5, 500, 50, 50, 0.1815},
      {SpNO, 5, 500, 4, 50, 0},
      {SpNO2, 1, 500, 50, 50, 0},
      {SpNO2, 2, 500, 50, 50, 0.00585 * 0.957 * 0.88 * 10},
      {SpNO2, 2, 0, 0, 50, 0.00145567 * 10},
      {SpNO2, 3, 4, 0, 50, 0.2 * 0.0075 * 10},
      {SpNO2, 4, 250, 50, 50, 0.020475},
      {SpNO2, 5, 500, 50, 50, 0.0375},
      {SpO3, 4, 500, 50, 50, 0},
      {SpO3, 5, 500, 50, 50, 0.0615},
      {SpNO, 6, 500, 50, 50, 0},
  };
  for (const auto& c : cases) {
    SunPosition.height = c.sunHeight;
    const float rate = c.species == SpNO    ? RuzazeduRateNO(c.material, C, c.light, c.RH)
                       : c.species == SpNO2 ? RuzazeduRateNO2(c.material, C, c.light, c.RH)
                                            : RuzazeduRateO3(c.material, C);
    EXPECT_NEAR(rate, c.rate, 1e-3 * c.rate) << c.species << " " << c.material << " " << c.light;
  }
}

// A yard between two houses, before a roof and on a pavement that remove nitrogen oxides.
TEST(Ruzazedu, SurfacesAroundACell) {
  EmptyWorld(8, 8, 8, 2);
  AddBuilding({3, 3, 3, 5}, 2), AddBuilding({4, 4, 3, 3}, 2), AddBuilding({6, 6, 6, 6}, 1);
  DefineGround({Loam(), Asphalt()});
  AddBrickWalls();
  MaterialDB.Data[0].extraID = 33;
  ProfileDB.Data[1].ExtraID = 33;
  LayGround(1, 7, 2);
  MultiplePollutants = RuzazeduActive = true;
  AddSource(SteadySource("0000S1", 1, 1, 0), 4, 4);
  for (const int s : {SpNO, SpO3}) PollutantBoundaryProfile[s].assign(20, 10 / AirDensity);
  StartPollutants();
  CalcRuzazeduSurfaceArea();
  EXPECT_EQ(RuzazeduArea(4, 4, 1), 8);  // in the corner of two walls
  EXPECT_EQ(RuzazeduArea(4, 5, 1), 4);
  EXPECT_EQ(RuzazeduArea(6, 6, 2), 4);  // on the roof
  EXPECT_EQ(RuzazeduArea(7, 2, 1), 4);  // on the pavement
  EXPECT_EQ(RuzazeduArea(5, 5, 1), 0);

  SunPosition.height = 30;
  CalcRuzazeduSinks(5, SpNO);
  EXPECT_NEAR(RuzazeduSink[SpNO](4, 4, 1), 2 * 0.1815, 1e-6);
  EXPECT_NEAR(RuzazeduSink[SpNO](7, 2, 1), 0.1815, 1e-6);
  EXPECT_EQ(RuzazeduSink[SpNO](7, 2, 0), RuzazeduSink[SpNO](7, 2, 1));
  EXPECT_EQ(RuzazeduSink[SpO3](4, 4, 1), 0);
  EXPECT_FALSE(RuzazeduSink[SpUser].IsSized());
}

}  // namespace
}  // namespace quorvel
