#include <gtest/gtest.h>

#include <chrono>
#include <cmath>

#include "common/system/Files.h"
#include "kernel/atmosphere/column/ColumnInit.h"
#include "kernel/atmosphere/flow/Deformation.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/heat/Humidity.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/Clock.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/series/InflowProfile.h"
#include "kernel/setup/Gridding.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/Weather.h"

namespace quorvel {
namespace {

double Speed(int k) { return std::hypot(U1D[k], V1D[k]); }

class ColumnInit : public testing::Test {
 protected:
  ColumnInit() {
    EmptyWorld(6, 6, 35, 2);
    UGeostrophic = 6, VGeostrophic = 4;
    InflowFolder = ScratchPath("column");
    OutputBaseName = "Test";
  }
};

// A neutral column: the logarithmic law near the ground, the geostrophic wind at the top, and its turbulence fits the
// friction of the wind.
TEST_F(ColumnInit, NeutralBoundaryLayer) {
  Temp2500m = SoilTempUpper = 293;
  Init1DSimple();
  const double uStar = 0.4 * Speed(1) / std::log((ZLevel[1] + ColumnZ0) / ColumnZ0);
  for (int k = 2; k <= 10; ++k)
    EXPECT_NEAR(Speed(k), uStar / 0.4 * std::log((ZLevel[k] + ColumnZ0) / ColumnZ0), 0.05 * Speed(k)) << k;
  EXPECT_NEAR(TKE1D[3], uStar * uStar / 0.3312, 0.1 * TKE1D[3]);
  EXPECT_EQ(U1D[NZ1D], 6);
  EXPECT_EQ(V1D[NZ1D], 4);
}

// Where the lowest cell is split into thin ones, the turbulence turns over within less than a step. It fits the
// friction there too, in the column and above open ground.
TEST_F(ColumnInit, ThinCellsAtTheGround) {
  ZFace[0] = 0;
  for (int k = 1; k <= NZ1D; ++k) {
    if (k <= 5) DZ[k] = 0.2, RDZ[k] = 5;
    ZFace[k] = ZFace[k - 1] + DZ[k], ZLevel[k] = ZFace[k] - DZ[k] / 2;
  }
  CalcCellFaceDistances();
  ColumnZ0 = 0.01, Z0Grid.Fill(ColumnZ0);
  Temp2500m = SoilTempUpper = 293;
  UGeostrophic = 11, VGeostrophic = 0;
  Init1DSimple();
  InitWindField3D(), InitTurbulence3D(), CopyExchange1DTo3D();
  CalcReferenceTProfile(), CalcDeformation();
  for (int step = 0; step < 200; ++step) CalcTurbulence3D(0.05), UpdateExchange3D();
  const double uStar = 0.4 * Speed(1) / std::log((ZLevel[1] + ColumnZ0) / ColumnZ0);
  for (int k = 1; k <= 3; ++k) {
    EXPECT_NEAR(TKE1D[k], uStar * uStar / 0.3312, 0.4 * TKE1D[k]) << k;
    EXPECT_NEAR(TKEField(3, 3, k), TKE1D[k], 0.2 * TKE1D[k]) << k;
  }
}

// Warmer air above a cool ground: every level takes part in the adjustment between the two.
TEST_F(ColumnInit, NoLevelKeepsItsStartValue) {
  Init1DSimple();
  for (int k = 1; k < NZ1D; ++k) {
    EXPECT_GT(T1D[k], T1D[k - 1]);
    EXPECT_LT(T1D[k], 294.99);
  }
  EXPECT_EQ(T1D[0], 293);
  EXPECT_EQ(T1D[NZ1D], 295);
}

// The simple forcing leads the air at 2 m through its day; the clock stands where it was.
TEST_F(ColumnInit, SimpleForcing) {
  SimpleForcing = true;
  for (int hour = 0; hour < 24; ++hour) SimpleForcingT[hour] = hour < 12 ? 290 : 300;
  const DateTime noon = ModelDateTime;
  Init1DSimple();
  EXPECT_EQ(Temp2500m, 295);
  EXPECT_EQ(ModelDateTime, noon);
  EXPECT_NEAR(T1D[Level2m], 299.9, 1);
}

struct Forced {
  bool T, q, wind;
};

// Two hours of cold and dry weather drive what is asked for.
void Drive(const Forced& forced) {
  BaseSpacingZ = 2, UseSplitting = UseTelescoping = false;
  DefineGround({Loam()});
  SimHours = 2;
  ForcingFile.fTimesteps = {Weather(ModelDateTime, 280, 4, 5, 270),
                            Weather(ModelDateTime + std::chrono::hours(2), 280, 4, 5, 270)};
  testing::internal::CaptureStdout();
  ASSERT_TRUE(SetupFullForcing(forced.T, forced.q, forced.wind, false, true, false, 1, fLogarithmic));
  testing::internal::GetCapturedStdout();
}

// Forced profiles stand as they are; those that the forcing leaves come from the settings.
TEST_F(ColumnInit, ForcedProfiles) {
  for (const Forced& forced : {Forced{1, 1, 1}, Forced{1, 0, 0}, Forced{0, 1, 1}, Forced{0, 0, 0}}) {
    UGeostrophic = 6, VGeostrophic = 4, WindDir = 225;
    Drive(forced);
    Init1DForced();
    const int k = 30;
    EXPECT_NEAR(T1D[k], forced.T ? 280 : 294, forced.T ? 1e-3 : 1);
    const double fromGround = forced.T ? 1.5 : 1;  // g/kg; it is warmer than the forced air
    EXPECT_NEAR(Q1D[k], forced.q ? 4 : CalcQSat(T1D[Level2m]) / 2, forced.q ? 1e-4 : fromGround);
    EXPECT_NEAR(V1D[NZ1D], forced.wind ? 0 : 4, 1e-5);
    EXPECT_NEAR(WindDir, forced.wind ? 270 : 225, 1e-3);
    EXPECT_GT(U1D[k], U1D[1]);
    EXPECT_EQ(TSurfRef, T1D[0]);
  }
}

// However much vapour the settings ask for, cold air holds what it can; after a cold spell it has the old amount again.
TEST_F(ColumnInit, NoLevelIsMoreThanSaturated) {
  const auto expectPossible = [](const char* start) {
    for (int k = 1; k <= NZ1D; ++k) EXPECT_LE(Q1D[k], CalcQSat(T1D[k])) << start << " " << k;
  };
  Drive({1, 0, 1});
  Init1DForced();
  expectPossible("forced temperature");
  EXPECT_NEAR(CalcRelativeHumidity(Q1D[Level2m], T1D[Level2m]), RelHum2m, 15);

  EmptyWorld(6, 6, 35, 2);
  Temp2500m = SoilTempUpper = 268;
  Init1DSimple();
  expectPossible("winter");
  std::fill(T1D.begin(), T1D.end(), 295);
  CalcQ1D(1);
  EXPECT_EQ(Q1D[NZ1D], SpecHum2500m);
}

// Under a steady wind of 5 m/s at 10 m the turbulence near the ground is that of its friction.
TEST_F(ColumnInit, TurbulenceOfAForcedWind) {
  ColumnZ0 = RoughnessLength;
  Drive({1, 1, 1});
  Init1DForced();
  const double uStar = 0.4 * 5 / std::log(100);
  EXPECT_NEAR(TKE1D[3], uStar * uStar / 0.3312, 0.1 * TKE1D[3]);
}

TEST_F(ColumnInit, WritesTheInflowProfile) {
  Init1DSimple();
  WriteInflowProfile("Init");
  const auto lines = ReadTextLines(InflowFolder + "/Inflow_Test_Init.1D").value();
  ASSERT_EQ(lines.size(), 1 + NZ1D + 7);
  EXPECT_EQ(lines[0], "# Z U V T q Ri Km.vert E Eps E.prod E.therm E.Trans Rlw.warming Km.limit L.diag L.prog");
  EXPECT_TRUE(lines[1].starts_with("1.00 ")) << lines[1];
  EXPECT_TRUE(lines[NZ1D].find(" 295.000 7.00000 0.00 ") != std::string::npos) << lines[NZ1D];
  EXPECT_TRUE(lines[NZ1D].find(" 0.0000 0.0000 0.0000 0.0000 0.0000 0.000 ") != std::string::npos) << lines[NZ1D];
  EXPECT_EQ(lines[NZ1D + 2], "% T=19.8500");
  EXPECT_EQ(lines[NZ1D + 7], "% lw=0.0000W/m2");
}

}  // namespace
}  // namespace quorvel
