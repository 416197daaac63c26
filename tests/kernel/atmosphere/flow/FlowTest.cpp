#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// An area with a wind profile and even turbulence, before the first flow step. addObstacles() builds it up.
template <class AddObstacles>
void StartWind(double u, double v, const AddObstacles& addObstacles) {
  EmptyWorld(40, 40, 16, 2);
  CPUSettings.UseMultiCore = false;  // so small an area is not worth more
  addObstacles();
  SetUniformWindProfile1D(u, v);
  UGeostrophic = u, VGeostrophic = v;
  for (int k = 1; k <= NZ1D; ++k) {
    const double share = std::log(ZLevel[k] / 0.01) / std::log(ZLevel[NZ1D] / 0.01);
    U1D[k] = share * u, V1D[k] = share * v;
  }
  KmHor.Fill(0.5), KmVert.Fill(0.5);
  std::fill(TRefProfile.begin(), TRefProfile.end(), 293);
  SorTolerance = 1e-5, QuietMode = true;
  CalcSORCoefficients();
  InitWindField3D();
}

void OneBuilding() { AddBuilding({14, 18, 18, 23}, 5); }

TEST(Flow, GoesAroundABuilding) {
  StartWind(3, 0, OneBuilding);
  InitFlow3D();
  EXPECT_LE(MaxDivergence, 0.0002);
  for (int n = 0; n < 30; ++n) CalcFlowStep(0.1);
  EXPECT_LE(MaxDivergence, 0.0002);

  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        EXPECT_NEAR(UFace(i, j, k) * !FaceOpenX(i, j, k), 0, 1e-12);
        EXPECT_NEAR(VFace(i, j, k) * !FaceOpenY(i, j, k), 0, 1e-12);
        EXPECT_NEAR(WFace(i, j, k) * !FaceOpenZ(i, j, k), 0, 1e-12);
      }

  EXPECT_LT(UWind(21, 20, 2), 0.5 * UWind(3, 20, 2));   // calm behind it
  EXPECT_GT(UWind(16, 16, 2), 1.05 * UWind(3, 16, 2));  // faster beside it
  EXPECT_GT(WWind(13, 20, 5), 0.05);                    // upwards before it
  // The wake has two equal halves; the borders differ a little, and less the farther away they are.
  for (int i = 19; i <= 28; ++i)
    for (int j = 15; j <= 20; ++j) {
      EXPECT_NEAR(UWind(i, j, 2), UWind(i, NY + 1 - j, 2), 0.01);
      EXPECT_NEAR(VWind(i, j, 2), -VWind(i, NY + 1 - j, 2), 0.01);
    }
}

TEST(Flow, SameBitsForEveryNumberOfThreads) {
  for (const bool compatible : {false, true}) {
    std::vector<double> u[2], pressure[2];
    for (const int run : {0, 1}) {
      StartWind(3, 2, [&] {
        OneBuilding();
        SORCompatibilityMode = compatible;
      });
      CPUSettings.UseMultiCore = run == 1, CPUSettings.NrCoresActive = 3;
      SorTolerance = 0.02;  // some sweeps are enough
      CalcFlowStep(0.1);
      u[run] = ValuesOf(UFace), pressure[run] = ValuesOf(PressurePert);
    }
    EXPECT_EQ(u[0], u[1]);
    EXPECT_EQ(pressure[0], pressure[1]);
  }
}

// Both solvers find the same wind; they let the pressure go at other places of the border.
TEST(Flow, CompatibleSolverFindsTheSameWind) {
  double beside[2];
  for (const bool compatible : {false, true}) {
    StartWind(3, 0, [&] {
      OneBuilding();
      SORCompatibilityMode = compatible;
    });
    InitFlow3D();
    for (int n = 0; n < 10; ++n) CalcFlowStep(0.1);
    EXPECT_LE(MaxDivergence, 0.002);
    beside[compatible] = UWind(16, 16, 2);
  }
  EXPECT_NEAR(beside[0], beside[1], 0.05);
}

// Cells that no wind can reach, and winds that leave nowhere.
TEST(Flow, HarmlessCases) {
  const struct {
    const char* what;
    double u, v;
    void (*addObstacles)();
  } cases[] = {
      {"an enclosed cell and an enclosed shaft", 3, 1,
       [] {
         AddBuilding({14, 20, 14, 20}, 5);
         for (const int k : {2, 3, 4}) AirCell(16, 16, k) = 1, FaceOpenZ(16, 16, k) = k > 2;
         AirCell(18, 18, 3) = 1;
       }},
      {"calm", 0, 0, OneBuilding},
      {"a wall around the area", 3, 1,
       [] {
         for (const Block& side : {Block{1, 2, 1, 40}, {39, 40, 1, 40}, {1, 40, 1, 2}, {1, 40, 39, 40}})
           AddBuilding(side, 16);
       }},
  };
  for (const auto& [what, u, v, addObstacles] : cases) {
    SCOPED_TRACE(what);
    StartWind(u, v, addObstacles);
    InitFlow3D();
    SetFlowAdjustmentTime();
    EXPECT_TRUE(InitFlowAdjustment());
    EXPECT_LE(MaxDivergence, 0.001);
    EXPECT_LE(std::max({MaxChangeU, MaxChangeV, MaxChangeW}), 1);
    for (const double pressure : ValuesOf(PressurePert)) ASSERT_TRUE(std::isfinite(pressure));
  }
}

// A storm comes in from the other side: steps that suit the wind before it would be far too long.
TEST(Flow, FollowsAWindThatGrowsFast) {
  StartWind(1, 0, OneBuilding);
  ForceWind = true;  // the column stays as it is
  SetUniformWindProfile1D(-20, 0);
  UpdateFlow(10);
  EXPECT_NEAR(UWind(20, 35, 10), -20, 2);
  EXPECT_LT(std::max({MaxChangeU, MaxChangeV, MaxChangeW}), 1);
}

// A wind out of control shows as one; its steps, which grow ever shorter, don't hold up the run.
TEST(Flow, BrokenWindDoesNotHang) {
  StartWind(3, 0, OneBuilding);
  UFace(10, 10, 10) = std::numeric_limits<double>::infinity();
  UpdateTurbulence(2);
  EXPECT_TRUE(std::isinf(MaxDeltaE));
  UpdateFlow(2);
  EXPECT_TRUE(std::isinf(MaxChangeU));

  // Nor does one that stays far too fast, with small changes in each of its tiny steps.
  StartWind(3, 0, OneBuilding);
  ForceWind = true;
  SetUniformWindProfile1D(2000, 0);
  UpdateFlow(1);
  EXPECT_TRUE(IsWindUnstable());
}

}  // namespace
}  // namespace quorvel
