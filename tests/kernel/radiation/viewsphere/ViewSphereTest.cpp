#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

#include "common/workspace/Location.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/radiation/RadiationUpdate.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/radiation/WallSides.h"
#include "kernel/radiation/viewsphere/ViewSphere.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

const DateTime Noon = MakeDateTime(2018, 6, 21, 12);

// A world with warm ground, where the view sphere is on.
void SphereWorld(int size, int levels) {
  EmptyWorld(size, size, levels, 2);
  ModelLocation = {"", 50, 15, 15, 0, ""};
  for (int k = 0; k <= NZ1D; ++k) T1D[k] = 293.15, Q1D[k] = 7;
  IVSResolution = {30, 30, 45, 45};
  LWEmitted.Fill(450), SurfSWReflected.Fill(100);
  PotTemp.Fill(300);
}

// Wall elements on all sides of the buildings.
void MakeWalls() {
  Field3<std::int16_t>* const walls[] = {&WallDBIndexX, &WallDBIndexY, &WallDBIndexZ};
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        ForEachWallSide(i, j, k, [&](const tWallSide& side) {
          (*walls[FaceOfViewDir(side.viewDir)])(side.cell.i, side.cell.j, side.cell.k) = 0;
        });
  SetupWallInventory();
  for (TBuildingWall& wall : WallElements) wall.Rad_lw_emitted_Wall = 420, wall.Rad_sw_reflected_Wall = 60;
}

// The direction of a sphere that is nearest to an elevation and an azimuth.
tIdxVF Towards(const tIdxViewSphere& sphere, double height, double azimuth) {
  const tIdxVF* nearest = nullptr;
  const auto distance = [&](const tIdxVF& entry) {
    return std::abs(entry.heightAngle - height) + std::abs(std::remainder(entry.aziAngle - azimuth, 360));
  };
  for (const auto& ring : sphere.fIdxVF_ar)
    for (const tIdxVF& entry : ring)
      if (!nearest || distance(entry) < distance(*nearest)) nearest = &entry;
  return *nearest;
}

TEST(ViewSphere, WhatTheDirectionsSee) {
  SphereWorld(30, 14);
  AddBuilding({18, 22, 1, 30}, 8), MakeWalls();
  AddTree({5, 7, 10, 20}, 1, 8, 0.4);
  CalcIndexedViewSphere();
  const tIdxViewSphere sphere = IdxViewSphereGrid(14, 15, 2);
  ASSERT_EQ(sphere.fIdxVF_ar.size(), 8u);
  EXPECT_EQ(sphere.fIdxVF_ar[3].size(), 12u);

  const tIdxVF wall = Towards(sphere, 15, 75), sky = Towards(sphere, 90, 0), soil = Towards(sphere, -90, 0);
  EXPECT_EQ(wall.objecttype_SoilWallSky, otBuilding);
  ASSERT_GE(wall.ObjectIndex_SoilWall, 0);
  EXPECT_EQ(WallElements[wall.ObjectIndex_SoilWall].ViewDir, ViewWest);
  EXPECT_NEAR(wall.ObjectDistance, 7 / std::cos(15 * M_PI / 180) / std::sin(75 * M_PI / 180), 1);
  EXPECT_EQ(GetIVFLWEmitted(wall), 420);
  EXPECT_EQ(GetIVFSWReflected(wall), 60);

  EXPECT_EQ(sky.objecttype_SoilWallSky, otSky);
  EXPECT_NEAR(sky.ContribToDir[ViewUp], 1.0 / 4, 1e-12);
  EXPECT_NEAR(wall.ContribToDir[ViewUp], 1.0 / 12 / 4, 1e-12);
  EXPECT_EQ(GetIVFObjectDBIndex(true, sky), -999);

  EXPECT_EQ(soil.objecttype_SoilWallSky, otSoil);
  EXPECT_EQ(soil.StorageCell, (tGridCell2D{14, 15}));
  EXPECT_EQ(GetIVFObjectDBIndex(true, soil), 2000 + ProfileIndex(14, 15));
  EXPECT_NEAR(GetIVFSurfaceTemp(soil), 300, 1e-9);

  const tIdxVF leaves = Towards(sphere, 15, 285);
  EXPECT_EQ(leaves.objecttype_SoilWallSky, otSky);
  EXPECT_EQ(leaves.objecttype_Vegetation, otVeg);
  EXPECT_EQ(leaves.ObjectIndex_Vegetation.i, 7);  // the first cell of the tree
  LWDownTop = 350, LeafTemp.Fill(290);
  EXPECT_NEAR(GetIVFLWEmitted(leaves), 350 * leaves.transfactor, 1e-9);
  EXPECT_NEAR(GetIVFVegLWEmitted(leaves), 0.97 * 5.67e-8 * std::pow(290, 4) * (1 - leaves.transfactor), 1e-3);

  EXPECT_EQ(IdxViewSphereGrid(20, 15, 2).fIdxVF_ar[3][0].objecttype_SoilWallSky, otNothing);  // inside the building
}

// Leaves in the sun look other than those behind the wall.
TEST(ViewSphere, SeesTheNearSideOfASingleWall) {
  SphereWorld(30, 10);
  for (int j = 1; j <= NY; ++j)
    for (int k = 1; k <= 6; ++k) SingleWallX(15, j, k) = 1, WallDBIndexX(15, j, k) = 0;
  HasSingleWalls = true;
  SetupWallInventory();
  CalcIndexedViewSphere();
  for (const auto& [i, azimuth, side] : {std::tuple{12, 75, ViewWest}, {17, 255, ViewEast}}) {
    const tIdxVF wall = Towards(IdxViewSphereGrid(i, 15, 2), 15, azimuth);
    ASSERT_EQ(wall.objecttype_SoilWallSky, otSingleWall);
    EXPECT_EQ(WallElements[wall.ObjectIndex_SoilWall].ViewDir, side);
  }
}

// What a closed layer of leaves sends up and down is together what it reflects.
TEST(ViewSphere, LeavesReflectTheirLightOnce) {
  SphereWorld(40, 10);
  SurfSWReflected.Fill(0);
  Plant3DDB.Data[0].Albedo = 0.25F;
  AddTree({1, NX, 1, NY}, 5, 5, 50);
  DirectSW.Fill(800);
  CalcIndexedViewSphere();
  CalcEnvironmentRadiationFluxesIVS_VFContrib();
  EXPECT_NEAR(RadiationFields[ViewDown](20, 20, 6) + RadiationFields[ViewUp](20, 20, 4), 0.25 * 800, 0.1);
}

// Both ways of looking at a scene find about the same radiation.
TEST(ViewSphere, AgreesWithTheViewFactors) {
  SphereWorld(40, 14);
  AddBuilding({18, 24, 10, 30}, 8), MakeWalls();
  CalcViewFactors(), CalcIndexedViewSphere();
  std::array<std::vector<float>, 2> results;
  for (const bool sphere : {false, true}) {
    IVSResolution.fHeightAngle_HiRes = sphere ? 30 : -1;
    ActRadiation(Noon);
    results[sphere] = {LWFluxes[ViewUp](16, 20, 1),          LWFluxes[ViewUp](5, 20, 1),
                       LWFluxes[ViewWest](18, 20, 3),        LWFluxes[ViewEast](25, 20, 3),
                       RadiationFields[ViewUp](16, 20, 1),   RadiationFields[ViewDown](5, 5, 5),
                       RadiationFields[ViewWest](18, 20, 3), MeanRadTemp(16, 20, 1)};
  }
  for (std::size_t n = 0; n < results[0].size(); ++n)
    EXPECT_NEAR(results[1][n], results[0][n], 0.1 * results[0][n] + 5) << n;
}

// Leaves reflect the light that they received in the update before, whatever the order of the cells.
TEST(ViewSphere, SameBitsForEveryNumberOfThreads) {
  std::array<std::vector<float>, 2> results;
  for (const int threads : {1, 4}) {
    CPUSettings.SetActiveCores(threads);
    SphereWorld(20, 10);
    AddBuilding({4, 8, 4, 12}, 5), MakeWalls();
    AddTree({11, 14, 8, 12}, 1, 4, 0.8);
    CalcViewFactors(), CalcIndexedViewSphere();
    ActRadiation(Noon), ActRadiation(Noon);
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j) {
        for (int s = 0; s < 8; ++s) results[threads > 1].push_back(SectorSWBioLevel[s](i, j));
        for (int k = 1; k <= NZ; ++k) results[threads > 1].push_back(RadiationFields[ViewUp](i, j, k));
      }
  }
  CPUSettings.SetActiveCores(CPUSettings.NrCoresAvailable);
  EXPECT_EQ(results[0], results[1]);
}

TEST(ViewSphere, PedestriansBesideAWall) {
  SphereWorld(30, 12);
  AddBuilding({18, 22, 1, 30}, 8), MakeWalls();
  CalcViewFactors(), CalcIndexedViewSphere();
  ActRadiation(Noon);
  const int east = 2, west = 6;
  EXPECT_GT(SectorLWBioLevel[east](16, 15), 100);
  EXPECT_LT(SectorSWBioLevel[west](16, 15), SectorSWBioLevel[east](16, 15) * 1.5);
  EXPECT_GT(SectorLWBioLevel[east](16, 15), SectorLWBioLevel[west](16, 15));
  EXPECT_EQ(SectorLWBioLevel[east](5, 15) > 0, true);
}

TEST(ViewSphere, TooLargeForTheMemory) {
  EmptyWorld(10, 10, 6, 2);
  NX = NY = 20000;               // refused before a cell is touched
  IVSResolution = {1, 1, 1, 1};  // 40,000 directions for each cell
  EXPECT_THAT(LogOf(CalcIndexedViewSphere), testing::HasSubstr("!! The view sphere needs"));
  EXPECT_FALSE(IVSResolution.IVSOn());
}

}  // namespace
}  // namespace quorvel
