#include <gmock/gmock.h>

#include <cmath>
#include <string>

#include "kernel/boundary/forcing/ForcingFile.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/KeyedText.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/Weather.h"

namespace quorvel {
namespace {

using testing::HasSubstr;
using Row = tImpulse::ProfileRow;

std::string Profile(const std::string& lines) {
  const auto count = std::to_string(std::count(lines.begin(), lines.end(), '\n'));
  return "<profileData type=\"matrix-data\" dataI=\"5\" dataJ=\"" + count + "\">\n" + lines + "</profileData>\n";
}

const std::string GoodProfile = Profile("0,290,0,0,8\n2,291,1,0,8\n10,292,2,0,8\n");

std::string Impulse(const std::string& date, const std::string& time, const std::string& tags) {
  return "<impulse>\n" + Tag("date", date) + Tag("time", time) + tags + "</impulse>\n";
}

class ForcingFile : public testing::Test {
 protected:
  bool Load(const std::string& impulses, const std::string& header = Tag("version", "3") + Tag("checksum", "-999")) {
    return WithLog(log, [&] {
      return file.LoadFromFile(folder.Write(
          "weather", "<QUORVEL_Datafile>\n<Header>\n" + header + "</Header>\n" + impulses + "</QUORVEL_Datafile>\n"));
    });
  }
  float At(Row row, int level, int step = 0) const { return file.fTimesteps[step].fProfileData(row, level); }

  TemporaryFolder folder;
  tFOFile file;
  std::string log;
};

TEST_F(ForcingFile, ComesBackAsSaved) {
  tImpulse step = Weather(MakeDateTime(2018, 7, 15, 6, 30), 290, 8, 3, 225);
  step.fDataSource = fTRY, step.fRadSurface = fLambert;
  step.fdirRad = 412.5, step.fhClouds = 3, step.fPrecipitation = 0.25;
  step.fBckPollutantAr[1] = 7, step.fBckPollutantAr[9] = 0.5;
  file.fTimesteps = {step};
  file.SaveToFile(folder / "saved");

  tFOFile read;
  ASSERT_TRUE(read.LoadFromFile(folder / "saved"));
  ASSERT_EQ(read.fTimesteps.size(), 1);
  const tImpulse& back = read.fTimesteps[0];
  EXPECT_EQ(back.fDateTime, step.fDateTime);
  EXPECT_EQ(back.fDataSource, fTRY);
  EXPECT_EQ(back.fRadSurface, fLambert);
  EXPECT_EQ(back.fdirRad, 412.5);
  EXPECT_EQ(back.fhClouds, 3);
  EXPECT_EQ(back.fPrecipitation, 0.25);
  EXPECT_EQ(back.fBckPollutantAr, step.fBckPollutantAr);
  ASSERT_EQ(back.getHeightLevelCount(), 5);
  for (int row = 0; row < Row::ProfileRows; ++row)
    for (int level = 0; level < 5; ++level)
      EXPECT_NEAR(back.fProfileData(row, level), step.fProfileData(row, level), 5e-5);
}

TEST_F(ForcingFile, CheckDigit) {
  EXPECT_FALSE(file.LoadFromFile(folder / "missing"));
  EXPECT_FALSE(Load(Impulse("01.07.2020", "00:00:00", GoodProfile), Tag("version", "3"))) << "without a digit";
  int valid = 0;
  for (int digit = 0; digit < 10; ++digit) {
    file = {};
    valid += Load(Impulse("01.07.2020", "00:00:00", GoodProfile),
                  Tag("version", "3") + Tag("checksum", std::to_string(digit)));
  }
  EXPECT_EQ(valid, 1);
}

// The files of older versions hold speed and direction of the wind.
TEST_F(ForcingFile, OldVersions) {
  const std::string profile = Profile("0,290,4,90,8\n2,290,1,450,8\n10,290,-999,-999,8\n100,290,2,-90,8\n");
  ASSERT_TRUE(Load(Impulse("01.07.2020", "00:00:00", profile), Tag("checksum", "-999")));
  const struct {
    int level;
    float u, v;
  } cases[] = {{0, 0, 0}, {1, -1, 0}, {2, -999, -999}, {3, 2, 0}};
  for (const auto& c : cases) {
    EXPECT_NEAR(At(Row::WindU, c.level), c.u, 1e-6) << c.level;
    EXPECT_NEAR(At(Row::WindV, c.level), c.v, 1e-6) << c.level;
  }

  file.SaveToFile(folder / "saved");
  tFOFile read;
  ASSERT_TRUE(read.LoadFromFile(folder / "saved"));
  EXPECT_NEAR(read.fTimesteps[0].fProfileData(Row::WindU, 1), -1, 1e-6);
}

TEST_F(ForcingFile, WeakWindIsRaised) {
  const auto impulse = [](const std::string& hour, const std::string& u1, const std::string& u2) {
    return Impulse("01.07.2020", hour + ":00:00",
                   Profile("0,290,0,0,8\n2,290," + u1 + ",0,8\n10,290," + u2 + ",0,8\n"));
  };
  ASSERT_TRUE(Load(impulse("00", "0.1", "5") + impulse("01", "0", "5") + impulse("02", "0", "-999")));
  const double above = 0.3 * std::log(10 / 0.1) / std::log(2 / 0.1);
  EXPECT_NEAR(At(Row::WindU, 1, 0), 0.3, 1e-6);
  EXPECT_NEAR(At(Row::WindU, 2, 0), above, 1e-6);
  EXPECT_NEAR(At(Row::WindV, 1, 1), -0.3, 1e-6) << "a calm becomes a wind from the north";
  EXPECT_EQ(At(Row::WindU, 2, 2), -999) << "a missing wind stays missing";
}

// Steps have their time in the year of the model clock, in ascending order and once.
TEST_F(ForcingFile, TimesOfTheSteps) {
  const auto impulse = [](const char* date, const char* time, const char* source, const char* rain) {
    return Impulse(date, time, Tag("dataSrc", source) + Tag("precipitation", rain) + GoodProfile);
  };
  ASSERT_TRUE(Load(impulse("31.12.2019", "23:00:00", "TRY", "1") + impulse("01.01.2020", "00:00:00", "TRY", "2") +
                   impulse("29.02.2020", "12:00:00", "TRY", "3") + impulse("15.07.1999", "06:30:00", "measured", "4") +
                   impulse("15.07.1999", "06:30:00", "measured", "5") + impulse("15.07.2001", "06:30:00", "EPW", "6") +
                   impulse("15.07.1999", "25:00:00", "TRY", "7") + impulse("summer", "noon", "TRY", "8")));
  ASSERT_EQ(file.fTimesteps.size(), 3);
  EXPECT_EQ(file.fTimesteps[0].fDateTime, MakeDateTime(2018, 1, 1));
  EXPECT_EQ(file.fTimesteps[1].fDateTime, MakeDateTime(2018, 7, 15, 6, 30));
  EXPECT_EQ(file.fTimesteps[1].fPrecipitation, 5) << "the last of the best source";
  EXPECT_EQ(file.fTimesteps[2].fDateTime, MakeDateTime(2018, 12, 31, 23));
  EXPECT_THAT(log, HasSubstr("have no valid date and time: 3 **"));
  EXPECT_THAT(log, HasSubstr("another one has their date and time: 2 **"));

  file.add2ndYear();
  ASSERT_EQ(file.fTimesteps.size(), 6);
  EXPECT_EQ(file.fTimesteps[3].fDateTime, MakeDateTime(2019, 1, 1));
  EXPECT_EQ(file.fTimesteps[4].fPrecipitation, 5);
  EXPECT_EQ(file.getForcingEndDateTime(), MakeDateTime(2019, 12, 31, 23));
}

TEST_F(ForcingFile, ValuesThatAreNoNumberAreMissing) {
  ASSERT_TRUE(Load(
      Impulse("01.07.2020", "00:00:00", Tag("dirRad", "") + Tag("difRad", "n/a") + Tag("lwRad", "0") + GoodProfile)));
  const tImpulse& step = file.fTimesteps[0];
  EXPECT_EQ(step.fdirRad, -999);
  EXPECT_EQ(step.fdifRad, -999);
  EXPECT_EQ(step.flwRad, 0);
  EXPECT_EQ(step.fPrecipitation, -999);
}

TEST_F(ForcingFile, StepsWithoutAProfileHaveNoData) {
  for (const std::string& profile : {std::string(), Profile("0,290,0,0,8\n2,290,1,0,8\n"),
                                     std::string("<profileData type=\"matrix-data\" dataI=\"2\" dataJ=\"3\">\n0,290\n"
                                                 "2,290\n10,290\n</profileData>\n")}) {
    file = {};
    ASSERT_TRUE(Load(Impulse("01.07.2020", "00:00:00", Tag("dataSrc", "TRY") + Tag("dirRad", "50") + profile)));
    EXPECT_EQ(file.fTimesteps[0].fDataSource, fInvalid);
    EXPECT_EQ(file.fTimesteps[0].fdirRad, 50);
    EXPECT_EQ(file.fTimesteps[0].getHeightLevelCount(), 3);
    EXPECT_EQ(At(Row::PotentialT, 1), -999);
  }
}

TEST_F(ForcingFile, StepsOfAPeriod) {
  const auto at = [](int hour) { return MakeDateTime(2018, 7, 1, hour); };
  for (const int hour : {0, 1, 2, 4}) file.fTimesteps.push_back(Weather(at(hour), 290 + hour));
  file.fTimesteps[3].ClearProfile();

  tStartEndIdx period = file.checkIfValidData(at(1), at(2));
  EXPECT_TRUE(period.allValid);
  EXPECT_EQ(period.startIdx, 1);
  EXPECT_EQ(period.endIdx, 2);
  EXPECT_FALSE(file.checkIfValidData(at(1), at(3)).allValid);
  EXPECT_FALSE(file.checkIfValidData(at(4), at(4)).allValid);

  EXPECT_TRUE(file.checkIfValidData(at(0), at(4)).allValid) << "an end without data takes those of the step before";
  EXPECT_EQ(file.fTimesteps[3].fDateTime, at(4));
  EXPECT_EQ(At(Row::PotentialT, 1, 3), 292);
  EXPECT_EQ(file.fTimesteps[2].fDateTime, at(2));
}

TEST_F(ForcingFile, YearWithoutData) {
  EXPECT_EQ(file.getForcingStartDateTime(), DateTime{});
  file.FillYearNoData();
  ASSERT_EQ(file.fTimesteps.size(), 17520u);
  EXPECT_EQ(file.getForcingStartDateTime(), MakeDateTime(2018, 1, 1));
  EXPECT_EQ(file.getForcingEndDateTime(), MakeDateTime(2018, 12, 31, 23, 30));
  EXPECT_EQ(file.getTimeStepLength(47), 30);
  EXPECT_EQ(file.fTimesteps[9].fDataSource, fInvalid);
  file.ClearFOFile();
  EXPECT_TRUE(file.fTimesteps.empty());
}

TEST_F(ForcingFile, LimitsTheWindAtTheTop) {
  file.fTimesteps = {Weather({}, 290, 8, 3, 200), Weather({}, 290, 8, 10, 200), Weather({}, 290, 8, 10, 200)};
  file.fTimesteps[2].fProfileData(Row::WindU, 4) = file.fTimesteps[2].fProfileData(Row::WindV, 4) = -999;
  EXPECT_FALSE(file.LimitWindSpeed2500(0.1, 100));
  EXPECT_TRUE(file.LimitWindSpeed2500(0.1, 12));
  EXPECT_NEAR(file.fTimesteps[0].getWindSpeedValue(2), 3, 1e-5);
  const tImpulse& limited = file.fTimesteps[1];
  EXPECT_NEAR(limited.getWindSpeedValue(4), 12, 1e-5);
  EXPECT_NEAR(limited.getWindSpeedValue(2), 12 * std::log(100) / std::log(25000), 1e-5);
  EXPECT_EQ(limited.getWindSpeedValue(0), 0);
  EXPECT_NEAR(limited.getWindDirValue(3), 200, 1e-3);
  EXPECT_EQ(At(Row::WindU, 4, 2), -999);
  EXPECT_NEAR(file.fTimesteps[2].getWindSpeedValue(2), 10, 1e-5);
}

}  // namespace
}  // namespace quorvel
