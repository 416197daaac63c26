#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <cmath>

#include "kernel/boundary/SurfaceHumidity.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/Weather.h"

namespace quorvel {
namespace {

using std::chrono::minutes;
using testing::HasSubstr;

constexpr bool No = false, Yes = true;

// A run of 3 hours from noon, with hourly steps that begin two hours earlier and end two hours later.
class Forcing : public testing::Test {
 protected:
  Forcing() {
    EmptyWorld(8, 8, 10, 2);
    BaseSpacingZ = 2, UseSplitting = UseTelescoping = false;
    DefineGround({Loam()});
    StartAt(MakeDateTime(2018, 6, 21, 12));
  }

  void StartAt(DateTime start) {
    ModelDateTime = noon = start, SimHours = 3;
    ForcingFile.fTimesteps.clear();
    for (int hour = -2; hour <= 5; ++hour)
      ForcingFile.fTimesteps.push_back(Weather(start + std::chrono::hours(hour), 290 + 2 * hour, 8 + hour, 3 + hour));
  }
  tImpulse& Step(int hour) { return ForcingFile.fTimesteps[hour + 2]; }

  bool Setup(bool T, bool q, bool wind, bool radClouds, bool precip, tInterpolMethod method = fLinear) {
    return WithLog(log, [&] { return SetupFullForcing(T, q, wind, radClouds, precip, /*nudging=*/true, 1, method); });
  }
  void GoTo(DateTime t) {
    ModelDateTime = t;
    if (t < RunForcing.getForcingEndDateTime() && t >= GetNextForcingStep()->fDateTime) SetCurrentForcingStep(t);
  }

  DateTime noon;
  std::string log;
};

int LevelBelow(double z) {
  int k = 0;
  while (ZLevel[k + 1] <= z) ++k;
  return k;
}

TEST_F(Forcing, ProfilesFollowTheFile) {
  ASSERT_TRUE(Setup(Yes, Yes, Yes, No, No)) << log;
  const int k = LevelBelow(300);
  for (const int minute : {0, 15, 60, 90, 150, 180}) {
    GoTo(noon + minutes(minute));
    InterpolateForcedTemperatureProfile();
    InterpolateForcedHumidityProfile();
    InterpolateForcedWindProfile();
    EXPECT_NEAR(T1D[k], 290 + minute / 30.0, 1e-3) << minute;
    EXPECT_NEAR(Q1D[k], 8 + minute / 60.0, 1e-4) << minute;
    EXPECT_NEAR(std::hypot(U1D[NZ1D], V1D[NZ1D]), (3 + minute / 60.0) * std::log(25000) / std::log(100), 1e-3);
    EXPECT_EQ(U1D[0], 0);
    const int k9m = LevelBelow(10);
    EXPECT_NEAR(WindSpeed, std::hypot(U1D[k9m] + U1D[k9m + 1], V1D[k9m] + V1D[k9m + 1]) / 2, 0.01);
  }
  EXPECT_NEAR(WindDir, 225, 1e-3);
  EXPECT_EQ(UGeostrophic, U1D[NZ1D]);
  EXPECT_EQ(InflowI, 1);
  EXPECT_EQ(InflowJ, 1);

  GoTo(noon + minutes(181));
  InterpolateForcedTemperatureProfile();
  EXPECT_NEAR(T1D[k], 296, 1e-3) << "the weather stays as it was at the end of the period";
}

TEST_F(Forcing, WindInARotatedGrid) {
  ModelRotation = 45;
  ASSERT_TRUE(Setup(No, No, Yes, No, No));
  InterpolateForcedWindProfile();
  EXPECT_NEAR(U1D[5], 0, 1e-5);
  EXPECT_GT(V1D[5], 1);
  EXPECT_NEAR(WindDir, 225, 1e-3);
}

TEST_F(Forcing, AcrossNewYear) {
  StartAt(MakeDateTime(2018, 12, 31, 22));
  for (tImpulse& step : ForcingFile.fTimesteps)
    if (step.fDateTime >= MakeDateTime(2019, 1, 1)) step.fDateTime -= std::chrono::days(365);  // as a file is loaded
  std::ranges::rotate(ForcingFile.fTimesteps, ForcingFile.fTimesteps.begin() + 4);
  ASSERT_TRUE(Setup(Yes, No, No, No, No)) << log;
  for (const int minute : {90, 120, 150}) {
    GoTo(noon + minutes(minute));
    InterpolateForcedTemperatureProfile();
    EXPECT_NEAR(T1D[5], 290 + minute / 30.0, 1e-3) << minute;
  }
}

TEST_F(Forcing, PeriodMustBeCovered) {
  const std::string message = "!!  ERROR: The simulation start/end time does not match the forcing steps!\n!!\n!!---";
  SimHours = 6;
  EXPECT_FALSE(Setup(Yes, Yes, Yes, Yes, Yes));
  EXPECT_THAT(log, HasSubstr(message)) << "ends too early";
  SimHours = 3, ModelDateTime += minutes(1);
  EXPECT_FALSE(Setup(Yes, Yes, Yes, Yes, Yes));
  EXPECT_THAT(log, HasSubstr(message));
}

// A value that is missing anywhere in the period keeps a run from starting, if the run asks for it.
TEST_F(Forcing, MissingValues) {
  using Row = tImpulse::ProfileRow;
  const struct {
    const char* name;
    void (*spoil)(tImpulse& step);
    bool T, q, wind, radClouds, precip;
  } cases[] = {{"temperature", [](tImpulse& step) { step.fProfileData(Row::PotentialT, 4) = -999; }, 1, 0, 0, 0, 0},
               {"temperature", [](tImpulse& step) { step.fProfileData(Row::PotentialT, 4) = 0; }, 1, 0, 0, 0, 0},
               {"humidity", [](tImpulse& step) { step.fProfileData(Row::SpecHumidity, 0) = -999; }, 0, 1, 0, 0, 0},
               {"wind", [](tImpulse& step) { step.fProfileData(Row::WindV, 2) = -999; }, 0, 0, 1, 0, 0},
               {"cloud cover", [](tImpulse& step) { step.fdifRad = step.fhClouds = -999; }, 0, 0, 0, 1, 0},
               {"precipitation", [](tImpulse& step) { step.fPrecipitation = -999; }, 0, 0, 0, 0, 1},
               {"temperature", [](tImpulse& step) { step.ClearProfile(); }, 1, 0, 0, 0, 0}};
  for (const auto& c : cases) {
    StartAt(noon);
    c.spoil(Step(2));
    EXPECT_FALSE(Setup(c.T, c.q, c.wind, c.radClouds, c.precip)) << c.name;
    EXPECT_THAT(log, HasSubstr(std::string("no valid ") + c.name + " at 21.06.2018 14:00:00"));
    EXPECT_THAT(log, HasSubstr("!!  ERROR: Forced data contains invalid values for the paramaters"));
    EXPECT_TRUE(Setup(!c.T, !c.q, !c.wind, !c.radClouds, !c.precip) || c.T) << c.name << log;

    StartAt(noon);
    c.spoil(Step(4));
    EXPECT_TRUE(Setup(Yes, Yes, Yes, Yes, Yes)) << c.name << " missing after the end of the run";
  }
}

// A file in °C, in per cent or in another unit of speed; what the run doesn't take may be anything.
TEST_F(Forcing, ImpossibleAir) {
  const struct {
    double T, q, speed;
    const char* reason;
  } cases[] = {{23, 8, 3, "a temperature of 23 K"},
               {-5, 8, 3, "a temperature of -5 K"},
               {290, 60, 3, "a humidity of 60 g/kg"},
               {290, -1, 3, "a humidity of -1 g/kg"},
               {290, 8, 200, "a wind of "}};
  for (const auto& [T, q, speed, reason] : cases) {
    StartAt(noon);
    Step(2) = Weather(Step(2).fDateTime, T, q, speed);
    EXPECT_FALSE(Setup(Yes, Yes, Yes, Yes, Yes)) << reason;
    EXPECT_THAT(log, testing::ContainsRegex("The forcing file has " + std::string(reason) + ".* at 21.06.2018 14:00"));
    EXPECT_TRUE(Setup(No, No, No, Yes, Yes)) << log;
  }
  Step(2) = Weather(Step(2).fDateTime, 230, 0, 60);
  EXPECT_TRUE(Setup(Yes, Yes, Yes, Yes, Yes)) << "a polar storm" << log;
}

TEST_F(Forcing, RadiationElseClouds) {
  ASSERT_TRUE(Setup(No, No, No, Yes, No));
  EXPECT_TRUE(ForceRad && !ForceClouds);
  const double sine = std::sin(CalcSunPosition(noon).height * 3.14159265 / 180);
  InterpolateForcedRadiation();
  EXPECT_NEAR(ForcingNow.fdirRad, 400 / sine, 0.01) << "along the beam";
  EXPECT_EQ(ForcingNow.fdifRad, 100);
  EXPECT_EQ(ForcingNow.flwRad, 320);

  Step(3).flwRad = -999;
  Step(0).flClouds = 6, Step(0).fmClouds = 5, Step(0).fhClouds = 4;
  ASSERT_TRUE(Setup(No, No, No, Yes, No));
  EXPECT_TRUE(!ForceRad && ForceClouds);
  InterpolateForcedClouds();
  EXPECT_EQ(CloudsLow, 6);
  EXPECT_EQ(CloudsMiddle, 2);
  EXPECT_EQ(CloudsHigh, 0);
}

TEST_F(Forcing, RadiationOfALowSunStaysHorizontal) {
  StartAt(MakeDateTime(2018, 6, 21, 0));
  ASSERT_LT(CalcSunPosition(noon).height, 2.5);
  ASSERT_TRUE(Setup(No, No, No, Yes, No));
  InterpolateForcedRadiation();
  EXPECT_EQ(ForcingNow.fdirRad, 400);
}

TEST_F(Forcing, TheBeamIsNoBrighterThanTheSunAndNeverNegative) {
  for (const auto& [given, taken] : {std::pair{1350, 1361}, {-20, 0}}) {
    StartAt(noon);
    Step(0).fdirRad = float(given);
    ASSERT_TRUE(Setup(No, No, No, Yes, No));
    InterpolateForcedRadiation();
    EXPECT_EQ(ForcingNow.fdirRad, taken);
  }
}

TEST_F(Forcing, PrecipitationFallsBeforeItsStep) {
  Step(1).fPrecipitation = 1, Step(2).fPrecipitation = 3;
  ASSERT_TRUE(Setup(No, No, No, No, Yes));
  EXPECT_NEAR(GetForcedPrecipitation(10), 998.2 * 0.001 * 10 / 3600, 1e-8);
  GoTo(noon + minutes(60));
  EXPECT_NEAR(GetForcedPrecipitation(3600), 3 * 0.9982, 1e-5);
  GoTo(noon + minutes(125));
  EXPECT_EQ(GetForcedPrecipitation(3600), 0);
}

TEST_F(Forcing, BackgroundPollutants) {
  Step(0).fBckPollutantAr[4] = 10, Step(1).fBckPollutantAr[4] = 40;
  ASSERT_TRUE(Setup(No, No, No, No, No));
  GoTo(noon + minutes(20));
  InterpolateForcedBackgroundPollutants();
  EXPECT_NEAR(PollutantBoundaryProfile[4][0], 20, 1e-6);
  EXPECT_NEAR(PollutantBoundaryProfile[4][NZ], 20, 1e-6);
}

TEST_F(Forcing, MethodsOfInterpolation) {
  const double lower = 300, upper = 310;
  const struct {
    tInterpolMethod method;
    double (*weight)(double z);  // of the level at 100 m above that at 10 m
  } cases[] = {{fLinear, [](double z) { return (z - 10) / 90; }},
               {fCosine, [](double z) { return (1 - std::cos((z - 10) / 90 * 3.14159265)) / 2; }},
               {fCubic, [](double z) { return std::pow((z - 10) / 90, 2) * (3 - 2 * (z - 10) / 90); }},
               {fLogarithmic, [](double z) { return std::log(z / 10) / std::log(10.0); }}};
  for (const auto& c : cases) {
    StartAt(noon);
    for (tImpulse& step : ForcingFile.fTimesteps) {
      step.fProfileData(tImpulse::PotentialT, 2) = lower, step.fProfileData(tImpulse::PotentialT, 3) = upper;
      step.fProfileData(tImpulse::Height, 4) = 1000;  // lower than the column
      step.fProfileData(tImpulse::PotentialT, 4) = 333;
    }
    ASSERT_TRUE(Setup(Yes, No, No, No, No, c.method));
    const int k = LevelBelow(60);
    EXPECT_NEAR(CurrentForcingStep->fProfileData(tImpulse::PotentialT, k),
                lower + (upper - lower) * c.weight(ZLevel[k]), 1e-3)
        << c.method;
    for (int top = LevelBelow(1000) + 1; top <= NZ1D; ++top)
      EXPECT_EQ(CurrentForcingStep->fProfileData(tImpulse::PotentialT, top), 333) << "above the highest level";
  }
}

// Dry air over moist ground, with the lowest level at 10 m.
TEST_F(Forcing, HumidityOfAWeatherYearHoldsDownToTheScreen) {
  const auto shareOfGround = [&](tDataSrc origin, double z) {
    StartAt(noon);
    for (tImpulse& step : ForcingFile.fTimesteps) {
      step.fDataSource = origin;
      step.fProfileData(tImpulse::Height, 1) = 10, step.fProfileData(tImpulse::Height, 2) = 50;
      step.fProfileData(tImpulse::SpecHumidity, 1) = 1.5;
    }
    EXPECT_TRUE(Setup(Yes, Yes, No, No, No)) << log;
    const TArray2DFloat& profile = CurrentForcingStep->fProfileData;
    return (profile(tImpulse::SpecHumidity, LevelBelow(z)) - 1.5) / (profile(tImpulse::SpecHumidity, 0) - 1.5);
  };
  for (const tDataSrc year : {fEPW, fTRY}) {
    EXPECT_NEAR(shareOfGround(year, 1), 0.09, 0.01);
    EXPECT_NEAR(shareOfGround(year, 3), 0, 1e-6);
  }
  EXPECT_NEAR(shareOfGround(fMeasured, 3), 0.7, 1e-6);
}

// Below the lowest level of the forcing the profile follows the logarithmic law; the ground gives what it evaporates.
TEST_F(Forcing, NearTheGround) {
  for (tImpulse& step : ForcingFile.fTimesteps) {
    step.fProfileData(tImpulse::Height, 1) = 5;
    step.fProfileData(tImpulse::PotentialT, 0) = 300;
  }
  ASSERT_TRUE(Setup(Yes, Yes, Yes, No, No));
  const tImpulse& step = *CurrentForcingStep;
  const double speedAt5m = 3 * std::log(20) / std::log(100);
  EXPECT_NEAR(step.fProfileData(tImpulse::PotentialT, 2), 300 - 10 * std::log(3000) / std::log(5000), 1e-3);
  EXPECT_NEAR(step.getWindSpeedValue(2), speedAt5m * std::log(30) / std::log(50), 1e-3);
  EXPECT_NEAR(step.fProfileData(tImpulse::SpecHumidity, 0), CalcInitialSurfaceHumidity(300, 8), 1e-5);
}

// The wind may turn by 0.1 degrees from one update of the wind field to the next.
TEST_F(Forcing, FlowInterval) {
  const struct {
    double turnPerHour;
    int start, least, expected;
  } cases[] = {{10, 300, 50, 50},      {0.1, 300, 50, 900}, {2.9, 900, 50, 120}, {10, 300, 7, 30},
               {359.15, 300, 50, 420}, {100, 35, 0, 1},     {10, 0, 50, 0},      {100, 20, 300, 300}};
  for (const auto& c : cases) {
    StartAt(noon);
    for (tImpulse& step : ForcingFile.fTimesteps) {
      const double hours = std::chrono::duration<double, std::ratio<3600>>(step.fDateTime - noon).count();
      step = Weather(step.fDateTime, 290, 8, 3, 225 + c.turnPerHour * hours);
    }
    FlowInterval = c.start, MinFlowInterval = c.least;
    ASSERT_TRUE(Setup(No, No, Yes, No, No));
    EXPECT_EQ(FlowInterval, c.expected) << c.turnPerHour << " degrees per hour from " << c.start << " s";
  }
}

// Nudged fields change as the forcing does, but only in the air; every interval of the forcing has its own rate.
TEST_F(Forcing, NudgingFollowsEveryStep) {
  AddBuilding({4, 5, 4, 5}, 3);
  PotTemp.Fill(295), SpecHumField.Fill(5);
  Step(2) = Weather(Step(2).fDateTime, 280, 8, 3);
  ASSERT_TRUE(Setup(Yes, Yes, Yes, No, No));
  InterpolateForcedWindProfile();
  for (int minute = 0; minute <= 90; ++minute) {
    GoTo(noon + minutes(minute));
    UpdateForcedTemperature();
    UpdateForcedHumidity();
    UpdateForcedWind();
  }
  EXPECT_NEAR(PotTemp(3, 3, 5), 295 + 2 - 12 * 0.5, 0.3);
  EXPECT_EQ(PotTemp(4, 4, 2), 295);
  EXPECT_EQ(SpecHumField(4, 4, 2), 5);
  const double before = U1D[5];
  InterpolateForcedWindProfile();
  EXPECT_NEAR(UFace(3, 3, 5), U1D[5] - before, 0.03);
  EXPECT_EQ(UFace(5, 4, 2), 0);
}

}  // namespace
}  // namespace quorvel
