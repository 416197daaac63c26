#include <gtest/gtest.h>

#include "kernel/model/grid/GridLogic.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

class GridLogic : public testing::Test {
 protected:
  void SetUp() override { EmptyWorld(8, 8, 6, 2); }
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

}  // namespace
}  // namespace quorvel
