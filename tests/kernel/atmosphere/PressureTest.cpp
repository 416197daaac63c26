#include <gtest/gtest.h>

#include <cmath>

#include "kernel/atmosphere/FlowFields.h"
#include "kernel/atmosphere/FlowSetup.h"
#include "kernel/atmosphere/Pressure.h"
#include "kernel/runcontrol/state/CpuSettings.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Settings.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// A predicted wind of 3 m/s along x that a building has stopped only inside its walls.
void PredictWind(bool withBuilding) {
  EmptyWorld(44, 44, 24, 2);
  CPUSettings.UseMultiCore = false;
  if (withBuilding) AddBuilding({20, 24, 20, 24}, 5);
  CalcSORCoefficients();
  SorTolerance = 1e-5;
  SetUniformWindProfile1D(3, 0);
  InitWindField3D();
  for (int i = 1; i <= NX + 1; ++i)
    for (int j = 1; j <= NY + 1; ++j)
      for (int k = 1; k <= NZ + 1; ++k)
        UWind(i, j, k) = UFace(i, j, k), VWind(i, j, k) = VFace(i, j, k), WWind(i, j, k) = WFace(i, j, k);
}

TEST(Pressure, TakesTheDivergenceOff) {
  PredictWind(true);
  SorTolerance = 1e-4;
  CalcPressureCorrection(0.1);
  EXPECT_LT(SorIterations, SorMaxIterations);
  EXPECT_LT(MaxDivergence, 1e-4);
  EXPECT_EQ(FindMaxDivergence().value, MaxDivergence);
  EXPECT_GT(MaxChangeU, 0.5);
  EXPECT_GT(PressurePert(19, 22, 2), 1);   // pressure before the building,
  EXPECT_LT(PressurePert(25, 22, 2), -1);  // suction behind it
  EXPECT_EQ(PressurePert(22, 22, 2), 0);
}

TEST(Pressure, LeavesAWindWithoutDivergence) {
  PredictWind(false);
  CalcPressureCorrection(0.1);
  EXPECT_EQ(SorIterations, 1);
  EXPECT_EQ(UFace(10, 10, 10), 3);
  EXPECT_EQ(MaxChangeU, 0);
}

TEST(Pressure, SweepLimitRaisesTheTolerance) {
  const struct { double before, after; } cases[] = {{1e-13, 1.25e-13}, {0.0009, 0.0009}};
  for (const auto& [before, after] : cases) {
    PredictWind(true);
    SorTolerance = before;
    CalcPressureCorrection(0.1);
    EXPECT_DOUBLE_EQ(SorTolerance, after);
    EXPECT_EQ(SorIterations == SorMaxIterations + 1, before != after);
  }
}

TEST(Pressure, BrokenWindEndsAtOnce) {
  PredictWind(true);
  VWind(10, 10, 10) = std::nan("");
  CalcPressureCorrection(0.1);
  EXPECT_EQ(SorIterations, 1);
  EXPECT_TRUE(std::isinf(MaxDivergence));
  EXPECT_TRUE(std::isinf(MaxChangeV));
}

}  // namespace
}  // namespace quorvel
