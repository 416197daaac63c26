#include <gtest/gtest.h>

#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/Constants.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

class Exchange : public testing::Test {
 protected:
  Exchange() {
    EmptyWorld(8, 8, 8, 2);
    SetWind(Wind{3, 4, 0});
    for (int k = 0; k <= NZ1D; ++k) U1D[k] = 3, V1D[k] = 4, T1D[k] = 293, TKE1D[k] = 1, Eps1D[k] = 0.1;
    PotTemp.Fill(293), TKEField.Fill(1), DissipationField.Fill(0.1);
    TurbRelaxFactor = 1;
  }
  ~Exchange() override { TurbRelaxFactor = TurbRelaxFactorStart; }
};

TEST_F(Exchange, FollowsTheTurbulence) {
  AddBuilding({4, 4, 4, 4}, 2);
  DissipationField(3, 3, 3) = 0;  // would give an endless exchange
  TKEField(3, 3, 4) = 0;
  UpdateExchange3D();
  EXPECT_NEAR(KmVert(2, 2, 3), 0.11 * 1 / 0.1, 1e-7);
  EXPECT_DOUBLE_EQ(KhVert(2, 2, 3), 1.35 * KmVert(2, 2, 3));
  EXPECT_EQ(KmHor(3, 3, 3), 200);
  EXPECT_EQ(KmVert(3, 3, 4), KmMin);
  for (const auto* field : {&KmVert, &KmHor, &KhVert}) EXPECT_EQ((*field)(4, 4, 2), 0);
  EXPECT_EQ(MaxDeltaKm, 200);

  DissipationField.Fill(0.2);
  TurbRelaxFactor = 0.1;  // keeps most of the old value
  UpdateExchange3D();
  EXPECT_NEAR(KmVert(2, 2, 3), 0.9 * 1.1 + 0.1 * 0.55, 1e-6);
}

// The surface value belongs to the lowest air above the terrain; below a building there is none.
TEST_F(Exchange, OfTheSurface) {
  AddTerrain({3, 3, 3, 3}, 2);
  AddBuilding({4, 4, 4, 4}, 2);
  Z0Grid(3, 3) = 0.1, PotTemp(3, 3, 0) = 295;
  UpdateExchange3D();
  EXPECT_EQ(KmVert(3, 3, 0), CalcKmStabUV(1, 3, 4, 0.1, 293, 295));
  EXPECT_EQ(KhVert(3, 3, 0), CalcKhStab(1, 5.001, 0.1, 293, 295));
  EXPECT_EQ(KmVert(4, 4, 0), 0);
}

// Warm air on cold: g/T·dT/dz over the squared strain.
TEST_F(Exchange, RichardsonNumber) {
  for (int k = 0; k <= NZ; ++k) PotTemp(3, 3, k) = 293 + 0.1 * ZLevel[k];
  Deformation(3, 3, 4) = 0.04;
  Deformation(3, 3, 5) = 1e-5;  // too calm to have one
  CalcRichardson3D();
  EXPECT_NEAR(Ri3D(3, 3, 4), 9.807 / PotTemp(3, 3, 4) * 0.1 / 0.04, 1e-6);
  EXPECT_EQ(Ri3D(3, 3, 5), 0);
}

TEST_F(Exchange, MixingLength) {
  AddBuilding({4, 4, 4, 4}, 2);
  TKEField(3, 3, 3) = 4;
  CalcMixingLength3D();
  EXPECT_NEAR(MixingLength(3, 3, 3), 0.16 * 8 / 0.1, 1e-6);
  EXPECT_EQ(MixingLength(4, 4, 2), 0);
}

}  // namespace
}  // namespace quorvel
