#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "kernel/model/Settings.h"
#include "kernel/setup/description/SectionAppliers.h"
#include "tests/kernel/LogOf.h"

namespace quorvel {
namespace {

// Steps that would hang a run or divide by zero become their defaults, with a warning; the others stay.
TEST(RadiationScheme, ImpossibleSteps) {
  tRadiationSchemeSection section;
  section.fRayTraceStepWidthHighRes = 0, section.fRayTraceStepWidthLowRes = 0.4;
  section.fIVSResolution = {0, -3, 400, 20};
  EXPECT_THAT(LogOf([&] { ApplyRadiationSchemeSection(section); }),
              testing::AllOf(testing::HasSubstr("** The step width"), testing::HasSubstr("** The angle steps")));
  EXPECT_EQ(RayTraceStepHighRes, 0.25);
  EXPECT_EQ(RayTraceStepLowRes, 0.4);
  EXPECT_EQ(IVSResolution.fHeightAngle_HiRes, 30);
  EXPECT_EQ(IVSResolution.fAziAngle_HiRes, 30);
  EXPECT_EQ(IVSResolution.fHeightAngle_LoRes, 45);
  EXPECT_EQ(IVSResolution.fAziAngle_LoRes, 20);

  section.fIVSResolution = {-1, -1, -1, -1};
  ApplyRadiationSchemeSection(section);
  EXPECT_FALSE(IVSResolution.IVSOn());
}

}  // namespace
}  // namespace quorvel
