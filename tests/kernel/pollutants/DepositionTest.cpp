#include <gtest/gtest.h>

#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/objects/AirFilters.h"
#include "kernel/pollutants/Deposition.h"
#include "kernel/setup/Gridding.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/WallFaces.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/PollutantWorld.h"

namespace quorvel {
namespace {

// Cells of 2 m and a wind of 2 m/s; the user's pollutant are particles of 10 µm.
struct Deposition : testing::Test {
  Deposition() {
    EmptyWorld(8, 8, 8, 2);
    DefineGround({Loam(), Asphalt(), WaterSoil()});
    AddSource(SteadySource("0000S1", 1, 1, 1), 4, 4);
    MultiplePollutants = true, UserParticleDiameter = 10;
    StartPollutants();
    SetWind(Wind{2, 0, 0});
    KhVert.Fill(0.1), KmVert.Fill(0.1), PotTemp.Fill(293);
  }

  static void ExpectVelocity(int i, int j, int k, int species, double expected) {
    EXPECT_NEAR(DepositionSpeed[species](i, j, k) / expected, 1, 1e-4) << i << " " << k << " " << species;
  }
};

TEST_F(Deposition, OnTheGroundByItsKind) {
  AddTerrain({6, 6, 1, 8}, 3);
  AddBuilding({7, 7, 1, 8}, 1);
  CalcCellFaceDistances();
  LayGround(1, 4, 4), LayGround(2, 5, 5);
  CalcDepositionVelocities();
  ExpectVelocity(3, 3, 0, SpNO2, 6.5861e-4);
  ExpectVelocity(4, 4, 0, SpNO2, 9.9827e-5);
  ExpectVelocity(5, 5, 0, SpNO2, 5.1539e-5);
  ExpectVelocity(3, 3, 0, SpUser, 0.053160);
  ExpectVelocity(6, 3, 0, SpUser, 0.053160);  // on a hill, too
  EXPECT_EQ(DepositionSpeed[SpUser](7, 3, 0), 0);
}

TEST_F(Deposition, OnRoofsAndSingleWalls) {
  AddBuilding({4, 4, 4, 4}, 2);
  SingleWallZ(6, 6, 4) = 1, WallDBIndexZ(6, 6, 4) = 0, HasSingleWalls = true;
  AddBrickWalls();
  WallElements[WallElementOnFace({6, 6, 4}, ViewUp)].Km = 0.1;
  CalcDepositionVelocities();
  ExpectVelocity(4, 4, 2, SpNO2, 4.9351e-5);
  EXPECT_EQ(WallElements[WallElementIndexZ(4, 4, 3)].Km, 1e-4);
  ExpectVelocity(6, 6, 3, SpNO2, 9.9827e-5);
}

TEST_F(Deposition, OnLeaves) {
  AddTree({3, 5, 3, 3}, 2, 3, 1);
  AeroResistance.Fill(20), StomataRes.Fill(200);
  UWind(4, 3, 2) = 0, AeroResistance(5, 3, 2) = 0;
  CalcDepositionVelocities();
  ExpectVelocity(3, 3, 2, SpNO2, 2.8417e-3);
  ExpectVelocity(3, 3, 2, SpUser, 0.015161);
  ExpectVelocity(4, 3, 2, SpNO2, 2.6771e-6);  // calm
  EXPECT_EQ(DepositionSpeed[SpNO2](5, 3, 2), 0);
  ExpectVelocity(5, 3, 2, SpUser, SettlingVelocity[SpUser]);
}

// An air filter catches nitrogen oxides and particles at its own speed, and nothing else.
TEST_F(Deposition, InAirFilters) {
  AddTree({3, 3, 3, 3}, 2, 2, 1);
  AeroResistance.Fill(20);
  GetObjectsManager().Add(std::make_unique<tVLRObject>("VLO000001", 3, 3));
  ObjectGrid.Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  auto* filter = dynamic_cast<tVLRObject*>(ObjectGrid(3, 3, 2) = GetObjectsManager().GetObject(0));
  filter->fActDepostion = 0.5F;
  VellomarActive = true;
  CalcDepositionVelocities();
  for (int s = 1; s <= NrPollutants; ++s)
    EXPECT_EQ(DepositionSpeed[s](3, 3, 2), s == SpNO || s == SpNO2 || s == SpPMCoarse || s == SpPM25 ? 0.5 : 0);
  GetObjectsManager().ClearObjectGrids();
}

}  // namespace
}  // namespace quorvel
