#include <gmock/gmock.h>

#include <cmath>

#include "common/text/Strings.h"
#include "kernel/boundary/forcing/ForcingFile.h"
#include "kernel/boundary/weather/MetDataSource.h"
#include "kernel/numerics/MoistAir.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/boundary/weather/WeatherFiles.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

class MetDataSource : public testing::Test {
 protected:
  bool LoadEPW(const std::string& lines) { return source.loadFromEPW(folder.Write("a.epw", EPWText(lines))); }
  bool LoadTRY(const std::string& lines) { return source.loadFromTRY(folder.Write("a.try", TRYHeader + lines)); }
  tLoadCSVRes LoadCSV(const std::string& text, const CSVLayout& layout = {}) {
    return source.loadFromCSV(folder.Write("a.csv", text), layout);
  }

  // Of some steps from the first.
  std::vector<float> Values(float tPreImpulse::*value, int count) const {
    std::vector<float> values;
    for (int n = 0; n < count; ++n) values.push_back(source.fTimesteps.at(n).*value);
    return values;
  }

  TemporaryFolder folder;
  tMetDataSource source;
  const std::vector<tPreImpulse>& steps = source.fTimesteps;
};

TEST_F(MetDataSource, EPWYearIsClosedAndItsLightLiesInTheMiddleOfItsHour) {
  std::string lines = EPWLine({{Global, "500"}, {Diffuse, "100"}});
  for (int hour = 2; hour < 8760; ++hour) lines += EPWLine();
  ASSERT_TRUE(LoadEPW(lines + EPWLine({{Bulb, "10"}, {Global, "40"}, {Rain, "3"}, {Hours, "1"}})));
  ASSERT_EQ(steps.size(), 17520u);
  EXPECT_EQ(steps.front().fDateTime, At(1, 1, 0));
  EXPECT_EQ(steps.back().fDateTime, At(12, 31, 23, 30));
  EXPECT_THAT(Values(&tPreImpulse::fdirRad, 4), ElementsAre(220, 400, 200, 0));
  EXPECT_THAT(Values(&tPreImpulse::fdifRad, 3), ElementsAre(50, 100, 50));
  EXPECT_EQ(steps.back().fdirRad, 40);
  EXPECT_THAT(Values(&tPreImpulse::fPrecipitation, 2), ElementsAre(1.5, 0));
  EXPECT_EQ(steps.back().fPrecipitation, 1.5);

  // At 837 hPa too, the air has the temperature and the relative humidity of the file.
  EXPECT_THAT(Values(&tPreImpulse::fTemp, 3), ElementsAre(283.15f, 288.15f, 293.15f));
  EXPECT_NEAR(steps[2].fQSpec / CalcQSat(steps[2].fTemp), 0.5, 1e-6);
  EXPECT_EQ(source.fDataSource, fEPW);
  EXPECT_EQ(source.fMeasurementHeightWind, 10);
}

TEST_F(MetDataSource, WhatAnEPWRecordLacksIsInterpolated) {
  const struct {
    EPWField field;
    const char *before, *mark, *behind;
    float tPreImpulse::*value;
    float expected;
  } cases[] = {{Global, "100", "9999", "300", &tPreImpulse::fdirRad, 200},
               {Diffuse, "10", "9999", "30", &tPreImpulse::fdifRad, 20},
               {Bulb, "10", "99.9", "20", &tPreImpulse::fTemp, 288.15f},
               {Speed, "2", "999", "4", &tPreImpulse::fWindSpeed, 3},
               {Dir, "90", "999", "110", &tPreImpulse::fWindDir, 100},
               {Dir, "340", "999", "10", &tPreImpulse::fWindDir, 355}};
  std::string night;
  for (int hour = 1; hour <= 10; ++hour) night += EPWLine();
  for (const auto& [field, before, mark, behind, value, expected] : cases) {
    source.fTimesteps.clear();
    ASSERT_TRUE(LoadEPW(night + EPWLine({{field, before}}) + EPWLine({{field, mark}}) + EPWLine({{field, behind}})));
    const int light = field == Global || field == Diffuse;
    EXPECT_FLOAT_EQ(steps[22 - light].*value, expected) << "field " << field;
  }
}

TEST_F(MetDataSource, EPWWithoutSkyCoverOrPressure) {
  ASSERT_TRUE(LoadEPW(EPWLine({{Cover, "99"}, {Press, "999999"}}) +
                      EPWLine({{Cover, "99"}, {Press, "999999"}, {Infrared, "9999"}})));
  EXPECT_THAT(Values(&tPreImpulse::flwRad, 3), ElementsAre(333, -999, -999));
  EXPECT_EQ(steps[0].fPressure, 1013);
  EXPECT_EQ(steps[0].fTemp, 293.15f);
}

TEST_F(MetDataSource, EPWLongwaveIsTheMeasuredOneElseThatOfTheSkyCover) {
  ASSERT_TRUE(LoadEPW(EPWLine({{Infrared, "431"}}) + EPWLine({{Infrared, "0"}}) + EPWLine({{Infrared, "9999"}})));
  const float byCover = source.fEPWLocation->fMetParamList[1].getLWRad();
  EXPECT_THAT(Values(&tPreImpulse::flwRad, 5), ElementsAre(431, (431 + byCover) / 2, byCover, byCover, byCover));
}

// As of diffuse light above the global one, or of a sensor at night.
TEST_F(MetDataSource, AForcingHasNoNegativeBeam) {
  source.fTimesteps = {{.fDateTime = At(7, 1, 12), .fdirRad = -20}, {.fDateTime = At(7, 1, 13)}};
  tFOFile forcing;
  forcing.LoadFromMetDataSource(source);
  EXPECT_EQ(forcing.fTimesteps[0].fdirRad, 0);
  EXPECT_EQ(forcing.fTimesteps[1].fdirRad, -999);
}

TEST_F(MetDataSource, WindTurnsThroughNorth) {
  ASSERT_TRUE(LoadEPW(EPWLine({{Speed, "2"}, {Dir, "349.5"}}) + EPWLine({{Speed, "2"}, {Dir, "10.5"}})));
  EXPECT_NEAR(steps[1].fWindSpeed, 1.9665, 0.001);
  EXPECT_NEAR(std::remainder(steps[1].fWindDir, 360), 0, 0.001);
}

TEST_F(MetDataSource, TRYFillsAMissingHourAndEndsWithNewYear) {
  ASSERT_TRUE(LoadTRY(TRYLine(1, 1, 1, 10, 0, 0) + TRYLine(1, 1, 3, 14, 2, 400) + TRYLine(31, 12, 24, 8, 0, 0)));
  ASSERT_EQ(steps.size(), 17520u);
  EXPECT_EQ(steps.front().fDateTime, At(1, 1, 0, 30));
  EXPECT_EQ(steps.back().fDateTime, MakeDateTime(2019, 1, 1));
  EXPECT_THAT(Values(&tPreImpulse::fdirRad, 6), ElementsAre(0, 0, 100, 200, 300, 400));
  EXPECT_THAT(Values(&tPreImpulse::fPrecipitation, 7), ElementsAre(0, 0, 0.5, 0.5, 0.5, 0.5, 0));
  EXPECT_FLOAT_EQ(steps[0].fTemp, 282.15f);
  EXPECT_NEAR(steps[1].fQSpec / CalcQSat(283.15), 0.5, 1e-6);
}

TEST_F(MetDataSource, RecordsWithTheSameTimeAddNothing) {
  EXPECT_FALSE(LoadTRY(TRYLine(1, 1, 1) + TRYLine(1, 1, 1)));
  EXPECT_TRUE(steps.empty());
}

TEST_F(MetDataSource, MeasurementsAreSorted) {
  ASSERT_TRUE(LoadCSV(CSVText + "1.7.2023,13:00:00,,,,,50,,,\n1.7.2023,13:30:00,,,,290,,,,\n").success);
  const tPreImpulse& s = steps[0];
  EXPECT_EQ(s.fDateTime, At(7, 1, 12));
  EXPECT_THAT((std::vector{s.fdirRad, s.fdifRad, s.flwRad, s.flClouds, s.fTemp, s.fWindSpeed, s.fWindDir, s.fPressure}),
              ElementsAre(500, 100, 370, -999, 293.15f, 2, 170, 1013));
  EXPECT_NEAR(s.fQSpec, 7.05, 0.01);
  EXPECT_THAT(Values(&tPreImpulse::fPrecipitation, 3), ElementsAre(0, 0.4f, -999));
  EXPECT_EQ(steps[2].fQSpec, -999);
  EXPECT_EQ(steps[3].fQSpec, -999);
}

TEST_F(MetDataSource, BrokenMeasurementsAddNothing) {
  EXPECT_EQ(LoadCSV(ReplaceAll(CSVText, "12:30", "13:00")).errorInLine, 1);
  const tLoadCSVRes otherSeparator = LoadCSV(CSVText, {.valueSep = ';'});
  EXPECT_FALSE(otherSeparator.success);
  EXPECT_EQ(otherSeparator.errorInLine, -1);
  for (const auto& [from, to] : {std::pair{"12:30", "24:00"}, {"01.07", "29.02"}, {"2023", "x"}, {"600", "6oo"}})
    EXPECT_THROW(LoadCSV(ReplaceAll(CSVText, from, to)), std::runtime_error) << to;
  EXPECT_THROW(tMetDataSource::getFloatFromString("1.013", ','), std::runtime_error);
  EXPECT_TRUE(steps.empty());
}

// The file stores neither the roughness nor which values of the sky the steps hold.
TEST_F(MetDataSource, CloudsSurviveTheWayThroughFileForcingAndBack) {
  const CSVLayout layout{SkyValues::Clouds, 0.5, ';', ',', false, 2, 10, fLambert};
  ASSERT_TRUE(
      LoadCSV("1.7.2023;12:00:00;1;2;3;293,15;50;4;90;0,5\n1.7.2023;12:30:00;1;2;3;293;50;;90;0", layout).success);
  source.saveToMDX(folder / "a.mdx");
  EXPECT_THAT(folder.Read("a.mdx"), testing::HasSubstr("lambert"));
  tMetDataSource read;
  read.loadFromMDX(folder / "a.mdx");
  tFOFile forcing;
  forcing.LoadFromMetDataSource(read);

  ASSERT_EQ(forcing.fTimesteps.size(), 2u);
  const tImpulse& step = forcing.fTimesteps[0];
  EXPECT_EQ(step.fRadSurface, fLambert);
  EXPECT_THAT((std::vector{step.getHeight(0), step.getHeight(1), step.getHeight(2)}), ElementsAre(0, 2, 2500));
  EXPECT_EQ(step.fProfileData(tImpulse::PotentialT, 2), 293.15f);
  EXPECT_EQ(step.getWindSpeedValue(0), 0);
  EXPECT_NEAR(step.getWindSpeedValue(2), 4 * std::log(25000) / std::log(100), 1e-4);
  EXPECT_FALSE(forcing.fTimesteps[1].HasWind(1) || forcing.fTimesteps[1].HasWind(2));

  forcing.FillYearNoData();
  const tMetDataSource back = forcing.ExportToMetDataSource();
  ASSERT_EQ(back.fTimesteps.size(), 2u);
  EXPECT_EQ(back.fDataSource, fMeasured);
  EXPECT_EQ(back.fRadOrCloudsOrNothing, SkyValues::Clouds);
  EXPECT_EQ(back.fMeasurementHeightWind, 2);
  const tPreImpulse& s = back.fTimesteps[0];
  EXPECT_THAT((std::vector{s.fdirRad, s.flClouds, s.fhClouds, s.fPrecipitation, s.fTemp, s.fWindDir}),
              ElementsAre(-999, 1, 3, 0.5, 293.15f, 90));
  EXPECT_NEAR(s.fWindSpeed, 4 * std::log(20) / std::log(100), 1e-4);
  EXPECT_EQ(back.fTimesteps[1].fWindSpeed, -999);
}

TEST_F(MetDataSource, InAForcingTheBetterSourceWinsAndOfEqualsTheNewer) {
  tFOFile forcing;
  const auto merge = [&](tDataSrc origin, std::initializer_list<int> hours, float rain) {
    tMetDataSource more;
    more.fDataSource = origin;
    for (const int hour : hours) more.fTimesteps.push_back({.fDateTime = At(7, 1, hour), .fPrecipitation = rain});
    forcing.LoadFromMetDataSource(more);
  };
  merge(fEPW, {4, 3, 2}, 1);
  merge(fMeasured, {2}, 2);
  merge(fEPW, {1, 2, 3}, 3);
  std::vector<float> rain;
  for (const tImpulse& step : forcing.fTimesteps) rain.push_back(step.fPrecipitation);
  EXPECT_THAT(rain, ElementsAre(3, 2, 3, 1));
}

}  // namespace
}  // namespace quorvel
