#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/output/series/BuildingFiles.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/greening/Greening.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

using testing::Each;
using testing::ElementsAre;

// A house of one cell, 2 m wide, with four walls, a roof and an underside.
class Facades : public OutputWorld {
 protected:
  void SetUp() override {
    OutputWorld::SetUp();
    AddBuilding({4, 4, 4, 4}, 1);
    WallDBIndexZ(4, 4, 1) = 0;  // the underside, though it lies on the ground
    AddBrickWalls();
    BuildingNrGrid(4, 4, 1) = 1;
    BuildingStates.resize(2), BuildingCount = 1;
    TBuildingModelstate& house = BuildingStates[1];
    house.ispresent = true, house.orgBuildingNr = 17, house.name = "House";
    house.volume = 8, house.Facadesurface = 20, house.Temp = 295.15, house.Tair_at_facade = 20 * 293.15;
    house.Energyflux = {100, 200, 300, 400, 500, 600, 700, 800}, house.VapourFlux = {20, 40};
    OutputBuildings = true;
  }

  static TBuildingWall& WallX(int i, int j, int k) { return WallElements[WallElementIndexX(i, j, k)]; }

  // A variable on the faces of the house.
  static std::vector<float> FacesOf(const ResultPair& pair, const std::string& variable) {
    return {pair.At(variable, 4, 4, 1, 0), pair.At(variable, 5, 4, 1, 0), pair.At(variable, 4, 4, 1, 1),
            pair.At(variable, 4, 5, 1, 1), pair.At(variable, 4, 4, 2, 2), pair.At(variable, 4, 4, 1, 2)};
  }
};

TEST_F(Facades, StateOfTheWalls) {
  DirectSWTop = 500;
  WallX(4, 4, 1).WallMicroClimate.Rad_Sw_Dir = 249, WallX(5, 4, 1).WallMicroClimate.Rad_Sw_Dir = 250;
  WallX(4, 4, 1).Twallnodes = {301.15, 302.15, 303.15, 304.15, 305.15, 306.15, 307.15};
  WallX(4, 4, 1).Rad_lw_input_Wall = 400, WallX(4, 4, 1).Rad_lw_emitted_Wall = 450, WallX(4, 4, 1).q_FluxWall = 2;
  TBuildingWall& fence = WallX(5, 4, 1);
  fence.SidesInAir = 2, fence.Rad_lw_input_Wall = 900, fence.Rad_lw_emitted_Wall = 440;
  WriteBuildingQDX("Pair", "", fsNormal);
  const ResultPair pair(BuildingsDynamicFolder + "/Pair");
  EXPECT_EQ(pair.header.filetype, 3);
  EXPECT_EQ(pair.header.numberVars, 23);
  const std::size_t cells = 8 * 8 * 6;
  ASSERT_EQ(pair.data.size(), cells * (1 + 3 * 23));
  EXPECT_EQ(pair.data[3 * 8 + 3], 1);  // the leading block tells what the cells hold
  EXPECT_EQ(std::count(&pair.data[cells], &pair.data[4 * cells], -999.F), std::ptrdiff_t(3 * cells - 6));

  EXPECT_EQ(pair.At("Wall shading flag", 4, 4, 1, 0), 1);
  EXPECT_EQ(pair.At("Wall shading flag", 5, 4, 1, 0), 0);
  EXPECT_EQ(pair.At("Wall: Temperature Node 1/ outside", 4, 4, 1, 0), 28);
  EXPECT_EQ(pair.At("Wall: Temperature Node 7/ inside", 4, 4, 1, 0), 34);
  EXPECT_EQ(pair.At("Wall: Longwave Energy Balance", 4, 4, 1, 0), -50);
  EXPECT_EQ(pair.At("Wall: Longwave Energy Balance", 5, 4, 1, 0), 20);  // of both sides
  EXPECT_FLOAT_EQ(pair.At("Building: Sum Humidity Flux at facade", 4, 4, 1, 0), 2.58F);
  EXPECT_THAT(FacesOf(pair, "Building: Temperature of building (inside)"), Each(22));

  DirectSWTop = 0, IndoorTempConst = true;
  WriteBuildingQDX("Pair", "", fsNormal);
  const ResultPair night(BuildingsDynamicFolder + "/Pair");
  EXPECT_THAT(FacesOf(night, "Wall shading flag"), Each(1));
  EXPECT_THAT(FacesOf(night, "Building: Energy to keep Air Temperature building constant (inside)"), Each(100));
}

// A greening in a substrate, one without, and a bare wall.
TEST_F(Facades, Greenings) {
  GreeningDB.Data[0] = {}, GreeningDB.Data[0].LAI = 3, GreeningDB.Data[0].SimplePlantThickness = 0.2F;
  GreeningDB.Data[1] = GreeningDB.Data[0], GreeningDB.Data[1].hasSubstrate = true;
  GreeningDB.Data[1].sthicknessLayer.fill(0.05F);
  TBuildingWall &east = WallX(5, 4, 1), &west = WallX(4, 4, 1);
  east.Greening = std::make_unique<tGreening>(1, east), west.Greening = std::make_unique<tGreening>(0, west);
  tGreening& greening = *east.Greening;
  greening.GreeningPlant.Tleafs = 303.15, greening.GreeningPlant.j_Trans = 0.02;
  greening.InCanopyClimate.Tair = 301.15, greening.GreeningMicroClimate.Tair = 299.15;
  tGreeningSubstrate& substrate = *greening.GreeningSubstrate;
  substrate.T_SubstrateNodes[0] = 298.15, substrate.T_SubstrateNodes[6] = 296.15;
  substrate.SubstrateMicroclimate.Tair = 297.15, substrate.j_evapo = 0.04;
  GreeningsPresent = true;
  WriteBuildingQDX("Pair", "", fsNormal);

  const ResultPair pair(BuildingsDynamicFolder + "/Pair");
  EXPECT_EQ(pair.header.numberVars, 51);
  ASSERT_EQ(pair.data.size(), 8u * 8 * 6 * (1 + 3 * 51));
  const std::tuple<const char*, double, double> expected[] = {
      {"Greening: Temperature Leaves", 30, 19.85},
      {"Greening: Air Temperature Canopy", 28, -273.15},
      {"Greening: Air Temperature in front of greening", 26, -273.15},
      {"Greening: Transpiration Flux", 0.0387, 0},  // 3 m² of leaves in a cell of 2 m
      {"Greening: Water access factor", greening.GetWaterAccess(), 1},
      {"Substrate: Temperature Node 1/ outside", 25, -999},
      {"Substrate: Temperature Node 7/ inside", 23, -999},
      {"Substrate: Air Temperature in front of substrate", 24, -999},
      {"Substrate: Humidity Flux at substrate", 0.0258, -999}};
  for (const auto& [variable, withSubstrate, without] : expected) {
    EXPECT_NEAR(pair.At(variable, 5, 4, 1, 0), withSubstrate, 1e-5) << variable;
    EXPECT_NEAR(pair.At(variable, 4, 4, 1, 0), without, 1e-4) << variable;
    EXPECT_EQ(pair.At(variable, 4, 4, 1, 1), -999) << variable;
  }
}

TEST_F(Facades, PropertiesOfTheWalls) {
  MaterialDB.Data[2].reflection = 0.7F, MaterialDB.Data[2].emissivity = 0.8F;
  SingleWallDB.Data[1].MaterialIndex = 2, SingleWallDB.Data[1].transmissionWall = 0.5F;
  SingleWallX(7, 7, 1) = 1, WallDBIndexX(7, 7, 1) = 1;  // a fence
  GreeningDB.Data[3].LAI = 2.5F, GreeningDBIndexY(4, 4, 1) = 3;
  FaceViewShedGrid.AddCell(4, 4, 1);
  FaceViewShedGrid.Record(4, 4, 1, 1) = {0.5, 0.25, 0.0625, 0.125};
  WriteBuildingStaticQDX("Pair", "", fsNormal);
  const ResultPair pair(BuildingsStaticFolder + "/Pair");
  EXPECT_EQ(pair.header.fileContent, fcFacadeStatic);
  EXPECT_EQ(pair.header.Sunposition, -999);
  EXPECT_EQ(pair.header.WindInflow, -999);
  ASSERT_EQ(pair.data.size(), 8u * 8 * 6 * (1 + 3 * 10));
  EXPECT_THAT(FacesOf(pair, "Albedo of facade"), Each(0.4F));
  EXPECT_THAT(FacesOf(pair, "Building number"), Each(17));
  EXPECT_THAT(FacesOf(pair, "Facade/ Roof Greening LAI"), ElementsAre(-999, -999, 2.5, -999, -999, -999));
  EXPECT_EQ(pair.At("View factor sky", 4, 4, 1, 1), 0.5);
  EXPECT_EQ(pair.At("View factor soil", 4, 4, 1, 1), 0.25);
  EXPECT_EQ(pair.At("View factor veg", 4, 4, 1, 1), 0.0625);
  EXPECT_EQ(pair.At("View factor bldg", 4, 4, 1, 1), 0.125);
  EXPECT_EQ(pair.At("View factor sum", 4, 4, 1, 1), 0.9375);
  const auto fence = [&](const std::string& variable) { return pair.At(variable, 7, 7, 1, 0); };
  EXPECT_THAT((std::vector{fence("Albedo of facade"), fence("Transmission of facade"), fence("Emissivity of facade"),
                           fence("Building number")}),
              ElementsAre(0.7F, 0.5F, 0.8F, -999));
}

// Faces count by the direction in which they look; the top level and the excluded border don't count.
TEST_F(Facades, Statistics) {
  ModelRotation = 100, DY[4] = 3;
  WallDB.Data[1].addValue1 = 20, WallDBIndexX(4, 4, 1) = 1;  // the west wall is green
  LADField(4, 4, 2) = 1;                                     // and so is the roof
  SingleWallY(7, 7, 1) = 1, WallDBIndexY(7, 7, 1) = 1;       // a fence never is, whatever wall has its number
  SingleWallZ(7, 7, 2) = 1, WallDBIndexZ(7, 7, 2) = 1, LADField(7, 7, 2) = 1;  // nor is a pergola
  WallDBIndexX(5, 5, NZ) = 0;
  WriteBuildingStatistics("Run");
  const std::string path = BuildingsStaticFolder + "/Run Buildings Statistic.DAT";
  const auto lines = ReadTextLines(path).value();
  EXPECT_THAT(std::vector(lines.begin() + 5, lines.end()),
              ElementsAre("Facade_0deg/North 100.0000 2 8.00 0 0.00", "Facade_90deg/East 190.0000 1 6.00 0 0.00",
                          "Facade_180deg/South 280.0000 1 4.00 0 0.00", "Facade_270deg/West 10.0000 1 6.00 1 6.00",
                          "Roof  Up  2 10.00 1 6.00", "Overhang  Down   1 6.00 -- --"));
  NestingGrids = 4;
  for (const tFacadeStat& sums : CalcFacadeStatistics()) EXPECT_EQ(sums.ElementCount, 0);
}

TEST_F(Facades, BuildingListAndSeries) {
  BuildingStates.resize(3), BuildingCount = 2;  // the second has no cells
  const std::string path = BuildingsDynamicFolder + "/Run Building 17.DAT";
  const std::string log = LogOf([] { WriteBuildingTimeSeries("Run"); });
  EXPECT_EQ(log, "!! Error: Could not write output file " + path + "\n");  // never begun
  WriteBuildingList("Run");
  EXPECT_THAT(ReadTextLines(BuildingsStaticFolder + "/Run Building List.DAT").value(),
              ElementsAre("# BldgNr BuildingName Surface Volume", "1 17 House 20.00 8.00"));

  WriteBuildingFileHeaders("Run");
  ModelTime = 630;
  WriteBuildingTimeSeries("Run");
  OutputBuildings = false;
  WriteBuildingTimeSeries("Run");
  const auto series = ReadTextLines(path).value();
  ASSERT_EQ(series.size(), 2u);
  EXPECT_EQ(
      series[1],
      "10.50 21.06.2018 12.00.00 22.00000 20.0000 100.0000 5.0000 10.0000 15.0000 20.0000 35.0000 25.0000 30.0000 "
      "40.0000 1.0000 2.0000");
  EXPECT_EQ(Files().size(), 2u);
}

}  // namespace
}  // namespace quorvel
