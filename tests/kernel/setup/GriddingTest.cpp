#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/setup/Gridding.h"
#include "kernel/setup/WallLogic.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

void FillDatabase(tQuorvelDB& database, const std::vector<std::string>& ids) {
  for (std::size_t n = 0; n < ids.size(); ++n) database.index[n].ID = ids[n];
  database.NumDBUsed = static_cast<int>(ids.size());
}

// Cells of 2 m. Building 7 is listed, with greenings; all others have the defaults.
class Gridding : public testing::Test {
 protected:
  enum { DefaultWall = 1, DefaultRoof, Wall7, Roof7 };
  enum { Facade7 = 1, RoofGreening7 };

  void SetUp() override {
    EmptyWorld(9, 9, 12, 2);
    FillDatabase(WallDB, {"000000", "00WALL", "00ROOF", "0WALL7", "0ROOF7"});
    FillDatabase(GreeningDB, {"000000", "FACADE", "0GREEN"});
    AreaBuildingList.SetDefaultMaterial("00wall", "00roof");
    AreaBuildingList.SetBuildingInfo({7, "Library", "0WALL7", "0ROOF7", "FACADE", "GREEN"});
  }
  void TearDown() override { ResetDatabases(); }

  static void Building(int i, int j, int number, int top, int bottom = 0) {
    BuildingNrGrid2D(i, j) = number, BuildingHeight(i, j) = top, BuildingBottom(i, j) = bottom;
  }

  static std::string Levels(int i, int j) {  // T terrain, B building, . air
    std::string levels;
    for (int k = 0; k <= NZ; ++k) levels += ".TB"[CellKind(i, j, k)];
    return levels;
  }
};

TEST_F(Gridding, BuildingsStandOnTheTerrain) {
  TerrainHeight(3, 5) = TerrainHeight(5, 5) = 3;
  Building(3, 5, 1, 10);
  Building(5, 5, 1, 10), FixedHeight(5, 5) = 1;
  Building(7, 5, 1, 10, 4);
  TerrainHeight(7, 7) = -999;
  GridBuildings2D();

  EXPECT_EQ(Levels(3, 5), "TTTBBBBB.....");  // levels 1 and 2 are centred at 1 and 3 m: the building begins at 4 m
  EXPECT_EQ(Levels(5, 5), "TBBBBB.......");  // its heights count from the model base
  EXPECT_EQ(Levels(7, 5), "T..BBB.......");
  EXPECT_EQ(Levels(7, 7), "T............");
  EXPECT_EQ(TerrainLevel(3, 5), 2);
  EXPECT_EQ(BuildingTopLevel(3, 5), 7);
  EXPECT_EQ(HighestObjectTop, 14);

  EXPECT_FALSE(FaceOpenX(3, 5, 7) || FaceOpenX(4, 5, 7) || FaceOpenY(3, 6, 7) || FaceOpenZ(3, 5, 8));
  EXPECT_TRUE(FaceOpenX(3, 5, 8));
}

TEST_F(Gridding, FacesTakeTheirBuildingsMaterials) {
  Building(4, 4, 7, 4), Building(5, 4, 7, 4);
  Building(7, 4, 1, 8, 4);
  GridBuildings2D();

  EXPECT_EQ(WallDBIndexX(4, 4, 1), Wall7);  // west and east facade
  EXPECT_EQ(WallDBIndexX(6, 4, 1), Wall7);
  EXPECT_EQ(WallDBIndexX(5, 4, 1), -999);  // inside the building
  EXPECT_EQ(WallDBIndexY(4, 4, 2), Wall7);
  EXPECT_EQ(WallDBIndexY(4, 5, 2), Wall7);
  EXPECT_EQ(GreeningDBIndexY(4, 5, 2), Facade7);
  EXPECT_EQ(WallDBIndexZ(4, 4, 3), Roof7);
  EXPECT_EQ(GreeningDBIndexZ(4, 4, 3), RoofGreening7);

  EXPECT_EQ(WallDBIndexX(7, 4, 3), DefaultWall);
  EXPECT_EQ(GreeningDBIndexX(7, 4, 3), -999);
  EXPECT_EQ(WallDBIndexZ(7, 4, 3), DefaultRoof);  // the underside
  EXPECT_EQ(WallDBIndexZ(7, 4, 5), DefaultRoof);
}

TEST_F(Gridding, ItemsThatNoDatabaseHoldsAreNamedWithTheirBuilding) {
  AreaBuildingList.SetBuildingInfo({3, "Town hall", "NOWALL", "NOROOF", "NOLEAF", "NOMOSS"});
  Building(4, 4, 3, 4), Building(6, 6, 7, 4);
  const std::string log = LogOf(GridBuildings2D), building = "** Building 3 \"Town hall\": its ";
  for (const std::string line : {"wall material \"NOWALL\" is in no database and is replaced by \"000000\"\n",
                                 "roof material \"NOROOF\" is in no database and is replaced by \"000000\"\n",
                                 "facade greening \"NOLEAF\" is in no database and is left out\n",
                                 "roof greening \"NOMOSS\" is in no database and is left out\n"})
    EXPECT_THAT(log, HasSubstr(building + line));
  EXPECT_THAT(log, testing::Not(HasSubstr("Building 7")));
  EXPECT_THAT(LogOf(CheckWallLogic), testing::Not(HasSubstr("Logic Error")));
}

TEST_F(Gridding, ColumnWithoutABuildingNumberIsReported) {
  Building(4, 4, -1, 4);
  EXPECT_THAT(LogOf(GridBuildings2D), HasSubstr("ERROR: Non-Assigned 2D Bilding number on 4,4 !"));
  EXPECT_TRUE(IsBuildingCell(4, 4, 1));
}

// Solid cells and walls are those of the area input; the gridding closes their faces and finds the levels.
TEST_F(Gridding, AreaDesignedInThreeDimensions) {
  for (int k = 0; k <= 2; ++k) SetTerrainCell(4, 4, k);
  SetBuildingCell(4, 4, 5);
  SingleWallX(6, 6, 7) = 1, HasSingleWalls = true;
  GridBuildings3D();
  EXPECT_EQ(TerrainLevel(4, 4), 2);
  EXPECT_EQ(BuildingTopLevel(4, 4), 5);
  EXPECT_EQ(HighestObjectTop, 14);  // the single wall
  EXPECT_FALSE(FaceOpenX(6, 6, 7) || FaceOpenZ(4, 4, 5) || FaceOpenZ(4, 4, 6) || FaceOpenX(5, 4, 2));
  EXPECT_TRUE(FaceOpenX(7, 6, 7) && FaceOpenZ(4, 4, 4));
}

// Others read from the heights whether the ground of a column is free.
TEST_F(Gridding, HeightsOfBuildingsAgreeWithTheirCells) {
  SetBuildingCell(4, 4, 3), SetBuildingCell(4, 4, 4), SetBuildingCell(6, 6, 1);
  GridBuildings3D();
  EXPECT_EQ(BuildingHeight(4, 4), 8);
  EXPECT_EQ(BuildingBottom(4, 4), 4);
  EXPECT_EQ(BuildingHeight(6, 6), 2);
  EXPECT_EQ(BuildingBottom(6, 6), 0);

  EmptyWorld(9, 9, 12, 5);
  Building(4, 4, 1, 2);
  EXPECT_THAT(LogOf(GridBuildings2D), HasSubstr("above the ground are left out: 1 columns"));
  EXPECT_EQ(BuildingHeight(4, 4), 0);
}

TEST_F(Gridding, DistancesEndAtSolidFaces) {
  DX[4] = 6;
  SetBuildingCell(6, 5, 1);
  CalcCellFaceDistances();
  EXPECT_EQ(DistXPlus(5, 5, 1), 1);
  EXPECT_EQ(DistXMinus(5, 5, 1), 4);
  EXPECT_EQ(DistZMinus(5, 5, 1), 1);
  EXPECT_EQ(DistZPlus(5, 5, 1), 2);
  EXPECT_EQ(DistXMinus(1, 5, 1), 0);  // the border has no neighbour
}

TEST_F(Gridding, PedestrianLevelIsAir) {
  Level2m = 1;
  for (int k = 1; k <= 3; ++k) SetTerrainCell(4, 4, k), SetBuildingCell(5, 5, k + 1);
  SetColumn2mLevel();
  EXPECT_EQ(BioClimateLevel(4, 4), 4);
  EXPECT_EQ(BioClimateLevel(5, 5), 1);
}

// Levels of 0.6 m up to 3 m, then of 3 m.
TEST_F(Gridding, PedestrianLevelCountsFromTheGround) {
  BaseSpacingZ = 3, UseSplitting = true;
  LogOf(DefineModelGrid);
  Find2mLevel();
  const std::pair<int, int> cases[] = {{0, 3}, {1, 5}, {3, 6}, {6, 7}};
  for (const auto& [terrain, level] : cases) {
    TerrainHeight.Fill(terrain);
    LogOf(GridBuildings2D);
    SetColumn2mLevel();
    EXPECT_EQ(BioClimateLevel(4, 4), level) << terrain;
  }
}

TEST_F(Gridding, WallLogic) {
  SetBuildingCell(4, 4, 1), SetBuildingCell(5, 4, 1);
  for (const int i : {4, 5, 6}) WallDBIndexX(i, 4, 1) = 2, GreeningDBIndexX(i, 4, 1) = 1;
  SetBuildingCell(4, 7, 1), SetBuildingCell(5, 7, 1);
  WallDBIndexX(5, 7, 1) = 2, SingleWallX(5, 7, 1) = 1;
  RemoveInternalWalls();
  EXPECT_EQ(WallDBIndexX(5, 4, 1), -999);
  EXPECT_EQ(GreeningDBIndexX(5, 4, 1), -999);
  EXPECT_EQ(WallDBIndexX(4, 4, 1), 2);
  EXPECT_EQ(GreeningDBIndexX(6, 4, 1), 1);
  EXPECT_EQ(WallDBIndexX(5, 7, 1), 2);  // a single wall stays

  const std::string log = LogOf(CheckWallLogic);
  EXPECT_THAT(log, HasSubstr(" Logic Error: A wall is required at 4,7,1 Type: West but does not exist."));
  EXPECT_THAT(log, HasSubstr("at 4,5,1 Type: North but"));
  EXPECT_THAT(log, HasSubstr("at 4,4,1 Type: South but"));
  EXPECT_THAT(log, HasSubstr("at 4,4,2 Type: Upward but"));
  EXPECT_EQ(WallDBIndexZ(4, 4, 2), 0);
  EXPECT_EQ(WallDBIndexX(4, 4, 1), 2);
}

TEST_F(Gridding, CapturedPoints) {
  EXPECT_FALSE(CheckCapturedPoints());
  for (const auto& [i, j] : {std::pair{3, 4}, {5, 4}, {4, 3}, {4, 5}}) SetBuildingCell(i, j, 2);
  EXPECT_EQ(LogOf([] { EXPECT_TRUE(CheckCapturedPoints()); }), "$$ Warning in Grid: Captured Point at 4,4,2 !\n");
}

}  // namespace
}  // namespace quorvel
