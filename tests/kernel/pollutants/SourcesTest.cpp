#include <gmock/gmock.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/runcontrol/reports/AreaPlan.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/PollutantWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

// Levels of 2 m
struct Sources : testing::Test {
  Sources() { EmptyWorld(8, 8, 8, 2); }
  ~Sources() { SprayActive = false; }

  static std::vector<int> LevelsOfSource(int i, int j) {
    std::vector<int> levels;
    for (int k = 0; k <= NZ; ++k)
      if (SourceCell(i, j, k) >= 0) levels.push_back(k);
    return levels;
  }
};

TEST_F(Sources, StandOnWhatIsBelowThem) {
  AddTerrain({4, 4, 1, 8}, 2);
  AddBuilding({5, 5, 1, 8}, 3);
  const struct {
    int i;
    float height;
    int special;
    std::vector<int> levels;
  } cases[] = {
      {3, 1, 0, {1}},    {3, 3, 0, {2}},    {4, 0, 0, {3}}, {5, 0, 0, {4}}, {5, 2.5F, 0, {5}}, {3, 50, 0, {}},
      {3, 5, 1, {1, 2}}, {4, 4, 1, {3, 4}}, {3, 3, 2, {2}}, {4, 0, 2, {3}}, {5, 0, 2, {4}},    {3, 3, 5, {}},
  };
  for (const auto& c : cases) {
    ResetDatabases();
    tSourceDataRec source = SteadySource("0000S1", 3, c.height, 1);
    source.SpecialID = c.special;
    AddSource(source, c.i, 4);
    StartPollutants();
    EXPECT_EQ(LevelsOfSource(c.i, 4), c.levels) << c.i << " " << c.height << " " << c.special;
    SourceIDGrid(c.i, 4).clear(), SprayActive = false;
  }
}

TEST_F(Sources, RatesFollowTheDay) {
  tSourceDataRec road = SteadySource("0000S1", 2, 1, 0);
  road.emission[7][0] = 2, road.emission[8][0] = 4, road.emission[23][0] = 6, road.emission[0][0] = 2;
  road.emission[7][2] = 1;
  AddSource(road, 3, 3);
  MultiplePollutants = true;
  StartPollutants();
  const double perLength = 2 / (8 * double(AirDensity));  // of a cell of 2 m: µg/(kg s) per µg/(s m)
  const auto rateAt = [](const char* clock, int species) {
    UpdateSourceEmissions(clock);
    return EmissionRate[species](3, 3, 1);
  };
  EXPECT_NEAR(rateAt("07:00:00", SpUser), 2 * perLength, 1e-12);
  EXPECT_NEAR(rateAt("07:15:00", SpUser), 2.5 * perLength, 1e-12);
  EXPECT_NEAR(rateAt("23.30.00", SpUser), 4 * perLength, 1e-12);
  EXPECT_NEAR(rateAt("07:00:00", SpNO2), perLength, 1e-12);
  EXPECT_EQ(rateAt("07:00:00", SpNO), 0);
}

TEST_F(Sources, UnknownAndIneffectiveOnesAreReported) {
  AddSource(SteadySource("0000AB", 1, 1, 1), 1, 3);
  SourceIDGrid(3, 3) = "0000ab", SourceIDGrid(4, 5) = "NONE", SourceIDGrid(5, 5) = " ";
  const std::string log = StartPollutants();
  EXPECT_THAT(log, HasSubstr("$$  >>Undefined source (ID=NONE) on (4,5)\n"));
  EXPECT_THAT(log, HasSubstr("Sources that emit nothing, as they stand in the outermost columns of the grid: 1\n"));
  EXPECT_EQ(SourceIndexGrid(3, 3), 0);
  EXPECT_EQ(SourceIndexGrid(5, 5), Missing);
}

// When no source is known the run needs no fields, but keeps the background that the user gave.
TEST_F(Sources, WithoutKnownOnesThereIsNothingToCompute) {
  SourceIDGrid(4, 5) = "NONE";
  PollutantBoundaryProfile[1][3] = 7;
  StartPollutants();
  EXPECT_FALSE(SourcesActive || PollutantConc[1].IsSized() || SourceCell.IsSized());
  EXPECT_EQ(PollutantBoundaryProfile[1][3], 7);
}

TEST_F(Sources, SprayTakesTheRateOfTheUserPollutant) {
  MultiplePollutants = true;
  tSourceDataRec fountain = SteadySource("0000S1", 1, 3, 0);
  for (auto& hour : fountain.emission) hour[0] = 16;
  fountain.SpecialID = 2;
  AddSource(fountain, 4, 4);
  StartPollutants();
  EXPECT_TRUE(SprayActive);
  EXPECT_EQ(SpraySource(4, 4, 2), 2);
  EXPECT_EQ(EmissionRate[1](4, 4, 2), 0);
}

// Along x, along y, and a single cell, which counts as one along y.
TEST_F(Sources, RoadsEmitByTheirLength) {
  DX.assign(DX.size(), 3), GridSpacingX = 3;
  AddSource(SteadySource("0000S1", 2, 0, 1), 3, 3);
  for (const auto& [i, j] : {std::pair{4, 3}, {7, 5}, {7, 6}, {3, 6}}) SourceIDGrid(i, j) = "0000S1";
  StartPollutants();
  const auto emitted = [](int i, int j) { return EmissionRate[SpUser](i, j, 1) * DX[i] * DY[j] * DZ[1] * AirDensity; };
  EXPECT_NEAR(emitted(3, 3) + emitted(4, 3), 6, 1e-6);
  EXPECT_NEAR(emitted(7, 5) + emitted(7, 6), 4, 1e-6);
  EXPECT_NEAR(emitted(3, 6), 2, 1e-6);
}

TEST_F(Sources, ColumnsOfSprayGiveTheSameWaterOnSplitLevels) {
  tSourceDataRec fountain = SteadySource("0000S1", 1, 4, 3);
  fountain.SpecialID = 1;
  for (const bool split : {false, true}) {
    UseSplitting = split;
    LogOf(DefineModelGrid);
    ResetDatabases();
    AddSource(fountain, 4, 4);
    StartPollutants();
    double water = 0;
    for (int k = 1; k <= NZ; ++k) water += SpraySource(4, 4, k) * DX[4] * DY[4] * DZ[k];
    EXPECT_NEAR(water, 6, 1e-5) << split;
  }
}

TEST_F(Sources, Map) {
  AddSource(SteadySource("0000S1", 1, 1, 1), 2, 8);
  StartPollutants();
  BuildingHeight(3, 8) = BuildingHeight(4, 8) = BuildingBottom(4, 8) = BuildingBottom(5, 8) = 5;
  EXPECT_THAT(LogOf(LogSourceMap), HasSubstr(" Defined Sources:\n"
                                             "             ________ \n"
                                             "            |.*#=?...| \n"
                                             "            |........| \n"));
}

}  // namespace
}  // namespace quorvel
