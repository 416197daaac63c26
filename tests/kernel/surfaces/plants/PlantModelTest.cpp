#include <gtest/gtest.h>

#include <cmath>
#include <numeric>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/surfaces/plants/Isoprene.h"
#include "kernel/surfaces/plants/LeafBalance.h"
#include "kernel/surfaces/plants/LeafTraits.h"
#include "kernel/surfaces/plants/PlantModel.h"
#include "kernel/surfaces/plants/PlantWaterAccess.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Two trees side by side on moist loam, their roots mixed: the first owns the upper, the second the lower layers.
struct PlantModel : testing::Test {
  PlantModel() {
    EmptyWorld(9, 9, 8, 2.0);
    DefineGround({Loam()});
    tPlant3DDataRec& record = Plant3DDB.Data[0];
    record.leafgeometry = LT_DECIDUOUS, record.Albedo = 0.2f, record.Transmittance = 0.1f;
    record.width = 6, record.rootdiameter = 8, record.IsopreneEmission = 10, record.LeafWeightm2 = 100;
    AddTree({3, 4, 4, 6}, 3, 5, 1.0);
    AddTree({5, 6, 4, 6}, 3, 5, 1.0);
    for (int i = 2; i <= 7; ++i)
      for (int j = 3; j <= 7; ++j)
        for (int m = 5; m <= 10; ++m) RootAreaDensity(i, j, m) = 0.5, RootOwner(i, j, m) = m > 7;
    SoilWaterUpper = SoilWaterMiddle = 90;
    InitSoilMoisture();
    InitSoilTemperature();
    PotTemp.Fill(298), SpecHumField.Fill(10);
    CO2Field.Fill(568);
    SetWind(Wind{1, 0, 0});
    CalcSoil(1);
    SetLight(500, 100);
    LWFluxes[4].Fill(430), LWFluxes[5].Fill(380);
    InitLeafTemperature();
    CalcPlantLeafStatistics();
    InitPlantPhysiology();
  }
  ~PlantModel() { ResetDatabases(); }

  static void SetLight(double direct, double diffuse) {
    DirectSW.Fill(direct);
    DiffuseSWFactor.Fill(1), DiffuseSWTop = diffuse;
  }
  static void Settle() {
    for (int step = 0; step < 5; ++step) UpdatePlants(300);
  }
  // Water that roots take from the layers 5 to 10, kg/s.
  static double Uptake() {
    double sum = 0;
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int m = 1; m <= SoilLayers; ++m) sum += RootWaterUptake(i, j, m) * 4 * SoilLayerThickness[m];
    return sum * WaterDensity;
  }
};

TEST_F(PlantModel, LeavesTranspireByDayAndCloseInDarknessAndDrought) {
  Settle();
  const double byDay = Transpiration(4, 5, 4);
  EXPECT_GT(byDay, 0.01);
  EXPECT_GT(LeafVapourFlux(4, 5, 4), 0);
  EXPECT_LT(LeafTemp(4, 5, 4), 303);
  EXPECT_LT(CO2SourceField(4, 5, 4), 0);
  EXPECT_EQ(StomataRes(4, 5, 1), -1);
  EXPECT_EQ(CO2SourceField(4, 5, 1), 0);

  const double moistLeaf = LeafTemp(4, 5, 4);
  SoilWater.Fill(0.156);
  Settle();
  EXPECT_LT(Transpiration(4, 5, 4), byDay / 2);
  EXPECT_GT(LeafTemp(4, 5, 4), moistLeaf + 1);

  SoilWater.Fill(0.24);
  SetLight(0, 0);
  Settle();
  EXPECT_LT(Transpiration(4, 5, 4), byDay / 10);
  EXPECT_LT(LeafTemp(4, 5, 4), 298);
  EXPECT_GT(CO2SourceField(4, 5, 4), 0);
}

TEST_F(PlantModel, EnergyOfALeafIsBalanced) {
  Settle();
  const double T = LeafTemp(4, 5, 4), ra = AeroResistance(4, 5, 4), rs = StomataRes(4, 5, 4);
  EXPECT_NEAR(ra, 200 * std::sqrt(0.15), 0.01);
  const double light = (1 - 0.3) * (0.5 * 500 + 100), longwave = 430 + 380 - 2 * LeafEmittedLongwave(T);
  const double latent = AirDensity * CalcLatentHeat(T) * (CalcQSat(T) - 10) / 1000 / (ra + rs);
  EXPECT_NEAR(light + longwave - latent - 1320 * (T - 298) / ra, 0, 0.5);
  EXPECT_NEAR(LeafHeatFlux(4, 5, 4), 1.1 * (T - 298) / ra, 1e-5);
  EXPECT_NEAR(CalcPAR(4, 5, 4), 600 * 2.1936, 1e-9);
}

// Leaves below the dew point collect water on their whole surface and do not transpire.
TEST_F(PlantModel, Dew) {
  SetLight(0, 0);
  LWFluxes[4].Fill(380), LWFluxes[5].Fill(280);
  SpecHumField.Fill(CalcQSat(298));
  Settle();
  EXPECT_EQ(Transpiration(4, 5, 4), 0);
  EXPECT_LT(LeafEvaporation(4, 5, 4), 0);
  EXPECT_GT(LeafWater(4, 5, 4), 0);
  EXPECT_GT(WetLeafFraction(4, 5, 4), 0);
}

// What the leaves of a column cannot hold reaches the soil at its rate.
TEST_F(PlantModel, RainDripsThroughTheCrown) {
  LeafEvaporation.Fill(0);
  InterceptPrecipitation(3);
  CalcLeafWaterBalance(300);
  EXPECT_NEAR(LeafWater(4, 5, 5), 0.4, 1e-6);  // 0.2 kg for each m² of leaves
  EXPECT_NEAR(LeafWater(4, 5, 3), 0.4, 1e-6);
  EXPECT_NEAR(WaterInput(4, 5) * 300, 3 - 3 * 0.4, 1e-6);
  EXPECT_EQ(WaterInput(1, 1), 0);
  CalcLeafWaterBalance(300);
  EXPECT_NEAR(WaterInput(4, 5), 0, 1e-9);
}

// The soil gives what the trees transpire, and both of them draw although their root zones overlap.
TEST_F(PlantModel, NeighbouringTreesBothDrawWater) {
  Settle();
  const double transpired = (PlantList[0].TranspirationFlux + PlantList[1].TranspirationFlux) / 1000;
  EXPECT_GT(PlantList[0].TranspirationFlux, 1);
  EXPECT_NEAR(Uptake(), transpired, 1e-6 * transpired);
  EXPECT_GT(RootWaterUptake(5, 5, 6), 0);
  EXPECT_GT(RootWaterUptake(5, 5, 9), 0);

  const tPlantListItem& tree = PlantList[0];
  EXPECT_EQ(tree.LeafCells, 18);
  EXPECT_NEAR(tree.LeafSurface, 18 * 8, 1e-3);
  EXPECT_NEAR(tree.WaterAccessFactor, 0.9, 1e-3);
  EXPECT_NEAR(tree.WaterAccessFactorNew, 0.9, 1e-3);
  EXPECT_NEAR(tree.WaterAvailabilityNorm, 0.155 + 0.9 * 0.085, 1e-4);
  EXPECT_LE(tree.TLeafmin, tree.TLeafAverage);
  PlantList[0].OnRoof = true;
  CalcPlantWaterAccess();
  EXPECT_EQ(tree.WaterAccessFactor, 1);
}

// Leaves that the season takes stop acting on the air; those that it brings start at the air's temperature and can
// exchange heat with it at once.
TEST_F(PlantModel, SeasonTakesAndBringsLeaves) {
  Settle();
  ASSERT_NE(LeafHeatFlux(4, 5, 4), 0);
  LADField.Fill(0);
  AdjustLeavesToSeason();
  for (const auto* field : {&LeafHeatFlux, &LeafVapourFlux}) EXPECT_EQ((*field)(4, 5, 4), 0);
  EXPECT_EQ(GetMeanLeafTemperature(), 0);
  LADField(4, 5, 4) = 1;
  AdjustLeavesToSeason();
  EXPECT_EQ(LeafTemp(4, 5, 4), 298);
  EXPECT_EQ(LeafTemp(4, 5, 5), 0);
  AddTree({8, 8, 8, 8}, 2, 2, 1);  // where there never were any
  AdjustLeavesToSeason();
  CalcLeafTemperatures(PlantLeaves());
  EXPECT_TRUE(std::isfinite(LeafHeatFlux(8, 8, 2) + LeafVapourFlux(8, 8, 2)));
}

TEST_F(PlantModel, LeavesWithoutAnOwner) {
  PlantOwner(4, 5, 4) = Missing;
  Settle();
  EXPECT_NEAR(LeafTemp(4, 5, 4), LeafTemp(4, 5, 5), 5);
  EXPECT_EQ(GetIsopreneFluxPerHour(4, 5, 4), 0);
}

TEST_F(PlantModel, WindLoadAddsUpFromTheTop) {
  CalcPlantWindLoad();
  const double ofCell = 0.5 * 1.29 * 0.2 * 1.0 * 8, ofLevel = 6 * ofCell;
  EXPECT_NEAR(WindLoadLevel(4, 5, 4), ofLevel, 1e-4);
  EXPECT_NEAR(WindLoadCumulative(4, 5, 5), ofLevel, 1e-4);
  EXPECT_NEAR(WindLoadCumulative(4, 5, 3), 3 * ofLevel, 1e-4);
  EXPECT_NEAR(PlantList[1].DragAtStem, 3 * ofLevel, 1e-4);
}

TEST_F(PlantModel, IsopreneFollowsLightHeatAndSoil) {
  const auto light = [] { return CalcIsopreneLightFactor(4, 5, 4); };
  EXPECT_NEAR(light(), 0.0028782 * 1316.16 / std::hypot(1, 0.0027 * 1316.16), 1e-4);
  LeafTemp(4, 5, 4) = 312.5f;
  EXPECT_NEAR(CalcIsopreneTemperatureFactor(-999, 4, 5, 4), 1.9, 1e-5);
  EXPECT_NEAR(CalcIsopreneTemperatureFactor(301, 4, 5, 4), 1.9, 1e-5);
  tPlantListItem& tree = PlantList[0];
  tree.WiltingNorm = 0.1f, tree.WaterAvailabilityNorm = 0.13f;
  EXPECT_NEAR(CalcIsopreneSoilMoistureFactor(4, 5, 4), 0.5, 1e-4);
  EXPECT_NEAR(GetIsopreneFluxPerHour(4, 5, 4), 10 * 100 * 8 * 0.5 * 1.9 * light() / 1000, 1e-3);
  EXPECT_NEAR(GetIsopreneFluxPerSecond(4, 5, 4), GetIsopreneFluxPerHour(4, 5, 4) / 3.6, 1e-3);
  tree.WaterAvailabilityNorm = 0.1f;
  EXPECT_EQ(GetIsopreneFluxPerHour(4, 5, 4), 0);
  tree.WaterAvailabilityNorm = 0.3f, tree.PlantGeometry = SimplePlant;
  EXPECT_EQ(GetIsopreneFluxPerHour(4, 5, 4), 0);
}

}  // namespace
}  // namespace quorvel
