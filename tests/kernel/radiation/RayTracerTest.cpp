#include <gtest/gtest.h>

#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/radiation/RayTracer.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

double TransmissionAlong(const tTraceAngle& direction, int i, int j, int k, tACRTMode_SWRad mode = calcSWDir) {
  return TraceRayTransmission(tRayPath(k, direction), i, j, mode);
}

// The shadow of a box ends where its top edge hides the sun.
TEST(RayTracer, ShadowOfABox) {
  EmptyWorld(60, 60, 20, 1);
  AddBuilding({28, 32, 28, 32}, 10);
  RayGrid.Update();
  const tSunVector sun{45, 180, 0};  // in the south: the shadow falls to the north
  const tSunPaths toSun(sun);
  const int length = 10;  // m, at 45 degrees the height of the box; at the cell centres half a metre less
  for (int j = 33; j <= 32 + length - 1; ++j) EXPECT_TRUE(IsCellShaded(toSun[1], 30, j)) << j;
  for (int j = 32 + length + 1; j <= 60; ++j) EXPECT_FALSE(IsCellShaded(toSun[1], 30, j)) << j;
  for (int j = 1; j <= 27; ++j) EXPECT_FALSE(IsCellShaded(toSun[1], 30, j)) << j;
  EXPECT_FALSE(IsCellShaded(toSun[1], 26, 34));
  EXPECT_FALSE(IsCellShaded(toSun[11], 30, 30));  // on the roof
  EXPECT_TRUE(IsCellShaded(toSun[5], 30, 30));    // inside
  EXPECT_TRUE(IsCellShaded(tSunPaths({0, 180, 0})[1], 5, 5));
}

// A ray that starts just off a west wall is in the cell before it, not in the building.
TEST(RayTracer, StartsInTheCellOfItsOffset) {
  EmptyWorld(30, 30, 12, 2);
  AddBuilding({15, 20, 10, 20}, 6);
  RayGrid.Update();
  const tRayOffset offWestWall{-1.2, 0, 0};
  EXPECT_FALSE(IsCellShaded(tRayPath(3, {30, 270}, offWestWall), 15, 15));
  EXPECT_TRUE(IsCellShaded(tRayPath(3, {30, 90}, offWestWall), 15, 15));
}

// The way through the cells adds up to the way through the area.
TEST(RayTracer, LengthOfTheWay) {
  EmptyWorld(80, 80, 20, 2);
  AddTree({1, 80, 1, 80}, 1, 10, 0.01);  // leaves up to 20 m
  RayGrid.Update();
  for (const tTraceAngle direction : {tTraceAngle{90, 0}, {60, 33}, {35, 110}, {25, 250}}) {
    const double length = (20 - 1) / SinDeg(direction.height);
    EXPECT_NEAR(TraceRay(tRayPath(1, direction), 40, 40).leafArea, 0.01 * length, 0.01 * 1.5) << direction.height;
  }
}

TEST(RayTracer, CanopyModes) {
  EmptyWorld(20, 20, 12, 2);
  AddTree({1, 20, 1, 20}, 3, 6, 0.25);
  Plant3DDB.Data[0].Transmittance = 0.2f;
  RayGrid.Update();
  const tTraceAngle up{90, 0};
  const double area = TraceRay(tRayPath(1, up), 10, 10).leafArea;
  EXPECT_NEAR(area, 2, 0.2);
  const double root = std::sqrt(0.8), reflection = (1 - root) / (1 + root);
  const double ofBeam = 1 - reflection * 2 / 2.6;
  const auto expect = [&](tACRTMode_SWRad mode, double expected) {
    EXPECT_NEAR(TransmissionAlong(up, 10, 10, 1, mode), expected, 1e-6) << int(mode);
  };
  expect(calcSWDir, std::exp(-0.5 * 0.8 * area));
  expect(ACRT_dirPri_DifSec, ofBeam * std::exp(-0.5 * root * area));
  expect(ACRT_dirPri_Only, ofBeam * 0.8 * std::exp(-0.5 * area));
  expect(ACRT_difPri, (1 - reflection) * std::exp(-0.8 * root * area));
  expect(ACRT_dirPri_PAI, std::exp(-0.49967 * 0.8 * area));

  PlantOwner.Fill(-999);  // leaves without a plant let nothing through
  expect(calcSWDir, std::exp(-0.5 * area));
  EXPECT_EQ(TransmissionAlong({0, 90}, 10, 10, 4, ACRT_dirPri_Only), 0);
}

TEST(RayTracer, SingleWallsPassAShare) {
  EmptyWorld(30, 30, 12, 2);
  MaterialDB.Data[0].transmission = 0.3f;
  for (const int i : {15, 18})
    for (int j = 1; j <= 30; ++j)
      for (int k = 1; k <= 12; ++k) SingleWallX(i, j, k) = 1, WallDBIndexX(i, j, k) = 0;
  HasSingleWalls = true;
  RayGrid.Update();
  for (const double azimuth : {90.0, 270.0}) {
    const int start = azimuth < 180 ? 10 : 25;
    EXPECT_NEAR(TransmissionAlong({20, azimuth}, start, 15, 1), 0.09, 1e-6) << azimuth;
    EXPECT_NEAR(TransmissionAlong({20, azimuth}, 16, 15, 1), 0.3, 1e-6) << azimuth;
  }
  for (int k = 1; k <= 12; ++k) GreeningDBIndexX(15, 15, k) = 0;
  EXPECT_EQ(TransmissionAlong({20, 90}, 10, 15, 1), 0);
  EXPECT_EQ(TransmissionAlong({20, 270}, 25, 15, 1), 0);
}

// Cells much higher than wide make steps of several columns: no ray may leave the memory of the grid.
TEST(RayTracer, LongSteps) {
  EmptyWorld(12, 12, 10, 1);
  for (int k = 1; k <= NZ1D; ++k) DZ[k] = 20, ZFace[k] = 20 * k, ZLevel[k] = 20 * k - 10;
  AddBuilding({6, 6, 6, 6}, 10);
  for (const double step : {0.25, 0.9, 50.0}) {
    RayTraceStepHighRes = step;
    RayGrid.Update();
    for (double azimuth = 0; azimuth < 360; azimuth += 15)
      for (int i = 1; i <= NX; ++i) {
        EXPECT_EQ(TransmissionAlong({-20, azimuth}, i, 3, 9), 0);
        EXPECT_LE(TransmissionAlong({20, azimuth}, i, 3, 2), 1);
      }
  }
}

}  // namespace
}  // namespace quorvel
