#include <gtest/gtest.h>

#include "kernel/atmosphere/flow/WindBorders.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "tests/kernel/HostModel.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Every cell has a value of its own; the column brings 7 and 8.
void NumberedWind(double u, double v) {
  EmptyWorld(6, 6, 5, 2);
  for (auto* field : {&UWind, &VWind, &WWind, &UFace, &VFace, &WFace})
    for (int i = 0; i <= NX + 1; ++i)
      for (int j = 0; j <= NY + 1; ++j)
        for (int k = 0; k <= NZ + 1; ++k) (*field)(i, j, k) = 100 * i + 10 * j + k;
  SetInflowOutflowBorders(u, v);
  std::fill(U1D.begin(), U1D.end(), 7), std::fill(V1D.begin(), V1D.end(), 8);
}

TEST(WindBorders, PredictedWind) {
  NumberedWind(1, 1);  // from the south-west
  SetLateralBoundaryU();
  EXPECT_EQ(UWind(1, 3, 2), 7);
  EXPECT_EQ(VWind(1, 3, 2), 8);
  EXPECT_EQ(UWind(6, 3, 2), UWind(5, 3, 2));
  EXPECT_EQ(UWind(6, 1, 2), 7);  // at a corner the rule along y comes last
  EXPECT_EQ(UWind(3, 3, 5), 7);
  EXPECT_EQ(UWind(3, 3, 0), 0);
  EXPECT_EQ(VWind(6, 3, 2), 632);  // v follows at its outflow borders in its own routine

  NumberedWind(-1, -1);  // from the north-east: along its own axis each component has one face more
  SetLateralBoundaryU();
  EXPECT_EQ(UWind(7, 3, 2), 7);
  EXPECT_EQ(UWind(6, 3, 2), 632);
  EXPECT_EQ(UWind(2, 3, 2), UWind(3, 3, 2));
  EXPECT_EQ(UWind(3, 6, 2), 7);
  EXPECT_EQ(UWind(3, 1, 2), UWind(3, 2, 2));
  SetLateralBoundaryV();
  EXPECT_EQ(VWind(3, 7, 2), 8);
  EXPECT_EQ(VWind(3, 2, 2), VWind(3, 3, 2));

  NumberedWind(0, 0);
  SetLateralBoundaryV();
  EXPECT_EQ(VWind(1, 3, 2), VWind(2, 3, 2));
  EXPECT_EQ(VWind(3, 6, 2), VWind(3, 5, 2));

  NumberedWind(-1, 0);
  SetLateralBoundaryW();
  EXPECT_EQ(WWind(6, 3, 2), 0);
  EXPECT_EQ(WWind(1, 3, 2), WWind(2, 3, 2));
  EXPECT_EQ(WWind(3, 3, 1), 0);
  EXPECT_EQ(WWind(3, 3, 6), 0);
}

TEST(WindBorders, CorrectedWind) {
  NumberedWind(-1, -1);  // from the north-east
  SetOutflowBoundaryU();
  SetOutflowBoundaryV();
  SetOutflowBoundaryW();
  EXPECT_EQ(UFace(7, 3, 2), 7);
  EXPECT_EQ(UFace(1, 3, 2), UFace(2, 3, 2));
  EXPECT_EQ(UFace(3, 6, 2), 7);
  EXPECT_EQ(VFace(3, 7, 2), 8);
  EXPECT_EQ(VFace(3, 1, 2), VFace(3, 2, 2));
  EXPECT_EQ(WFace(6, 3, 5), 0);
  EXPECT_EQ(WFace(3, 3, 1), 0);
}

// A building at the border stays closed to the wind that comes in there.
TEST(WindBorders, BuildingAtTheBorder) {
  NumberedWind(-1, 0);  // from the east
  FaceOpenX(7, 3, 2) = FaceOpenY(6, 3, 2) = FaceOpenX(2, 5, 2) = 0;
  SetLateralBoundaryU();
  SetOutflowBoundaryU();
  SetOutflowBoundaryV();
  EXPECT_EQ(UWind(7, 3, 2), 0);
  EXPECT_EQ(UWind(7, 4, 2), 7);
  EXPECT_EQ(UWind(2, 5, 2), 0);
  EXPECT_EQ(VWind(6, 3, 2), 0);
  EXPECT_EQ(UFace(7, 3, 2), 0);
  EXPECT_EQ(UFace(7, 4, 2), 7);
  EXPECT_EQ(VFace(6, 3, 2), 0);
}

// The nested wind reaches the outermost faces too, and none of it blows through the ground.
TEST(WindBorders, NestedWind) {
  NumberedWind(1, 1);
  NestIn(HostData(fQuorvel, NX, NY, {0, 100}, {0, 60}, [](const HostPlace& at, tInflowProfile& profile) {
    profile.setWindUValue(at.level, at.border == fLeft ? 7 : 1);
    profile.setWindVValue(at.level, 2), profile.setWindWValue(at.level, 3);
  }));
  SetNestedBoundaryUVW();
  EXPECT_EQ(UFace(NX + 1, 3, 2), 1);
  EXPECT_EQ(VFace(3, NY + 1, 2), 2);
  EXPECT_EQ(WFace(1, 3, 2), 3);
  EXPECT_EQ(WFace(1, 3, 1), 0);
  EXPECT_EQ(UFace(3, 3, NZ), 7);
  SetLateralBoundaryW();
  EXPECT_EQ(WWind(NX, 3, 2), 3);
  EXPECT_EQ(WWind(NX, 3, 1), 0);
}

}  // namespace
}  // namespace quorvel
