#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/surfaces/Buildings.h"
#include "kernel/surfaces/GridLogic.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

class GridLogic : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(8, 8, 6, 2);
    WallDB.index[0].ID = "00WALL", WallDB.index[1].ID = "000000", WallDB.NumDBUsed = 2;
    SingleWallDB.index[0].ID = "000000", SingleWallDB.index[1].ID = "0FENCE", SingleWallDB.NumDBUsed = 2;
    GreeningDB.index[0].ID = "000IVY", GreeningDB.NumDBUsed = 1;
  }
  void TearDown() override { ResetDatabases(); }
};

TEST_F(GridLogic, CellKindsAndBounds) {
  SetBuildingCell(3, 3, 0), SetBuildingCell(3, 3, 1);
  EXPECT_FALSE(IsBuildingCell(3, 3, 0));
  EXPECT_TRUE(IsBuildingCell(3, 3, 1));
  EXPECT_TRUE(IsTerrainCell(4, 4, 0));
  EXPECT_FALSE(IsOutsideModelArea(1, 8, 0));
  EXPECT_TRUE(IsOutsideModelArea(0, 8, 0) && IsOutsideModelArea(1, 9, 0) && IsOutsideModelArea(1, 1, -1));
  EXPECT_EQ(ClampToModelArea2D({0, 13}), (tGridCell2D{1, 8}));
}

TEST_F(GridLogic, HeightsOnAFaceBelongToTheLevelBelow) {
  const std::pair<double, int> cases[] = {{-1, 0}, {0, 0}, {0.1, 1}, {2, 1}, {2.001, 2}, {12, 6}, {1000, 0}};
  for (const auto& [height, level] : cases) EXPECT_EQ(GetKIndexOfHeight(height), level) << height;
}

// The face between two cells belongs to the one with the higher index, from whichever side the wall is seen.
TEST_F(GridLogic, WallsBetweenTwoCells) {
  const tGridCell free{4, 4, 3};
  const struct {
    tViewDir viewDir;
    tGridCell behind, carrier;
    int face;
  } cases[] = {{ViewEast, {3, 4, 3}, {4, 4, 3}, 0}, {ViewSouth, {4, 5, 3}, {4, 5, 3}, 1},
               {ViewWest, {5, 4, 3}, {5, 4, 3}, 0}, {ViewNorth, {4, 3, 3}, {4, 4, 3}, 1},
               {ViewDown, {4, 4, 4}, {4, 4, 4}, 2}, {ViewUp, {4, 4, 2}, {4, 4, 3}, 2}};
  for (const auto& c : cases) {
    EXPECT_EQ(CellBehindWall(free, c.viewDir), c.behind);
    EXPECT_EQ(CellInFront(c.behind, c.viewDir), free);
    EXPECT_EQ(CellOfWallFace(free, c.viewDir), c.carrier);
    EXPECT_EQ(FaceOfViewDir(c.viewDir), c.face);

    EXPECT_FALSE(HasBuildingNeighbour(4, 4, 3, c.viewDir));
    SetBuildingCell(c.behind.i, c.behind.j, c.behind.k);
    EXPECT_TRUE(HasBuildingNeighbour(4, 4, 3, c.viewDir));
  }
  SetBuildingCell(1, 6, 2);  // at the border of the grid
  EXPECT_TRUE(HasBuildingNeighbour(2, 6, 2, ViewEast));
  EXPECT_FALSE(HasBuildingNeighbour(4, 4, 3, 6));
}

TEST_F(GridLogic, WallsOfTheAreaInput) {
  AssignWallMaterials(3, 3, 2, "wall", "", "", false);
  EXPECT_EQ(WallDBIndexX(3, 3, 2), 0);
  EXPECT_EQ(WallDBIndexY(3, 3, 2), -999);
  EXPECT_FALSE(HasSingleWalls);

  testing::internal::CaptureStdout();
  AssignWallMaterials(3, 3, 2, "", "0FENCE", "NOFENC", true);
  AssignWallMaterials(4, 3, 2, "NOWALL", "", "", false);
  const std::string log = testing::internal::GetCapturedStdout();
  EXPECT_EQ(WallDBIndexY(3, 3, 2), 1);
  EXPECT_TRUE(SingleWallY(3, 3, 2) && SingleWallZ(3, 3, 2) && HasSingleWalls);
  EXPECT_EQ(WallDBIndexZ(3, 3, 2), 0);  // the default item of each database
  EXPECT_EQ(WallDBIndexX(4, 3, 2), 1);
  EXPECT_EQ(log,
            " Undefined SingleWall material \"NOFENC\" (Z Wall). Replacing with -00 Default Item\n"
            " Undefined Wall material \"NOWALL\" (X Wall). Replacing with -00 Default Item\n");
}

TEST_F(GridLogic, GreeningsNeedAWall) {
  AssignWallMaterials(3, 3, 2, "00WALL", "00WALL", "", false);
  testing::internal::CaptureStdout();
  AssignGreeningMaterials(3, 3, 2, "IVY", "ROSES", "IVY");
  const std::string log = testing::internal::GetCapturedStdout();
  EXPECT_EQ(GreeningDBIndexX(3, 3, 2), 0);
  EXPECT_EQ(GreeningDBIndexY(3, 3, 2), -999);
  EXPECT_EQ(GreeningDBIndexZ(3, 3, 2), -999);
  EXPECT_THAT(log, HasSubstr(" Undefined Greening material \"ROSES\" (Y Wall). Deleting Greening"));
  EXPECT_THAT(log, HasSubstr(" Greening defined without wall ID \"IVY\" (Z Roof). Deleting Greening"));
}

}  // namespace
}  // namespace quorvel
