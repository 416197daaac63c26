#include <gtest/gtest.h>

#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/greening/Greening.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/House.h"

namespace quorvel {
namespace {

constexpr HouseWeather SummerDay{.T = 301, .q = 10, .wind = 1, .sun = 750, .diffuse = 80, .longwave = 420};
constexpr HouseWeather ClearNight{.T = 289, .q = 9, .wind = 1, .longwave = 320};

struct GreeningOfAHouse : testing::Test {
  ~GreeningOfAHouse() { ResetDatabases(); }
  static void Build(const tGreeningDataRec& greening, double cellSize = 2) {
    BuildHouse({{{Brick(), 0.1F}, {Brick(), 0.1F}, {Brick(), 0.1F}}}, cellSize);
    IndoorTempConst = true;
    GreenHouse(greening);
  }
  static tGreening& Facade() { return *WestWall(true).Greening; }
};

TEST_F(GreeningOfAHouse, GreenFacadeOnASummerDay) {
  Build(Greening(3));
  SetWeather(SummerDay);
  StepHouse(360, 20);
  const TBuildingWall &green = WestWall(true), &bare = WestWall();
  EXPECT_LT(green.Rad_Sw_input_Sum_Wall, 0.4 * bare.Rad_Sw_input_Sum_Wall);
  EXPECT_LT(green.Twallnodes[0], bare.Twallnodes[0] - 8);
  EXPECT_LT(green.T_WallSystem, bare.T_WallSystem - 8);

  const tGreeningPlant& leaves = Facade().GreeningPlant;
  EXPECT_GT(leaves.LEflx, 100);
  EXPECT_NEAR(green.q_FluxWall, 3 / 2.0 * leaves.j_Trans, 1e-12);  // three times the area of the wall in cells of 2 m
  EXPECT_EQ(bare.q_FluxWall, 0);
  EXPECT_GT(BuildingStates[1].VapourFlux.fromGreening, AirDensity * green.q_FluxWall * 8);  // the roof is green too
  const double balance =
      leaves.Rad_sw_absorbed_Leaf + leaves.Rad_lw_input_Leaf - leaves.Rad_lw_emitted_Leaf - leaves.LEflx - leaves.Hflx;
  EXPECT_NEAR(balance, 0, 1);
}

TEST_F(GreeningOfAHouse, DenseAndOpaqueLeavesShadeMost) {
  const auto lightBehind = [](float leafArea, float transmittance) {
    Build(Greening(leafArea));
    PlantDB.Data[0].Transmittance = transmittance;
    SetupBuildings();
    SetWeather(SummerDay);
    StepHouse(1, 20);
    const TBuildingWall& wall = WestWall(true);
    EXPECT_LE(wall.Rad_sw_absorbed_Wall + wall.GetSWReflected(), WestWall().Rad_Sw_input_Sum_Wall);
    return wall.Rad_Sw_input_Sum_Wall;
  };
  const double sparse = lightBehind(0.01F, 0.1F), usual = lightBehind(3, 0.1F);
  EXPECT_NEAR(sparse, WestWall().Rad_Sw_input_Sum_Wall, 0.02 * sparse);
  EXPECT_LT(lightBehind(6, 0.1F), usual / 2);
  EXPECT_GT(lightBehind(3, 0.5F), 1.5 * usual);
}

// On top of a wall and at its corners the sun reaches the air in front of the leaves, but not them.
TEST_F(GreeningOfAHouse, LeavesGetNoSunFromBehindTheWall) {
  Build(Greening(3));
  const auto lightOnLeaves = [](double sun, double azimuth) {
    SetWeather({.sun = sun, .diffuse = 80});
    SunPosition.azimuth = azimuth;
    StepHouse(1, 20);
    return Facade().GreeningPlant.Rad_Sw_input_Sum_Leaf;
  };
  const double inTheShade = lightOnLeaves(0, 270);
  EXPECT_GT(lightOnLeaves(750, 270), inTheShade + 100);
  EXPECT_EQ(lightOnLeaves(750, 90), inTheShade);
}

// Day and night pass through the substrate of a green roof, with and without an air gap, and reach the roof damped.
TEST_F(GreeningOfAHouse, SubstrateFollowsTheWeather) {
  for (const float airGap : {0.0F, 0.05F}) {
    Build(Greening(1, 0.05F, airGap));
    const auto after12Hours = [](const HouseWeather& weather) {
      SetWeather(weather);
      StepHouse(2160, 20);
      const auto& nodes = Roof(true).Greening->GreeningSubstrate->T_SubstrateNodes;
      return std::array{nodes[0], nodes[6], Roof(true).Twallnodes[0], Roof().Twallnodes[0]};
    };
    after12Hours(SummerDay);
    const auto night = after12Hours(ClearNight), day = after12Hours(SummerDay);
    EXPECT_GT(day[0], night[0] + 6);
    EXPECT_GT(day[1], night[1] + 2);
    EXPECT_GT(day[2], night[2] + 2);
    EXPECT_LT(day[2] - night[2], 0.6 * (day[3] - night[3]));
    EXPECT_GT(BuildingStates[1].VapourFlux.fromSubstrate, 0);
    EXPECT_EQ(day[1] == day[2], airGap == 0);
  }
}

// Where the substrate touches the wall, as much heat leaves the one as enters the other.
TEST_F(GreeningOfAHouse, HeatFlowBetweenSubstrateAndWall) {
  Build(Greening(0.5F, 0.05F));
  SetWeather(SummerDay);
  StepHouse(3000, 3600);
  const TBuildingWall& roof = Roof(true);
  const tGreeningSubstrate& substrate = *roof.Greening->GreeningSubstrate;
  const double intoWall = 0.8 / 0.05 * (roof.Twallnodes[0] - roof.Twallnodes[1]);
  const double outOfSubstrate = substrate.InnerConductance() * (substrate.T_SubstrateNodes[5] - roof.Twallnodes[0]);
  EXPECT_NEAR(intoWall, outOfSubstrate, 1e-3);
  EXPECT_NEAR(intoWall, 7.7 * (roof.Twallnodes[6] - IndoorTemp), 1e-3);
  EXPECT_GT(std::abs(intoWall), 1);
  // The wall itself meets no air.
  EXPECT_NEAR(roof.H_Facade, substrate.Hflx + roof.Greening->GreeningPlant.Hflx, 1e-3);
}

// Small cells, calm air, long steps; and a wet substrate in a hot wind. Nothing swings from step to step.
TEST_F(GreeningOfAHouse, SteadyWeatherGivesASteadyState) {
  for (const double wind : {0.05, 8.0}) {
    Build(Greening(wind < 1 ? 6 : 0.3F, 0.05F, 0.05F), 0.5);
    SetWeather({.T = 310, .q = 10, .wind = wind, .sun = 800, .diffuse = 100, .longwave = 430});
    StepHouse(400, 100);
    const auto state = [] {
      const tGreening& green = Facade();
      return std::array{green.InCanopyClimate.Tair, green.GreeningPlant.Tleafs,
                        green.GreeningSubstrate->T_SubstrateNodes[0]};
    };
    const auto before = state();
    StepHouse(1, 100);
    for (std::size_t n = 0; n < before.size(); ++n) EXPECT_NEAR(state()[n], before[n], 0.05) << wind << ' ' << n;
  }
}

TEST_F(GreeningOfAHouse, RadiatesBeforeItsFirstStep) {
  Build(Greening(1, 0.05F));
  const double blackBody = StefanBoltzmann * std::pow(293, 4);
  EXPECT_NEAR(WestWall(true).GetLWEmitted(), (0.7 * 0.96 + 0.3 * 0.95) * blackBody, 1e-3);
}

TEST_F(GreeningOfAHouse, LeavesSlowTheWindInCellsOfAnySize) {
  for (const double size : {0.5, 1.0, 1.17, 2.0, 5.0}) {
    Build(Greening(7), size);
    SetWeather({.wind = 4});
    StepHouse(1, 1);
    EXPECT_LT(WestWall(true).WallMicroClimate.WindSpeed, 2) << size;
  }
}

TEST_F(GreeningOfAHouse, WaterForThePlants) {
  tGreeningDataRec greening = Greening(2, 0.05F);
  greening.WateringCoefficient = 0.4F;
  Build(greening);
  EXPECT_NEAR(Facade().GetWaterAccess(), 0.4, 1e-6);
  SoilDB.Data[0] = Asphalt();
  SetupBuildings();
  EXPECT_EQ(Facade().GetWaterAccess(), 0.1);
  StepHouse(10, 20);
  EXPECT_EQ(Facade().GreeningSubstrate->j_evapo, 0);
  Build(Greening(2));
  EXPECT_EQ(Facade().GetWaterAccess(), 1);
}

}  // namespace
}  // namespace quorvel
