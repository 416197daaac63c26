#include <gmock/gmock.h>

#include "common/workspace/Location.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/setup/Plants.h"
#include "kernel/surfaces/plants/Seasons.h"
#include "tests/kernel/DatabaseFile.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;
using testing::Not;

// An area of 12 × 12 columns and 10 levels, 2 m each, with a hedge and a tree in the databases.
class Plants : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(12, 12, 10, 2);
    tPlantDataRec& hedge = PlantDB.Data[0];
    hedge.name = "Hedge", hedge.height = 10, hedge.depth = 0.5F;
    for (int n = 0; n < 10; ++n) hedge.LADprofil[n] = float(n + 1) / 10;
    hedge.RADprofil = {0.5F, 0.3F, 0.1F, 0.1F};
    hedge.Seasonprofil.fill(1);
    PlantDB.index[0].ID = "0HEDGE", PlantDB.NumDBUsed = 1;

    // A crown of 6 × 6 × 4 m on a stem of 2 m
    tPlant3DDataRec& tree = Plant3DDB.Data[0];
    tree.Name = "Common tree of the avenue", tree.height = 6;
    tree.Cellsize = 1, tree.xyCells = 6, tree.zCells = 6;
    tree.LADMatrix.Resize(6, 6, 6);
    for (int x = 0; x < 6; ++x)
      for (int y = 0; y < 6; ++y)
        for (int z = 2; z < 6; ++z) tree.LADMatrix(x, y, z) = 0.8F;
    tree.rootdepth = 1, tree.rootdiameter = 8;
    tree.RADprofil.fill(0.2F), tree.RADRangeprofil.fill(1), tree.RADRangeprofil[9] = 0.5F;
    tree.Seasonprofil.fill(1);
    Plant3DDB.index[0].ID = "00TREE", Plant3DDB.NumDBUsed = 1;
  }
  void TearDown() override { ResetDatabases(); }

  static tPlantPositionItem Tree(int i, int j, const std::string& name = "Oak") {
    return {.rootcell_i = i, .rootcell_j = j, .plantID = "TREE", .name = name};
  }

  // All that a run does with plants before it starts.
  void Grid() {
    log = LogOf([] {
      LinkSimplePlants();
      GridPlants();
      ApplySeasonalLAD(ModelDateTime);
      FindVegetationTop();
    });
  }

  // Of a plant, m².
  static double LeafArea(int plant) {
    double area = 0;
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 1; k <= NZ; ++k)
          if (PlantOwner(i, j, k) == plant) area += LADField(i, j, k) * DX[i] * DY[j] * DZ[k];
    return area;
  }

  std::string log;
};

// A tenth that begins on the top face of a level still counts for it.
TEST_F(Plants, LevelsTakeTheMeanOfTheirTenths) {
  SimplePlantID(3, 4) = "0hedge";
  Grid();
  EXPECT_NEAR(LADField(3, 4, 1), ((0.1 + 0.2) / 2 + 0.3) / 2, 1e-6);
  EXPECT_NEAR(LADField(3, 4, 5), (0.9 + 1.0) / 2, 1e-6);
  EXPECT_EQ(LADField(3, 4, 6), 0);
  EXPECT_EQ(VegetationTop(3, 4), 5);
  EXPECT_TRUE(IsSimplePlantCell(3, 4, 5));
  EXPECT_FALSE(Is3DPlantCell(3, 4, 5));
  EXPECT_EQ(GetPlantDBIndexAtCell(3, 4, 5), 0);
  EXPECT_EQ(GetPlantDBIndexAtCell(3, 4, 6), -1);
  EXPECT_THAT(log, HasSubstr("Total: 1 Simple Plants"));
}

// The same plants on the ground, on a hill, on roofs on both, and on a building too low to fill a cell.
TEST_F(Plants, StandOnWhatTheirColumnHolds) {
  struct Stand {
    int terrain, building;  // levels
    int buildingHeight;     // m
    int top;                // level
  };
  for (const Stand& stand : {Stand{0, 0, 0, 0}, {3, 0, 0, 3}, {0, 2, 4, 2}, {2, 4, 4, 4}, {3, 0, 1, 3}}) {
    SCOPED_TRACE(testing::Message() << stand.terrain << " levels of terrain, building up to " << stand.building);
    SetUp();
    const Block all{1, NX, 1, NY};
    AddTerrain(all, stand.terrain);
    if (stand.building > 0) AddBuilding(all, stand.building);
    BuildingHeight.Fill(stand.buildingHeight);
    PlantDB.Data[0].height = 6;
    SimplePlantID(2, 2) = "0HEDGE";
    PlantPositions = {Tree(7, 7)};
    Grid();
    for (const int i : {2, 7}) {
      EXPECT_EQ(VegetationTop(i, i), stand.top + 3);
      EXPECT_EQ(LADField(i, i, stand.top), 0);
    }
    EXPECT_GT(LADField(2, 2, stand.top + 1), 0);
    EXPECT_EQ(HighestObjectTop, 2 * stand.top + 6);
    EXPECT_NEAR(LeafArea(1), 0.8 * 6 * 6 * 4, 1e-6);
    EXPECT_EQ(PlantList[1].OnRoof, stand.buildingHeight > 0);
    EXPECT_EQ(RootAreaDensity(7, 7, 3) > 0, stand.buildingHeight == 0);
  }
}

// Whatever the size of the cells, every tree has the leaves that its database item gives it.
TEST_F(Plants, TreesKeepTheirLeafArea) {
  int trees = 1;
  for (const double size : {0.5, 1.0, 1.5, 2.0, 3.0, 5.0})
    for (int tree = 0; tree < trees; ++tree) {
      const int columns = static_cast<int>(30 / size);
      EmptyWorld(columns, columns, static_cast<int>(45 / size), size);
      GetPlantsDB(ShippedDatabase(), "");
      trees = Plant3DDB.NumDBUsed;
      PlantPositions = {
          {.rootcell_i = columns / 2, .rootcell_j = columns / 2, .plantID = Plant3DDB.Data[tree].id, .name = "Tree"}};
      Grid();
      EXPECT_NEAR(LeafArea(0) / Plant3DDB.LeafAreaBelow(tree, 45), 1, 1e-3)
          << Plant3DDB.Data[tree].Name << " in cells of " << size << " m";
    }
  EXPECT_GT(trees, 10);
}

// A lawn and a shrub on levels of 2 m, on split and on growing ones; at 0 m and on a hill.
TEST_F(Plants, LowPlantsKeepTheirLeafArea) {
  for (const float height : {0.2F, 3.0F}) {
    double onEqualLevels = 0;
    for (const auto& [split, growing] : {std::pair{false, false}, {true, false}, {false, true}}) {
      SetUp();
      UseSplitting = split, UseTelescoping = growing, TelescopingFactor = 1.2, TelescopingStart = 0;
      LogOf(DefineModelGrid);
      AddTerrain({1, 6, 1, NY}, 6);
      PlantDB.Data[0].height = height;
      SimplePlantID(3, 3) = SimplePlantID(9, 9) = "0HEDGE";
      Grid();
      if (onEqualLevels == 0) onEqualLevels = LeafArea(0);
      for (const int plant : {0, 1})
        EXPECT_NEAR(LeafArea(plant), onEqualLevels, 1e-4) << height << " m, split " << split << ", growing " << growing;
    }
  }
}

// Also where cells are longer than wide.
TEST_F(Plants, CrownsAndRootsAreRound) {
  for (const auto& [dx, dy] : {std::pair{1, 2}, {2, 1}}) {
    SetUp();
    GridSpacingX = dx, GridSpacingY = dy;
    Plant3DDB.Data[0].width = 6;
    LogOf(DefineModelGrid);
    PlantPositions = {Tree(6, 6)};
    Grid();
    EXPECT_NEAR(LeafArea(0), 0.8 * 6 * 6 * 4, 1e-3);
    for (const int distance : {2, 4, 6}) {  // m
      const int i = 6 + distance / dx, j = 6 + distance / dy;
      SCOPED_TRACE(testing::Message() << distance << " m in cells of " << dx << " x " << dy);
      EXPECT_EQ(LADField(i, 6, 2) > 0, distance < 3);
      EXPECT_EQ(LADField(6, j, 2) > 0, distance < 3);
      EXPECT_EQ(RootAreaDensity(i, 6, 1) > 0, distance <= 4);
      EXPECT_EQ(RootAreaDensity(6, j, 1) > 0, distance <= 4);
    }
    EXPECT_NEAR(PlantList[0].LeafSurface, 0.8 * 6 * 6 * 4, 1e-3);
  }
}

// The columns of the nesting border are wider, and the two sides of a column may differ.
TEST_F(Plants, TreesKeepTheirLeafAreaInUnequalColumns) {
  for (int i = 1; i <= 3; ++i) DX[i] = 2 * (5 - i);
  for (int j = 1; j <= NY; ++j) DY[j] = 3;
  PlantPositions = {Tree(4, 6)};
  Grid();
  EXPECT_GT(LADField(3, 6, 2), 0);
  EXPECT_NEAR(LeafArea(0), 0.8 * 6 * 6 * 4, 1e-3);
}

// A single cell of leaves, and leaves in every eighth cell but for a dense corner, which must not take all of them.
TEST_F(Plants, SmallAndSparseCrownsKeepTheirLeaves) {
  for (const bool sparse : {false, true})
    for (const double size : {1.0, 3.0, 5.0}) {
      SetUp();
      tPlant3DDataRec& tree = Plant3DDB.Data[0];
      tree.xyCells = 11;
      tree.LADMatrix = {};
      tree.LADMatrix.Resize(11, 11, 6);
      tree.LADMatrix(5, 5, 3) = 2;
      if (sparse)
        for (int x = 0; x < 11; ++x)
          for (int y = 0; y < 11; ++y)
            for (int z = 0; z < 6; ++z)
              if ((x % 2 == 0 && y % 2 == 0 && z % 2 == 0) || x + y + z < 3) tree.LADMatrix(x, y, z) = 2;
      for (int n = 1; n <= NX; ++n) DX[n] = DY[n] = size;
      PlantPositions = {Tree(6, 6)};
      Grid();
      EXPECT_NEAR(LeafArea(0) / Plant3DDB.LeafAreaBelow(0, 6), 1, 1e-4) << "sparse " << sparse << ", " << size << " m";
      for (int i = 1; i <= NX; ++i)
        for (int j = 1; j <= NY; ++j) EXPECT_LT(LADField(i, j, 1), 4) << "sparse " << sparse << ", " << size << " m";
    }
}

// What lies outside the area or above the grid is cut off.
TEST_F(Plants, TreesAtTheLimitsOfTheGrid) {
  PlantPositions = {Tree(6, 6), Tree(1, 12)};
  Grid();
  const double whole = LeafArea(0);
  EXPECT_GT(LeafArea(1), 0.3 * whole);
  EXPECT_LT(LeafArea(1), 0.5 * whole);

  for (const int levels : {7, 8, 9, 10}) {  // below them: the top of the crown, more, and all of it
    SetUp();
    AddTerrain({1, NX, 1, NY}, levels);
    PlantPositions = {Tree(6, 6)};
    Grid();
    EXPECT_NEAR(LeafArea(0), levels == 7 ? whole / 2 : 0, 1e-9) << levels;
  }

  SetUp();
  Plant3DDB.Data[0].height = 0;
  PlantPositions = {Tree(6, 6)};
  Grid();
  EXPECT_EQ(LeafArea(0), 0);
}

TEST_F(Plants, RefusedTreesLeaveNothingBehind) {
  NestingGrids = 2;
  PlantPositions = {Tree(11, 3), Tree(3, -2), Tree(2147483647, 1), Tree(4, 4), Tree(4, 8, ".")};
  PlantPositions[3].plantID = "PALM";
  Grid();
  EXPECT_THAT(log, HasSubstr("$$ >>Plant out of bounds (ID=TREE) assigned to (13,5)\n"));
  EXPECT_THAT(log, HasSubstr("$$ >>Plant out of bounds (ID=TREE) assigned to (5,0)\n"));
  EXPECT_THAT(log, HasSubstr("$$ >>Plant out of bounds (ID=TREE) assigned to (2147483649,3)\n"));
  EXPECT_THAT(log, HasSubstr("$$  >>Undefined 3D plant (ID=PALM) assigned to (4,4)\n"));
  ASSERT_EQ(PlantList.size(), 5u);
  EXPECT_EQ(PlantList[3].PlantGeometry, 0);
  EXPECT_EQ(RootOwner(6, 6, 1), Missing);
  EXPECT_EQ(PlantOwner(6, 10, 2), 4);
  EXPECT_EQ(PlantList[4].RootCell, MakeGridCell(6, 10, 0));

  SimplePlantID(2, 3) = "00PALM";
  Grid();
  EXPECT_THAT(log, HasSubstr("$$  >>Undefined simple plant (ID=00PALM) on (2,3)\n"));
}

TEST_F(Plants, InventoryNamesTrees) {
  PlantPositions = {Tree(2, 2, "."), Tree(6, 6, ""), Tree(9, 9, ".x")};
  PlantPositions[2].Observe = true;
  Grid();
  EXPECT_THAT(log, HasSubstr("     #000: Common tree of the a #1\n"
                             "     #001: \n"
                             "     #002: Common tree of the a #3 ** observed **\n"
                             "     ***** Total: 3 3D Plants *************\n"));
}

TEST_F(Plants, RootsReachAroundTheStemButNotIntoSealedSoil) {
  SoilDB.Data[1].versiegelung = 1;
  SoilType(7, 6, 2) = 1;
  SimplePlantID(2, 2) = "0HEDGE";
  PlantPositions = {Tree(6, 6)};
  Grid();
  EXPECT_NEAR(RootAreaDensity(8, 6, 1), 0.2, 1e-6);  // 4 m from the stem
  EXPECT_EQ(RootAreaDensity(8, 7, 1), 0);
  EXPECT_NEAR(RootAreaDensity(7, 6, 12), 0.2, 1e-6);  // 0.5 to 1 m below the ground
  EXPECT_EQ(RootAreaDensity(7, 6, 13), 0);
  EXPECT_EQ(RootAreaDensity(7, 6, 2), 0);
  EXPECT_EQ(RootOwner(8, 6, 1), 1);

  // The first value of a profile lies at the surface; 0.05 m below it the next one begins.
  EXPECT_NEAR(RootAreaDensity(2, 2, 1), 0.5, 1e-6);
  EXPECT_NEAR(RootAreaDensity(2, 2, 6), 0.3, 1e-6);
  EXPECT_EQ(RootAreaDensity(2, 2, 11), 0);
}

// In a cell that two plants share the denser leaves stay, whoever comes first.
TEST_F(Plants, DenserLeavesWin) {
  SimplePlantID(6, 6) = "0HEDGE";
  PlantPositions = {Tree(6, 6), Tree(6, 6)};
  Grid();
  EXPECT_NEAR(LADField(6, 6, 2), 0.8, 1e-6);
  EXPECT_EQ(PlantOwner(6, 6, 2), 1);
  EXPECT_EQ(PlantOwner(6, 6, 5), 0);
}

// In January only the plants of the southern hemisphere carry all their leaves.
TEST_F(Plants, LeavesFollowTheSeason) {
  for (tSeasonProfile* season : {&PlantDB.Data[0].Seasonprofil, &Plant3DDB.Data[0].Seasonprofil})
    *season = {0.25F, 0.25F, 0.5F, 1, 1, 1, 1, 1, 1, 0.5F, 0.25F, 0.25F};
  ModelDateTime = MakeDateTime(ClockYear, 1, 15, 12);
  SimplePlantID(2, 2) = "0HEDGE";
  PlantPositions = {Tree(8, 8)};
  for (const double latitude : {50.0, -35.0}) {
    ModelLocation.latitude = latitude;
    Grid();
    for (const int i : {2, 8})
      EXPECT_NEAR(LADField(i, i, 2) / LADBase(i, i, 2), latitude > 0 ? 0.25 : 1, 1e-5) << latitude;
    ApplySeasonalLAD(MakeDateTime(ClockYear, 7, 15, 12));
    EXPECT_NEAR(LADField(8, 8, 2) / LADBase(8, 8, 2), latitude > 0 ? 1 : 0.25, 1e-5) << latitude;
  }
  TreeCalendar = false;
  ApplySeasonalLAD(ModelDateTime);
  EXPECT_EQ(LADField(8, 8, 2), LADBase(8, 8, 2));
}

TEST_F(Plants, VegetationTopBelowARoof) {
  PlantPositions = {Tree(6, 6)};
  AddBuilding({5, 5, 1, 12}, 6);
  Grid();
  EXPECT_EQ(VegetationTop(5, 6), -1);
  EXPECT_EQ(VegetationTop(6, 6), 3);
  EXPECT_EQ(VegetationTop(1, 1), 0);
}

}  // namespace
}  // namespace quorvel
