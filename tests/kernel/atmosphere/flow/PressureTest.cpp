#include <gtest/gtest.h>

#include <cmath>

#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

void NoObstacle() {}
void Building() { AddBuilding({20, 24, 20, 24}, 5); }
void ThinWall() {  // between two cells of air
  for (int j = 18; j <= 26; ++j)
    for (int k = 1; k <= 5; ++k) FaceOpenX(20, j, k) = 0;
}

void PredictTheSame() {
  for (int i = 1; i <= NX + 1; ++i)
    for (int j = 1; j <= NY + 1; ++j)
      for (int k = 1; k <= NZ + 1; ++k)
        UWind(i, j, k) = UFace(i, j, k), VWind(i, j, k) = VFace(i, j, k), WWind(i, j, k) = WFace(i, j, k);
}

// A predicted wind of 3 m/s along x that knows of an obstacle only on its faces.
void PredictWind(void (*addObstacle)()) {
  EmptyWorld(44, 44, 24, 2);
  CPUSettings.UseMultiCore = false;
  addObstacle();
  CalcSORCoefficients();
  SorTolerance = 1e-5;
  SetUniformWindProfile1D(3, 0);
  InitWindField3D();
  PredictTheSame();
}

TEST(Pressure, TakesTheDivergenceOff) {
  for (const auto obstacle : {Building, ThinWall}) {
    PredictWind(obstacle);
    SorTolerance = 1e-4;
    CalcPressureCorrection(0.1);
    EXPECT_LT(SorIterations, SorMaxIterations);
    EXPECT_LT(MaxDivergence, 1e-4);
    EXPECT_EQ(FindMaxDivergence().value, MaxDivergence);
    EXPECT_GT(MaxChangeU, 0.5);
    EXPECT_EQ(UFace(20, 22, 2), 0);
    EXPECT_GT(PressurePert(19, 22, 2), 1);                               // pressure before the obstacle,
    EXPECT_LT(PressurePert(obstacle == Building ? 25 : 20, 22, 2), -1);  // suction behind it
  }
}

// On a wide, low area the open top decides how far a sweep may overshoot.
TEST(Pressure, ConvergesOnAWideArea) {
  EmptyWorld(200, 200, 12, 2);
  for (int i = 10; i < 190; i += 15)
    for (int j = 10; j < 190; j += 15) AddBuilding({i, i + 6, j, j + 6}, 4);
  CalcSORCoefficients();
  SetUniformWindProfile1D(3, 0);
  InitWindField3D();
  PredictTheSame();
  SorTolerance = 1e-4;
  CalcPressureCorrection(0.1);
  EXPECT_LT(SorIterations, SorMaxIterations);
  EXPECT_LT(MaxDivergence, 1e-4);
}

// The reciprocal of 3 m is rounded in the grid; the flow must not keep that as a divergence.
TEST(Pressure, CellSizesWithoutAShortReciprocal) {
  PredictWind([] {
    Building();
    std::fill(DX.begin(), DX.end(), 3), std::fill(RDX.begin(), RDX.end(), 0.333333);
  });
  for (int n = 0; n < 6; ++n) {
    SorTolerance = 1e-7;
    CalcPressureCorrection(0.1);
    PredictTheSame();
  }
  EXPECT_LT(MaxDivergence, 1e-7);
}

TEST(Pressure, LeavesAWindWithoutDivergence) {
  PredictWind(NoObstacle);
  CalcPressureCorrection(0.1);
  EXPECT_EQ(SorIterations, 1);
  EXPECT_EQ(UFace(10, 10, 10), 3);
  EXPECT_EQ(MaxChangeU, 0);
}

// More leaves than comes in, also through the low faces of split levels.
TEST(Pressure, SlowsTheOutflowAlikeAtAllHeights) {
  PredictWind([] { std::fill_n(DZ.begin() + 1, 5, 0.4), std::fill_n(RDZ.begin() + 1, 5, 2.5); });
  for (int j = 1; j <= NY; ++j)
    for (int k = 1; k <= NZ; ++k) UWind(NX, j, k) = 4;
  CalcPressureCorrection(0.1);
  for (const int k : {1, 5, 6, 20}) EXPECT_NEAR(UFace(NX, 22, k), 3, 0.01) << k;
}

// Too little leaves. The missing air goes out where the wind does, and not through a face that a gust has turned where
// it comes in.
TEST(Pressure, NothingMoreLeavesAtTheInflow) {
  for (const auto& [u, v] : {std::pair{3, 0}, {-3, 0}, {0, 3}, {0, -3}}) {
    PredictWind(NoObstacle);
    SetUniformWindProfile1D(u, v);
    InitWindField3D();
    PredictTheSame();
    const int wind = u + v, first = wind > 0 ? 2 : NX, last = wind > 0 ? NX : 2;
    const auto at = [alongX = u != 0](Field3<double>& ofX, Field3<double>& ofY, int border, int across, int k) {
      return alongX ? &ofX(border, across, k) : &ofY(across, border, k);
    };
    *at(UWind, VWind, first, 22, 5) = -0.1 * wind;
    for (int n = 1; n <= NX; ++n)
      for (int k = 1; k <= NZ; ++k) *at(UWind, VWind, last, n, k) = 0.5 * wind;
    CalcPressureCorrection(0.1);
    EXPECT_NEAR(*at(UFace, VFace, first, 22, 5), -0.1 * wind, 1e-9) << u << " " << v;
    EXPECT_NEAR(*at(UFace, VFace, last, 22, 20), wind, 0.02) << u << " " << v;
  }
}

TEST(Pressure, SweepLimitRaisesTheTolerance) {
  const struct { double before, after; } cases[] = {{1e-13, 1.25e-13}, {0.0009, 0.0009}};
  for (const auto& [before, after] : cases) {
    PredictWind(Building);
    SorTolerance = before;
    CalcPressureCorrection(0.1);
    EXPECT_DOUBLE_EQ(SorTolerance, after);
    EXPECT_EQ(SorIterations == SorMaxIterations + 1, before != after);
  }
}

TEST(Pressure, BrokenWindEndsAtOnce) {
  PredictWind(Building);
  VWind(10, 10, 10) = std::nan("");
  CalcPressureCorrection(0.1);
  EXPECT_EQ(SorIterations, 1);
  EXPECT_TRUE(std::isinf(MaxDivergence));
  EXPECT_TRUE(std::isinf(MaxChangeV));
}

}  // namespace
}  // namespace quorvel
