#include <gmock/gmock.h>

#include <algorithm>
#include <limits>
#include <regex>

#include "common/system/Host.h"
#include "common/system/Paths.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/runcontrol/MainLoop.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// The real loop on an open area that is too small for more than one thread.
class MainLoop : public testing::Test {
 protected:
  void SetUp() override {
    CPUSettings.SetActiveCores(1);
    EmptyWorld(6, 6, 5, 4);
    SimOutputFolder = folder.Path(), OutputBaseName = "Loop", SimName = "Loop";
    SetupOutputFolders();
    for (bool* topic :
         {&OutputAgents, &OutputAtmosphere, &OutputBuildings, &OutputObjects, &OutputFrondel, &OutputNesting,
          &OutputRadiation, &OutputSoil, &OutputSolarAccess, &OutputSurface, &OutputVegetation})
      *topic = false;
    CalcSORCoefficients();
    CalcGeostrophicWind();
    SetUniformWindProfile1D(2, 1);
    std::fill(T1D.begin(), T1D.end(), 293);
    std::fill(Q1D.begin(), Q1D.end(), 7);
    InitTurbulence1D();
    InitK1DNeutral();
    CalcKh1D(), CalcKE1D(), CalcKEps1D();
  }

  void TearDown() override { CPUSettings = {}; }

  // Runs from a time of the clock on and returns whether it reached the end.
  bool Run(DateTime start, int hours) {
    ModelDateTime = start;
    SimHours = hours, TotalSimTime = hours * 3600;
    return WithLog(log, [&] { return RunMainLoop(); });
  }

  std::vector<std::string> LogTexts(const std::string& pattern) const {
    const std::regex expression(pattern);
    std::vector<std::string> texts;
    for (std::sregex_iterator found(log.begin(), log.end(), expression), end; found != end; ++found)
      texts.push_back((*found)[1]);
    return texts;
  }

  TemporaryFolder folder;
  std::string log;
};

// The sun rises through both limits; the first half hour takes the smallest steps whatever the sun does.
TEST_F(MainLoop, TimeStepsFollowTheSun) {
  DtClass0 = 4, DtClass1 = 3, DtClass2 = 2.5;
  ASSERT_TRUE(Run(MakeDateTime(ClockYear, 6, 21, 8), 3));
  EXPECT_THAT(LogTexts("(start up phase.*|Set dt=.*)\n"),
              ElementsAre("start up phase. Main time step is set to class 2 (dt=2.5 sec)", "Set dt=4 sec. (Class 0)",
                          "Set dt=3 sec. (Class 1)", "Set dt=2.5 sec. (Class 2)"));
  EXPECT_THAT(log, HasSubstr("$$ I am finished !!"));
}

TEST_F(MainLoop, EachPartRunsAtItsInterval) {
  DtClass0 = DtClass1 = DtClass2 = 2;
  FlowInterval = 1200, OutputInterval = 1800;
  ASSERT_TRUE(Run(MakeDateTime(ClockYear, 6, 21, 12), 2));
  EXPECT_EQ(LogTexts("(New flow)").size(), 6);
  EXPECT_THAT(LogTexts("Quorvel at .* \\[(.*)\\] Sun"),
              ElementsAre("12.30.00", "13.00.00", "13.30.00", "14.00.00", "14.00.00"));  // the last one is the end's

  FlowInterval = 0;  // with every step, without a search for a new wind field
  ASSERT_TRUE(Run(MakeDateTime(ClockYear, 6, 21, 12), 1));
  EXPECT_THAT(log, Not(HasSubstr("New flow")));
}

// Under a cold sky a meadow up to the borders cools the air, but no further than its leaves.
TEST_F(MainLoop, LeavesAndAirSettleTogether) {
  AddTree({1, NX, 1, NY}, 1, 1, 2);
  ASSERT_TRUE(Run(MakeDateTime(ClockYear, 6, 21, 12), 1));
  EXPECT_LT(PotTemp(3, 3, 1), PotTemp(3, 3, 2));
  EXPECT_GT(PotTemp(3, 3, 1), LeafTemp(3, 3, 1));
}

TEST_F(MainLoop, NewYear) {
  ModelYear = 2020;
  ASSERT_TRUE(Run(MakeDateTime(ClockYear, 12, 31, 23, 30), 1));
  EXPECT_EQ(LogTexts("(Setting tree calender to new day...)").size(), 1);
  EXPECT_THAT(log, HasSubstr("Start: 31.12.2020 23.30.00 End: 01.01.2021 00.30.00"));
}

// A field that is no number stops the run, and the message comes without anybody to read it.
TEST_F(MainLoop, UnstableFieldsStopTheRun) {
  CO2BackgroundPPM = std::numeric_limits<double>::quiet_NaN();
  std::string message;
  SetMessageReceiver([&](const std::string& text) { message = text; });
  EXPECT_FALSE(Run(MakeDateTime(ClockYear, 6, 21, 12), 1));
  SetMessageReceiver({});
  EXPECT_THAT(message, HasSubstr("the CO2 field has become unstable"));
  EXPECT_THAT(log, Not(HasSubstr("I am finished")));
}

TEST_F(MainLoop, UnstableWindStopsTheRunAfterItsDump) {
  OutputAtmosphere = true;
  SetUniformWindProfile1D(1e7, 0);
  AddBuilding({3, 4, 3, 4}, 2), CalcSORCoefficients();
  EXPECT_FALSE(Run(MakeDateTime(ClockYear, 6, 21, 12), 1));
  EXPECT_THAT(log, testing::EndsWith("a _PANIC_ dump was written! \n"));
  EXPECT_TRUE(FileExists(folder / "atmosphere/Loop_AT_PANIC DUMP WIND2018-06-21_12.00.00.QDX"));
}

// Without a plant nothing but the results reads the roots.
TEST_F(MainLoop, ResultsThatAreNotFiniteStopTheRun) {
  DefineGround({Loam()});
  InitSoilMoisture(), InitSoilTemperature();
  OutputSoil = true;
  RootAreaDensity(3, 3, 2) = std::numeric_limits<double>::infinity();
  std::string message;
  SetMessageReceiver([&](const std::string& text) { message = text; });
  EXPECT_FALSE(Run(MakeDateTime(ClockYear, 6, 21, 12), 1));
  SetMessageReceiver({});
  EXPECT_THAT(message, HasSubstr("not finite, first in: Local RAD"));
}

}  // namespace
}  // namespace quorvel
