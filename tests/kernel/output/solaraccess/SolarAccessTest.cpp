#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "common/results/QDXFile.h"
#include "common/system/Files.h"
#include "common/workspace/Location.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/solaraccess/SolarAccessFiles.h"
#include "kernel/radiation/ViewFactors.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/FloatFile.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// A block of houses in an area at 50 degrees north, and a folder for the results.
class SolarAccess : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(24, 24, 10, 2);
    ModelLocation = {"", 50, 15, 15, 0, ""};
    ModelYear = 2021, SimName = "Sun", OutputBaseName = "Run";
    folder_ = ScratchPath("solar access");
    std::filesystem::remove_all(folder_);
    std::filesystem::create_directories(folder_);
    OutputRoot = folder_, SolarAccessFolder = folder_ / "solaraccess";
    AddBuilding({10, 15, 10, 15}, 5);
    for (int j = 10; j <= 15; ++j)
      for (int k = 1; k <= 5; ++k) WallDBIndexX(10, j, k) = WallDBIndexX(16, j, k) = 0;
    for (int i = 10; i <= 15; ++i)
      for (int k = 1; k <= 5; ++k) WallDBIndexY(i, 10, k) = WallDBIndexY(i, 16, k) = 0;
    WallDBIndexZ(12, 12, 6) = 0;  // a part of the roof
  }
  void TearDown() override {
    std::filesystem::remove_all(folder_);
    CPUSettings.SetActiveCores(CPUSettings.NrCoresAvailable);
  }

  std::string PathOf(const std::string& name) const { return SolarAccessFolder + "/" + name; }

  std::filesystem::path folder_;
};

const DateTime June = MakeDateTime(2018, 6, 21), December = MakeDateTime(2018, 12, 21);

TEST_F(SolarAccess, GroundOfADay) {
  CalcViewFactors();
  CalcSolarAccessDay(June);
  TQDXFile header;
  ASSERT_EQ(header.ReadFile(PathOf("Run_SA_21.06.2021.QDX")), 0);
  EXPECT_EQ(header.fileContent, fcSolarAccess);
  EXPECT_EQ(header.GridsI, 24);
  EXPECT_EQ(header.numberVars, 11);

  const std::vector<float> data = ReadFloats(PathOf("Run_SA_21.06.2021.QDT"));
  ASSERT_EQ(data.size(), 11u * 24 * 24);
  const auto valueAt = [&](int variable, int i, int j) { return data[((variable - 1) * 24 + j - 1) * 24 + i - 1]; };
  EXPECT_NEAR(valueAt(8, 12, 3), 16, 0.4);  // the longest day
  EXPECT_EQ(valueAt(9, 12, 3), 0);
  EXPECT_EQ(valueAt(8, 12, 12) + valueAt(9, 12, 12), 0);  // a building stands there
  EXPECT_LT(valueAt(8, 12, 16), 10);                      // north of the building
  EXPECT_NEAR(valueAt(8, 12, 16) + valueAt(9, 12, 16), valueAt(8, 12, 3), 1e-4);
  EXPECT_EQ(valueAt(7, 3, 12), float(ViewShedGrid(3, 12, 1).Sky));
  EXPECT_EQ(valueAt(3, 12, 12), 10);
}

// Every side of a building gets its sun, the south side most of it in winter.
TEST_F(SolarAccess, FacadesOfADay) {
  NestingGrids = 2;
  CalcSolarAccessFacadesDay(December);
  const std::vector<float> data = ReadFloats(PathOf("Run_SAFAC_21.12.2021.QDT"));
  const int n = 20, cells = n * n * 10;
  ASSERT_EQ(data.size(), 7u * cells);
  const auto valueAt = [&](int variable, int i, int j, int k, int axis) {
    const int place = ((k - 1) * n + j - 3) * n + i - 3;
    return variable == 0 ? data[place] : data[cells + (variable - 1) * 3 * cells + 3 * place + axis];
  };
  const float west = valueAt(1, 10, 12, 3, 0), east = valueAt(1, 16, 12, 3, 0);
  const float south = valueAt(1, 12, 10, 3, 1), north = valueAt(1, 12, 16, 3, 1), roof = valueAt(1, 12, 12, 6, 2);
  EXPECT_NEAR(south, 8, 0.4);
  EXPECT_NEAR(west, 4, 0.4);
  EXPECT_NEAR(east, 4, 0.4);
  EXPECT_EQ(north, 0);
  EXPECT_EQ(roof, south);
  EXPECT_NEAR(valueAt(2, 10, 12, 3, 0), south - west, 1e-4);
  EXPECT_EQ(valueAt(1, 12, 12, 3, 0), -999);
  EXPECT_EQ(valueAt(2, 5, 5, 3, 1), -999);
  EXPECT_EQ(valueAt(0, 12, 12, 3, 0), 1);
  EXPECT_EQ(valueAt(0, 5, 5, 3, 0), 0);
}

TEST_F(SolarAccess, WholeYear) {
  CalcSolarAccessYear(), CalcSolarAccessFacadesYear();
  const std::vector<float> ground = ReadFloats(PathOf("Run_SA_2021.QDT")),
                           facades = ReadFloats(PathOf("Run_SAFAC_2021.QDT"));
  ASSERT_EQ(ground.size(), 11u * 24 * 24);
  const float sun = ground[7 * 24 * 24 + 1 * 24 + 11], shadow = ground[8 * 24 * 24 + 1 * 24 + 11];  // column (12, 2)
  EXPECT_NEAR(sun + shadow, 365 * 12, 100);
  EXPECT_LT(shadow, 100);
  EXPECT_EQ(facades.size(), 7u * 24 * 24 * 10);
}

TEST_F(SolarAccess, YearAtReceptors) {
  ReceptorList = {{"Roof/../x", 12, 12}, {"North side", 12, 16}};
  GridSpacingX = 2;
  CalcSolarAccessReceptors();
  const std::vector<float> roof = ReadFloats(PathOf("Run_SAPOINT at Roof_.._x.SD"));
  const std::vector<float> north = ReadFloats(PathOf("Run_SAPOINT at North side.SD"));
  ASSERT_EQ(roof.size(), 365u * 144);
  const int juneNoon = 171 * 144 + 72, decemberNoon = 354 * 144 + 72;
  EXPECT_NEAR(roof[juneNoon], 100 * std::sin((90 - 50 + 23.4) * 3.14159 / 180), 1);
  EXPECT_EQ(north[decemberNoon], -997);
  EXPECT_EQ(roof[0], -994);

  const auto lines = ReadTextLines(PathOf("Run_SAPOINT at North side.SI"));
  ASSERT_TRUE(lines && lines->size() == 25);
  EXPECT_EQ((*lines)[3], "365  {= days}");
  EXPECT_EQ((*lines)[6], " 2.00000000000000E+0000");
  EXPECT_EQ((*lines)[11], "Solar analysis at receptor North side (12,16)");
  EXPECT_EQ((*lines)[21], "0.00");
}

TEST_F(SolarAccess, WritesNothingWhenSwitchedOff) {
  OutputSolarAccess = false;
  ReceptorList = {{"A", 3, 3}};
  CalcSolarAccessDay(June), CalcSolarAccessFacadesDay(June), CalcSolarAccessReceptors();
  EXPECT_FALSE(std::filesystem::exists(SolarAccessFolder));
}

TEST_F(SolarAccess, UnwritableFolderIsReported) {
  WriteFileBytes(SolarAccessFolder, "a file in the way");
  EXPECT_THAT(LogOf([&] { CalcSolarAccessDay(June); }), testing::HasSubstr("!! Error: Could not write output file"));
}

TEST_F(SolarAccess, SunsetsInTheLog) {
  const auto logOf = [](double latitude, DateTime day) {
    ModelLocation.latitude = latitude;
    return LogOf([&] { CalcSolarAccessFacadesDay(day); });
  };
  EXPECT_THAT(logOf(50, June), testing::HasSubstr("Sun data for 21.06.2021: Sunrise: 04:00:00 Sunset: 20:10:00"));
  EXPECT_THAT(logOf(75, June), testing::HasSubstr("Sun data for 21.06.2021: Sunrise: 00:00:00 No Sunset"));
  EXPECT_THAT(logOf(75, December), testing::HasSubstr("Sun data for 21.12.2021: No Sunrise; Sunset: 00:00:00"));
}

TEST_F(SolarAccess, SameFilesForEveryNumberOfThreads) {
  ReceptorList = {{"A", 3, 12}};
  std::array<std::vector<float>, 2> results;
  for (const int threads : {1, 4}) {
    CPUSettings.SetActiveCores(threads);
    CalcSolarAccessDay(June), CalcSolarAccessFacadesDay(June), CalcSolarAccessReceptors();
    for (const char* name : {"Run_SA_21.06.2021.QDT", "Run_SAFAC_21.06.2021.QDT", "Run_SAPOINT at A.SD"})
      for (const float value : ReadFloats(PathOf(name))) results[threads > 1].push_back(value);
  }
  EXPECT_EQ(results[0], results[1]);
}

}  // namespace
}  // namespace quorvel
