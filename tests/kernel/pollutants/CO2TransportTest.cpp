#include <gtest/gtest.h>

#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/pollutants/CO2Transport.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

struct CO2Transport : testing::Test {
  CO2Transport() {
    EmptyWorld(16, 12, 10, 2.0);
    std::fill(T1D.begin(), T1D.end(), 293.15);
    SetExchange(0.37);
    AddTree({8, 8, 6, 6}, 2, 2, 1);
    InitCO2Concentration();
  }
  ~CO2Transport() { CO2SourcesOn = false; }

  static void Run(int steps) {
    for (int step = 0; step < steps; ++step) CalcCO2Transport(1);
  }
};

TEST_F(CO2Transport, BackgroundOfTheSetting) {
  EXPECT_NEAR(CO2Background, 568.31, 0.01);
  EXPECT_EQ(CO2Field(5, 5, 5), CO2Background);
}

// With CO2 as the user's pollutant the background is that of the species; a simulation that gives none still has air
// with CO2 for its plants.
TEST_F(CO2Transport, BackgroundOfTheUserPollutant) {
  UserPollutantIsCO2 = true;
  PollutantBoundaryProfile[1].assign(NZ + 1, 500000);
  PollutantBoundaryProfile[1][NZ] = 600000;
  InitCO2Concentration();
  EXPECT_EQ(CO2Field(5, 5, 1), 600);
  for (const int levels : {NZ + 1, 0}) {
    PollutantBoundaryProfile[1].assign(levels, 0);
    InitCO2Concentration();
    EXPECT_NEAR(CO2Field(5, 5, 1), 568.31, 0.01);
  }
}

TEST_F(CO2Transport, UniformAirStaysUniform) {
  AddBuilding({6, 8, 5, 7}, 3);
  Blow(2, -1);
  Run(20);
  for (const double value : {CO2Field(2, 2, 2), CO2Field(5, 6, 1), CO2Field(16, 12, 9), CO2Field(1, 1, 0)})
    EXPECT_NEAR(value, CO2Background, 1e-9);
  EXPECT_LT(MaxDeltaCO2, 1e-9);
}

// Plants thin the air out downwind; the border where the wind comes in holds the background, the others follow.
TEST_F(CO2Transport, PlantsThinTheAirOutDownwind) {
  for (const double u : {1.0, -1.0}) {
    InitCO2Concentration();
    CO2SourceField(8, 6, 2) = -5;
    Blow(u, 0);
    Run(60);
    const int upwind = u > 0 ? 1 : NX, downwind = u > 0 ? NX : 1, inside = u > 0 ? NX - 1 : 2;
    EXPECT_EQ(CO2Field(upwind, 6, 2), CO2Background);
    EXPECT_LT(CO2Field(downwind, 6, 2), CO2Background - 0.1);
    EXPECT_EQ(CO2Field(downwind, 6, 2), CO2Field(inside, 6, 2));
    EXPECT_EQ(CO2Field(8, 1, 2), CO2Field(8, 2, 2));
    EXPECT_LT(CO2Field(8, 6, 2), CO2Field(8 + (u > 0 ? -2 : 2), 6, 2));
  }
}

TEST_F(CO2Transport, NeverNegative) {
  CO2SourceField(8, 6, 2) = -3000;
  Blow(0, 0);
  Run(3);
  EXPECT_EQ(CO2Field(8, 6, 2), 0);
  EXPECT_GT(MaxDeltaCO2, 200);
}

TEST_F(CO2Transport, SingleWallsSeparate) {
  for (int j = 1; j <= NY; ++j)
    for (int k = 1; k <= NZ; ++k) SingleWallX(9, j, k) = 1;
  HasSingleWalls = true;
  CO2SourceField(8, 6, 2) = 50;
  Blow(0, 0);
  Run(30);
  EXPECT_GT(CO2Field(7, 6, 2), CO2Background + 10);
  EXPECT_NEAR(CO2Field(9, 6, 2), CO2Background, 1e-9);
}

TEST_F(CO2Transport, EmissionsOfTheUserPollutant) {
  EmissionRate[1].Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  EmissionRate[1].Fill(0);
  EmissionRate[1](8, 6, 2) = 10000;
  Blow(0, 0);
  Run(1);
  EXPECT_NEAR(CO2Field(8, 6, 2), CO2Background, 1e-9);
  CO2SourcesOn = true;
  Run(1);
  EXPECT_GT(CO2Field(8, 6, 2), CO2Background + 5);
  EmissionRate[1] = {};
}

}  // namespace
}  // namespace quorvel
