#include <gtest/gtest.h>

#include <cmath>

#include "kernel/atmosphere/flow/Deformation.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// A shear flow u = s·y has the strain and the rotation s in every version of the turbulence model.
TEST(Deformation, ShearFlow) {
  EmptyWorld(8, 8, 6, /*cellSize=*/2.0);
  SetWind([](double, double y, double) { return Wind{0.1 * y, 0, 0}; });
  for (const auto version : {fMellorYamada, fKatoLaunder, fLopez, fSorvane}) {
    TurbModelVersion = version;
    CalcDeformation();
    EXPECT_NEAR(StrainRate(4, 4, 3), 0.1, 1e-12);
    EXPECT_NEAR(RotationRate(4, 4, 3), 0.1, 1e-12);
  }
}

// Beside a wall the gradient is the log law's, whatever the neighbour cell holds, and the same in both directions.
TEST(Deformation, ClosedFaceTakesTheWallLaw) {
  EmptyWorld(8, 8, 6, 2.0);
  for (const double v : {1, -1}) {
    SetWind([=](double, double y, double) { return Wind{0.1 * y, v, 0}; });
    FaceOpenX(4, 4, 3) = 0;
    CalcDeformation();
    const double atWall = 1 / std::log(101.0);  // 1 m from it, roughness 0.01 m
    EXPECT_NEAR(StrainRate(4, 4, 3), std::hypot(atWall, 0.1), 1e-12);
    EXPECT_NEAR(RotationRate(4, 4, 3), std::hypot(atWall, 0.1), 1e-12);
  }
}

}  // namespace
}  // namespace quorvel
