#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <vector>

#include "kernel/atmosphere/flow/Deformation.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/atmosphere/heat/Humidity.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/setup/Gridding.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Air of 293 K and 7 g/kg in every cell, in the column and at the ground.
void UniformAir() {
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 293, Q1D[k] = 7, Kh1D[k] = 1;
  IndoorTemp = SoilTempUpper = 293;
  InitTemperature3D();
  CopyQ1DTo3D();
  SetExchange(1 / KhPerKm);
}

template <class Value>
double SumOverAir(const Value& value) {
  double sum = 0;
  for (int i = 2; i < NX; ++i)
    for (int j = 2; j < NY; ++j)
      for (int k = 1; k < NZ; ++k) sum += AirCell(i, j, k) * value(i, j, k);
  return sum;
}

// Whatever the wind does, air without differences and without sources stays as it is.
TEST(HeatAndVapour, UniformAirStaysUniform) {
  EmptyWorld(12, 12, 10, 2);
  AddBuilding({5, 7, 4, 8}, 3);
  AddBrickWalls();
  UniformAir();
  SetWind([](double x, double y, double z) {
    return Wind{2 + 0.3 * std::sin(x), 0.5 * std::cos(x + y / 4), 0.1 * std::sin(z)};
  });
  for (int i = 1; i <= NX + 1; ++i)
    for (int j = 1; j <= NY + 1; ++j)
      for (int k = 1; k <= NZ + 1; ++k) {
        UFace(i, j, k) *= FaceOpenX(i, j, k), VFace(i, j, k) *= FaceOpenY(i, j, k);
        WFace(i, j, k) *= FaceOpenZ(i, j, k) && k > 1;
      }
  SetInflowOutflowBorders(3, 1);
  for (int step = 0; step < 20; ++step) UpdateTemperature(0.5), UpdateHumidity(0.5);
  EXPECT_NEAR(SumOverAir([](int i, int j, int k) { return std::abs(PotTemp(i, j, k) - 293); }), 0, 1e-6);
  EXPECT_NEAR(SumOverAir([](int i, int j, int k) { return std::abs(SpecHumField(i, j, k) - 7); }), 0, 1e-7);
  EXPECT_LT(MaxDeltaT, 1e-9);
}

// A closed room: heat and vapour spread, and their sum changes only by what its warm, wet wall and floor give off.
TEST(HeatAndVapour, OfAClosedRoomAreConserved) {
  EmptyWorld(12, 12, 10, 2);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        if (i < 4 || i > 9 || j < 4 || j > 9 || k > 6) SetBuildingCell(i, j, k);
  CalcCellFaceDistances();
  AddBrickWalls();
  UniformAir();
  LBCTypeTQ = 1;
  for (int k = 0; k <= NZ1D; ++k) Q1D[k] = 0;  // dry air has no long-wave heating
  SpecHumField.Fill(0);
  PotTemp(6, 6, 3) = 300;
  PotTemp(6, 6, 0) = 296, SpecHumField(6, 6, 0) = 4;  // a warm, wet spot on the floor
  TBuildingWall& wall = WallElements[WallElementIndexX(4, 5, 2)];
  wall.T_WallSystem = 303, wall.Kh_WallSystem = 0.2, wall.q_FluxWall = 0.05;

  const double heat = SumOverAir(PotTemp), vapour = SumOverAir(SpecHumField), dt = 0.5;
  UpdateTemperature(dt), UpdateHumidity(dt);
  EXPECT_NEAR(SumOverAir(PotTemp) - heat, dt * (0.2 * 10 / (1 * 2) + 3.0 / (1 * 2)), 1e-6);
  EXPECT_NEAR(SumOverAir(SpecHumField) - vapour, dt * (0.05 + 4.0 / (1 * 2)), 3e-7);
  EXPECT_LT(PotTemp(6, 6, 3), 299.9);
  EXPECT_GT(PotTemp(4, 5, 2), 293.1);
  EXPECT_GT(SpecHumField(6, 6, 1), 0.5);
}

// The air on each side of a single wall sees the element there: leaves in the sun are warmer than those behind it.
TEST(HeatAndVapour, SingleWallBetweenTwoCells) {
  EmptyWorld(8, 8, 8, 2);
  SingleWallX(5, 4, 2) = 1, WallDBIndexX(5, 4, 2) = 0, HasSingleWalls = true;
  AddBrickWalls();
  UniformAir();
  for (TBuildingWall& wall : WallElements) {
    wall.T_WallSystem = wall.ViewDir == ViewEast ? 303 : 297, wall.Kh_WallSystem = 0.2;
    wall.q_FluxWall = wall.ViewDir == ViewEast ? 0.05 : 0.01;
  }
  UpdateTemperature(1e-3), UpdateHumidity(1e-3);
  EXPECT_NEAR((PotTemp(5, 4, 2) - 293) / 1e-3, 0.2 * 10 / (2 * 2), 1e-3);
  EXPECT_NEAR((PotTemp(4, 4, 2) - 293) / 1e-3, 0.2 * 4 / (2 * 2), 1e-3);
  EXPECT_NEAR((SpecHumField(5, 4, 2) - 7) / 1e-3, 0.05, 1e-3);
  EXPECT_NEAR((SpecHumField(4, 4, 2) - 7) / 1e-3, 0.01, 1e-3);
  EXPECT_NEAR(PotTemp(6, 4, 2), 293, 1e-6);
}

// Plants heat the air, droplets cool it; with spray the air takes vapour up to its saturation only.
TEST(HeatAndVapour, SourcesAndSaturation) {
  EmptyWorld(8, 8, 8, 2);
  SprayActive = true;
  for (auto* field : {&SprayCooling, &SprayEvaporation}) field->Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  UniformAir();
  AddTree({4, 4, 4, 4}, 4, 4, 1);
  LeafHeatFlux(4, 4, 4) = 0.3, SprayCooling(4, 4, 4) = -0.1;
  LeafVapourFlux(4, 4, 4) = 0.05, SprayEvaporation(4, 4, 4) = -0.129;
  SprayEvaporation(6, 6, 6) = -1000;
  UpdateTemperature(1e-3), UpdateHumidity(1e-3);
  EXPECT_NEAR((PotTemp(4, 4, 4) - 293) / 1e-3, 0.2, 1e-3);
  EXPECT_NEAR((SpecHumField(4, 4, 4) - 7) / 1e-3, 0.15, 1e-3);
  for (int step = 0; step < 100; ++step) UpdateHumidity(0.1);
  EXPECT_EQ(SpecHumField(6, 6, 6), CalcQSat(PotTemp(6, 6, 6)));
  SprayActive = false;
}

// Steps of everything in the air, from the same start; the values of all fields in one row.
std::vector<double> AirAfterSomeSteps(int threads) {
  CPUSettings.SetActiveCores(threads);
  EmptyWorld(14, 12, 10, 2);
  AddBuilding({5, 7, 4, 8}, 3);
  AddTree({9, 10, 5, 6}, 2, 3, 1);
  AddBrickWalls();
  SetWind([](double x, double y, double z) { return Wind{2 + 0.3 * std::sin(x), 0.5 * std::cos(y), 0.1 * z}; });
  UniformAir();
  for (int k = 0; k <= NZ1D; ++k) TKE1D[k] = 0.3, Eps1D[k] = 0.01, Km1D[k] = 1, U1D[k] = 2, V1D[k] = 1;
  InitTurbulence3D();
  CalcDeformation(), CalcReferenceTProfile();
  for (int i = 1; i <= NX; ++i) PotTemp(i, 5, 0) = 293 + i, SpecHumField(i, 6, 0) = i;
  for (int step = 0; step < 3; ++step)
    UpdateTurbulence(0.5), UpdateExchange3D(), UpdateTemperature(0.5), UpdateHumidity(0.5);
  std::vector<double> values{TSurfRef, QSurfMean, MaxDeltaKm, MaxDeltaE, TRefProfile[3]};
  for (const auto* field : {&PotTemp, &SpecHumField, &TKEField, &DissipationField, &KmVert})
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j) values.insert(values.end(), field->Column(i, j), field->Column(i, j) + NZ + 1);
  return values;
}

TEST(HeatAndVapour, SameBitsForAnyNumberOfThreads) {
  const int cores = CPUSettings.NrCoresActive;
  EXPECT_EQ(AirAfterSomeSteps(1), AirAfterSomeSteps(3));
  CPUSettings.SetActiveCores(cores);
}

// Areas that are all border, or one level high, take every step of the air too.
TEST(HeatAndVapour, SmallestAreas) {
  for (const auto& [nx, ny, nz] : {std::array{2, 2, 1}, {3, 2, 2}, {2, 3, 1}, {3, 3, 1}, {3, 3, 2}})
    for (const bool compatible : {false, true}) {
      EmptyWorld(nx, ny, nz, 2);
      SORCompatibilityMode = compatible, QuietMode = true;
      SetUniformWindProfile1D(3, 1);
      UniformAir();
      for (int k = 0; k <= NZ1D; ++k) TKE1D[k] = 0.3, Eps1D[k] = 0.01, Km1D[k] = 1;
      InitTurbulence3D(), CalcReferenceTProfile();
      CalcSORCoefficients();
      InitWindField3D(), InitFlow3D();
      UpdateFlow(1), UpdateTurbulence(1), UpdateExchange3D(), UpdateTemperature(1), UpdateHumidity(1);
      EXPECT_TRUE(std::isfinite(MaxDivergence));
      for (int k = 1; k <= NZ; ++k) {
        EXPECT_NEAR(PotTemp(2, 2, k), 293, 0.01);
        EXPECT_NEAR(SpecHumField(2, 2, k), 7, 0.01);
        EXPECT_TRUE(std::isfinite(UFace(2, 2, k) + TKEField(2, 2, k) + DissipationField(2, 2, k)));
      }
    }
}

}  // namespace
}  // namespace quorvel
