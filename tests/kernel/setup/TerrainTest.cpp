#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "kernel/model/Degrees.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/radiation/SunIncidence.h"
#include "kernel/setup/Terrain.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

class Terrain : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(9, 9, 5, 10);
    TerrainHeight.Fill(5);
    DEMPresent = true;
  }
};

// A column that drops to one neighbour faces it; of equal drops north and south come before east and west, and these
// before the diagonals.
TEST_F(Terrain, SlopeFacesTheLargestDrop) {
  const struct {
    int di, dj, exposition;
    double distance;
  } cases[] = {{0, 1, 0, 10},    {1, 1, 45, 14.14214},    {1, 0, 90, 10},   {1, -1, 135, 14.14214},
               {0, -1, 180, 10}, {-1, -1, 225, 14.14214}, {-1, 0, 270, 10}, {-1, 1, 315, 14.14214}};
  for (const auto& c : cases) {
    TerrainHeight.Fill(5);
    TerrainHeight(5 + c.di, 5 + c.dj) = 4;
    CalcTerrainSlopeAndExposition();
    EXPECT_EQ(SurfaceExposition(5, 5), c.exposition);
    EXPECT_NEAR(std::tan(SurfaceInclination(5, 5) * std::numbers::pi / 180), 1 / c.distance, 1e-6);
  }
  TerrainHeight.Fill(5);
  TerrainHeight(5, 6) = TerrainHeight(6, 5) = TerrainHeight(6, 6) = 4;
  CalcTerrainSlopeAndExposition();
  EXPECT_EQ(SurfaceExposition(5, 5), 0);
  EXPECT_EQ(SurfaceExposition(6, 6), -999);  // a hollow
  EXPECT_EQ(SurfaceInclination(6, 6), 0);
}

TEST_F(Terrain, SunOnTheSlope) {
  SurfaceInclination(5, 5) = 30, SurfaceExposition(5, 5) = 180;
  const auto factorAt = [](double height, double azimuth) {
    CalcSunIncidenceDEM({height, azimuth});
    return LambertFactor(5, 5);
  };
  EXPECT_NEAR(factorAt(30, 180), CosDeg(30), 1e-6);
  EXPECT_NEAR(factorAt(30, 0), 0, 1e-6);
  EXPECT_NEAR(factorAt(-5, 180), 0.42, 0.005);  // the slope still sees the sun
  EXPECT_EQ(factorAt(60, 180), 1);              // rounding must not lift the cosine above 1

  CalcSunIncidenceFlat({-5, 0});
  EXPECT_EQ(DirectSWHorFactor(5, 5), 0);
  CalcSunIncidenceFlat({30, 0});
  EXPECT_NEAR(DirectSWHorFactor(5, 5), 0.5, 1e-6);
  CalcSunIncidenceDEM({30, 0});
  EXPECT_EQ(LambertFactor(2, 2), DirectSWHorFactor(2, 2));
}

}  // namespace
}  // namespace quorvel
