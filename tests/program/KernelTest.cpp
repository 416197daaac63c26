#include <gmock/gmock.h>

#include <filesystem>
#include <regex>

#include "kernel/boundary/forcing/ForcingFile.h"
#include "kernel/output/OutputLock.h"
#include "tests/kernel/KeyedText.h"
#include "tests/kernel/Weather.h"
#include "tests/program/Installation.h"

namespace quorvel {
namespace {

using testing::AllOf;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

namespace fs = std::filesystem;

// A matrix of 10 x 10 columns that holds one value but for a block of 3 x 3 in its middle.
std::string Matrix(const std::string& name, const std::string& value, const std::string& inBlock) {
  std::string text = "<" + name + " type=\"matrix-data\" dataI=\"10\" dataJ=\"10\">\n";
  for (int j = 0; j < 10; ++j)
    for (int i = 0; i < 10; ++i)
      text += (i >= 4 && i <= 6 && j >= 4 && j <= 6 ? inBlock : value) + (i < 9 ? "," : "\n");
  return text + "</" + name + ">\n";
}

// A house of 4 m on a meadow with a tree beside it.
std::string Area() {
  return DataFile("INPX",
                  Element("baseData", "") +
                      Element("modelGeometry", Tag("grids-I", "10") + Tag("grids-J", "10") + Tag("grids-Z", "8") +
                                                   Tag("dx", "2") + Tag("dy", "2") + Tag("dz-base", "2")) +
                      Element("nestingArea", Tag("numberNestinggrids", "2")) + Element("locationData", "") +
                      Element("defaultSettings", "") +
                      Element("buildings2D", Matrix("zTop", "0", "4") + Matrix("zBottom", "0", "0") +
                                                 Matrix("buildingNr", "0", "1") + Matrix("fixedheight", "0", "0")) +
                      Element("simpleplants2D", Matrix("ID_plants1D", "000000", "")) +
                      Element("3Dplants", Tag("rootcell_i", "3") + Tag("rootcell_j", "3") + Tag("plantID", "YOUNG0")) +
                      Element("Receptors", Tag("name", "A") + Tag("cell_i", "7") + Tag("cell_j", "7")) +
                      Element("soils2D", Matrix("ID_soilprofile", "000000", "000000")));
}

std::string Description(const std::string& cpu, const std::string& area = "area.INX") {
  return DataFile("VOZO", Element("mainData", Tag("simName", "House") + Tag("INXFile", area) +
                                                  Tag("filebaseName", "House") + Tag("startDate", "23.06.2021") +
                                                  Tag("startTime", "12:00:00") + Tag("simDuration", "1")) +
                              Element("Parallel", Tag("CPUdemand", cpu)));
}

class House : public Kernel {
 protected:
  void SetUp() override {
    Kernel::SetUp();
    root.Write("ws/house/area.INX", Area());
  }
};

// What a run reports without its times, its name and the cores that it uses.
std::string Results(const std::string& log) {
  const std::string loop = log.substr(log.find("Starting Quorvel Mainmodule"));
  return std::regex_replace(loop.substr(loop.find('\n'), loop.find("I am finished") - loop.find('\n')),
                            std::regex("\\[[^\\]]* ?\\]"), "");
}

TEST_F(House, SimulatesAnHourOnAnyNumberOfThreads) {
  root.Write("ws/house/one.vozo", Description("CPU=1"));
  root.Write("ws/house/all.vozo", Description("ALL"));
  ASSERT_EQ(RunFile("one.vozo"), 0) << log;
  const std::string results = Results(log);
  EXPECT_THAT(log, ContainsRegex("Available Projects in Workspace:\n<House>\n"));
  EXPECT_THAT(log, ContainsRegex("Registering simulation as (.*)\n(.*\n)*"
                                 ".*Log simulation as finished: "));
  EXPECT_THAT(log, HasSubstr("Thank you for using Quorvel\n"));
  EXPECT_THAT(results, HasSubstr("Maximum divergence in flow field"));
  EXPECT_THAT(root.Read("sys.basedata/his.story"),
              ContainsRegex(",Quorvel,House,\\[Internal Defaults\\],.*,finished,"));

  ASSERT_EQ(RunFile("all.vozo"), 0);
  EXPECT_EQ(Results(log), results);
}

// The air at the border has the weather of the file, also after the turn of the year.
TEST_F(House, FollowsAForcing) {
  const std::string sections =
      Element("FullForcing", Tag("fileName", "weather.fox") + Tag("forceT", "1") + Tag("forceQ", "1") +
                                 Tag("forceWind", "1") + Tag("forceRadClouds", "1") + Tag("forcePrecip", "1")) +
      Element("TimeSteps", Tag("dt_step00", "5") + Tag("dt_step01", "5") + Tag("dt_step02", "5"));
  std::string description = Description("CPU=2");
  const auto replace = [&](const std::string& from, const std::string& to) {
    description.replace(description.find(from), from.size(), to);
  };
  replace("23.06.2021", "31.12.2021"), replace("12:00:00", "23:00:00"), replace("> 1 <", "> 2 <");
  replace("<Parallel>", sections + "<Parallel>");
  root.Write("ws/house/forced.vozo", description);
  tFOFile weather;
  weather.fTimesteps = {Weather(MakeDateTime(2021, 12, 31, 23), 272, 3), Weather(MakeDateTime(2022, 1, 1, 1), 276, 3)};
  weather.SaveToFile(root / "ws/house/weather.fox");

  ASSERT_EQ(RunFile("forced.vozo"), 0) << log;
  const struct {
    const char *time, *temperature;
  } cases[] = {
      {"2021-12-31_23.00.00", " 272.000 "}, {"2022-01-01_00.00.00", " 274.000 "}, {"2022-01-01_01.00.00", " 276.000 "}};
  for (const auto& c : cases)
    EXPECT_THAT(root.Read(std::string("ws/house/forced_output/inflow/Inflow_House_") + c.time + ".1D"),
                HasSubstr(c.temperature));

  root.Write("ws/house/forced.vozo", std::regex_replace(description, std::regex("> 2 <"), "> 3 <"));
  EXPECT_EQ(RunFile("forced.vozo"), 1);
  EXPECT_THAT(log, HasSubstr("The run needs a step with data at 31.12.2021 23:00:00 and at 01.01.2022 02:00:00"));
}

TEST_F(House, RefusesWhatItCantRun) {
  root.Write("ws/house/noarea.vozo", Description("ALL", "missing.INX"));
  root.Write("ws/house/damaged.vozo", "<QUORVEL_Datafile>");
  root.Write("ws/house/good.vozo", Description("CPU=1"));
  const std::string ws = root / "ws";
  const struct {
    std::string arguments, message;
  } cases[] = {
      {ws + "x House good.vozo", "!! could not find a workspace folder called " + ws + "x\n"},
      {ws + " Nowhere one.vozo", "could not find a project called Nowhere\n"},
      {ws + " House missing.vozo", "could not find a vozo file called missing.vozo\n"},
      {ws + " House ../house", "could not find a vozo file called ../house\n"},
      {ws + " House damaged.vozo", "could not load vozo correctly, please run QuorGuide again\n"},
      {ws + " House noarea.vozo", "There are format errors in  " + (root / "ws/house/noarea.vozo") + "\n"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Run(c.arguments), 1) << c.arguments;
    EXPECT_THAT(log, HasSubstr(c.message));
    EXPECT_THAT(log, Not(HasSubstr("Registering simulation")));
  }

  // A project can lose its name.
  root.Write("ws/house/project.infox", "<QUORVEL_Datafile>\n<!-- note -->\n</QUORVEL_Datafile>\n");
  EXPECT_EQ(Run(ws + " House good.vozo"), 1);
  EXPECT_THAT(log, HasSubstr("project.infox: The element <!-->, or a tag in it, isn't closed"));

  fs::remove_all(root / "ws/house");
  EXPECT_EQ(Run(""), 1);
  EXPECT_THAT(log, HasSubstr("ERROR: There is no workspace defined to work with....."));
  fs::remove_all(root / "ws");
  EXPECT_EQ(Run(""), 1);
  EXPECT_THAT(log, HasSubstr("Please define a Workspace where the projects and files are located..."));
}

TEST_F(House, RunsOnWhenTheReaderOfItsLogGoesAway) {
  root.Write("ws/house/run.vozo", Description("CPU=1"));
  EXPECT_EQ(RunFile("run.vozo | head -n 1 /dev/fd/3 3<&0"), 0);
  EXPECT_EQ(std::ranges::count(log, '\n'), 1);
  EXPECT_THAT(root.Read("sys.basedata/his.story"), HasSubstr(",finished,"));
}

TEST_F(House, LogOfAClosedConsoleGoesIntoNoFile) {
  root.Write("ws/house/run.vozo", Description("CPU=1"));
  fs::create_directories(root / "ws/house/run_output");
  fs::create_hard_link(root.Write("ws/house/run_output/House.lock", ""), root / "lock");  // the run removes its own
  EXPECT_EQ(RunFile("run.vozo >&- && :"), 0);
  EXPECT_EQ(root.Read("lock"), "");
}

TEST_F(House, LostResultsAreAFailure) {
  root.Write("ws/house/run.vozo", Description("CPU=1"));
  fs::create_directories(root / "ws/house/run_output");
  root.Write("ws/house/run_output/soil", "a file stands in the way of the folder");
  EXPECT_EQ(RunFile("run.vozo"), 1);
  const std::string report =
      "!! Result files that are missing or incomplete: 4\n"
      "!!      2: Not a directory\n"
      "!!      2: header of a data file that is lost\n";
  EXPECT_THAT(log, AllOf(HasSubstr("I am finished"), testing::EndsWith(report + report)));  // log and standard error
}

TEST_F(House, IsRefusedWhileAnotherRunWritesTheSameResults) {
  root.Write("ws/house/run.vozo", Description("CPU=1"));
  const std::string results = root / "ws/house/run_output";
  fs::create_directories(results);
  OutputLock other;
  ASSERT_TRUE(other.Take(results, "House"));
  EXPECT_EQ(RunFile("run.vozo"), 1);
  EXPECT_THAT(log, HasSubstr("!! Error: Another run is writing \"House\" into " + results));
}

TEST_F(House, SaysHowItIsCalled) {
  EXPECT_EQ(Run("--help"), 0);
  EXPECT_THAT(log, testing::StartsWith("Usage: Quorvel4 WORKSPACE PROJECT SIMULATION\n"));
}

TEST_F(House, Menu) {
  root.Write("ws/house/run.vozo.bak", Description("ALL", "missing.INX"));
  EXPECT_EQ(Run("", "x\n"), 0);
  EXPECT_EQ(Run("", "7\nabc\n0\n5\nX\n"), 0);
  EXPECT_THAT(log,
              AllOf(HasSubstr("ID: 0 Name: House\n"), HasSubstr("ID: 0 Name: " + (root / "ws/house/run.vozo.bak"))));
  EXPECT_EQ(Run("", "0\n"), 1);  // the input ends within the second question
  EXPECT_EQ(Run("''", "0\n0\n"), 1);
  EXPECT_THAT(log, HasSubstr("There are errors in  " + (root / "ws/house/run.vozo.bak")));
}

}  // namespace
}  // namespace quorvel
