#include <gmock/gmock.h>

#include <algorithm>
#include <limits>

#include "common/text/Strings.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/runcontrol/NewFlow.h"
#include "kernel/runcontrol/TurbulenceIteration.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;
using testing::Not;

int Count(const std::string& text, const std::string& part) {
  return static_cast<int>((text.size() - ReplaceAll(text, part, "").size()) / part.size());
}

class Iterations : public testing::Test {
 protected:
  void SetUp() override { CPUSettings.SetActiveCores(1); }
  void TearDown() override { CPUSettings = {}; }

  void Start(double windSpeed) {
    testing::internal::CaptureStdout();
    EmptyWorld(8, 8, 5, 4);
    SimOutputFolder = folder.Path();
    SetupOutputFolders();
    WindSpeed = windSpeed;
    CalcSORCoefficients();
    CalcGeostrophicWind();
    SetUniformWindProfile1D(UGeostrophic, VGeostrophic);
    std::fill(T1D.begin(), T1D.end(), 293);
    std::fill(TRefProfile.begin(), TRefProfile.end(), 293);
    InitTurbulence1D();
    InitK1DNeutral();
    CalcKh1D(), CalcKE1D(), CalcKEps1D();
    InitWindField3D();
    InitTurbulence3D();
    CopyExchange1DTo3D();
  }
  std::string Log() { return testing::internal::GetCapturedStdout(); }

  TemporaryFolder folder;
};

TEST_F(Iterations, WindComesToRest) {
  for (const double speed : {0.0, 3.0}) {
    Start(speed);
    CalcNewFlow();
    const std::string log = Log();
    EXPECT_THAT(log, Not(HasSubstr("Cancelled")));
    EXPECT_THAT(log, HasSubstr("Maximum divergence in flow field= "));
    EXPECT_GT(FlowTimeTotal, 0);
  }
}

TEST_F(Iterations, WindWithoutRestIsCancelled) {
  Start(3);
  UGeostrophic = VGeostrophic = 0;  // only a wind that changes by less than 1 mm/s is at rest
  SetUniformWindProfile1D(30, 20);
  AddBuilding({4, 5, 4, 5}, 2), CalcSORCoefficients();
  InitWindField3D();
  CalcNewFlow();
  const std::string log = Log();
  EXPECT_THAT(log, HasSubstr("** Updating Flow: Cancelled after 200 steps\n"));
  EXPECT_THAT(log, HasSubstr("New flow: 201 Steps ["));
}

TEST_F(Iterations, UnstableWindEndsTheStepsAtOnce) {
  Start(3);
  UFace(4, 4, 3) = 1e9;
  CalcNewFlow();
  EXPECT_THAT(Log(), Not(HasSubstr("New flow: ")));
  EXPECT_TRUE(IsWindUnstable());
}

TEST_F(Iterations, TurbulenceSettles) {
  Start(3);
  CalcNewTurbulence();
  EXPECT_THAT(Log(), Not(HasSubstr("unstable")));
  EXPECT_EQ(TurbRelaxFactor, TurbRelaxFactorStart);
}

// Nine times a lower factor, from the fields of the start; then one dump and no further tests.
TEST_F(Iterations, UnstableTurbulenceIsTriedAgain) {
  Start(3);
  TKEField(4, 4, 2) = std::numeric_limits<double>::quiet_NaN();
  CalcNewTurbulence();
  const std::string log = Log();
  EXPECT_EQ(Count(log, "** Trying again... "), 9);
  EXPECT_EQ(Count(log, "PANIC DUMP TURB was written"), 1);
  EXPECT_EQ(Count(log, "got unstable"), 10);
  EXPECT_NEAR(TurbRelaxFactor, 0.1, 1e-9);
  TurbRelaxFactor = TurbRelaxFactorStart;
}

}  // namespace
}  // namespace quorvel
