#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <vector>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/greening/Greening.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/House.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

struct WallSystem : testing::Test {
  ~WallSystem() {
    AltFacadeMode = false;
    ResetDatabases();
  }
  static void Build(const std::array<Layer, 3>& layers) {
    BuildHouse(layers);
    IndoorTempConst = true;
  }
};

// Air of 303 K outside, a room of 293 K inside: the heat flow is that of the resistances in a row, in every layer.
TEST_F(WallSystem, SteadyHeatFlowThroughThreeMaterials) {
  std::array<Layer, 3> layers{{{Brick(), 0.1F}, {Insulation(), 0.08F}, {Concrete(), 0.2F}}};
  layers[0].material.emissivity = 0;
  Build(layers);
  SetWeather({.T = 303});
  StepHouse(3000, 3600);

  const double HC = 8, inside = 7.7;
  const double flow = 10 / (1 / HC + 0.1 / 0.8 + 0.08 / 0.04 + 0.2 / 2 + 1 / inside);  // W/m²
  const TBuildingWall& wall = WestWall();
  const double atSurfaces[] = {303 - flow / HC, 293 + flow / inside};
  const double behindBrick = atSurfaces[0] - flow * 0.1 / 0.8, behindInsulation = behindBrick - flow * 0.08 / 0.04;
  EXPECT_NEAR(wall.Twallnodes[0], atSurfaces[0], 1e-3);
  EXPECT_NEAR(wall.Twallnodes[2], behindBrick, 1e-3);
  EXPECT_NEAR(wall.Twallnodes[3], (behindBrick + behindInsulation) / 2, 1e-3);
  EXPECT_NEAR(wall.Twallnodes[4], behindInsulation, 1e-3);
  EXPECT_NEAR(wall.Twallnodes[6], atSurfaces[1], 1e-3);

  const TBuildingModelstate& house = BuildingStates[1];
  EXPECT_NEAR(house.Energyflux.Houtside, flow * house.Facadesurface, 0.5);
  EXPECT_NEAR(house.Energyflux.toIndoor, flow * house.Facadesurface, 0.5);
  EXPECT_NEAR(house.Tair_at_facade / house.Facadesurface, 303, 1e-9);
}

// Three hours after the sun has come out, by what the wall is made of.
TEST_F(WallSystem, WallsBehaveAsTheirMaterials) {
  struct Outcome {
    double outside, inside, toIndoor;
  };
  const auto afterSunshine = [](const tMaterialDataRec& material) {
    Build({{{material, 0.1F}, {material, 0.1F}, {material, 0.1F}}});
    StepHouse(2000, 600);
    SetWeather({.sun = 700, .diffuse = 100});
    StepHouse(540, 20);
    const TBuildingWall& wall = WestWall();
    return Outcome{wall.Twallnodes[0], wall.Twallnodes[6], BuildingStates[1].Energyflux.toIndoor};
  };
  const Outcome concrete = afterSunshine(Concrete()), insulation = afterSunshine(Insulation());
  const Outcome glass = afterSunshine(Glass());
  EXPECT_GT(insulation.outside, concrete.outside + 10);  // what it keeps out stays outside
  EXPECT_LT(insulation.inside, 294);
  EXPECT_LT(concrete.inside, 294.5);  // heavy: the heat is still on its way
  EXPECT_GT(glass.toIndoor, 10 * insulation.toIndoor);
  EXPECT_GT(glass.toIndoor, 5 * concrete.toIndoor);
}

// In a weak wind a warm roof mixes the air above it and a cool one does not.
TEST_F(WallSystem, RoofsSettleInCalmAir) {
  for (const double wind : {0.05, 0.3}) {
    Build({{{Insulation(), 0.05F}, {Insulation(), 0.1F}, {Concrete(), 0.2F}}});
    GreenHouse(Greening(1, 0.05F));
    AltFacadeMode = true;
    SetWeather({.wind = wind, .diffuse = 600, .longwave = 390});
    const auto temperatures = [] {
      return std::vector{Roof().Twallnodes[0], Roof(true).Greening->GreeningSubstrate->T_SubstrateNodes[0]};
    };
    StepHouse(800, 30);
    const std::vector<double> before = temperatures();
    StepHouse(1, 30);
    EXPECT_THAT(temperatures(), testing::Pointwise(testing::DoubleNear(0.1), before)) << wind;
  }
}

TEST_F(WallSystem, ImpossibleTemperaturesAreReplacedAndReported) {
  Build({{{Brick(), 0.1F}, {Brick(), 0.1F}, {Brick(), 0.1F}}});
  SurfTResetValue = 290;
  DirectSW(3, 5, 3) = 1e5;
  PotTemp(3, 4, 2) = std::numeric_limits<double>::quiet_NaN();
  const std::string log = LogOf([] { StepHouse(1, 1); });
  EXPECT_EQ(log,
            "!! Problem: Can`t find wall outside temperature after 300 iterations. Reset to T0=293\n"
            "!! Problem: Invalid T0 for outside wall happened. Reset to reference value. Cell: 4,5,3\n");
  EXPECT_EQ(WestWall().Twallnodes[0], 290);
  EXPECT_EQ(WallElements[WallElementIndexX(4, 4, 2)].Twallnodes[0], 290);
}

TEST_F(WallSystem, TerrainInFrontGivesItsTemperature) {
  Build({{{Brick(), 0.1F}, {Brick(), 0.1F}, {Brick(), 0.1F}}});
  GreenHouse(Greening(2));
  AddTerrain({3, 3, 4, 5}, 3);
  SetupBuildings();
  for (int layer = 1; layer <= SoilLayers; ++layer) SoilTemp(3, 5, layer) = 280 + layer;
  StepHouse(1, 1);
  EXPECT_TRUE(WestWall().FreeCellInDEM);
  EXPECT_NEAR(WestWall().Twallnodes[6], 290, 1e-9);
  EXPECT_NEAR(BuildingStates[1].Tair_at_facade, BuildingStates[1].Facadesurface * 293, 1e-6);

  const TBuildingWall& roof = Roof(true);  // the only leaves in the air
  EXPECT_NEAR(BuildingStates[1].VapourFlux.fromGreening,
              AirDensity * roof.CellArea / roof.SurfaceFactor * roof.Greening->GetLeafVapour(), 1e-9);
}

TEST_F(WallSystem, SameBitsForAnyNumberOfThreads) {
  const auto run = [](int cores) {
    Build({{{Brick(), 0.1F}, {Insulation(), 0.1F}, {Brick(), 0.1F}}});
    GreenHouse(Greening(2, 0.05F));
    CPUSettings.SetActiveCores(cores);
    SetWeather({.T = 300, .sun = 500});
    IndoorTempConst = false;
    StepHouse(20, 20);
    std::vector<double> values{BuildingStates[1].Temp, BuildingStates[1].VapourFlux.fromGreening};
    for (const TBuildingWall& wall : WallElements) values.insert(values.end(), {wall.Twallnodes[0], wall.T_WallSystem});
    return values;
  };
  const std::vector<double> alone = run(1);
  EXPECT_EQ(alone, run(4));
}

struct SingleWalls : WallSystem {
  // A screen on the west side of a cell in the second level; the sun comes from the west.
  static TBuildingWall& BuildScreen(int i, const tGreeningDataRec* greening = nullptr) {
    MaterialDB.Data[0] = Brick();
    SingleWallDB.Data[0].Thickness = 0.1F;
    WallDBIndexX(i, 4, 2) = 0, SingleWallX(i, 4, 2) = 1, HasSingleWalls = true;
    if (greening) GreeningDB.Data[0] = *greening, GreeningDBIndexX(i, 4, 2) = 0;
    SetupBuildings();
    SetWeather({.T = 298, .sun = 800, .longwave = 200});
    StepHouse(500, 300);
    return WallElements[WallElementIndexX(i, 4, 2)];
  }
};

// It gives off as much heat as it takes up on its sides in the air, and both of its elements tell the same.
TEST_F(SingleWalls, ExchangeWithTheAirBesideThem) {
  enum Solid { None, Terrain, House };
  const struct {
    int i, sides;
    Solid solid;  // what stands in column 4
    bool isLit;
  } cases[] = {{5, 2, None, true},    {8, 2, None, true},   {5, 1, Terrain, false},
               {4, 1, Terrain, true}, {5, 1, House, false}, {4, 1, House, true}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << "column " << c.i << ", solid " << c.solid);
    EmptyWorld(8, 8, 8, 2);
    if (c.solid == Terrain) AddTerrain({4, 4, 4, 4}, 2);
    if (c.solid == House) AddBuilding({4, 4, 4, 4}, 2);
    SoilTemp.Fill(270);
    const TBuildingWall& wall = BuildScreen(c.i);
    const double T = wall.Twallnodes[0], beam = c.isLit ? 800 * std::sqrt(0.5) : 0;
    EXPECT_FALSE(wall.FreeCellInDEM);
    EXPECT_NEAR(wall.Rad_Sw_input_Sum_Wall, beam, 1e-3);
    EXPECT_NEAR(wall.Rad_lw_input_Wall, c.sides * 200, 1e-9);
    EXPECT_NEAR(wall.H_Facade, c.sides * 8 * (T - 298), 1e-9);
    EXPECT_NEAR(wall.H_Facade, 0.7 * beam + 0.9 * c.sides * (200 - StefanBoltzmann * std::pow(T, 4)), 0.1);
    EXPECT_NEAR(wall.Rad_sw_reflected_Wall, 0.3 * beam / c.sides, 1e-3);
    for (const TBuildingWall& element : WallElements) {
      EXPECT_EQ(element.Twallnodes, wall.Twallnodes);
      EXPECT_EQ(element.GetLWEmitted(), wall.GetLWEmitted());
    }
  }
}

TEST_F(SingleWalls, LeavesShadeThem) {
  EmptyWorld(8, 8, 8, 2);
  DefineGround({Loam()});
  const double bare = BuildScreen(5).Rad_Sw_input_Sum_Wall;
  const tGreeningDataRec climber = Greening(3), inSubstrate = Greening(1, 0.05F);
  const TBuildingWall& green = BuildScreen(5, &climber);
  EXPECT_LT(green.Rad_Sw_input_Sum_Wall, 0.4 * bare);
  EXPECT_GT(green.LE_Facade, 50);

  // Between two substrates a wall has their mean temperature.
  const double T = BuildScreen(5, &inSubstrate).Twallnodes[0];
  const auto besideWall = [](int n) { return WallElements[n].Greening->GreeningSubstrate->T_SubstrateNodes[5]; };
  EXPECT_GT(besideWall(1), besideWall(0) + 0.5);
  EXPECT_NEAR(T, (besideWall(0) + besideWall(1)) / 2, 0.01);
}

TEST_F(SingleWalls, AnImpossibleTemperatureIsReplacedAndReported) {
  EmptyWorld(8, 8, 8, 2);
  const TBuildingWall& wall = BuildScreen(5);
  PotTemp(4, 4, 2) = std::numeric_limits<double>::quiet_NaN();
  EXPECT_EQ(LogOf([] { StepHouse(1, 300); }),
            "!! Problem: Invalid T0 for single wall element happened. Reset to T0=290\n");
  EXPECT_EQ(wall.Twallnodes[0], 290);
}

}  // namespace
}  // namespace quorvel
