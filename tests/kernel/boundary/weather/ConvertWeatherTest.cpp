#include <gmock/gmock.h>

#include <random>
#include <sstream>

#include "common/text/Strings.h"
#include "kernel/boundary/forcing/ForcingFile.h"
#include "kernel/boundary/weather/ConvertWeather.h"
#include "kernel/boundary/weather/MetDataSource.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/boundary/weather/WeatherFiles.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

class Converter : public testing::Test {
 protected:
  int Run(const std::vector<std::string>& arguments) {
    out.str(""), errors.str("");
    return ConvertWeather(arguments, out, errors);
  }

  static std::string EPWYear() {
    std::string lines;
    for (int hour = 0; hour < 8760; ++hour) lines += EPWLine();
    return EPWText(lines);
  }

  // Without some hours from noon of 1 March on.
  static std::string TRYYear(int missing) {
    std::string lines = TRYHeader;
    const DateTime gap = At(3, 1, 12);
    for (DateTime t = At(1, 1, 0); t < MakeDateTime(2019, 1, 1); t += std::chrono::hours(1)) {
      const std::string date = DateText(t);
      if (t < gap || t >= gap + std::chrono::hours(missing))
        lines += TRYLine(std::stoi(date.substr(0, 2)), std::stoi(date.substr(3, 2)), std::stoi(TimeText(t)) + 1);
    }
    return lines;
  }

  std::string MDXText() {
    tMetDataSource source;
    source.loadFromCSV(folder.Write("source.csv", CSVText), {});
    source.saveToMDX(folder / "source.mdx");
    return folder.Read("source.mdx");
  }

  TemporaryFolder folder;
  const std::string output = folder / "forcing";
  std::ostringstream out, errors;
};

TEST_F(Converter, WritesAForcingThatTheKernelLoads) {
  const struct {
    std::string name, text;
    std::size_t steps;
  } cases[] = {
      {"a.EPW", EPWYear(), 17520}, {"a.Try", TRYYear(24), 17520}, {"a.csv", CSVText, 2}, {"a.mdx", MDXText(), 2}};
  for (const auto& [name, text, steps] : cases) {
    ASSERT_EQ(Run({folder.Write(name, text), output}), 0) << errors.str();
    EXPECT_THAT(out.str(), HasSubstr(output + ": " + std::to_string(steps) + " steps"));
    tFOFile forcing;
    EXPECT_TRUE(forcing.LoadFromFile(output));
    const tStartEndIdx noon = forcing.checkIfValidData(At(7, 1, 12), At(7, 1, 12, 30));
    ASSERT_TRUE(noon.allValid) << name;
    EXPECT_FLOAT_EQ(forcing.fTimesteps[noon.startIdx].fProfileData(tImpulse::PotentialT, 1), 293.15f);
  }
}

TEST_F(Converter, OptionsDescribeATableOfMeasurements) {
  const std::string input =
      folder.Write("a.csv", "1.7.23\t1:0:0\t1\t2\t3\t290,5\t50\t4\t90\t0\n1.7.23\t1:30:0\t\t\t\t\t\t\t\t");
  ASSERT_EQ(Run({"--sky", "clouds", "--separator", "tab", "--decimal", ",", "--header", "no", "--surface", "lambert",
                 input, output, "--air-height", "5", "--wind-height", "50", "--z0", "0.5"}),
            0)
      << errors.str();
  tFOFile forcing;
  forcing.LoadFromFile(output);
  const tImpulse& step = forcing.fTimesteps.at(0);
  EXPECT_EQ(step.fmClouds, 2);
  EXPECT_EQ(step.fRadSurface, fLambert);
  EXPECT_EQ(step.getHeight(1), 5);
  EXPECT_NEAR(step.getWindSpeedValue(1), 2, 1e-4);

  for (const auto& wrong : std::vector<std::vector<std::string>>{
           {}, {input}, {input, output, "--z0"}, {input, output, "--sky", "blue"}, {input, output, "--decimal", ","}})
    EXPECT_EQ(Run(wrong), 2);
  EXPECT_EQ(Run({"--help"}), 0);
}

TEST_F(Converter, RefusalNamesInputAndReasonAndLeavesTheOutput) {
  const std::string year = EPWYear();
  const std::string withoutAnHour =
      year.substr(0, year.find("1995,02,03,4,")) + year.substr(year.find("1995,02,03,5,"));
  const struct {
    std::string path, reason;
  } cases[] = {
      {folder / "none.mdx", "no such file"},
      {folder.Write("a.txt", CSVText), "extension"},
      {folder.Write("other.epw", TRYHeader + TRYLine(1, 1, 1)), "no EPW file"},
      {folder.Write("other.try", year), "line 25"},
      {folder.Write("other.csv", EPWHeader), "ten fields"},
      {folder.Write("other.mdx", CSVText), "no meteorological data source"},
      {folder.Write("empty.epw", EPWHeader), "no records"},
      {folder.Write("empty.try", TRYHeader), "no records"},
      {folder.Write("leap.epw", ReplaceAll(year, ",03,01,", ",02,29,")), "line 1425: 29 February of a leap year"},
      {folder.Write("gap.epw", withoutAnHour), "line 804: its time is 03.02. 05:00 where 03.02. 04:00 must"},
      {folder.Write("short.epw", year.substr(0, year.find("1995,12,31,24,"))), "8759 records instead of"},
      {folder.Write("long.epw", year + EPWText(EPWLine()).substr(EPWHeader.size())), "8761 records"},
      {folder.Write("gap.try", TRYYear(25)), "nothing between 01.03. 12:00 and 02.03. 14:00"},
      {folder.Write("short.try", TRYHeader + TRYLine(1, 1, 1) + TRYLine(2, 1, 24)), "lacks more than a day"},
      {folder.Write("leap.try", TRYHeader + TRYLine(29, 2, 1)), "leap year"},
      {folder.Write("leap.mdx", ReplaceAll(MDXText(), "01.07.", "29.02.")), "29 February"},
      {folder.Write("wind.epw", EPWText(EPWLine({{Dir, "W"}}))), "line 9: the wind direction"},
      {folder.Write("celsius.csv", "header\n1.7.23,12:00:00,0,0,350,22,50,2,270,0"),
       "must be in K, but that of 01.07. 12:00 is 22.0"},
      {folder.Write("hourly.csv", ReplaceAll(CSVText, "12:30", "13:00")), "30 minutes"}};
  folder.Write("forcing", "old");
  for (const auto& [path, reason] : cases) {
    EXPECT_EQ(Run({path, output}), 1) << path;
    EXPECT_THAT(errors.str(), testing::AllOf(HasSubstr(path), HasSubstr(reason)));
    EXPECT_EQ(folder.Read("forcing"), "old");
  }

  const std::string good = folder.Write("good.csv", CSVText);
  EXPECT_EQ(Run({good, folder / "no folder/forcing"}), 1);
  EXPECT_EQ(Run({good, good}), 1);
  EXPECT_EQ(folder.Read("good.csv"), CSVText);
}

// A year takes long to write, so its files only get as far as the data source.
TEST_F(Converter, DamagedFilesAreRefusedOrRead) {
  std::mt19937 random(1);
  const auto damaged = [&](std::string text, int round) {
    const char* const pieces[] = {"9e99", "3e38", "-", ",", "\n", " ", "99999999999", "\xff", "<", "."};
    if (round % 3 == 0) return text.substr(0, random() % text.size());
    for (int n = 0; n < 3; ++n) text.replace(random() % text.size(), random() % 4, pieces[random() % 10]);
    return text;
  };
  const std::string mdx = MDXText();
  for (int round = 0; round < 90; ++round) {
    EXPECT_LE(Run({folder.Write("a.csv", damaged(CSVText, round)), output}), 1);
    EXPECT_LE(Run({folder.Write("a.mdx", damaged(mdx, round)), output}), 1);
    tMetDataSource source;
    try {
      if (round % 2 == 0)
        source.loadFromEPW(folder.Write("a.epw", damaged(EPWText(EPWLine() + EPWLine()), round)));
      else
        source.loadFromTRY(folder.Write("a.try", damaged(TRYHeader + TRYLine(1, 1, 1) + TRYLine(9, 9, 9), round)));
    } catch (const std::runtime_error&) {
      EXPECT_TRUE(source.fTimesteps.empty());
    }
  }
}

}  // namespace
}  // namespace quorvel
