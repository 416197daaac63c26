#include "kernel/output/pairs/ViewFiles.h"
#include "kernel/radiation/ViewScape.h"
#include "kernel/radiation/viewsphere/ViewSphere.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

class ViewFiles : public OutputWorld {
 protected:
  void SetUp() override {
    OutputWorld::SetUp();
    ReceptorList = {{"A/B", 3, 3}};
  }
};

// Each half has its 90 rings, from the lowest to the highest; nadir and zenith are left out.
TEST_F(ViewFiles, ViewScape) {
  tZadiRuzevColumnHires column(NZ);
  for (int ring = 0; ring <= 181; ++ring) {
    tViewScapeRecord& seen = column(ring, 7, 2);
    seen.Sky = ring, seen.Building = 1000 + ring, seen.Sum = 1;
  }
  WriteZadiRuzevQDX(column, 0, "Run", fsNormal);
  const ResultPair pair(RadiationFolder + "/Run_VS_Receptor A_B");
  EXPECT_EQ(pair.header.GridsI, 360);
  EXPECT_EQ(pair.header.GridsJ, 90);
  ASSERT_EQ(pair.data.size(), 10u * 360 * 90 * NZ);
  EXPECT_EQ(pair.At("ZadiRuzev Sky- Upward", 8, 1, 2), 91);
  EXPECT_EQ(pair.At("ZadiRuzev Sky- Upward", 8, 90, 2), 180);
  EXPECT_EQ(pair.At("ZadiRuzev Buildings- Downward", 8, 1, 2), 1001);
  EXPECT_EQ(pair.At("ZadiRuzev Buildings- Downward", 8, 90, 2), 1090);
  EXPECT_EQ(pair.At("ZadiRuzev Sky- Upward", 9, 1, 2), -999);  // no direction in this slot
}

TEST_F(ViewFiles, ViewSphere) {
  IVSResolution = {30, 20, 30, 20};
  CalcIndexedViewSphere();
  WriteIVSReceptorFiles("Run_IVS_", "", fsCheck);
  EXPECT_TRUE(Files().empty());
  WriteIVSReceptorFiles("Run_IVS_", "Test", fsNormal);
  const ResultPair pair(ReceptorsFolder + "/A_B/Run_IVS_ Receptor A_B");
  EXPECT_EQ(pair.header.sizedx[0], 30);
  EXPECT_EQ(pair.header.sizedy[0], 20);

  // The lowest ring sees the ground, the highest the sky. Both are short and stand in the middle of their lines.
  const auto rings = IdxViewSphereGrid(3, 3, 2).fIdxVF_ar;
  ASSERT_EQ(pair.header.GridsJ, int(rings.size()));
  const int first = (pair.header.GridsI - int(rings[0].size())) / 2 + 1, last = pair.header.GridsJ;
  ASSERT_GT(first, 1);
  EXPECT_EQ(pair.At("ObjectType - View", first - 1, 1, 2), -999);
  EXPECT_EQ(pair.At("ObjectType - View", first, 1, 2), otSoil);
  EXPECT_EQ(pair.At("ObjectIndex - View", first, 1, 2), 2000);
  EXPECT_EQ(pair.At("ObjectType - View", first, last, 2), otSky);
  EXPECT_EQ(pair.At("ObjectIndex - View", first, last, 2), -999);
  EXPECT_EQ(pair.At("Object Reflection - View", first, last, 2), -999);
  EXPECT_EQ(pair.At("Object Visibility - View", first, last, 2), 1);
  IVSResolution.disableIVS();
}

}  // namespace
}  // namespace quorvel
