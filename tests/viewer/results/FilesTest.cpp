#include <filesystem>
#include <numeric>

#include "common/system/Paths.h"
#include "tests/viewer/results/support/ViewerTest.h"

namespace quorvel {
namespace {

using Series = ViewerTest;

TEST_F(Series, HoldsTheOrdinaryOutputsOfOneRunInTheOrderOfTheCalendar) {
  const std::string folder = home / "Checkpoint_AT_ files";
  ResultPair pair;
  pair.SimBaseID = "Checkpoint_AT_";
  const std::string january = pair.Write(folder, "01.01.2026", "00.30.00");
  const std::string december = pair.Write(folder, "31.12.2025", "23.45.00");
  for (const char* marker : {" (Initialisation)", " PANIC ", " first flow field", " check "}) {
    pair.marker = marker;
    pair.Write(folder);
  }
  pair.marker = "";
  pair.SimBaseID = "BigCheckpoint_AT_";
  pair.Write(folder);
  std::filesystem::remove(WithExtension(january, ".QDT"));  // no data file is needed

  TQDXFileSeries series;
  ASSERT_EQ(series.ReadFolder(folder, "checkpoint_AT_"), 0);
  EXPECT_THAT(series.GetDateList(), ElementsAre("31.12.2025", "01.01.2026"));
  EXPECT_EQ(series.QDXFiles.size(), 2u);
  EXPECT_EQ(series.GetQDXIndexinSeriesbyInfoFile(december), 0);
  EXPECT_EQ(series.GetMinTimeResolution(), 40);
  EXPECT_EQ(series.ReadFolder(folder, "Checkpoint_AT_ (final)"), 0);
  EXPECT_EQ(series.ReadFolder(folder, ""), -1) << "without a base ID the whole name counts";
  EXPECT_EQ(series.ReadFolder(home / "nowhere", "Park"), -1);
  EXPECT_FALSE(series.Valid);
}

TEST_F(Series, TakesOldHeadersOnlyWithoutNewOnes) {
  for (const char* name : {"Old_AT_12.00.00_01.02.2010.qdi", "Old_AT_12.00.00_31.01.2010.QDI"})
    home.Write(name, "F_3D+1\nOld\n1\n1\n1\n1\nT (K)\n\n2\n2\n2\n");
  TQDXFileSeries series;
  ASSERT_EQ(series.ReadFolder(home.Path(), ""), 0);
  EXPECT_THAT(series.GetDateList(), ElementsAre("31.01.2010", "01.02.2010"));
  ResultPair().Write(home.Path());
  EXPECT_EQ(series.ReadFolder(home.Path(), "Old_AT_"), -1);
}

TEST_F(Series, RoundsItsSmallestStepToTenMinutes) {
  const std::pair<const char*, int> cases[] = {{"12.00.00", 60}, {"12.00.10", 10}, {"12.15.00", 20}, {"12.25.00", 20},
                                               {"12.35.00", 40}, {"12.59.59", 60}, {"15.00.00", 120}};
  for (const auto& [second, minutes] : cases) {
    TQDXFileSeries series;
    series.QDXFiles.resize(2);
    series.QDXFiles[0].simdate = series.QDXFiles[1].simdate = "30.06.2025";
    series.QDXFiles[0].simtime = "12.00.00";
    series.QDXFiles[1].simtime = second;
    EXPECT_EQ(series.GetMinTimeResolution(), minutes) << second;
  }
  EXPECT_EQ(TQDXFileSeries().GetMinTimeResolution(), 120);
}

TEST(DayNumbers, FollowTheRealCalendar) {
  EXPECT_EQ(DateToDayNumber("01.01.1985"), 1);
  EXPECT_EQ(DateToDayNumber("31.12.1985"), 365);
  EXPECT_EQ(DateToDayNumber("01.03.1988") - DateToDayNumber("28.02.1988"), 2);
  EXPECT_EQ(DateToDayNumber("01.13.1988"), 0);
}

class Datafile : public ViewerTest {
 protected:
  void Open(ResultPair pair) { ASSERT_TRUE(ReadResultHeader(file.associatedQDXFile, pair.Write(home.Path()))); }
  TQuorvelDatafile file;
};

TEST_F(Datafile, ConvertsTemperaturesButNeitherDifferencesNorEmptyCells) {
  ResultPair pair({"T (K)", "T Surface Diff. (K)", "Air Temperature Delta (K)", "T (°C)"});
  pair.value = [](int, int i, int, int) { return std::array{283.15f, 0.f, -999.f}[i]; };
  Open(pair);
  const struct {
    int v;
    bool toC, toF;
    const char* unit;
    float value;
  } cases[] = {{1, false, true, "K", 283.15f}, {1, true, false, "°C", 10},     {1, true, true, "F", 50},
               {2, true, true, "K", 283.15f},  {3, true, false, "K", 283.15f}, {4, true, true, "F", 541.67f}};
  for (const auto& [v, toC, toF, unit, value] : cases) {
    file.optConvertTempToC = toC, file.optConvertTempToF = toF;
    ASSERT_TRUE(file.GetDataValues(v));
    EXPECT_EQ(file.Dataselection.VarUnit, unit);
    EXPECT_NEAR(file.Dataselection(0, 0, 0), value, 1e-3);
    EXPECT_EQ(file.Dataselection(1, 0, 0), 0);
    EXPECT_EQ(file.Dataselection(2, 0, 0), -999);
  }
}

TEST_F(Datafile, ReadsPointsOfCellsAndOfWalls) {
  Open(ResultPair({"a ()", "b ()"}));
  EXPECT_TRUE(file.GetDataPointValues(2, 1, 3));
  EXPECT_THAT(file.PointDataSelection.Value, ElementsAre(1213, 2213));
  file.GetDataPointValues(2, 1, 4);
  EXPECT_THAT(file.PointDataSelection.Value, ElementsAre(-999, -999)) << "above the top";
  EXPECT_FALSE(file.GetDataPointValuesFacades(0, 0, 0, 0));

  Open(FacadePair());
  EXPECT_TRUE(file.GetDataPointValuesFacades(2, 1, 3, 2));
  EXPECT_THAT(file.PointDataSelection.Value, ElementsAre(1213.5, 2213.5));
  file.failureTold = false;
  EXPECT_FALSE(file.GetDataPointValues(0, 0, 0));
  EXPECT_THAT(user.Seen, ElementsAre(HasSubstr("non-facade file"), HasSubstr("multi-layer file")));
}

TEST_F(Datafile, FindsTheSingleLayersAtTheEndOfANestingResult) {
  ResultPair pair(std::vector<std::string>(32, "v ()"));
  pair.fileContent = fcNestingData;
  Open(pair);
  std::vector<float> values(26 * 24 + 6 * 6);
  std::iota(values.begin(), values.end(), 0);
  WriteFloats(file.associatedQDXFile.DataFilename, values);

  ASSERT_TRUE(file.GetDataValues(32));
  EXPECT_EQ(file.Dataselection(2, 1, 0), values.back());
  EXPECT_EQ(file.Dataselection(2, 1, 1), -999);
  ASSERT_TRUE(file.GetDataPointValues(2, 1, 3));
  EXPECT_EQ(file.PointDataSelection.Value[25], 26 * 24 - 1);
  EXPECT_EQ(file.PointDataSelection.Value[31], values.back());
}

TEST_F(Datafile, RefusesAHeaderWithTwoValuesInACell) {
  ResultPair pair;
  pair.DataPerVariable = 2;
  EXPECT_FALSE(ReadResultHeader(file.associatedQDXFile, pair.Write(home.Path())));
  EXPECT_FALSE(file.IsLoaded());
}

}  // namespace
}  // namespace quorvel
