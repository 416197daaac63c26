#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "common/keyedfile/DataXStorage.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/setup/Gridding.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

// Cells of 2 m; every face of a building gets the one wall of the database.
class Buildings : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(12, 12, 10, 2);
    WallDB.index[0].ID = "000000", WallDB.NumDBUsed = 1;
    AreaBuildingList.SetDefaultMaterial("000000", "000000");
  }
  void TearDown() override { ResetDatabases(); }

  static void Building(int i1, int i2, int number, int top) {
    for (int i = i1; i <= i2; ++i) BuildingNrGrid2D(i, 6) = number, BuildingHeight(i, 6) = top;
  }

  static std::string GridAndSetUp() {
    return LogOf([] {
      GridBuildings2D();
      SetupBuildings();
    });
  }
};

// A house of 3 x 1 x 2 cells and a tower that touches it, one level higher: on flat and on raised ground.
TEST_F(Buildings, VolumeAndEnvelopeCountedByHand) {
  for (const int terrain : {0, 4}) {
    SetUp();
    TerrainHeight.Fill(terrain);
    Building(3, 5, 9, 4), Building(6, 6, 5, 6);
    const std::string log = GridAndSetUp();

    ASSERT_EQ(BuildingCount, 2);
    const TBuildingModelstate &house = BuildingStates[1], &tower = BuildingStates[2];
    EXPECT_EQ(house.orgBuildingNr, 9);
    EXPECT_EQ(house.volume, 6 * 8);
    EXPECT_EQ(house.Facadesurface, (2 + 2 * 6 + 3) * 4);  // west end, both long sides, roof
    EXPECT_EQ(house.surroundingAirVolume, 17 * 8);
    EXPECT_EQ(tower.orgBuildingNr, 5);
    EXPECT_EQ(tower.volume, 3 * 8);
    EXPECT_EQ(tower.Facadesurface, (3 + 2 * 3 + 1 + 1) * 4);
    EXPECT_EQ(tower.Temp, IndoorTemp);
    EXPECT_EQ(BuildingNrGrid2D(6, 6), 2);
    EXPECT_THAT(log, HasSubstr("[1]: Bldg. 9 \"\": Envelope surface= 68.00 m², Volume= 48.00 m³\n"));
    EXPECT_THAT(log, HasSubstr(":: OK: Number of walls equals in new an old system (=28)"));
  }
}

TEST_F(Buildings, WallsWithoutABuildingNumberHaveAHeatedRoom) {
  Building(4, 4, 0, 4);
  GridAndSetUp();
  EXPECT_EQ(BuildingCount, 0);
  ASSERT_FALSE(WallElements.empty());
  EXPECT_EQ(WallElements[0].BuildingNr, 0);
  EXPECT_EQ(WallElements[0].BuildingNr_ORIG, -999);
  EXPECT_FALSE(BuildingStates[0].ispresent);
  EXPECT_EQ(BuildingStates[0].Temp, IndoorTemp);
}

TEST_F(Buildings, MeansNeedMoreThanTenWalls) {
  Building(3, 3, 1, 4), Building(6, 7, 2, 4);  // 9 and 14 faces
  GridAndSetUp();
  for (TBuildingWall& wall : WallElements) wall.SetConstTemp(wall.BuildingNr == 1 ? 280 : 300);
  EXPECT_EQ(GetBuildingMeanWallTemperature(2), 300);
  EXPECT_NEAR(GetBuildingMeanWallTemperature(1), (9 * 280 + 14 * 300) / 23.0, 1e-9);
  EXPECT_NEAR(CalcMeanWallTemperature(), (8 * 280 + 12 * 300) / 20.0, 1e-4);  // roofs don't count
  FreeBuildingWalls();
  EXPECT_EQ(GetBuildingMeanWallTemperature(1), 0);
}

TEST(BuildingList, FirstEntryOfANumberCounts) {
  tBuildingList list;
  list.SetDefaultMaterial("WALL0001", "ROOF");
  for (const auto& [number, name] : {std::pair{3, "a"}, {3, "b"}, {4, "c"}})
    list.Buildinginfo.emplace_back().InternalNr = number, list.Buildinginfo.back().Name = name;
  EXPECT_EQ(list.GetBuildingInfo(3, true).Name, "a");
  EXPECT_EQ(list.GetBuildingInfo(3, true).WallMaterial, "");  // a listed building doesn't take the defaults
  EXPECT_EQ(list.GetBuildingInfo(5, true).WallMaterial, "WALL00");
  EXPECT_EQ(list.GetBuildingInfo(5, false).RoofMaterial, "");
  list.RemoveBuilding(3);
  EXPECT_EQ(list.GetBuildingInfo(3, true).Name, "b");

  list.prepareRenumber(3, 4), list.prepareRenumber(4, 3);
  list.DoRenumber();
  EXPECT_EQ(list.GetBuildingInfo(4, true).Name, "b");
}

TEST(BuildingList, WrittenAndReadAgain) {
  const std::string path = ScratchPath("buildings.INX");
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = "INPX", .Version = 1, .Remark = ""});
  file.InitXFileWriter(path);
  tBuildingList list;
  list.SetBuildingInfo({7, "Library", "0WALL7", "0ROOF7", "", "00MOSS"});
  list.SetBuildingInfo({8, "Shed", "0WALL7", "0ROOF7", "", ""});
  list.WriteBuildingInfoSection(&file);
  file.FinalizeXDataFile();

  TDataXStorage reader;
  reader.InitXFileReader(path);
  list.SetBuildingInfo({9, "old", "", "", "", ""});
  EXPECT_EQ(list.GetBuildingInfoSection(&reader), 2);
  ASSERT_EQ(list.Buildinginfo.size(), 2u);
  EXPECT_EQ(list.Buildinginfo[0].Name, "Library");
  EXPECT_EQ(list.Buildinginfo[0].GreeningRoof, "00MOSS");
  EXPECT_EQ(list.GetBuildingInfoSection(nullptr), -1);
  EXPECT_TRUE(list.Buildinginfo.empty());
  std::filesystem::remove(path);
}

}  // namespace
}  // namespace quorvel
