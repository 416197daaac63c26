#include <gtest/gtest.h>

#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/House.h"

namespace quorvel {
namespace {

struct BuildingEnergy : testing::Test {
  BuildingEnergy() { BuildHouse({{{Brick(), 0.1F}, {Brick(), 0.1F}, {Brick(), 0.1F}}}); }
  ~BuildingEnergy() { ResetDatabases(); }

  // What the air in front of the facades gains, W.
  static double HeatReleased() {
    double sum = 0;
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 1; k <= NZ; ++k) sum += AirConHeatSource(i, j, k) * CpAir * AirDensity * DX[i] * DY[j] * DZ[k];
    return sum;
  }
};

TEST_F(BuildingEnergy, RoomsFollowTheHeatThatReachesThem) {
  TBuildingModelstate& house = BuildingStates[1];
  SetWeather({.T = 303, .longwave = 500});
  StepHouse(400, 60);
  const double before = house.Temp;
  StepHouse(1, 60);
  EXPECT_GT(house.Energyflux.toIndoor, 10);
  EXPECT_NEAR((house.Temp - before) * house.volume * CpAir * AirDensity, house.Energyflux.toIndoor * 60, 1e-3);
  EXPECT_EQ(PotTemp(4, 4, 2), house.Temp);

  // In the end the whole house has one temperature, however long the steps.
  StepHouse(5000, 3600);
  EXPECT_NEAR(house.Energyflux.toIndoor, 0, 0.1);
  EXPECT_NEAR(house.Temp, WestWall().Twallnodes[0], 0.01);
  EXPECT_GT(house.Temp, 303);
}

TEST_F(BuildingEnergy, AStepWithoutTimeTakesTheMainStep) {
  SetWeather({.T = 303, .longwave = 500});
  DtMain = 60;
  UpdateBuildings();
  const double first = WestWall().Twallnodes[1];
  EXPECT_GT(first, 293);
  UpdateBuildings();
  EXPECT_GT(WestWall().Twallnodes[1], first);
}

// The air conditioning keeps the room cool and brings 60 % of the heat to the street, as long as there is any.
TEST_F(BuildingEnergy, AirConditioningHeatsTheStreet) {
  IndoorTempConst = AirConHeat = true;
  AllocateBuildingArrays();
  SetupBuildings();
  for (const double dt : {60.0, 600.0}) {
    SetWeather({.T = 308, .longwave = 500});
    StepHouse(200, dt);
    const TBuildingModelstate& house = BuildingStates[1];
    EXPECT_EQ(house.Temp, IndoorTemp);
    EXPECT_GT(house.Energyflux.toIndoor, 100);
    EXPECT_NEAR(HeatReleased(), 0.6 * house.Energyflux.toIndoor, 1e-3);
  }
  SetWeather({.T = 270, .longwave = 250});
  StepHouse(200, 600);
  EXPECT_LT(BuildingStates[1].Energyflux.toIndoor, 0);
  EXPECT_EQ(HeatReleased(), 0);

  BuildingStates[1].surroundingAirVolume = 0;
  SetWeather({.T = 308});
  StepHouse(200, 600);
  EXPECT_EQ(HeatReleased(), 0);
}

}  // namespace
}  // namespace quorvel
