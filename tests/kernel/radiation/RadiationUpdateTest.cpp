#include <gtest/gtest.h>

#include <cmath>

#include "common/workspace/Location.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/Emission.h"
#include "kernel/radiation/RadiationUpdate.h"
#include "kernel/radiation/ReflectedFluxes.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/radiation/viewsphere/ViewSphere.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/House.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

const DateTime Noon = MakeDateTime(2018, 6, 21, 12), Midnight = MakeDateTime(2018, 6, 21, 0);

void OpenWorld(int size, int levels) {
  EmptyWorld(size, size, levels, 2);
  ModelLocation = {"", 50, 8, 15, 0, ""};
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 293.15, Q1D[k] = 7;
}

TEST(RadiationUpdate, OpenGroundByDayAndNight) {
  OpenWorld(12, 8);
  CalcViewFactors();
  ActRadiation(Noon);
  EXPECT_GT(DirectSWTop, 700);
  const double onGround = DirectSW(6, 6, 1) * DirectSWHorFactor(6, 6) + DiffuseSWAtCell(6, 6, 1);
  EXPECT_NEAR(onGround, DirectSWTop * SinDeg(SunPosition.height) + DiffuseSWTop, 1e-3);
  EXPECT_EQ(ShadowFlag(6, 6), 0);

  const double h = SunPosition.height;
  const double longwave = 0.5 * (double(LWFluxes[ViewUp](6, 6, 1)) + LWFluxes[ViewDown](6, 6, 1));
  const double light = 0.5 * (double(RadiationFields[ViewUp](6, 6, 1)) + RadiationFields[ViewDown](6, 6, 1)) +
                       DiffuseSWTop + (0.42 * CosDeg(h) + 0.043 * SinDeg(h)) * DirectSWTop;
  EXPECT_NEAR(MeanRadTemp(6, 6, 1), std::pow((longwave + 0.7 / 0.97 * light) / 5.67e-8, 0.25), 1e-3);
  EXPECT_FLOAT_EQ(LWFluxes[ViewUp](6, 6, 1), float(LWDownTop));

  ActRadiation(Midnight);
  EXPECT_EQ(DirectSWTop + DiffuseSWTop + DirectSW(6, 6, 1) + DiffuseSWAtCell(6, 6, 1), 0);
  EXPECT_EQ(ShadowFlag(6, 6), 1);
  EXPECT_GT(MeanRadTemp(6, 6, 1), 250);
  EXPECT_LT(MeanRadTemp(6, 6, 1), 293);
}

TEST(RadiationUpdate, SolidCellsHaveNoRadiation) {
  OpenWorld(12, 8);
  AddBuilding({5, 7, 5, 7}, 3);
  CalcViewFactors();
  ActRadiation(Noon);
  EXPECT_EQ(DirectSW(6, 6, 2), 0);
  EXPECT_EQ(MeanRadTemp(6, 6, 2), Missing);
  EXPECT_GT(LWFluxes[ViewNorth](6, 8, 2), 100);  // the north wall, at the air cell before it
  EXPECT_GT(LWFluxes[ViewSouth](6, 5, 2), 100);  // the south wall, at its own cell
  EXPECT_GT(LWFluxes[ViewEast](8, 6, 2), 100);
  EXPECT_GT(LWFluxes[ViewWest](5, 6, 2), 100);
}

// Where all surfaces and the sky emit alike, every wall receives just that: also one at the border of the grid, and one
// whose building carries a single wall on its other side.
TEST(RadiationUpdate, WallsReceiveWhatTheirSurroundingsEmit) {
  constexpr double Emitted = 450;
  OpenWorld(12, 8);
  AddBuilding({1, 3, 1, 2}, 3), AddBuilding({7, 7, 5, 8}, 3);
  SingleWallX(8, 6, 2) = 1, HasSingleWalls = true;
  AddBrickWalls();
  for (TBuildingWall& wall : WallElements) wall.Rad_lw_emitted_Wall = Emitted;
  LWEmitted.Fill(Emitted), LWDownTop = Emitted;
  PotTemp.Fill(std::pow(Emitted / CalcEmission(0.96, 1), 0.25));

  for (const bool withSphere : {false, true}) {
    ResetRadiationFields();
    CalcViewFactors();
    if (withSphere) IVSResolution = {30, 30, 45, 45}, CalcIndexedViewSphere();
    CalcReflectionAndLongwaveFluxes();
    for (const TBuildingWall& wall : WallElements)
      EXPECT_NEAR(wall.GetMicroclimateAtElement().Rad_LW_Input, Emitted, 0.01)
          << wall.WallCell.i << ' ' << wall.WallCell.j << ' ' << wall.WallCell.k << " looks to " << int(wall.ViewDir);
  }
}

// The same under a roof that lets light through, and under leaves: what they hide of the sky they emit themselves. The
// sail is the only wall of its area.
TEST(RadiationUpdate, LongwaveUnderGlassAndLeavesCountsOnce) {
  constexpr double Emitted = 420;
  for (const double transmission : {0.0, 0.8}) {
    OpenWorld(14, 8);
    AddTree({2, 4, 2, 4}, 2, 4, 0.3);
    Plant3DDB.Data[0].Transmittance = 0.3F;
    MaterialDB.Data[0] = Glass(), MaterialDB.Data[0].transmission = float(transmission);
    SingleWallDB.Data[0].Thickness = SingleWallDB.Data[0].Roughnesslength = 0.01F;
    for (int i = 6; i <= 12; ++i)
      for (int j = 6; j <= 12; ++j) SingleWallZ(i, j, 3) = 1, WallDBIndexZ(i, j, 3) = 0;
    HasSingleWalls = true;
    SetupWallInventory();
    for (TBuildingWall& wall : WallElements) wall.Rad_lw_emitted_Wall = Emitted;
    LWDownTop = Emitted;
    PotTemp.Fill(std::pow(Emitted / CalcEmission(0.96, 1), 0.25));
    LeafTemp.Fill(float(std::pow(Emitted / CalcEmission(0.97, 1), 0.25)));
    CalcViewFactors();
    CalcReflectionAndLongwaveFluxes();
    EXPECT_NEAR(LWFluxes[ViewUp](9, 9, 1), Emitted, 5) << "under the sail of " << transmission;
    EXPECT_NEAR(LWFluxes[ViewUp](3, 3, 1), Emitted, 5) << "under the tree";
  }
}

// Light that leaves scatter goes with the leaves and with the sun.
TEST(RadiationUpdate, ScatteredLight) {
  OpenWorld(12, 8);
  AddTree({4, 8, 4, 8}, 3, 5, 0.6);
  CalcViewFactors();
  ActRadiation(Noon);
  EXPECT_GT(ScatteredSW(6, 6, 4), 20);
  EXPECT_EQ(ScatteredSW(6, 6, 1), 0);
  LADField(6, 6, 4) = 0;
  ActRadiation(Noon);
  EXPECT_EQ(ScatteredSW(6, 6, 4), 0);
  ActRadiation(Midnight);
  EXPECT_EQ(ScatteredSW(6, 6, 3), 0);
}

TEST(RadiationUpdate, BorderTakesTheMeanOfTheOpenColumns) {
  OpenWorld(16, 8);
  NestingGrids = 2;
  AddBuilding({6, 8, 6, 10}, 4);
  CalcViewFactors();
  ActRadiation(Noon);
  EXPECT_LT(DirectSW(1, 8, 1), DirectSWTop);
  EXPECT_EQ(DirectSW(1, 8, 1), DirectSW(16, 3, 1));
  EXPECT_NEAR(DirectSW(1, 8, 7), DirectSWTop, 1e-9);  // above all shadows
  EXPECT_EQ(DirectSW(12, 3, 1), DirectSWTop);
  BorderSWLevelling = false;
  ActRadiation(Noon);
  EXPECT_EQ(DirectSW(1, 8, 1), DirectSWTop);
}

TEST(RadiationUpdate, ForcedRadiationWins) {
  OpenWorld(8, 6);
  CalcViewFactors();
  ActRadiation(Noon);
  const double computedLongwave = LWDownTop;
  ForceRad = true;
  ForcingNow.fdirRad = 500, ForcingNow.fdifRad = 90, ForcingNow.flwRad = 0;
  ActRadiation(Noon);
  EXPECT_EQ(DirectSWTop, 500);
  EXPECT_EQ(DiffuseSWTop, 90);
  EXPECT_EQ(LWDownTop, computedLongwave);
  ForcingNow.flwRad = 333;
  ActRadiation(Noon);
  EXPECT_EQ(LWDownTop, 333);
  RuzazeduActive = true;
  ActRadiation(Noon);
  EXPECT_NE(DirectSWTop, 500);
}

TEST(RadiationUpdate, SameBitsForEveryNumberOfThreads) {
  OpenWorld(24, 10);
  NestingGrids = 3;
  AddBuilding({6, 9, 6, 12}, 6), AddTree({12, 15, 8, 11}, 2, 5, 1.3);
  CalcViewFactors();
  std::array<std::vector<float>, 2> results;
  for (const int threads : {1, 4}) {
    CPUSettings.SetActiveCores(threads);
    ActRadiation(MakeDateTime(2018, 6, 21, 17));
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 1; k <= NZ; ++k) results[threads > 1].push_back(MeanRadTemp(i, j, k));
  }
  CPUSettings.SetActiveCores(CPUSettings.NrCoresAvailable);
  EXPECT_EQ(results[0], results[1]);
}

}  // namespace
}  // namespace quorvel
