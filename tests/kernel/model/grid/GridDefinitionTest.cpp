#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

class GridDefinition : public testing::Test {
 protected:
  void SetUp() override { Size(10, 9, 20, 2.0); }
  void TearDown() override {
    UseSplitting = UseTelescoping = false;
    NestingGrids = 0;
  }

  static void Size(int nx, int ny, int nz, double dz) {
    EmptyWorld(nx, ny, nz, 2.0);
    BaseSpacingZ = dz;
    HighestObjectTop = 0;
  }

  static std::string Define() { return LogOf(DefineModelGrid); }
};

TEST_F(GridDefinition, BorderWidensOutwards) {
  NestingGrids = 2;
  EXPECT_THAT(Define(), HasSubstr("dxy(Main)=2.00 m  Nesting:2 grids. dxy(Nest)=6.00,4.00 m\n"));
  EXPECT_EQ(std::vector(DX.begin() + 1, DX.begin() + 11), (std::vector<double>{6, 4, 2, 2, 2, 2, 2, 2, 4, 6}));
  EXPECT_EQ(DY[8], 4);
  EXPECT_EQ(DY[9], 6);
  EXPECT_EQ(RDX[1], 0.166667);
}

TEST_F(GridDefinition, SplitAndTelescopedLevels) {
  UseSplitting = true;
  Define();
  EXPECT_EQ(DZ[5], 0.4);
  EXPECT_EQ(ZLevel[1], 0.2);
  EXPECT_EQ(ZLevel[6], 3);

  UseSplitting = false, UseTelescoping = true;
  TelescopingFactor = 1.1, TelescopingStart = 10;  // the face of level 5 lies there
  EXPECT_THAT(Define(), HasSubstr("telecoping factor= 10%)"));
  EXPECT_EQ(DZ[5], 2);
  EXPECT_EQ(DZ[6], 2.2);
  EXPECT_EQ(DZ[7], 2.42);
  EXPECT_EQ(ZFace[7], 14.62);
}

// Fifteen growing levels reach 2500 m, also from very small cells.
TEST_F(GridDefinition, ColumnReachesTheModelTop) {
  for (const double dz : {0.05, 0.3, 0.5, 1.0, 2.0, 10.0, 50.0}) {
    Size(4, 4, 20, dz);
    EXPECT_THAT(Define(), Not(HasSubstr("Warning:  Problems"))) << dz;
    EXPECT_EQ(NZ1D, 35);
    EXPECT_NEAR(ZLevel[NZ1D], 2500, 0.6) << dz;
    EXPECT_GT(DZ[NZ + 1], DZ[NZ]);
  }
  Size(4, 4, 20, 200);  // the grid itself is higher
  EXPECT_THAT(Define(), HasSubstr("!! Warning:  Problems in finding a good vertical spacing between"));
  EXPECT_EQ(DZ[NZ1D], 200);
}

TEST_F(GridDefinition, LevelAtTwoMetresIsNeverTheGround) {
  for (const auto& [dz, level] : {std::pair{3.0, 1}, {5.0, 1}, {1.0, 2}, {0.1, 20}}) {
    Size(4, 4, 30, dz);
    Define();
    Find2mLevel();
    EXPECT_EQ(Level2m, level) << dz;
  }
}

TEST_F(GridDefinition, RoughnessStaysBelowTheLowestCell) {
  Size(4, 4, 10, 1);
  RoughnessLength = 0.5;
  EXPECT_THAT(Define(), HasSubstr("maximum possible value"));
  EXPECT_DOUBLE_EQ(RoughnessLength, 0.45);
}

TEST_F(GridDefinition, RefusesWhatItCannotUse) {
  for (double* spacing : {&GridSpacingX, &GridSpacingY, &BaseSpacingZ}) {
    Size(4, 4, 10, 1);
    *spacing = 0;
    EXPECT_THAT(Define(), HasSubstr("!! Fatal Error: Grid spacing invalid!!"));
    EXPECT_FALSE(GridValid);
  }
  Size(4, 4, 10, 1);
  NXAlloc = 4;
  EXPECT_THAT(Define(), HasSubstr("!! Trying to allocate 5 x 5 x 11 grids, Grids available are: 4 x 9 x 11 "));
  EXPECT_FALSE(GridValid);
}

}  // namespace
}  // namespace quorvel
