#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridCell.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

TEST(FlowSetup, GeostrophicWind) {
  const struct {
    double direction, rotation, u, v;  // in parts of the speed
  } cases[] = {{90, 0, -1, 0},
               {180, 0, 0, 1},
               {225, 0, std::sqrt(0.5), std::sqrt(0.5)},
               {10, 30, std::sin(20 * M_PI / 180), -std::cos(20 * M_PI / 180)}};
  EmptyWorld(6, 6, 5, 2);
  const double speed = 4 * std::log(2500 / 0.1) / std::log(10 / 0.1);
  WindSpeed = 4, RoughnessLength = 0.1;
  for (const auto& [direction, rotation, u, v] : cases) {
    WindDir = direction, ModelRotation = rotation;
    CalcGeostrophicWind();
    EXPECT_NEAR(UGeostrophic, speed * u, 1e-9) << direction;
    EXPECT_NEAR(VGeostrophic, speed * v, 1e-9) << direction;
  }
}

TEST(FlowSetup, InflowBorders) {
  EmptyWorld(6, 7, 5, 2);
  const struct {
    double u, v;
    int inflowI, outflowI, inflowJ, outflowJ;
  } cases[] = {{1, -1, 1, 6, 7, 1}, {-1, 1, 6, 1, 1, 7}, {1e-5, -1e-5, 0, 0, 0, 0}, {1.1e-5, 0, 1, 6, 0, 0}};
  for (const auto& [u, v, inflowI, outflowI, inflowJ, outflowJ] : cases) {
    SetUniformWindProfile1D(u, v);
    EXPECT_EQ(InflowI, inflowI);
    EXPECT_EQ(OutflowI, outflowI);
    EXPECT_EQ(InflowJ, inflowJ);
    EXPECT_EQ(OutflowJ, outflowJ);
  }
}

TEST(FlowSetup, StableSteps) {
  EmptyWorld(6, 6, 5, 2);
  EXPECT_EQ(CalcStableTimeStep(), 0.1);
  EXPECT_EQ(CalcStableSubStep(), 1);
  SetWind(Wind{-20, 10, 10});
  EXPECT_NEAR(CalcStableTimeStep(), 0.8 / 20, 1e-9);
  EXPECT_NEAR(CalcStableSubStep(), 0.5 / 20, 1e-9);
  AirCell.Fill(0);  // nothing to be swept through
  EXPECT_EQ(CalcStableTimeStep(), 0.1);
}

// Full steps while they are worth while, and in any case the rest.
TEST(FlowSetup, StepsCoverASpan) {
  const struct {
    double span;
    std::size_t worthWhile;
    std::vector<double> steps;
  } cases[] = {{0.5, 9, {0.5}}, {2.5, 9, {1, 1, 0.5}}, {2.5, 0, {1, 0.5}}, {2, 9, {1, 1}}, {0, 9, {}}};
  for (const auto& [span, worthWhile, expected] : cases) {
    std::vector<double> steps;
    AdvanceInSteps(span, 1, [&steps, limit = worthWhile](double dt) {
      steps.push_back(dt);
      return steps.size() <= limit;
    });
    EXPECT_EQ(steps, expected) << span;
  }
}

TEST(FlowSetup, InitialWindAndPorosity) {
  EmptyWorld(9, 9, 6, 2);
  AddBuilding({4, 6, 4, 6}, 3);
  SetUniformWindProfile1D(4, 0);
  InitWindField3D();
  EXPECT_EQ(UFace(4, 5, 2), 0);
  EXPECT_EQ(UWind(3, 5, 2), 2);
  EXPECT_EQ(VWind(3, 5, 2), -5e-4);  // never quite zero in the air
  EXPECT_EQ(VWind(5, 5, 2), 0);      // but in a building
  SetObstaclePorosity(0.5);
  EXPECT_EQ(UFace(4, 5, 2), 2);
  EXPECT_EQ(UFace(3, 5, 2), 4);
}

TEST(FlowSetup, LargestDivergence) {
  EmptyWorld(9, 9, 6, 2);
  EXPECT_EQ(FindMaxDivergence().value, 0);
  EXPECT_EQ(FindMaxDivergence().i, -1);
  VFace(5, 4, 3) = 1;
  const LargestChange largest = FindMaxDivergence();
  EXPECT_EQ(largest.value, 0.5);
  EXPECT_EQ(largest.j, 3);
}

}  // namespace
}  // namespace quorvel
