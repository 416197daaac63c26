#include <gmock/gmock.h>

#include <array>
#include <cstdlib>
#include <filesystem>
#include <vector>

#include "common/results/ResultValues.h"
#include "common/text/Strings.h"
#include "tests/kernel/FirstProject.h"
#include "tests/kernel/KeyedText.h"
#include "tests/program/Installation.h"

namespace quorvel {

namespace {

using testing::ContainsRegex;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

class FirstProject : public Kernel {
 protected:
  void SetUp() override {
    Kernel::SetUp();
    std::filesystem::create_directories(root / "ws/First");
    for (const auto& [name, text] : FirstProjectFiles()) root.Write("ws/" + name, text);
    setenv("OMP_THREAD_LIMIT", "1", 1);  // on so small an area, threads only wait for one another
  }
  void TearDown() override { unsetenv("OMP_THREAD_LIMIT"); }
  int RunFirst(const std::string& file) { return Run("'" + (root / "ws") + "' First " + file); }
  void Change(const std::string& file, const std::string& from, const std::string& to) {
    root.Write("ws/First/" + file, ReplaceAll(FirstProjectFiles().at("First/" + file), from, to));
  }
};

TEST_F(FirstProject, RunsAsTheDocumentShowsIt) {
  ASSERT_EQ(RunFirst("Noon.vozo"), 0) << log;
  EXPECT_THAT(log, Not(ContainsRegex("\n(!!|\\*\\* /)")));
  TQDXFile header;
  ASSERT_EQ(header.ReadFile(root / "ws/First/Noon_output/atmosphere/NewSimulation_AT_2025-06-21_12.59.59.QDX"), 0);
  const ResultValues air(header);
  const float* objects = air.Variable("Objects");
  ASSERT_TRUE(objects);
  EXPECT_EQ(std::count(objects, objects + 5 * 4 * 10, 1.f), 2 * 2 * 2) << "cells of the house";

  ASSERT_EQ(RunFirst("Forced.vozo"), 0) << log;
  EXPECT_THAT(root.Read("ws/First/Forced_output/inflow/Inflow_NewSimulation_2025-06-21_12.59.59.1D"),
              HasSubstr("% T=27.8"));
}

TEST_F(FirstProject, TakesTheDesignOfSingleWalls) {
  std::string area = FirstProjectFiles().at("First/House.INX");
  for (const char* houses : {"0,6,6,0,0", "0,1,1,0,0"}) area = ReplaceAll(area, houses, "0,0,0,0,0");
  area = ReplaceAll(area, "</modelGeometry>\n", Tag("isFull3DDesign", "1") + "</modelGeometry>\n" + SingleWallDesign());
  root.Write("ws/First/House.INX", area);
  ASSERT_EQ(RunFirst("Noon.vozo"), 0) << log;
  EXPECT_THAT(log, Not(ContainsRegex("\n(!!|\\*\\* /)")));

  TQDXFile header;
  ASSERT_EQ(header.ReadFile(root / "ws/First/Noon_output/buildings/static/NewSimulation_BLDG_StaticData.QDX"), 0);
  const ResultValues walls(header);
  const auto facesWith = [&](const char* property) {  // i, j, k of the cell; 0, 1 or 2 for its western to lower face
    std::vector<std::array<int, 4>> faces;
    const float* values = walls.Variable(property);
    for (int n = 0; values && n < 5 * 4 * 10 * 3; ++n)
      if (values[n] > 0) faces.push_back({n / 3 % 5, n / 15 % 4, n / 60, n % 3});
    return faces;
  };
  EXPECT_THAT(facesWith("Facade/ Roof Greening LAI"), ElementsAre(std::array{2, 1, 0, 0})) << "ivy in the east";
  EXPECT_THAT(facesWith("Transmission of facade"), ElementsAre(std::array{1, 0, 1, 2})) << "an awning in the south";
}

TEST_F(FirstProject, RefusalNamesTheFileWithTheFault) {
  const std::string refusal = "There are format errors in  " + (root / "ws/First/");
  Change("Noon.forcing", "13:00:00", "12:30:00");
  EXPECT_EQ(RunFirst("Forced.vozo"), 1);
  EXPECT_THAT(log, HasSubstr(refusal + "Noon.forcing\n"));
  Change("House.INX", "fixedheight", "fixedHeight");
  EXPECT_EQ(RunFirst("Forced.vozo"), 1);
  EXPECT_THAT(log, HasSubstr(refusal + "House.INX\n"));
}

// Few read where a log begins, so its end says that the paving of this area is in no database, or its soil.
TEST_F(FirstProject, TheLogEndsWithItsWarnings) {
  Change("House.INX", "000000,000000,000000", "BRIGHT,BRIGHT,BRIGHT");
  EXPECT_EQ(RunFirst("Noon.vozo"), 0);
  EXPECT_THAT(log, EndsWith("\n!! Warnings in this log: 1. The first: $$ Quorvel has replaced 12 invalid profiles in "
                            "configuration.\n"));

  std::filesystem::create_directory(root / "sys.userdata");
  root.Write("sys.userdata/userdatabase.qdb",
             DataFile("DATA", Element("PROFILE", Tag("ID", "BRIGHT") + Tag("soilprofil", "LOST00,000000"))));
  EXPECT_EQ(RunFirst("Noon.vozo"), 0);
  EXPECT_THAT(log, ContainsRegex("\n!! Warnings in this log: [0-9]+. The first: !Warning: Soil ID .LOST00.[^\n]+\n$"));
}

// What the model can compute has finite results, the series of a receptor included.
TEST_F(FirstProject, CalmAndDryAirAreNoPanic) {
  Change("Noon.vozo", "</mainData>", Tag("windSpeed", "0") + Tag("Q_2m", "0") + Tag("Q_H", "0") + "</mainData>");
  Change("House.INX", "<soils2D>", Element("Receptors", Tag("name", "A") + Tag("cell_i", "4")) + "<soils2D>");
  EXPECT_EQ(RunFirst("Noon.vozo"), 0) << log;
}

}  // namespace
}  // namespace quorvel
