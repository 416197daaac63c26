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

// In cells of 6 by 2 m. A single cell counts as one along y.
TEST_F(Sources, RoadsEmitByTheirLength) {
  using Cells = std::vector<std::pair<int, int>>;
  const struct {
    const char* road;
    Cells cells;
    double length;  // of all cells
  } cases[] = {{"along x", {{3, 3}, {4, 3}}, 12},
               {"along y", {{3, 3}, {3, 4}}, 4},
               {"a cell", {{3, 3}}, 2},
               {"along x, wider than long in cells", {{3, 3}, {4, 3}, {3, 4}, {4, 4}, {3, 5}, {4, 5}}, 36},
               {"askew", {{3, 3}, {3, 4}, {3, 5}, {4, 5}, {4, 6}, {4, 7}}, 12}};
  for (const auto& c : cases) {
    EmptyWorld(8, 8, 8, 2);
    DX.assign(DX.size(), 6), GridSpacingX = 6;
    AddSource(SteadySource("0000S1", 2, 0, 1), 3, 3);
    for (const auto& [i, j] : c.cells) SourceIDGrid(i, j) = "0000S1";
    StartPollutants();
    double emitted = 0;
    for (const auto& [i, j] : c.cells) emitted += EmissionRate[SpUser](i, j, 1) * DX[i] * DY[j] * DZ[1] * AirDensity;
    EXPECT_NEAR(emitted, c.length, 1e-5) << c.road;
  }
}

// A column of 5 m gives the water of two equal levels of 2 m, on split levels and above ground that ends within one.
TEST_F(Sources, ColumnsOfSprayGiveTheWaterOfEqualLevels) {
  tSourceDataRec fountain = SteadySource("0000S1", 1, 5, 3);
  fountain.SpecialID = 1;
  for (const auto& [split, ground] : {std::pair{false, 0}, {false, 1}, {true, 0}, {true, 1}, {true, 3}, {true, 4}}) {
    EmptyWorld(8, 8, 8, 2);
    UseSplitting = split;
    LogOf(DefineModelGrid);
    if (ground > 0) AddTerrain({4, 4, 4, 4}, ground);
    AddSource(fountain, 4, 4);
    SpraySource.Fill(0);
    StartPollutants();
    double water = 0;
    for (int k = 1; k <= NZ; ++k) water += SpraySource(4, 4, k) * DX[4] * DY[4] * DZ[k];
    EXPECT_NEAR(water, 6, 1e-5) << split << " " << ground;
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
