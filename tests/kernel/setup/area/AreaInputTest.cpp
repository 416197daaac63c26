#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

#include "common/text/Strings.h"
#include "common/workspace/Location.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/setup/Gridding.h"
#include "kernel/setup/ModelState.h"
#include "kernel/setup/Terrain.h"
#include "kernel/setup/area/AreaInput.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/KeyedText.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Rows from north to south, as an area looks on the screen.
std::string Matrix(const std::string& name, const std::vector<std::string>& rows) {
  const auto columns = std::to_string(1 + std::ranges::count(rows[0], ','));
  std::string text =
      "<" + name + " type=\"matrix-data\" dataI=\"" + columns + "\" dataJ=\"" + std::to_string(rows.size()) + "\">\n";
  for (const auto& row : rows) text += row + "\n";
  return text + "</" + name + ">\n";
}

std::string Cells(const std::string& name, const std::string& lines, const std::string& defaultValue = "") {
  return "<" + name + " type=\"sparematrix-3D\" dataI=\"3\" dataJ=\"2\" zlayers=\"4\" defaultValue=\"" + defaultValue +
         "\">\n" + lines + "</" + name + ">\n";
}

// An area of 3 x 2 columns and 4 levels within a border of 2 cells. A test changes elements, by name, and loads it.
class AreaInput : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(4, 4, 4, 2);
    WallDB.index[0].ID = "000000", WallDB.index[1].ID = "0BRICK", WallDB.NumDBUsed = 2;
    elements = {
        {"baseData", Tag("modelAuthor", "A. Planner")},
        {"modelGeometry", Geometry(3, 2, 4)},
        {"nestingArea", Tag("numberNestinggrids", "2") + Tag("soilProfileA", "A1") + Tag("soilProfileB", "B1")},
        {"locationData", ""},
        {"defaultSettings", Tag("commonWallMaterial", "brick") + Tag("commonRoofMaterial", "000000")},
        {"buildings2D", Matrix("zTop", {"0,0,0", "0,9,9"}) + Matrix("zBottom", {"0,0,0", "0,0,4"}) +
                            Matrix("buildingNr", {"5,5,5", "5,5,6"}) + Matrix("fixedheight", {"0,0,0", "0,0,1"})},
        {"soils2D", Matrix("ID_soilprofile", {"12, LO,\tLO", "LO,LO,LO"})},
    };
  }
  void TearDown() override {
    ResetDatabases();
    std::filesystem::remove(path);
  }

  static std::string Geometry(int i, int j, int z, const std::string& more = "") {
    return Tag("grids-I", std::to_string(i)) + Tag("grids-J", std::to_string(j)) + Tag("grids-Z", std::to_string(z)) +
           Tag("dx", "2.00000") + Tag("dy", "3.00000") + Tag("dz-base", "2.00000") + more;
  }

  bool Load() {
    std::ofstream file(path);
    file << "<QUORVEL_Datafile>\n<Header>\n<filetype>" << fileType << "</filetype>\n<version>4</version>\n</Header>\n";
    // The number that may follow a name only keeps elements of one name apart.
    for (const auto& [name, tags] : elements) {
      const std::string element = name.substr(0, name.find('#'));
      file << "<" << element << ">\n" << tags << "</" << element << ">\n";
    }
    file << "</QUORVEL_Datafile>\n";
    file.close();
    return WithLog(log, [&] { return LoadAreaInputFile(path); });
  }

  std::map<std::string, std::string> elements;
  std::string fileType = "INPX ASCII", log;
  std::string path = ScratchPath("area.INX");
};

TEST_F(AreaInput, BorderShiftsEveryColumn) {
  ASSERT_TRUE(Load()) << log;
  EXPECT_EQ(NX, 7);
  EXPECT_EQ(NY, 6);
  EXPECT_EQ(NZ, 4);
  EXPECT_EQ(GridSpacingY, 3);
  EXPECT_EQ(BuildingHeight(4, 3), 9);  // middle of the southern row
  EXPECT_EQ(BuildingHeight(4, 4), 0);
  EXPECT_EQ(BuildingNrGrid2D(4, 3), 5);
  EXPECT_EQ(BuildingNrGrid2D(4, 4), 0);  // a number counts only where a building stands
  EXPECT_EQ(BuildingBottom(5, 3), 4);
  EXPECT_TRUE(FixedHeight(5, 3));
  EXPECT_EQ(ProfileID(3, 4), "000012");
  EXPECT_EQ(ProfileID(4, 4), "0000LO");
  EXPECT_EQ(ProfileID(5, 4), "0000LO");
  EXPECT_EQ(ProfileID(1, 1), "0000B1");
  EXPECT_EQ(ProfileID(2, 1), "0000A1");
  EXPECT_EQ(ProfileID(7, 6), "0000A1");
  EXPECT_EQ(AreaBuildingList.Default_WallMaterial, "0brick");
  EXPECT_THAT(log, HasSubstr("::  Model Author: A. Planner\n"));
  EXPECT_THAT(log, HasSubstr("Building List: No defined buildings"));
}

TEST_F(AreaInput, LocationIsDerivedFromWhatIsThere) {
  ASSERT_TRUE(Load());
  EXPECT_EQ(ModelLocation.longitude, 7.5);
  EXPECT_EQ(ModelLocation.NameTimeZone, "CET/ GMT+1");
  EXPECT_EQ(UTMZone, -1);
  EXPECT_NEAR(GeorefLowerLeft[0], 399400, 500);  // 1.5 degrees west of the zone's centre at 53° N

  elements["locationData"] = Tag("UTMZone", "0") + Tag("realworldLowerLeft_X", "4") + Tag("realworldLowerLeft_Y", "5");
  ASSERT_TRUE(Load());
  EXPECT_EQ(UTMZone, 32);
  EXPECT_THAT(GeorefLowerLeft, ElementsAre(4, 5));
}

TEST_F(AreaInput, VerticalGrid) {
  elements["modelGeometry"] = Geometry(3, 2, 25,
                                       Tag("useSplitting", "1") + Tag("useTelescoping_grid", "1") +
                                           Tag("verticalStretch", "45") + Tag("startStretch", "10"));
  ASSERT_TRUE(Load());
  EXPECT_EQ(NZ, 29);
  EXPECT_EQ(TelescopingFactor, 1.3);
  EXPECT_EQ(TelescopingStart, 10);
  EXPECT_THAT(log, HasSubstr("Vertical z-stretch larger than 30%. Reset to 30%"));
}

TEST_F(AreaInput, PlantsAndSources) {
  elements["simpleplants2D"] = Matrix("ID_plants1D", {"XX,,", ", ,1234567"});
  elements["sources2D"] = Matrix("ID_sources", {"12,,", ",,"});
  elements["3Dplants#1"] = Tag("rootcell_i", "3") + Tag("plantID", "01AB") + Tag("name", ".oak") + Tag("observe", "1");
  elements["3Dplants#2"] = Tag("rootcell_j", "2") + Tag("name", std::string(49, 'o') + "äk");
  ASSERT_TRUE(Load());
  EXPECT_EQ(SimplePlantID(3, 4), "0000XX");
  EXPECT_EQ(SimplePlantID(4, 3), "");
  EXPECT_EQ(SimplePlantID(5, 3), "123456");
  EXPECT_EQ(SourceIDGrid(3, 4), "12");
  EXPECT_TRUE(SourcesActive);
  ASSERT_EQ(PlantPositions.size(), 2u);
  EXPECT_EQ(PlantPositions[0].plantID, "01AB");
  EXPECT_TRUE(PlantPositions[0].Observe);
  EXPECT_EQ(PlantPositions[1].rootcell_j, 2);
  EXPECT_EQ(PlantPositions[1].name, std::string(49, 'o') + "ä");
}

// The first receptor of a name stays; what lies outside is removed.
TEST_F(AreaInput, Receptors) {
  elements["receptors2D"] = Matrix("ID_receptors", {"7, ,\t7", ",8,"});
  elements["Receptors#1"] = Tag("name", "Receptor 8") + Tag("cell_i", "0") + Tag("cell_j", "0");
  elements["Receptors#2"] = Tag("name", "7") + Tag("cell_i", "0") + Tag("cell_j", "0");
  elements["Receptors#3"] = Tag("name", "far") + Tag("cell_i", "30") + Tag("cell_j", "0");
  elements["Receptors#4"] = Tag("name", "a/b") + Tag("cell_i", "1") + Tag("cell_j", "0");
  elements["Receptors#5"] = Tag("name", "a:b") + Tag("cell_i", "2") + Tag("cell_j", "0");
  ASSERT_TRUE(Load());
  std::vector<std::string> receptors;
  for (const auto& r : ReceptorList)
    receptors.push_back(r.name + "@" + std::to_string(r.i) + "," + std::to_string(r.j));
  EXPECT_THAT(receptors, ElementsAre("Receptor 7@3,4", "Receptor 8@4,3", "7@3,3", "a/b@4,3"));
  EXPECT_THAT(log, HasSubstr("** Receptor \"a:b\" has the same file names as \"a/b\" and is left out"));
  EXPECT_THAT(log, HasSubstr("Invalid receptor: 33 , 3  (Removed)"));
  EXPECT_TRUE(ReceptorsActive);
}

TEST_F(AreaInput, MissingHeightsCountAsZero) {
  elements["dem"] = Matrix("terrainheight", {"-999,0,6", "0,0,0"});
  elements["buildings2D"] = Matrix("zTop", {"-999,0,0", "0,9,0"}) + Matrix("zBottom", {"0,0,0", "0,-999,0"}) +
                            Matrix("buildingNr", {"0,0,0", "0,1,0"}) + Matrix("fixedheight", {"0,0,0", "0,0,0"});
  ASSERT_TRUE(Load());
  EXPECT_TRUE(DEMPresent);
  EXPECT_EQ(TerrainHeight(5, 4), 6);
  EXPECT_EQ(TerrainHeight(3, 4), 0);
  EXPECT_EQ(TerrainHeight(7, 6), 6);  // the border goes on as the edge is
  EXPECT_EQ(TerrainHeight(7, 3), 0);
  EXPECT_EQ(BuildingHeight(3, 4), 0);
  EXPECT_EQ(BuildingBottom(4, 3), 0);
  EXPECT_THAT(log, HasSubstr("terrainheight: 1 heights below 0 m are taken as 0"));
}

// A second load clears what the first one left, but not the background that the settings put into the profiles.
TEST_F(AreaInput, SecondLoadReplacesTheFirst) {
  elements["sources2D"] = Matrix("ID_sources", {"12,,", ",,"});
  elements["receptors2D"] = Matrix("ID_receptors", {"7,,", ",,"});
  ASSERT_TRUE(Load());
  PollutantBoundaryProfile[1][2] = 25;
  elements.erase("sources2D"), elements.erase("receptors2D");
  elements["buildings2D"] = ReplaceAll(elements["buildings2D"], "9", "0");
  IsopreneActive = true;
  ASSERT_TRUE(Load());
  EXPECT_EQ(PollutantBoundaryProfile[1][2], 25);
  EXPECT_EQ(SourceIDGrid(3, 4), "");
  EXPECT_EQ(BuildingHeight(4, 3), 0);
  EXPECT_TRUE(ReceptorList.empty());
  EXPECT_FALSE(ReceptorsActive);
  EXPECT_TRUE(SourcesActive);  // isoprene needs no source of the area
}

TEST_F(AreaInput, RefusesWhatItCannotUse) {
  const auto expectRefusal = [this](const std::string& reason) {
    const int columns = NXAlloc;
    EXPECT_FALSE(Load());
    EXPECT_THAT(log, HasSubstr(reason));
    EXPECT_EQ(NXAlloc, columns);
    SetUp();
  };
  elements["modelGeometry"] = "";
  expectRefusal("!! Fatal Error: Grid size invalid!!");
  elements["modelGeometry"] = Geometry(3, 2, 32760);
  expectRefusal("!! Fatal Error: Grid size invalid!!");
  elements["modelGeometry"] = Geometry(2000000000, 2, 4);
  expectRefusal("!! Fatal Error: Grid size invalid!!");
  elements["modelGeometry"] = Geometry(1, 2, 4), elements["nestingArea"] = "";  // one column, without a border
  expectRefusal("!! Fatal Error: Grid size invalid!!");
  elements["nestingArea"] = Tag("numberNestinggrids", "-1");
  expectRefusal("!! Fatal Error: Grid size invalid!!");
  elements["nestingArea"] = Tag("numberNestinggrids", "2000000000");
  expectRefusal("!! Fatal Error: Grid size invalid!!");
  elements["defaultSettings"] = Tag("commonWallMaterial", "STRAW");
  expectRefusal("!! ERROR: Default Wall material >>0STRAW<< not found in Wall Database! Check database!");
  elements.erase("locationData");
  expectRefusal("Trying to get mandatory element <locationData>");
  fileType = "DATA";
  expectRefusal("has an incorrect metadata header!");

  const std::string text = LogOf([] {
    EXPECT_FALSE(LoadAreaInputFile("nowhere.INX"));
    EXPECT_FALSE(LoadAreaInputFile("nowhere.in3"));
  });
  EXPECT_THAT(text, HasSubstr(" Fatal Error: Cannot access INX area input file nowhere.INX !. Terminating"));
  EXPECT_THAT(text, HasSubstr("Your simulation file referes to an old-style IN-File: nowhere.in3"));
}

TEST_F(AreaInput, ThreeDimensionalDesign) {
  SingleWallDB.index[0].ID = "0FENCE", SingleWallDB.NumDBUsed = 1;
  GreeningDB.index[0].ID = "000IVY", GreeningDB.NumDBUsed = 1;
  elements["modelGeometry"] = Geometry(3, 2, 4, Tag("isFull3DDesign", "1"));
  elements["dem"] = Matrix("terrainheight", {"0,0,0", "2,0,0"});
  elements["modelGeometry3D"] = Tag("grids3D-I", "3") + Tag("grids3D-J", "2") + Tag("grids3D-K", "4");
  elements["dem3D"] = Cells("terrainflag", "0,0,0,1.00000\n", "0.00000");
  elements["buildings3D"] = Cells("buildingFlagAndNr", "0,0,0,1,8\n1,1,2,1,8\n", "0");
  elements["SingleWallDB"] = Cells("ID_singlewallDB", "2,0,0,0FENCE,,\n0,0,0,0FENCE,,\n");
  elements["WallDB"] = Cells("ID_wallDB", "1,1,2,0BRICK,,0BRICK\n0,0,0,,0BRICK,\n");
  elements["GreeningDB"] = Cells("ID_GreeningDB", "1,1,2,000IVY,,\n");
  ASSERT_TRUE(Load()) << log;
  EXPECT_TRUE(IsTerrainCell(3, 3, 1));
  EXPECT_TRUE(IsTerrainCell(1, 1, 1) && IsTerrainCell(7, 6, 0) && !IsTerrainCell(7, 6, 1));
  EXPECT_TRUE(IsBuildingCell(4, 4, 3));
  EXPECT_EQ(BuildingNrGrid(4, 4, 3), 8);
  EXPECT_EQ(BuildingNrGrid(3, 3, 1), 0);  // terrain stays terrain
  EXPECT_EQ(WallDBIndexX(4, 4, 3), 1);
  EXPECT_EQ(WallDBIndexZ(4, 4, 3), 1);
  EXPECT_EQ(GreeningDBIndexX(4, 4, 3), 0);
  EXPECT_TRUE(SingleWallX(5, 3, 1));
  EXPECT_FALSE(SingleWallX(3, 3, 1));
  EXPECT_EQ(WallDBIndexY(3, 3, 1), 1);
  EXPECT_TRUE(GreeningsPresent);
  EXPECT_EQ(HighestTerrain, 2);

  elements["modelGeometry3D"] = Tag("grids3D-I", "3") + Tag("grids3D-J", "2") + Tag("grids3D-K", "5");
  EXPECT_FALSE(Load());
  EXPECT_THAT(log, HasSubstr("ERROR: 3D Section of INX file refers to different x-y-z model size"));
}

TEST_F(AreaInput, BuildingListSetsGreenings) {
  elements["Buildinginfo#1"] = Tag("BuildingInternalNr", "5") + Tag("BuildingWallMaterial", "1234567");
  ASSERT_TRUE(Load());
  EXPECT_EQ(AreaBuildingList.GetBuildingInfo(5, true).WallMaterial, "123456");
  EXPECT_EQ(AreaBuildingList.GetBuildingInfo(5, true).Name, "(none)");
  EXPECT_FALSE(GreeningsPresent);
  elements["Buildinginfo#2"] = Tag("BuildingInternalNr", "6") + Tag("BuildingRoofGreening", "IVY");
  ASSERT_TRUE(Load());
  EXPECT_TRUE(GreeningsPresent);
  EXPECT_THAT(log, HasSubstr("Building List: Defines 2 Building(s)"));
}

// However the grid is laid out, a building keeps its place in the area, its volume and its envelope.
TEST_F(AreaInput, GridLayoutLeavesTheBuildingsAsTheyAre) {
  const std::vector<std::string> none(5, "0,0,0,0,0");
  const std::vector<std::string> tops{"0,0,0,0,0", "0,0,0,0,0", "0,0,8,6,0", "0,0,0,0,0", "0,0,0,0,0"};
  elements["buildings2D"] = Matrix("zTop", tops) + Matrix("zBottom", none) + Matrix("buildingNr", {5, "3,3,3,4,3"}) +
                            Matrix("fixedheight", none);
  elements["dem"] = Matrix("terrainheight", {5, "4,4,4,4,4"});
  elements["soils2D"] = Matrix("ID_soilprofile", {5, "LO,LO,LO,LO,LO"});
  for (const int border : {0, 3})
    for (const std::string& vertical :
         {Tag("useSplitting", "0"), Tag("useSplitting", "1"),
          Tag("useTelescoping_grid", "1") + Tag("verticalStretch", "20") + Tag("startStretch", "16")}) {
      elements["nestingArea"] = Tag("numberNestinggrids", std::to_string(border));
      elements["modelGeometry"] = Geometry(5, 5, 12, vertical);
      ASSERT_TRUE(Load()) << log;
      LogOf([] {
        ResetModelArrays();
        DefineModelGrid();
        GridBuildings2D();
        SetupBuildings();
      });

      ASSERT_EQ(BuildingCount, 2);
      EXPECT_EQ(BuildingNrGrid2D(border + 3, border + 3), 1);
      EXPECT_EQ(BuildingStates[1].orgBuildingNr, 3);
      EXPECT_NEAR(BuildingStates[1].volume, 8 * 6, 1e-9);
      EXPECT_NEAR(BuildingStates[2].volume, 6 * 6, 1e-9);
      EXPECT_NEAR(BuildingStates[1].Facadesurface, 2 * 8 * 2 + 8 * 3 + 2 * 3 + 6, 1e-9);
      EXPECT_NEAR(BuildingStates[2].Facadesurface, 2 * 6 * 2 + 6 * 3 + 6, 1e-9);
    }
}

}  // namespace
}  // namespace quorvel
