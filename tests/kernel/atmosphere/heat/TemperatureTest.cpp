#include <gtest/gtest.h>

#include <cmath>
#include <utility>

#include "common/system/DateTime.h"
#include "kernel/atmosphere/heat/LongwaveHeating.h"
#include "kernel/atmosphere/heat/SurfaceMean.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/model/Clock.h"
#include "kernel/model/DailyCycle.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

TEST(Temperature, DailyCycle) {
  EmptyWorld(4, 4, 4, 2);
  std::array<float, 24> hourly{};
  hourly[0] = 10, hourly[22] = 30, hourly[23] = 20;
  ModelDateTime = MakeDateTime(2018, 6, 21, 23, 30);
  EXPECT_DOUBLE_EQ(InterpolateDailyCycle(hourly), 15);
  ModelDateTime = MakeDateTime(2018, 6, 21, 22, 0);
  EXPECT_DOUBLE_EQ(InterpolateDailyCycle(hourly), 30);
}

// A wall starts with the temperature behind it, a single one with that of its air; a missing element is reported with
// the cell in front of it.
TEST(Temperature, StartOfFieldAndWalls) {
  EmptyWorld(8, 8, 8, 2);
  AddBuilding({4, 5, 4, 5}, 2);
  SingleWallX(7, 3, 2) = 1, WallDBIndexX(7, 3, 2) = 0, HasSingleWalls = true;
  AddBrickWalls();
  IndoorTemp = 297, SoilTempUpper = 288;
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 290 + k;
  WallElementIndexX(4, 4, 1) = -999;
  EXPECT_EQ(LogOf(InitTemperature3D), "? Undefined wall index where wall is required at 3,4,1 (East wall)\n");
  EXPECT_EQ(PotTemp(3, 3, 2), 292);
  EXPECT_EQ(PotTemp(4, 4, 2), 297);
  EXPECT_EQ(PotTemp(4, 4, 0), 288);
  EXPECT_EQ(WallElements[WallElementIndexZ(4, 4, 3)].T_WallSystem, 297);
  EXPECT_EQ(WallElements[WallElementIndexX(7, 3, 2)].T_WallSystem, 292);
}

TEST(Temperature, ReferenceProfile) {
  EmptyWorld(6, 6, 6, 2);
  AddBuilding({1, 6, 1, 6}, 1);
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 290;
  PotTemp.Fill(295);
  PotTemp(3, 3, 4) = 331;
  CalcReferenceTProfile();
  EXPECT_EQ(TRefProfile[1], 290);  // a level without air
  EXPECT_DOUBLE_EQ(TRefProfile[4], 296);
  LBCTypeTQ = 2;
  CalcReferenceTProfile();
  EXPECT_EQ(TRefProfile[4], 290);
}

// Columns below a building don't count; in calm air there is no inflow border to choose.
TEST(Temperature, MeanOfTheSurface) {
  EmptyWorld(4, 4, 4, 2);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) PotTemp(i, j, 0) = 290 + i;
  AddBuilding({4, 4, 1, 4}, 1);
  EXPECT_DOUBLE_EQ(MeanSurfaceValue(PotTemp, 0), 292);
  AverageInflowOnly = true;
  SetInflowOutflowBorders(3, 0);
  EXPECT_DOUBLE_EQ(MeanSurfaceValue(PotTemp, 0), 291);
  SetInflowOutflowBorders(0, 0);
  EXPECT_DOUBLE_EQ(MeanSurfaceValue(PotTemp, 0), 292);
  AddBuilding({1, 4, 1, 4}, 1);
  EXPECT_EQ(MeanSurfaceValue(PotTemp, 285), 285);
}

// Eight levels of 2 m with 10 g/kg below dry air. The vapour paths are all so long that the emissivity is
// 0.121·log10(path) + 0.491.
TEST(Temperature, LongwaveHeating) {
  EmptyWorld(4, 4, 8, 2);
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 280, Q1D[k] = 0;
  PotTemp.Fill(290), SpecHumField.Fill(10);
  PotTemp(2, 2, 0) = 300;
  CalcLwCooling();
  const auto emissivity = [](int levels) { return 0.121 * std::log10(1e-4 * 1.29 * 10 * 2 * levels) + 0.491; };
  const auto T4 = [](double T) { return std::pow(T, 4); };
  const auto heating = [&](double below, double above) {
    return 5.67e-8 / 2 / 1200 * (below * (T4(300) - T4(290)) + above * (T4(280) - T4(290)));
  };
  EXPECT_NEAR(LwDivHeating(2, 2, 3), heating(emissivity(3) - emissivity(2), emissivity(6) - emissivity(5)), 3e-9);
  EXPECT_NEAR(LwDivHeating(2, 2, 1), heating(emissivity(1), emissivity(8) - emissivity(7)), 1e-9);
  AddTerrain({2, 2, 2, 2}, 2);  // holds no vapour
  CalcLwCooling();
  EXPECT_NEAR(LwDivHeating(2, 2, 3), heating(emissivity(1), emissivity(6) - emissivity(5)), 3e-9);

  AddBuilding({2, 2, 2, 2}, 2);
  PotTemp.Fill(280);
  CalcLwCooling();
  EXPECT_EQ(LwDivHeating(2, 2, 2), 0);
  EXPECT_EQ(LwDivHeating(3, 3, 3), 0);  // as warm as ground and sky
}

// The lowest level alone exchanges heat with the ground: its heating shows the emissivity of its vapour.
TEST(Temperature, EmissivityOfVapour) {
  EmptyWorld(4, 4, 4, 2);
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 290, Q1D[k] = 0;
  PotTemp.Fill(290), PotTemp(2, 2, 0) = 300;
  const double heatingOfBlackAir = 5.67e-8 * (std::pow(300, 4) - std::pow(290, 4)) / 2 / 1200;
  const std::pair<double, double> emissivityOfLog10Path[] = {
      {-9, 0},
      {-4.5, 0.133 * std::log10(1 + 12.6 * std::pow(10, -4.5))},
      {-4.001, 0.133 * std::log10(1 + 12.6 * std::pow(10, -4.001))},
      {-3.5, 0.076},
      {-2, 0.249},
      {-1.25, 0.3445},
      {-0.5, 0.4615},
      {0.5, 0.61}};
  for (const auto& [log10Path, emissivity] : emissivityOfLog10Path) {
    SpecHumField(2, 2, 1) = std::pow(10, log10Path) / (1e-4 * 1.29 * 2);
    CalcLwCooling();
    EXPECT_NEAR(LwDivHeating(2, 2, 1) / heatingOfBlackAir, emissivity, 1e-7) << log10Path;
  }
}

// In the column the vapour counts less with the falling pressure.
TEST(Temperature, LongwaveHeatingOfTheColumn) {
  EmptyWorld(4, 4, 8, 2);
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 290, Q1D[k] = 8;
  T1D[0] = 300;
  CalcLwCooling1D();
  const auto emissivity = [](double path) { return 0.121 * std::log10(path) + 0.491; };
  const double first = 1e-4 * 1.29 * 8 * 2 * std::pow(std::exp(-1.0 / 8000), 0.85);
  const double second = 1e-4 * 1.29 * 8 * 2 * std::pow(std::exp(-3.0 / 8000), 0.85);
  const double flux = 5.67e-8 * (std::pow(300, 4) - std::pow(290, 4)) / 2 / 1200;
  EXPECT_NEAR(LwCooling1D[1], flux * emissivity(first), 1e-8);
  EXPECT_NEAR(LwCooling1D[2], flux * (emissivity(first + second) - emissivity(first)), 1e-8);
  EXPECT_EQ(LwCooling1D[NZ1D], 0);
}

// The limits of surface temperatures follow the air: even in the desert a cold store is possible.
TEST(Temperature, LimitsOfSurfaceTemperatures) {
  EmptyWorld(6, 6, 6, 2);
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 323, Kh1D[k] = 1;
  PotTemp.Fill(323), SpecHumField.Fill(7);
  for (int i = 0; i <= NX; ++i)
    for (int j = 0; j <= NY; ++j) PotTemp(i, j, 0) = 330;
  UpdateTemperature(1);
  EXPECT_DOUBLE_EQ(TSurfRef, 330);
  EXPECT_DOUBLE_EQ(SurfTResetValue, T1D[1]);
  EXPECT_LT(SurfTLowerLimit, 243);
}

}  // namespace
}  // namespace quorvel
