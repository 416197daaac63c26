#include <gmock/gmock.h>

#include "common/text/Strings.h"
#include "kernel/boundary/weather/EPWFile.h"
#include "kernel/boundary/weather/TRYFile.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/boundary/weather/WeatherFiles.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

tEPWLocation ReadEPW(const std::string& lines) {
  tEPWLocation file;
  file.LoadFromEPWFile(TemporaryFolder().Write("a.epw", EPWText(lines)));
  return file;
}

TEST(EPWFile, ReadsLocationGroundAndEveryFieldFromItsColumn) {
  std::map<int, std::string> numbered;
  for (int field = 7; field <= 35; ++field) numbered[field] = std::to_string(field);
  const tEPWLocation file = ReadEPW(EPWLine() + EPWLine(numbered) + "\n");
  EXPECT_EQ(file.fLocName, "Springfield");
  EXPECT_EQ(file.fLocLat, 39.83f);
  EXPECT_EQ(file.fLocLong, -104.65f);
  ASSERT_EQ(file.fSoilParamList.size(), 1u);
  const tSoilParam& soil = file.fSoilParamList[0];
  EXPECT_THAT((std::vector{soil.fDepth, soil.fConductivity, soil.fSpecificHeat, soil.fTempMonthAr[11]}),
              ElementsAre(0.5, -999, 900, 12));

  ASSERT_EQ(file.fMetParamList.size(), 2u);
  const auto& r = file.fMetParamList[1];
  EXPECT_EQ(r.fDateTime, At(1, 1, 2));
  EXPECT_EQ(r.fDataSource, "?9?9");
  EXPECT_THAT((std::vector{r.fBulbTemp.value, r.fAtmPressure.value, r.fGlobHorRad.value, r.fDiffHorRad.value,
                           r.fWindDir.value, r.fSkyCoverTotal.value, r.fPrecWater, r.fAlbedo, r.fLiqPrecQuant}),
              ElementsAre(7, 0.1f, 14, 16, 21, 23, 29, 33, 35));
}

TEST(EPWFile, DerivedValues) {
  const auto records =
      ReadEPW(EPWLine({{Press, "100000"}}) + EPWLine({{Bulb, "99.9"}}) + EPWLine({}, 20)).fMetParamList;
  EXPECT_FLOAT_EQ(records[0].getTpot(), 293.15f);
  EXPECT_NEAR(records[0].getQspec(), 7.252, 0.002);
  EXPECT_NEAR(records[0].getLWRad(), (360.89 + 0.79 * 418.76) / 2, 0.05);
  EXPECT_EQ(records[1].getTpot(), -999);
  EXPECT_EQ(records[1].getQspec(), -999);
  EXPECT_EQ(records[2].fWindDir.value, -999);  // its line ends before it
}

TEST(EPWFile, Precipitation) {
  const struct {
    std::string depth, hours;
    float perHour;
  } cases[] = {{"3", "2", 1.5f}, {"3", "1", 3},   {"3", "0", 3},    {"3", "99.0", 3},
               {"3", "", 3},     {"999", "1", 0}, {"999", "99", 0}, {"", "1", 0}};
  std::string lines;
  for (const auto& c : cases) lines += EPWLine({{Rain, c.depth}, {Hours, c.hours}});
  const auto records = ReadEPW(lines + EPWLine({{Rain, "3"}}, 34)).fMetParamList;
  for (std::size_t n = 0; n < std::size(cases); ++n)
    EXPECT_EQ(records[n].getQuorPrecip(), cases[n].perHour) << cases[n].depth << " in " << cases[n].hours;
  EXPECT_EQ(records.back().getQuorPrecip(), 3) << "without a column for the hours";
}

TEST(EPWFile, GapsBecomeStraightLinesAndAQuantityWithoutValuesStays) {
  std::string lines;
  for (const char* speed : {"999", "2", "999", "999", "5", "999", "999"})
    lines += EPWLine({{Speed, speed}, {Dir, speed}, {Cover, "99"}});
  tEPWLocation file = ReadEPW(lines);
  file.fillInvalidVals();
  std::vector<float> speeds;
  for (const auto& record : file.fMetParamList) {
    speeds.push_back(record.fWindSpd.value);
    EXPECT_EQ(record.fWindDir.value, record.fWindSpd.value);
    EXPECT_EQ(record.fSkyCoverTotal.value, 99);
  }
  EXPECT_THAT(speeds, ElementsAre(4, 2, 3, 4, 5, 4.75, 4.5));
  EXPECT_TRUE(file.fMetParamList[0].fContainsInterpolVal);
  EXPECT_FALSE(file.fMetParamList[1].fContainsInterpolVal);
}

// Two days in January, each with light from 7:00 to 17:00. Records count from 1.
TEST(EPWFile, MissingLightIsNoneAtNightAndALineByDay) {
  const struct {
    int first, last, record;
    float expected;
  } cases[] = {{12, 12, 12, 300}, {13, 35, 15, 150},  {13, 35, 24, 0},   {13, 35, 34, 180},
               {18, 42, 20, 0},   {18, 42, 36, 9999}, {1, 48, 36, 9999}, {1, 48, 1, 0},
               {42, 48, 48, 0},   {1, 10, 2, 0},      {1, 10, 10, 225}};
  for (const auto& c : cases) {
    std::string lines;
    for (int record = 1; record <= 48; ++record) {
      const int hour = (record - 1) % 24 + 1;
      const bool missing = record >= c.first && record <= c.last;
      const std::string light = missing ? "9999" : hour >= 8 && hour <= 17 ? "300" : "-2.5";
      lines += EPWLine({{Global, light}, {Diffuse, light}});
    }
    tEPWLocation file = ReadEPW(lines);
    file.fillInvalidVals();
    const auto& record = file.fMetParamList[c.record - 1];
    EXPECT_FLOAT_EQ(record.fGlobHorRad.value, c.expected) << c.first << "-" << c.last << " record " << c.record;
    EXPECT_FLOAT_EQ(record.fDiffHorRad.value, c.expected);
    EXPECT_EQ(file.fMetParamList[c.first == 1 ? 47 : 0].fGlobHorRad.value, 0);  // the sensor's -2.5 at night
  }
}

TEST(EPWFile, NoonIsNearTwelveWhateverTheFirstLineSays) {
  const struct {
    std::string longitudeAndZone;
    float expected;
  } cases[] = {{"75.98,8.0", 8}, {"-157.4,14", 14}, {"-104.65", -7}, {"-104.65,", -7}, {"104.65,-7", 7}, {"0,-7", 0}};
  for (const auto& [given, expected] : cases) {
    tEPWLocation file;
    const std::string text = ReplaceAll(EPWText(EPWLine()), "-104.65,-7.0,1650.0", given);
    file.LoadFromEPWFile(TemporaryFolder().Write("a.epw", text));
    EXPECT_EQ(file.fTimeZone, expected) << given;
  }
}

TEST(EPWFile, AMissingDirectionHasNoShareInTheRecordsBeforeIt) {
  std::string lines = EPWLine({{Dir, "200"}});
  for (int n = 0; n < 5; ++n) lines += EPWLine({{Speed, "999"}});
  tEPWLocation file = ReadEPW(lines + EPWLine({{Dir, "999"}}) + EPWLine({{Dir, "210"}}));
  file.fillInvalidVals();
  for (const auto& record : file.fMetParamList) EXPECT_NEAR(record.fWindDir.value, 235, 35);
}

TEST(TRYFile, ReadsHeaderAndColumns) {
  std::string unreadable = TRYLine(31, 12, 24);
  unreadable.replace(17, 4, "5.7 ");
  tTRYFile file;
  file.LoadFromTRYFile(TemporaryFolder().Write("a.try", TRYHeader + TRYLine(2, 11, 13, 20, 1.5) + unreadable));
  EXPECT_EQ(file.fLocName, "Potsdam");
  EXPECT_THAT((std::vector{file.fLocLat, file.fLocLong, file.fLocHeight}), ElementsAre(52.38, 13.07, 81));

  ASSERT_EQ(file.fMetParamList.size(), 2u);
  const auto& r = file.fMetParamList[0];
  EXPECT_EQ(r.fDateTime, At(11, 2, 13));
  EXPECT_EQ(r.fObsWeather, 70);
  EXPECT_THAT((std::vector{r.fSkyCoverTotal, r.fWindDir, r.fWindSpd, r.fPrecWater, r.fQrel, r.fDirRadHor, r.fDifRadHor,
                           r.fBrightnessLUX, r.fLWOutHor, r.fLWAtmosHor}),
              ElementsAre(4, 230, 5.7, 1.5, 50, 100, 40, 12000, -285, 251));
  EXPECT_DOUBLE_EQ(r.getTPot(), 293.15);
  EXPECT_NEAR(r.getQSpec(), 8.62, 0.005);
  EXPECT_EQ(file.fMetParamList[1].fDateTime, MakeDateTime(2019, 1, 1));
  EXPECT_EQ(file.fMetParamList[1].fWindSpd, 0);
}

}  // namespace
}  // namespace quorvel
