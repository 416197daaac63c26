#include <gtest/gtest.h>

#include "kernel/model/CpuSettings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/radiation/ViewFactors.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

double Sum(const tViewshed& view) { return view.Sky + view.Soil + view.Vegetation + view.Building; }

TEST(ViewFactors, OpenGround) {
  EmptyWorld(20, 20, 10, 2);
  CalcViewFactors();
  EXPECT_EQ(ViewShedGrid(10, 10, 1).Sky, 1);
  EXPECT_EQ(ViewShedGrid(10, 10, 1).Sky_onlyBldg, 1);
  EXPECT_EQ(Sum(ViewShedGrid(10, 10, 1)), 1);
  EXPECT_EQ(ViewShedGridDown(10, 10, 7).Soil, 1);
  EXPECT_EQ(Sum(ViewShedGridDown(10, 10, 7)), 1);
  EXPECT_EQ(DiffuseSWFactor(10, 10, 1), 1);
  EXPECT_EQ(ViewShedGrid(10, 10, 0).Sky, 1);  // the surface sees what the air above it sees
}

// Rings weigh the same, and the zenith is one of them: half the sky and a little more.
TEST(ViewFactors, InFrontOfAHighWall) {
  EmptyWorld(16, 60, 22, 2);
  AddBuilding({9, 16, 1, 60}, 22);
  CalcViewFactors();
  const tUpperViewshed& atWall = ViewShedGrid(8, 30, 1);
  EXPECT_GT(atWall.Sky, 0.54);
  EXPECT_LT(atWall.Sky, 0.57);
  EXPECT_NEAR(Sum(atWall), 1, 1e-12);
  EXPECT_NEAR(atWall.Building, 1 - atWall.Sky, 1e-12);
}

TEST(ViewFactors, FacesSeeWhatLiesBeforeThem) {
  EmptyWorld(40, 40, 20, 2);
  AddBuilding({15, 20, 15, 20}, 10);
  AddBuilding({27, 40, 1, 40}, 18);  // a high wall to the east of it
  CalcViewFactors();
  const tViewshed &east = FaceViewShedGrid(21, 18, 4, 0), &west = FaceViewShedGrid(15, 18, 4, 0);
  const tViewshed &south = FaceViewShedGrid(18, 15, 4, 1), &roof = FaceViewShedGrid(18, 18, 11, 2);
  EXPECT_GT(east.Building, 0.35);
  EXPECT_EQ(west.Building, 0);
  EXPECT_NEAR(west.Sky, 0.5, 0.03);
  EXPECT_NEAR(west.Soil, 0.5, 0.03);
  EXPECT_GT(south.Building, 0);
  EXPECT_LT(south.Building, east.Building);
  EXPECT_GT(roof.Sky, 0.7);
  EXPECT_EQ(Sum(FaceViewShedGrid(30, 30, 5, 0)), 0);  // inside a building
  for (const tViewshed* view : {&east, &west, &south, &roof}) EXPECT_NEAR(Sum(*view), 1, 1e-12);
}

TEST(ViewFactors, LeavesHideAPartOfTheSky) {
  EmptyWorld(30, 30, 12, 2);
  AddTree({12, 18, 12, 18}, 4, 6, 0.5);
  CalcViewFactors();
  const tUpperViewshed& below = ViewShedGrid(15, 15, 1);
  EXPECT_EQ(below.Sky_onlyBldg, 1);
  EXPECT_GT(below.Vegetation, 0.3);
  EXPECT_NEAR(below.Sky + below.Vegetation, 1, 1e-9);
  EXPECT_LT(DiffuseSWFactor(15, 15, 1), 0.8);
  EXPECT_LT(DiffuseSWFactor(15, 15, 1), DiffuseSWFactor(3, 3, 1));

  AdvCanopyRadTransfer = false;
  CalcViewFactors();
  EXPECT_EQ(DiffuseSWFactor(15, 15, 1), 1);
}

// A valley is dark although no building or plant stands in it.
TEST(ViewFactors, HillsHideTheSky) {
  EmptyWorld(30, 30, 20, 2);
  AddTerrain({1, 10, 1, 30}, 15), AddTerrain({20, 30, 1, 30}, 15);
  CalcViewFactors();
  EXPECT_LT(ViewShedGrid(15, 15, 1).Sky, 0.6);
  EXPECT_NEAR(ViewShedGrid(15, 15, 1).Soil, 1 - ViewShedGrid(15, 15, 1).Sky, 1e-12);
}

// The east side of a single wall keeps its view on the wall's face, the west side at the cell before it.
TEST(ViewFactors, BothSidesOfASingleWall) {
  EmptyWorld(30, 30, 12, 2);
  for (int j = 1; j <= 30; ++j)
    for (int k = 1; k <= 10; ++k) SingleWallX(16, j, k) = 1, WallDBIndexX(16, j, k) = 0;
  HasSingleWalls = true;
  AddBuilding({22, 30, 1, 30}, 10);
  CalcViewFactors();
  EXPECT_GT(FaceViewShedGrid(16, 15, 2, 0).Building, 0.2);
  EXPECT_EQ(FaceViewShedGrid(15, 15, 2, 3).Building, 0);
  EXPECT_GT(ViewShedGrid(15, 15, 1).Building, 0.3);  // and both hide the sky
  EXPECT_GT(ViewShedGrid(16, 15, 1).Building, 0.3);
}

// In the cell between a house and a low fence, the house looks over the fence and the fence at the house.
TEST(ViewFactors, HouseBehindAFence) {
  EmptyWorld(30, 30, 12, 2);
  AddBuilding({5, 10, 1, 30}, 10);
  for (int j = 1; j <= 30; ++j) SingleWallX(12, j, 1) = 1, WallDBIndexX(12, j, 1) = 0;
  HasSingleWalls = true;
  CalcViewFactors();
  EXPECT_GT(FaceViewShedGrid(11, 15, 1, 0).Sky, 0.2);
  EXPECT_LT(FaceViewShedGrid(11, 15, 1, 3).Sky, 0.1);
}

TEST(ViewFactors, SameBitsForEveryNumberOfThreads) {
  EmptyWorld(24, 24, 10, 2);
  AddBuilding({5, 9, 5, 12}, 6), AddBuilding({15, 18, 3, 20}, 4);
  AddTree({11, 13, 8, 10}, 2, 5, 1.3);
  SingleWallX(15, 6, 2) = 1, WallDBIndexX(15, 6, 2) = 0, HasSingleWalls = true;  // on a wall of the second building
  std::array<std::vector<double>, 2> results;
  for (const int threads : {1, 4}) {
    CPUSettings.SetActiveCores(threads);
    CalcViewFactors();
    auto& result = results[threads > 1];
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 1; k <= NZ; ++k) {
          result.push_back(DiffuseSWFactor(i, j, k)), result.push_back(ViewShedGridDown(i, j, k).Building);
          for (int axis = 0; axis < 3; ++axis) result.push_back(FaceViewShedGrid(i, j, k, axis).Sky);
        }
  }
  CPUSettings.SetActiveCores(CPUSettings.NrCoresAvailable);
  EXPECT_EQ(results[0], results[1]);
  EXPECT_EQ(FaceViewShedGrid(15, 6, 2, 0).Sky, 0);
  EXPECT_GT(FaceViewShedGrid(15, 7, 2, 0).Sky, 0);
}

}  // namespace
}  // namespace quorvel
