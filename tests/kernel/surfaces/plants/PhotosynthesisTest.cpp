#include <gtest/gtest.h>

#include <cmath>

#include "kernel/numerics/MoistAir.h"
#include "kernel/surfaces/plants/Photosynthesis.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

class Photosynthesis : public testing::TestWithParam<int> {
 protected:
  Photosynthesis() { EmptyWorld(3, 3, 3, 1); }

  AgsInput Noon() const {
    return {.co2Type = GetParam(), .airTemp = 298, .leafTemp = 298, .humidity = 14, .co2 = 400, .par = 200};
  }
};

// A leaf opens in the light and closes when light, water or humidity run short.
TEST_P(Photosynthesis, OpensAndCloses) {
  const AgsLeaf noon = CalcAgsLeaf(Noon());
  EXPECT_GT(noon.assimilation, 0.1);
  EXPECT_GT(noon.conductance, 1);
  EXPECT_LT(noon.conductance, 20);

  AgsInput dark = Noon(), thirsty = Noon(), dryAir = Noon(), richAir = Noon();
  dark.par = 0, thirsty.waterStress = 0.05, dryAir.humidity = 4, richAir.co2 = 800;
  EXPECT_LT(CalcAgsLeaf(dark).assimilation, 0);  // respiration
  EXPECT_NEAR(CalcAgsLeaf(dark).conductance, 0.25, 1e-9);
  EXPECT_LT(CalcAgsLeaf(thirsty).conductance, noon.conductance / 3);
  EXPECT_LT(CalcAgsLeaf(dryAir).conductance, noon.conductance);
  EXPECT_GT(CalcAgsLeaf(richAir).assimilation, noon.assimilation);
  EXPECT_LT(CalcAgsLeaf(richAir).conductance, noon.conductance);
}

// Beyond a deficit of 45 g/kg drier air changes nothing, and the leaf stays just open.
TEST_P(Photosynthesis, LargestHumidityDeficit) {
  AgsInput hot = Noon();
  hot.leafTemp = 318;
  hot.humidity = CalcQSat(318) - 45;
  const AgsLeaf atLimit = CalcAgsLeaf(hot);
  hot.humidity -= 5;
  EXPECT_NEAR(CalcAgsLeaf(hot).conductance, atLimit.conductance, 0.01);
  EXPECT_TRUE(std::isfinite(atLimit.conductance));
}

// Hot, humid air over a leaf that is still cool: no more open than in air that is just saturated.
TEST_P(Photosynthesis, NoNegativeHumidityDeficit) {
  AgsInput cool = Noon();
  cool.airTemp = 310, cool.leafTemp = 293, cool.humidity = CalcQSat(293);
  const double saturated = CalcAgsLeaf(cool).conductance;
  for (cool.humidity = 16; cool.humidity < 40; ++cool.humidity)
    EXPECT_NEAR(CalcAgsLeaf(cool).conductance, saturated, 0.03 * saturated) << cool.humidity;
}

INSTANTIATE_TEST_SUITE_P(C3AndC4, Photosynthesis, testing::Values(0, 1));

TEST(CO2Conversion, MilligramsPerCubicMetreAndPpm) {
  EXPECT_NEAR(CO2ConversionFactor(293.15, 0), 1.8328, 1e-4);
  EXPECT_EQ(CO2ConversionFactor(250, 5), CO2ConversionFactor(273.13, 5));
}

}  // namespace
}  // namespace quorvel
