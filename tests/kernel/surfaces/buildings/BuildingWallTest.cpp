#include <gtest/gtest.h>

#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/greening/Greening.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

class BuildingWall : public testing::Test {
 protected:
  void SetUp() override { EmptyWorld(8, 8, 6, 2); }
  void TearDown() override { ResetDatabases(); }
};

TEST_F(BuildingWall, BetweenABuildingAndAir) {
  SetBuildingCell(4, 4, 1);
  BuildingNrGrid(4, 4, 1) = 1;
  BuildingStates.resize(2), BuildingStates[1].orgBuildingNr = 17;
  WallDBIndexX(4, 4, 1) = 5;  // the west facade, carried by the building
  WallDBIndexX(5, 4, 1) = 6;  // the east facade, carried by the air
  GreeningDBIndexX(5, 4, 1) = 2;
  GreeningDB.Data[2].LAI = 3;
  WallDBIndexZ(4, 4, 2) = 7;
  DX[5] = 4, DX[3] = 8;  // walls exchange with the air before them
  SetupWallInventory();

  ASSERT_EQ(WallElements.size(), 3u);
  const TBuildingWall &west = WallElements[0], &east = WallElements[1], &roof = WallElements[2];
  EXPECT_EQ(west.ViewDir, ViewWest);
  EXPECT_EQ(west.FreeCell, (tGridCell{3, 4, 1}));
  EXPECT_EQ(west.WallCell, (tGridCell{4, 4, 1}));
  EXPECT_EQ(west.Greening, nullptr);
  EXPECT_EQ(west.deltaWall, 4);

  EXPECT_EQ(east.ViewDir, ViewEast);
  EXPECT_EQ(east.FreeCell, east.WallCell);
  EXPECT_EQ(east.LinkWallDBIndex, 6);
  EXPECT_EQ(east.BuildingNr, 1);
  EXPECT_EQ(east.BuildingNr_ORIG, 17);
  EXPECT_EQ(east.deltaWall, 2);
  EXPECT_EQ(east.SurfaceFactor, 0.25);
  EXPECT_EQ(east.CellArea, 4);
  ASSERT_NE(east.Greening, nullptr);
  EXPECT_EQ(east.Greening->LADweighted, 0.75);
  EXPECT_EQ(WallElementIndexX(5, 4, 1), 1);

  EXPECT_EQ(roof.ViewDir, ViewUp);
  EXPECT_EQ(roof.T_WallSystem, 293);
  EXPECT_NEAR(roof.Rad_lw_emitted_Wall, 397, 0.1);
  EXPECT_EQ(WallElementIndexY(4, 4, 1), -999);
}

// A single wall between two air cells has an element on each side; terrain in front buries one.
TEST_F(BuildingWall, SingleWalls) {
  WallDBIndexY(4, 4, 1) = 1, SingleWallY(4, 4, 1) = 1;
  SetTerrainCell(6, 6, 1);
  WallDBIndexX(6, 6, 1) = 1, SingleWallX(6, 6, 1) = 1;
  SetupWallInventory();
  ASSERT_EQ(WallElements.size(), 4u);
  EXPECT_EQ(WallElements[0].ViewDir, ViewNorth);
  EXPECT_EQ(WallElements[1].ViewDir, ViewSouth);
  EXPECT_EQ(WallElementIndexY(4, 4, 1), 1);
  EXPECT_EQ(WallElements[1].FreeCell, (tGridCell{4, 3, 1}));
  EXPECT_EQ(WallElements[1].BuildingNr, -1);
  EXPECT_TRUE(WallElements[2].FreeCellInDEM);
  EXPECT_FALSE(WallElements[3].FreeCellInDEM);
}

// The ground under the lowest cells has no size.
TEST_F(BuildingWall, AFloorOnTheGround) {
  SetBuildingCell(4, 4, 1);
  WallDBIndexZ(4, 4, 1) = 1, GreeningDBIndexZ(4, 4, 1) = 2;
  GreeningDB.Data[2].LAI = 3;
  SetupWallInventory();
  ASSERT_EQ(WallElements.size(), 1u);
  EXPECT_TRUE(WallElements[0].FreeCellInDEM);
  EXPECT_EQ(WallElements[0].deltaWall, 1);
  EXPECT_FALSE(WallElements[0].Greening) << "no leaves grow into the ground";
}

TEST_F(BuildingWall, ConstructionComesFromItsOwnDatabase) {
  MaterialDB.Data[1].reflection = 0.25f, MaterialDB.Data[2].reflection = 0.5f;
  MaterialDB.Data[2].emissivity = 0.75f;
  WallDB.Data[3].materialIndex = {1, 2, 2}, WallDB.Data[3].thicknessLayer = {0.25f, 0.5f, 1};
  WallDB.Data[3].roughnessLength = 0.125f;
  SingleWallDB.Data[3].MaterialIndex = 2, SingleWallDB.Data[3].Thickness = 0.375f;
  SingleWallDB.Data[3].Roughnesslength = 0.5f;

  TBuildingWall wall;
  wall.LinkWallDBIndex = 3;
  EXPECT_EQ(wall.GetAlbedo(), 0.25);
  EXPECT_EQ(wall.GetZ0Length(), 0.125);
  EXPECT_EQ(wall.GetLayerThickness(1), 0.5);
  EXPECT_EQ(&wall.GetLayerMaterial(1), &MaterialDB.Data[2]);

  wall.IsSingleWall = true;
  EXPECT_EQ(wall.GetAlbedo(), 0.5);
  EXPECT_EQ(wall.GetEmissivity(), 0.75);
  EXPECT_EQ(wall.GetZ0Length(), 0.5);
  EXPECT_EQ(wall.GetLayerThickness(2), 0.125);
}

// In the morning the sun shines on the east wall, at noon on roofs; it never reaches the underside of an overhang.
TEST_F(BuildingWall, MicroclimateInFrontOfTheWall) {
  PotTemp(5, 4, 2) = 300, DirectSW(5, 4, 2) = 800, VWind(5, 4, 2) = -2;
  RadiationFields[ViewEast](5, 4, 2) = 40;
  const auto at = [](tViewDir viewDir, tGridCell wallCell, tSunVector sun) {
    SunPosition = sun;
    TBuildingWall wall;
    wall.WallType = static_cast<std::int8_t>(FaceOfViewDir(viewDir)), wall.ViewDir = static_cast<std::int8_t>(viewDir);
    wall.FreeCell = {5, 4, 2}, wall.WallCell = wallCell;
    return wall.GetMicroclimateAtElement();
  };
  const tSunVector morning{.height = 0, .azimuth = 90}, noon{.height = 60, .azimuth = 180};
  const tMicroclimate east = at(ViewEast, {5, 4, 2}, morning);
  EXPECT_EQ(east.Tair, 300);
  EXPECT_EQ(east.WindSpeed, 2);
  EXPECT_EQ(east.Rad_Sw_Dir, 800);
  EXPECT_EQ(east.Rad_SW_Reflected_Input, 40);
  EXPECT_NEAR(east.lambert, 1, 1e-9);
  EXPECT_EQ(at(ViewWest, {6, 4, 2}, morning).lambert, 0);
  EXPECT_NEAR(at(ViewSouth, {5, 5, 2}, noon).lambert, 0.5, 1e-9);
  EXPECT_NEAR(at(ViewUp, {5, 4, 2}, noon).lambert, std::sqrt(0.75), 1e-9);
  EXPECT_EQ(at(ViewDown, {5, 4, 3}, noon).lambert, 0);
}

TEST_F(BuildingWall, DebugLineNamesWhatIsMissing) {
  TBuildingWall wall;
  wall.LinkWallDBIndex = -999, wall.WallType = 2;
  testing::internal::CaptureStdout();
  wall.PromptDebugData(4, true);
  wall.LinkWallDBIndex = 1, wall.ViewDir = ViewUp;
  wall.PromptDebugData(5, true);  // nothing wrong: no line
  wall.PromptDebugData(6, false);
  const std::string cells = " | Free Cell: -1,-1,-1 | Cell with Wall: -1,-1,-1\n";
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "Wall#4  | Z-Wall | ERROR: View Dir not assigned| Assoc Bldg:-1| Link to WallDB: ????" + cells +
                "Wall#6  | Z-Wall | View: UP| Assoc Bldg:-1| Link to WallDB:1" + cells);
}

}  // namespace
}  // namespace quorvel
