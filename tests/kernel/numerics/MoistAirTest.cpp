#include <gtest/gtest.h>

#include "kernel/numerics/MoistAir.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

TEST(MoistAir, Saturation) {
  EXPECT_NEAR(CalcQSat(293.15), 14.09, 0.01);
  EXPECT_NEAR(CalcQSat(273.15), 3.685, 0.001);
  EXPECT_EQ(CalcQSat(250), CalcQSat(260));
  EXPECT_NEAR(CalcESat(260), 2.2288, 1e-4);
  EXPECT_EQ(CalcESat(259.99), 0.5);
  EXPECT_DOUBLE_EQ(CalcESat(273.15), 6.112);
  EXPECT_NEAR(QToVapourPressure(10), 16.574, 1e-3);
  EXPECT_DOUBLE_EQ(CalcLatentHeat(273.13), 2501000);
  EXPECT_NEAR(CalcVapourDiffusivity(292.99), 2.495e-5, 1e-12);
}

TEST(MoistAir, WetBulbTemperature) {
  EXPECT_EQ(CalcTdew(14, 293.15), 293.15);  // nearly saturated
  EXPECT_NEAR(CalcTdew(7, 293.15), 286.86, 0.01);
}

// Below 260 K the saturation pressure jumps, so a search around it never settles: it ends with a message.
TEST(MoistAir, WetBulbTemperatureWithoutSolutionEnds) {
  EXPECT_EQ(LogOf([] { EXPECT_NEAR(CalcTdew(0.3, 262), 262, 5); }),
            "?? Could not find correct Tdew, canceled after 2000 steps ??\n");
}

}  // namespace
}  // namespace quorvel
