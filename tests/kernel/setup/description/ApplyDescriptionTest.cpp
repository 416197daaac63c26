#include <gmock/gmock.h>

#include <limits>

#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/setup/description/ApplyDescription.h"
#include "kernel/setup/description/VOZOFile.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/DatabaseFile.h"
#include "tests/kernel/HostFiles.h"
#include "tests/kernel/HostModel.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/Weather.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

// A description in a folder of its own, beside a small area.
class ApplyDescription : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(4, 4, 4, 2);
    LogOf([] { InitDB(ShippedDatabase(), ""); });
    folder.Write("area.INX",
                 "<QUORVEL_Datafile>\n<Header>\n<filetype>INPX</filetype>\n<version>4</version>\n</Header>\n"
                 "<baseData>\n</baseData>\n"
                 "<modelGeometry>\n<grids-I> 6 </grids-I>\n<grids-J> 5 </grids-J>\n<grids-Z> 4 </grids-Z>\n"
                 "<dx> 2 </dx>\n<dy> 2 </dy>\n<dz-base> 2 </dz-base>\n</modelGeometry>\n"
                 "<nestingArea>\n</nestingArea>\n<locationData>\n</locationData>\n"
                 "<defaultSettings>\n</defaultSettings>\n<buildings2D>\n"
                 "<zTop type=\"matrix-data\" dataI=\"6\" dataJ=\"1\">\n0,0,0,0,0,0\n</zTop>\n"
                 "<zBottom type=\"matrix-data\" dataI=\"6\" dataJ=\"1\">\n0,0,0,0,0,0\n</zBottom>\n"
                 "<buildingNr type=\"matrix-data\" dataI=\"6\" dataJ=\"1\">\n0,0,0,0,0,0\n</buildingNr>\n"
                 "<fixedheight type=\"matrix-data\" dataI=\"6\" dataJ=\"1\">\n0,0,0,0,0,0\n</fixedheight>\n"
                 "</buildings2D>\n<soils2D>\n</soils2D>\n</QUORVEL_Datafile>\n");
    file.fFileName = folder / "sim1.vozo";
    file.fINXFileName = "area.INX";
  }
  void TearDown() override { CPUSettings = {}; }

  bool Apply() {
    return WithLog(log, [&] { return ApplyVOZOFile(file); });
  }

  TemporaryFolder folder;
  tVOZOFile file;
  std::string log;
};

TEST_F(ApplyDescription, PeriodInflowAndPaths) {
  file.fStartDate = "05.08.2023", file.fStartTime = "14:30:00", file.fSimDuration = 48;
  file.fz0 = 0.0004;
  file.fFilebaseName = "../up/street";
  WindSpeed = 17, SimpleForcing = true, OutputSoil = false;  // of an earlier description
  ASSERT_TRUE(Apply()) << log;
  EXPECT_EQ(ModelDateStr() + " " + ModelClockStr(), "05.08.2023 14:30:00");
  EXPECT_EQ(DateText(ModelDateTime), "05.08.2018");
  EXPECT_EQ(TotalSimTime, 172800);
  EXPECT_EQ(SimEndDateTime - ModelDateTime, std::chrono::hours(48));
  EXPECT_EQ(InputFile, folder / "area.INX");
  EXPECT_EQ(SimOutputFolder, folder / "sim1_output");
  EXPECT_EQ(OutputBaseName, ".._up_street");
  EXPECT_EQ(RoughnessLength, 0.001);
  EXPECT_THAT(log, HasSubstr("** z0 for wind is invalid (smaller 0.001), Replaced by 0.001 by Quorvel !!\n"));
  EXPECT_EQ(WindSpeed, 2.5);
  EXPECT_FALSE(SimpleForcing);
  EXPECT_TRUE(OutputSoil);
  EXPECT_EQ(NX, 6);

  file.fOutDir = folder.Path() + "/results/";
  file.fSimDuration = 0;
  ASSERT_TRUE(Apply());
  EXPECT_EQ(SimOutputFolder, folder / "results");
  EXPECT_THAT(log, HasSubstr("** The simulation lasts 0 hours"));
}

TEST_F(ApplyDescription, StartDates) {
  file.fStartDate = "29.02.2024";
  ASSERT_TRUE(Apply());
  EXPECT_EQ(ModelDateStr(), "28.02.2024");
  EXPECT_THAT(log, HasSubstr("\n** The model clock has no 29 February"));

  file.fStartTime = "07:30";
  ASSERT_TRUE(Apply());
  EXPECT_EQ(ModelClockStr(), "07:30:00");

  for (const auto& [date, time] : {std::pair{"31.02.2024", "07:00:00"},
                                   {"", "07:00:00"},
                                   {"05.08.2023", "24:10:00"},
                                   {"05.08", "07:00:00"},
                                   {"xx.08.2023", "07:00:00"}}) {
    file.fStartDate = date, file.fStartTime = time;
    EXPECT_FALSE(Apply()) << date << " " << time;
    EXPECT_THAT(log, HasSubstr("\n!! The simulation can't start on"));
  }
}

TEST_F(ApplyDescription, WhatPreventsARun) {
  file.fVersion = 0;
  EXPECT_FALSE(Apply());
  EXPECT_THAT(log, HasSubstr("sim1.vozo is in an old or invalid format!"));
  file.fVersion = 2;
  file.fINXFileName = "missing.INX";
  file.fBackgroundSection.emplace();
  EXPECT_FALSE(Apply());

  file.fINXFileName = "area.INX";
  file.fFullFoSection.emplace().fFileName = "missing.fox";
  EXPECT_FALSE(Apply());
  EXPECT_THAT(log, HasSubstr("** [FORCING]: The forcing file " + folder / "missing.fox could not be found"));
  file.fFullFoSection.reset();
  file.fNestingSection.emplace().fFileName = "missing.nst";
  EXPECT_FALSE(Apply());
  EXPECT_THAT(log, HasSubstr("The nesting file " + folder / "missing.nst seems to be corrupted. **"));
}

// The last kind of forcing counts, and it decides on the boundaries.
TEST_F(ApplyDescription, KindsOfForcing) {
  file.fLBCSection = {0, 7};
  ASSERT_TRUE(Apply());
  EXPECT_EQ(LBCTypeTQ, 1);
  EXPECT_EQ(LBCTypeTKE, 2);
  EXPECT_THAT(log, HasSubstr("LBC-Type for T and Q invalid"));

  file.fSimpleFoSection.emplace();
  file.fSimpleFoSection->fTAir[5] = 150, file.fSimpleFoSection->fQrel[7] = 0.5;
  ASSERT_TRUE(Apply());
  EXPECT_EQ(LBCTypeTQ, 2);
  EXPECT_TRUE(SimpleForcing);
  EXPECT_EQ(SimpleForcingT[5], 293);
  EXPECT_EQ(SimpleForcingRelHum[7], 50);
  EXPECT_THAT(log, HasSubstr("Invalid value for T @ 5h"));
  EXPECT_THAT(log, HasSubstr("Invalid value for q @ 7h"));

  file.fNestingSection.emplace();
  EXPECT_FALSE(Apply());
  EXPECT_FALSE(SimpleForcing || FullForcing || NestingActive);
  EXPECT_EQ(LBCTypeTKE, 4);
}

TEST_F(ApplyDescription, LeastIntervalOfTheWindHoldsFromTheFirstHourOn) {
  file.fSimDuration = 1;
  const DateTime start = MakeDateTime(2018, 6, 23, 7);
  tFOFile weather;
  weather.fTimesteps = {Weather(start, 290, 8, 3, 200), Weather(start + std::chrono::hours(1), 290, 8, 3, 260)};
  weather.SaveToFile(folder / "weather.fox");
  auto& forcing = file.fFullFoSection.emplace();
  forcing.fFileName = "weather.fox", forcing.fForceWind = true, forcing.fMinFlowsteps = 300;
  ASSERT_TRUE(Apply()) << log;
  EXPECT_EQ(FlowInterval, 300);
}

TEST_F(ApplyDescription, NestingLeavesNothingOfAFullForcing) {
  file.fSimDuration = 1;
  ASSERT_TRUE(Apply()) << log;  // sets the clock, at which the host's data begin
  folder.Write("host.nst", NestingText(HostData(fWRF, 6, 5, {12, 100, 1500}, {0, 60})));
  file.fNestingSection.emplace().fFileName = "host.nst";
  ForcingActive = ForceT = ForceQ = ForceWind = ForcePrecip = ForceRad = Nudging = true;
  ASSERT_TRUE(Apply()) << log;
  EXPECT_TRUE(NestingActive);
  EXPECT_FALSE(ForcingActive || ForceT || ForceQ || ForceWind || ForcePrecip || ForceRad || Nudging);
}

TEST_F(ApplyDescription, Clouds) {
  struct Case {
    tCloudSection given;
    std::array<double, 3> applied;
  };
  for (const Case& c : {Case{{6, 4, 3}, {6, 2, 0}}, Case{{12, 4, 3}, {8, 0, 0}}, Case{{-3, 4, 9}, {0, 4, 4}},
                        Case{{1, 2, 5}, {1, 2, 5}}}) {
    file.fCloudSection = c.given;
    ASSERT_TRUE(Apply());
    EXPECT_THAT((std::array{CloudsLow, CloudsMiddle, CloudsHigh}), testing::ElementsAreArray(c.applied));
  }
}

TEST_F(ApplyDescription, ValuesOutOfRange) {
  file.fSolarAdjustSection = {1.51f};
  file.fOutputSection.emplace().fMainFiles = 2;
  file.fOutputSection->fTextFiles = 0;
  file.fRadSchemeSection.emplace().fViewFacUpdateInterval = 0;
  file.fSoilSection.emplace().fWaterDeeplayer = 1;
  file.fFacadeSection = {2};
  file.fInflowAvgSection = {0};
  file.fTimeStepsSection.emplace().fdt_step00 = 0;
  ASSERT_TRUE(Apply());
  EXPECT_EQ(SWAdjustFactor, 1);
  EXPECT_EQ(OutputInterval, 300);
  EXPECT_EQ(DtClass0, 2);
  EXPECT_EQ(ReceptorInterval, 60);
  EXPECT_EQ(ViewFactorUpdateDays, 1);
  EXPECT_EQ(RadiationHeightBoundary, std::numeric_limits<int>::max());
  EXPECT_EQ(SoilWaterDeep, 10);
  EXPECT_TRUE(AltFacadeMode);
  EXPECT_TRUE(AverageInflowOnly);

  file.fOutputSection->fTextFiles = 40'000'000;  // more seconds than a whole number holds
  ASSERT_TRUE(Apply());
  EXPECT_GT(ReceptorInterval, 2'000'000'000);
}

TEST_F(ApplyDescription, Pollutants) {
  file.fSourcesSection.emplace().fUserPolluType = tSources::fCO2;
  file.fSourcesSection->fIsoprene = true;
  file.fBackgroundSection.emplace().fNO2 = 12.9f;
  ASSERT_TRUE(Apply());
  EXPECT_TRUE(UserPollutantIsCO2 && MultiplePollutants && SourcesActive && IsopreneActive);
  EXPECT_EQ(UserPollutantType, "CO2");
  EXPECT_EQ(PollutantName[1], "MyPollutant");
  EXPECT_NEAR(PollutantBoundaryProfile[3][NZ], 10, 1e-5);
  EXPECT_THAT(log, HasSubstr(" NO2 background      :  12.90000\n"));
}

TEST_F(ApplyDescription, Cores) {
  CPUSettings.NrCoresInstalled = CPUSettings.NrCoresAvailable = 12;
  for (const auto& [demand, cores] :
       {std::pair{"all", 12}, {"HALF", 6}, {"QUART", 3}, {"CPU=4", 4}, {"CPU=64", 12}, {"4", 0}}) {
    file.fParallelSection = {demand};
    ASSERT_TRUE(Apply());
    EXPECT_EQ(CPUSettings.NrCoresActive, cores) << demand;
    EXPECT_EQ(CPUSettings.UseMultiCore, cores > 1);
  }
}

}  // namespace
}  // namespace quorvel
