#include <map>
#include <span>
#include <sstream>

#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SectorFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/output/partners/AgentFile.h"
#include "kernel/output/partners/BoughwayFiles.h"
#include "kernel/output/partners/BuildingExport.h"
#include "kernel/output/partners/FrondelFiles.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

using PartnerFiles = OutputWorld;

TEST_F(PartnerFiles, AgentsGetThePedestrianLevelInsideTheBorder) {
  NestingGrids = 2, IncludeNestingGrids = true, ModelRotation = 100;
  SetWind(Wind{3, 0, 4});
  BioClimateLevel.Fill(1), MeanRadTemp.Fill(300);
  BioClimateLevel(4, 3) = 3, PotTemp(4, 3, 3) = 301, MeanRadTemp(4, 3, 3) = 364, SectorLWBioLevel[7](4, 3) = 444;
  TRefProfile[Level2m] = 290, T1D[Level2m] = 280, SunPosition = {-5, 40};
  WriteStrolvanData("Run_noon");

  const std::vector<float> values = ReadFloats(AgentsFolder + "/Run_noon.PCD");
  ASSERT_EQ(values.size(), 12u + 23 * 4 * 4);
  using testing::_;
  EXPECT_THAT(std::span(values).first(12), testing::ElementsAre(2, 23, 4, 4, 2, 2, 290, _, _, 301, -5, 40));
  const auto second = std::span(values).subspan(12 + 23, 23);
  EXPECT_THAT(second.first(7), testing::ElementsAre(_, 301, _, 364, 5, 370, 0));
  EXPECT_EQ(second[22], 444);
}

TEST_F(PartnerFiles, FrondelWeighsTheAirThatEntersAndLeaves) {
  NestingGrids = 1;
  AddTerrain({3, 3, 2, 7}, 2);
  SetWind([](double, double y, double z) { return Wind{z > 10 ? 0.0 : y < 8 ? 1.0 : 3.0, 0, 0}; });
  PotTemp.Fill(293.15), SpecHumField.Fill(CalcQSat(293.15) / 2);
  for (int j = 5; j <= 8; ++j) PotTemp(7, j, Level2m) += 4, PotTemp(4, j, Level2m) -= 4;
  DirectSWTop = 500, DirectSW.Fill(500), DirectSW(1, 1, Level2m) = DirectSW(1, 1, 1) = 0;
  LambertFactor.Fill(0.5), SurfAlbedo.Fill(0.2), SoilHeatDiff.Fill(7e-7), WaterFlux.Fill(1e-4f);
  TopSoilConductivity.Fill(2), SoilTemp.Fill(293.05);
  LADField(3, 3, 2) = 1.5, CO2SourceField(3, 3, 2) = -0.1, LeafVapourFlux(3, 3, 2) = 10, LeafVapourFlux(3, 4, 2) = -10;
  WriteFrondelFiles("Run");
  WriteFrondelData("noon", "", fsNormal);

  const ResultPair pair(FrondelFolder + "/noon");
  EXPECT_EQ(pair.At("Cell Function", 1, 1), -1);
  EXPECT_EQ(pair.At("Cell Function", 6, 3), 1);
  EXPECT_EQ(pair.At("Cell Function", 3, 1), 0);
  EXPECT_FLOAT_EQ(pair.At("Cell Weight per z-level", 6, 6), 0.25);

  const auto profile = ReadTextLines(FrondelFolder + "/Run_Profile.DAT").value();
  ASSERT_EQ(profile.size(), 7u);
  EXPECT_THAT(profile.back(), testing::EndsWith(" 11.00 -999.0000 -999.0000 -999.0000"));

  std::istringstream status(ReadTextLines(FrondelFolder + "/Run_Status.DAT")->at(1));
  std::string text;
  status >> text >> text >> text >> text;
  const std::pair<const char*, double> columns[] = {{"inflow", 20},
                                                    {"outflow", 23},
                                                    {"difference", 3},
                                                    {"CO2", -0.1 * 1.29 * 8 * 3.6},
                                                    {"temperature", 20},
                                                    {"humidity", CalcQSat(293.15) / 2},
                                                    {"relative", 50},
                                                    {"storage", 63 * 200 * 7e-7},
                                                    {"its mean", 0.00014},
                                                    {"diffusivity", 0.7},
                                                    {"soil heat", 40},
                                                    {"light", 63 * 250 * 4 / 1000.0},
                                                    {"albedo", 0.2},
                                                    {"shade", 0.016},
                                                    {"ground", 64 * 4 * 1e-4},
                                                    {"plants", 10 * 1.29 * 8 / 1000},
                                                    {"leaf area", 12}};
  for (const auto& [name, expected] : columns) {
    ASSERT_TRUE(status >> text) << name;
    EXPECT_NEAR(ReadReal(text), expected, 1e-3 * std::abs(expected)) << name;
  }
  EXPECT_FALSE(status >> text);
}

TEST_F(PartnerFiles, BuildingTablesAverageByOrientation) {
  AddBuilding({3, 4, 3, 3}, 2);
  AddBrickWalls();
  SetWind(Wind{2, 0, 0});
  DirectSWTop = 800;
  for (TBuildingWall& wall : WallElements) {
    wall.BuildingNr_ORIG = 12;
    if (wall.ViewDir == ViewEast) wall.CellArea *= 2;
    const bool sunlit = wall.ViewDir == ViewSouth && wall.FreeCell.k == 2;
    const double T = wall.ViewDir == ViewUp ? 303.15 : wall.ViewDir == ViewEast ? 298.15 : 293.15;
    wall.WallMicroClimate = {.Tair = T, .qAir = CalcQSat(T), .Rad_Sw_Dir = sunlit ? 800.0 : 0, .lambert = 0.5};
  }
  BPSBuildingNumbers = {12, 99};
  ExportBuildingCSV();
  ExportBuildingCSV();

  const auto table = [](const std::string& number) {
    const auto lines = ReadTextLines(BuildingsBPSFolder + "/CSV_Building_" + number + ".csv").value();
    EXPECT_EQ(lines.size(), 3u);
    const auto names = SplitCommaList(lines.at(0)), fields = SplitCommaList(lines.at(2));
    EXPECT_EQ(names.size(), 72u);
    std::map<std::string, std::string> row;
    for (std::size_t n = 0; n < names.size(); ++n) row[names[n]] = fields.at(n);
    return row;
  };
  auto row = table("12");
  const std::pair<const char*, double> cases[] = {{"AirTempInFrontOfFacade_TOP", 30},
                                                  {"AirTempInFrontOfFacade_North", 20},
                                                  {"AirTempInFrontOfFacade_EAST", 25},
                                                  {"AirTempInFrontOfAllFacades_MEAN", 23},
                                                  {"RelativeAirHumidityInFrontOfAllFacades_MEAN", 100},
                                                  {"DirectShortwaveIncomingOnFacade_SOUTH", 200},
                                                  {"WallShadingAtFacade_SOUTH", 0.5},
                                                  {"WallShadingAtFacade_NORTH", 1},
                                                  {"AirPressureOnFacade_SOUTH", 0},
                                                  {"AirPressureOnFacade_WEST", 0.613 * std::pow(UWind(2, 3, 1), 2)},
                                                  {"WindSpeedInFrontOfAllFacades_MEAN", -999},
                                                  {"FacadeSurfaceAreaInSquareMeters_EAST", 16}};
  for (const auto& [name, value] : cases) EXPECT_NEAR(ReadReal(row.at(name)), value, 1e-9) << name;
  EXPECT_EQ(row["FacadeSurfaceAreaInSquareMeters_SOUTH"], "16.00000000000000000");
  EXPECT_EQ(row["Date"], ModelDateISOStr());
  row = table("99");
  EXPECT_EQ(row["LongwaveIncomingOnFacade_TOP"], "-999.00000000000000000");
  EXPECT_EQ(row["FacadeSurfaceAreaInSquareMeters_TOP"], "0.00000000000000000");
}

TEST_F(PartnerFiles, BoughwayFindsEachTreeAndItsLeaves) {
  NestingGrids = 2, BoughwayActive = true;
  AllocateSectorFields();
  PlantList.emplace_back().PlantGeometry = SimplePlant;
  AddTree({4, 4, 5, 5}, 3, 3, 1.25);
  PlantList[1].name = "By the gate", PlantList[1].isLSystemBased = true, Plant3DDB.Data[0].Name = "Lime";
  WriteBoughwayDefinition("Run", "Test");

  const std::vector<float> grid = ResultPair(BoughwayFolder + "/Run_BWGRID").data;
  EXPECT_THAT(std::span(grid).subspan(4 * 4 * 6), testing::ElementsAre(-999, 4, 5, 3, 1.25, 3, 1, -999));
  const std::string trees = ReadFileBytes(BoughwayFolder + "/Run_TreeList.ListX").value();
  for (const char* tag :
       {"<treename_db> Lime <", "<listindex> 1 <", "<treename_model> By the gate <", "<treeposj> 5 <"})
    EXPECT_THAT(trees, testing::HasSubstr(tag));
}

}  // namespace
}  // namespace quorvel
