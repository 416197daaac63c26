#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <numbers>
#include <set>
#include <span>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Files.h"
#include "common/system/Host.h"
#include "kernel/model/RunInfo.h"
#include "kernel/netcdf/NetCDFFile.h"
#include "kernel/runcontrol/RunModel.h"
#include "kernel/setup/description/ApplyDescription.h"
#include "kernel/setup/description/VOZOFile.h"
#include "tests/kernel/KeyedText.h"
#include "tests/kernel/output/OutputWorld.h"
#include "tests/program/HillsideArea.h"
#include "tests/program/Installation.h"
#include "tests/program/SmallProject.h"

namespace quorvel {
namespace {

namespace fs = std::filesystem;

// A tower on the four columns in the middle, and a lawn in a corner.
class EveryOutput : public Kernel {
 protected:
  // Returns the folder of the results.
  std::string Simulate(const std::string& name, const std::string& sections) {
    const auto tower = [](int i, int j) { return (i == 4 || i == 5) && (j == 4 || j == 5) ? "12" : "0"; };
    const auto lawn = [](int i, int j) { return i + j == 0 ? "000000" : ""; };
    root.Write("ws/house/area.INX", SmallArea(tower, lawn, DefaultSoil));
    root.Write("ws/house/" + name + ".vozo", SmallDescription("11:00:00", "1", sections));
    EXPECT_EQ(RunFile(name + ".vozo"), 0) << log;
    return root / ("ws/house/" + name + "_output");
  }

  static std::map<std::string, std::string> DataFiles(const std::string& folder) {
    std::map<std::string, std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
      if (entry.path().extension() == ".QDT") files[fs::relative(entry.path(), folder)] = *ReadFileBytes(entry.path());
    return files;
  }
};

TEST_F(EveryOutput, LeavesFilesThatAgreeWithTheirHeaders) {
  const std::string folder =
      Simulate("all", Element("OutputSettings", Tag("mainFiles", "30") + Tag("textFiles", "30") + Tag("writeBPS", "1") +
                                                    Tag("buildingCnt", "1") + Tag("buildingNumbers", "1")) +
                          Element("Sources", Tag("multipleSources", "1")) +
                          Element("RuzazEdu", Tag("ruzazeduMaterial", "1") + Tag("useRuzazedu", "1")));
  std::set<std::string> topics;
  for (const auto& [name, bytes] : DataFiles(folder)) {
    const ResultPair pair(fs::path(folder + "/" + name).replace_extension());
    const TQDXFile& header = pair.header;
    const std::size_t layer = header.GridsI * header.GridsJ, block = layer * header.GridsK;
    const std::size_t values = header.fileContent == fcNestingData ? 26 * block + 6 * layer
                               : header.DataPerVariable == 3       ? (1 + 3 * header.numberVars) * block
                                                                   : header.numberVars * block;
    EXPECT_EQ(pair.data.size(), values) << name;
    topics.insert(header.SimBaseID);
  }
  EXPECT_THAT(topics, testing::IsSupersetOf({"Day_FD_", "Day_NST_", "Day_PHFX_", "Day_PHBLDG_"}));
  for (const auto& agents : fs::directory_iterator(folder + "/Agents"))
    EXPECT_EQ(agents.file_size(), 4u * (12 + 23 * 100));

  // Each series has a row for each output, and the air at the walls is summer air from the first row on.
  const auto table = ReadTextLines(folder + "/buildings/BPS/CSV_Building_1.csv").value();
  EXPECT_EQ(ReadTextLines(folder + "/Frondel/Day_Status.DAT")->size(), table.size());
  ASSERT_GE(table.size(), 4u);
  for (const std::string& row : std::span(table).subspan(1))
    EXPECT_THAT(row, testing::ContainsRegex("^2021-06-23,1[12]-..-..,[12][0-9]\\."));
}

// Every writer meets terrain, an overhang, greenings, single walls and trees, and in a check run fields never computed.
class Hillside : public Kernel {
 protected:
  void SetUp() override {
    Kernel::SetUp();
    const std::string outputs = Tag("netCDF", "1") + Tag("netCDFAllDataInOneFile", "1") + Tag("writeBPS", "1") +
                                Tag("buildingCnt", "2") + Tag("buildingNumbers", "1,7");  // there is no building 7
    root.Write("ws/house/area.INX", HillsideArea());
    root.Write("ws/house/day.vozo",
               SmallDescription("11:00:00", "1",
                                Element("OutputSettings", outputs) +
                                    Element("Sources", Tag("userPolluType", "1") + Tag("multipleSources", "1")) +
                                    Element("RuzazEdu", Tag("ruzazeduMaterial", "1") + Tag("useRuzazedu", "1")) +
                                    Element("Boughway", "")));
  }

  // Returns the folders that hold numbers.
  std::set<std::string> ExpectFiniteNumbers() {
    std::set<std::string> folders;
    for (const auto& entry : fs::recursive_directory_iterator(results)) {
      const fs::path& path = entry.path();
      if (path.extension() == ".QDT" || path.extension() == ".PCD") {
        const std::vector<float> values = ReadFloats(path);
        EXPECT_TRUE(std::ranges::all_of(values, [](float value) { return std::isfinite(value); })) << path;
      } else if (path.extension() == ".DAT" || path.extension() == ".dat" || path.extension() == ".csv") {
        EXPECT_THAT(ReadFileBytes(path).value(), testing::Not(testing::ContainsRegex("[ ,-](nan|inf)\\b"))) << path;
      } else {
        continue;
      }
      folders.insert(fs::relative(path.parent_path(), results));
    }
    return folders;
  }

  const std::string results = root / "ws/house/day_output";
  const std::vector<std::string> foldersOfBoth{"Agents",   "Frondel",          "nesting",           "pollutants",
                                               "ruzazedu", "ruzazedu/surface", "ruzazedu/buildings"};
};

TEST_F(Hillside, RunWritesFiniteNumbers) {
  ASSERT_EQ(RunFile("day.vozo"), 0) << log;
  const std::set<std::string> folders = ExpectFiniteNumbers();
  EXPECT_THAT(folders, testing::IsSupersetOf(foldersOfBoth));
  EXPECT_THAT(folders, testing::IsSupersetOf({"Boughway", "buildings/BPS"}));

  const NetCDFFile file(results + "/NetCDF/Day_2021-06-23_11.00.00.nc", NetCDFFile::ReadOnly);
  EXPECT_EQ(file.DimensionLength("Time"), 2u);  // though the end falls on a regular output

  // The area is what it is meant to be.
  const auto at = [&](const char* name, int i, int j, int k) {
    return file.Read(file.VariableID(name)).at((k * 14 + j + 2) * 14 + i + 2);
  };
  EXPECT_EQ(at("DEMOffset", 8, 8, 0), 2);
  EXPECT_GT(at("XFac_WallTempNode1Outside", 1, 2, 0), 15);  // the fence
  EXPECT_GT(at("ZFac_WallTempNode1Outside", 2, 7, 1), 15);  // the sail
  EXPECT_GT(at("XFac_GreeningTLeaves", 4, 4, 0), 15);
  EXPECT_GT(at("LAD", 8, 8, 4), 0);
}

TEST_F(Hillside, CheckRunWritesFiniteNumbers) {
  const std::string program = ProgramFile();
  SetProgramFile(root / "win64/Quorvel4");
  testing::internal::CaptureStdout();
  tVOZOFile description;
  CheckRun = true;
  const bool passed = description.LoadFromFile(root / "ws/house/day.vozo", false) && SetDatabaseFiles() &&
                      ApplyVOZOFile(description) && RunModel() == RunEnd::Complete;
  CheckRun = false;
  log = testing::internal::GetCapturedStdout();
  SetProgramFile(program);

  EXPECT_TRUE(passed) << log;
  EXPECT_THAT(ExpectFiniteNumbers(), testing::IsSupersetOf(foldersOfBoth));
  EXPECT_TRUE(fs::is_empty(results + "/buildings/BPS"));  // a run would go on below its row
}

TEST_F(EveryOutput, WindSectorsShowTheWakeOnEverySideAndLeaveTheRunAsItIs) {
  const std::string folder = Simulate("sectors", Element("Boughway", ""));
  const ResultPair wind(folder + "/Boughway/Day_BWWIND");
  ASSERT_EQ(wind.data.size(), 48u * 1000);
  for (int sector = 0; sector < 16; ++sector) {
    // The wind that the tower takes from the columns around it, at half its height, has its centre in the wake.
    const auto at = [&](int component, int i, int j, int k) {
      return wind.data[(3 * sector + component) * 1000 + (k * 10 + j) * 10 + i];
    };
    double east = 0, north = 0;
    for (int i = 0; i < 10; ++i)
      for (int j = 0; j < 10; ++j) {
        const double speed = std::hypot(at(0, i, j, 1), at(1, i, j, 1));
        if (std::hypot(i - 4.5, j - 4.5) < 3) east -= speed * (i - 4.5), north -= speed * (j - 4.5);
      }
    const auto offWind = [&](double u, double v) {
      return std::remainder(std::atan2(-u, -v) * 180 / std::numbers::pi - (sector + 1) * 22.5, 360);
    };
    EXPECT_NEAR(offWind(east, north), 0, 25) << sector;
    EXPECT_NEAR(offWind(at(0, 0, 0, 8), at(1, 0, 0, 8)), 0, 11) << sector;
  }

  // Behind the object codes: 36 faces of the tower, and the lawn.
  const std::vector<float> grid = ResultPair(folder + "/Boughway/Day_BWGRID").data;
  ASSERT_EQ(grid.size(), 1000u + 36 * 6 + 1 + 6 + 1);
  using testing::_;
  EXPECT_THAT(std::span(grid).subspan(1000, 6), testing::ElementsAre(7, 7, 1, 2, _, 0));
  EXPECT_THAT(std::span(grid).last(8), testing::ElementsAre(-999, 3, 3, 1, _, 1, -999, -999));
  EXPECT_THAT(*ReadFileBytes(folder + "/Boughway/Day.BWX"), testing::HasSubstr("Day_TreeList.ListX"));
  EXPECT_TRUE(fs::exists(folder + "/Boughway/Day_TreeList.ListX"));

  auto after = DataFiles(folder);
  for (const auto& [name, bytes] : DataFiles(Simulate("plain", ""))) EXPECT_TRUE(bytes == after[name]) << name;
}

}  // namespace
}  // namespace quorvel
