#include <gtest/gtest.h>

#include <cmath>

#include "common/system/Files.h"
#include "kernel/atmosphere/AirFields.h"
#include "kernel/atmosphere/Column1D.h"
#include "kernel/atmosphere/ColumnInit.h"
#include "kernel/atmosphere/FlowFields.h"
#include "kernel/boundary/Forcing.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/runcontrol/state/Clock.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/RunInfo.h"
#include "kernel/runcontrol/state/Settings.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

double Speed(int k) { return std::hypot(U1D[k], V1D[k]); }

class ColumnInit : public testing::Test {
 protected:
  ColumnInit() {
    EmptyWorld(6, 6, 35, 2);
    UGeostrophic = 6, VGeostrophic = 4;
    InflowFolder = testing::TempDir() + "column";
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

// A forcing that drives neither wind nor temperature nor humidity leaves the column to the settings.
TEST_F(ColumnInit, ForcedRainAlone) {
  ForcePrecip = true;
  Init1DForced();
  EXPECT_EQ(U1D[NZ1D], 6);
  EXPECT_EQ(T1D[0], 293);
  EXPECT_GT(T1D[5], 293);
  EXPECT_EQ(Q1D[NZ1D], 7);
}

TEST_F(ColumnInit, WritesTheInflowProfile) {
  Init1DSimple();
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
