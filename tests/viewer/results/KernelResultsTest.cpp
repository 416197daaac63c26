// The viewer on what the real kernel writes.

#include <filesystem>

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "tests/viewer/results/support/ViewerTest.h"
#include "tests/windows/support/ProjectFolders.h"
#include "viewer/results/explorer/Exploration.h"
#include "viewer/results/import/SolarAccessImport.h"

namespace quorvel {
namespace {

namespace fs = std::filesystem;

constexpr int Columns = 10, RowCount = 8;

// Tags of a keyed file, from pairs of name and content.
std::string Tags(const std::vector<std::pair<std::string, std::string>>& tags) {
  std::string text;
  for (const auto& [name, content] : tags) text += "<" + name + ">\n" + content + "\n</" + name + ">\n";
  return text;
}

std::string KeyedFile(const std::string& type, const std::string& elements) {
  return Tags({{"QUORVEL_Datafile", Tags({{"Header", Tags({{"filetype", type}, {"version", "2"}})}}) + elements}});
}

// As in area files, the northern row comes first.
std::string Matrix(const std::string& name, const std::function<std::string(int i, int j)>& value) {
  std::string text = "<" + name + " type=\"matrix-data\" dataI=\"10\" dataJ=\"8\">\n";
  for (int j = RowCount - 1; j >= 0; --j)
    for (int i = 0; i < Columns; ++i) text += value(i, j) + (i < Columns - 1 ? "," : "\n");
  return text + "</" + name + ">\n";
}

// A house of 2 x 2 columns and 4 m in the north-east, a receptor in the south-west. The terrain is a step of 2 m
// under the eastern half.
std::string Area(bool tree, bool terrain) {
  const auto house = [](std::string inside) {
    return [=](int i, int j) { return i >= 7 && i <= 8 && j >= 5 && j <= 6 ? inside : "0"; };
  };
  const std::string buildings = Matrix("zTop", house("4")) + Matrix("zBottom", house("0")) +
                                Matrix("buildingNr", house("1")) + Matrix("fixedheight", house("0"));
  return KeyedFile(
      "INPX",
      Tags({{"baseData", ""},
            {"modelGeometry",
             Tags({{"grids-I", "10"}, {"grids-J", "8"}, {"grids-Z", "9"}, {"dx", "2"}, {"dy", "2"}, {"dz-base", "2"}})},
            {"nestingArea", Tags({{"numberNestinggrids", "2"}})},
            {"locationData", ""},
            {"defaultSettings", ""},
            {"buildings2D", buildings},
            {"simpleplants2D", Matrix("ID_plants1D", [](int, int) { return ""; })},
            {tree ? "3Dplants" : "unused", Tags({{"rootcell_i", "4"}, {"rootcell_j", "5"}, {"plantID", "YOUNG0"}})},
            {"Receptors", Tags({{"name", "A"}, {"cell_i", "3"}, {"cell_j", "2"}})},
            {"soils2D", Matrix("ID_soilprofile", [](int, int) { return "000000"; })},
            {"sources2D", Matrix("ID_sources", [](int, int j) { return j == 0 ? "ROAD02" : ""; })},
            {"dem", Matrix("terrainheight", [=](int i, int) { return terrain && i >= 5 ? "2" : "0"; })}}));
}

class KernelResults : public ViewerTest {
 protected:
  static void SetUpTestSuite() {
    root = std::make_unique<TemporaryFolder>();
    for (const char* folder : {"win64", "sys.basedata", "ws/p"}) fs::create_directories(*root / folder);
    fs::copy(BuiltProgram("Quorvel4"), *root / "win64/Quorvel4");
    fs::copy(ShippedData("sys.basedata/database.qdb"), *root / "sys.basedata");
    root->Write("ws/p/project.infox", KeyedFile("project", Tags({{"project_description", Tags({{"name", "P"}})}})));
    const std::string viewSphere = Tags({{"IVSHeightAngle_HiRes", "30"},
                                         {"IVSAziAngle_HiRes", "30"},
                                         {"IVSHeightAngle_LoRes", "30"},
                                         {"IVSAziAngle_LoRes", "30"}});
    const std::string removal = Tags({{"ruzazeduMaterial", "1"}, {"useRuzazedu", "1"}});
    Simulate("All", Area(true, false), Tags({{"Boughway", ""}, {"RadScheme", viewSphere}, {"RuzazEdu", removal}}));
    Simulate("Tree", Area(true, false));
    Simulate("Bare", Area(false, false));
    Simulate("Hill", Area(false, true));
  }
  static void TearDownTestSuite() { root.reset(); }

  static void Simulate(const std::string& name, const std::string& area, const std::string& further = "") {
    root->Write("ws/p/" + name + ".INX", area);
    const std::string main = Tags({{"simName", name},
                                   {"INXFile", name + ".INX"},
                                   {"filebaseName", name},
                                   {"startDate", "23.06.2021"},
                                   {"startTime", "12:00:00"},
                                   {"simDuration", "1"}});
    const std::string sources = Tags({{"userPolluName", "Dust"}, {"userPolluType", "1"}, {"multipleSources", "1"}});
    const std::string output =
        Tags({{"mainFiles", "30"}, {"textFiles", "30"}, {"writeNesting", "1"}, {"writeFrondel", "1"}});
    root->Write("ws/p/" + name + ".vozo", KeyedFile("VOZO", Tags({{"mainData", main},
                                                                  {"OutputSettings", output},
                                                                  {"Sources", sources},
                                                                  {"Parallel", Tags({{"CPUdemand", "CPU=1"}})}}) +
                                                                further));
    const std::string command =
        "cd '" + root->Path() + "' && win64/Quorvel4 ws P " + name + ".vozo >log 2>&1 </dev/null";
    ASSERT_EQ(std::system(command.c_str()), 0) << root->Read("log");
  }

  // The files of a run whose paths hold a text and that have an extension, in the order of their names.
  static std::vector<std::string> Files(const std::string& run, const std::string& text, const std::string& extension) {
    std::vector<std::string> paths;
    for (const auto& entry : fs::recursive_directory_iterator(*root / ("ws/p/" + run + "_output")))
      if (entry.path().extension() == extension && entry.path().string().find(text) != std::string::npos)
        paths.push_back(entry.path());
    std::ranges::sort(paths);
    return paths;
  }

  void LoadAir(const std::string& run, FileSetID set = SetA) {
    ASSERT_TRUE(Load(Files(run, "_AT_", ".QDX").back(), set));
    navigator.variables.data = LastVariableNamed(navigator.sets[SetA].Header(), {"Potential Air Temperature"});
    ASSERT_GT(navigator.variables.data, 0);
  }

  // Buildings "#" and terrain "_" of the special layer.
  static std::vector<std::string> Picture() {
    std::vector<std::string> picture;
    for (const auto& row : Shown(GlobalMap->Speciallayer.Data)) {
      picture.emplace_back();
      for (const float code : row) picture.back() += code == 1 ? '#' : code == 2 ? '_' : '.';
    }
    return picture;
  }
  static std::vector<std::string> Lowest(int rows) {
    const auto picture = Picture();
    return {picture.end() - rows, picture.end()};
  }

  static inline std::unique_ptr<TemporaryFolder> root;
};

TEST_F(KernelResults, EveryVariableOfEveryPairExtractsInEveryCut) {
  std::set<tSimFileContent> contents;
  for (const std::string& path : Files("All", "", ".QDX")) {
    SCOPED_TRACE(path);
    ASSERT_TRUE(Load(path));
    const FileSet& set = navigator.Source();
    contents.insert(set.Header().fileContent);
    for (int v = 1; v <= set.Header().numberVars; ++v) {
      navigator.variables =
          set.HoldsFacades() ? VariableAssignment{.special = 1, .facade = v} : VariableAssignment{.data = v};
      if (!set.HoldsFacades()) Cut(PlaneXY, 0);
      if (!set.HoldsFacades() && navigator.HasLayers())
        for (const CutPlane plane : {PlaneXY, PlaneXZ, PlaneYZ}) Cut(plane, 99);
      if (navigator.HasLayers()) navigator.Create3D(false);
    }
    ASSERT_THAT(user.Seen, IsEmpty());
    EXPECT_EQ(ExtractConnection.FilenameA, path);
  }
  EXPECT_THAT(contents,
              testing::IsSupersetOf({fcAtmosphere, fcSurface, fcSoil, fcVegetation, fcFacade, fcFacadeStatic,
                                     fcSolarAccess, fcFacadeSolarAccess, fcRadiation, fcPollutants, fcZadiRuzev,
                                     fcFrondel, fcNestingData, fcBoughwayGridding, fcBoughwayWindSectors}));
  for (const char* removal : {"_PHFX_", "_PHBLDG_"}) EXPECT_FALSE(Files("All", removal, ".QDX").empty()) << removal;
}

TEST_F(KernelResults, TheHouseStandsInTheNorthEast) {
  const std::vector<std::string> plan{"..........", ".......##.", ".......##.", "..........",
                                      "..........", "..........", "..........", ".........."};
  LoadAir("Bare");
  Cut(PlaneXY, 0);
  EXPECT_EQ(Picture(), plan);
  Cut(PlaneXZ, 6);
  EXPECT_THAT(Lowest(3), ElementsAre("..........", ".......##.", ".......##."));
  Cut(PlaneYZ, 8);
  EXPECT_THAT(Lowest(3), ElementsAre("........", ".....##.", ".....##."));

  LoadAir("Hill");
  navigator.options.extract.FollowTerrain = true;
  Cut(PlaneXY, 0);
  EXPECT_EQ(Picture(), plan);
  Cut(PlaneXZ, 6);
  EXPECT_THAT(Lowest(4), ElementsAre("..........", ".......##.", ".......##.", "....._____"));
  Cut(PlaneYZ, 8);
  EXPECT_THAT(Lowest(4), ElementsAre("........", ".....##.", ".....##.", "________"));
}

TEST_F(KernelResults, TheSunlitTopOfTheSoilIsOnTop) {
  Load(Files("Bare", "_SO_", ".QDX").back());
  navigator.variables.data = LastVariableNamed(navigator.Source().Header(), {"Temperature"});
  Cut(PlaneXZ, 1);
  EXPECT_GT(Shown().front()[1], Shown().back()[1] + 2);
  EXPECT_LT(GlobalMap->Maplayout.yspacing.front(), GlobalMap->Maplayout.yspacing[MapGridsY - 1]);
}

TEST_F(KernelResults, MissingValuesStayOutOfTheColoursOfADifference) {
  for (const char* other : {"Bare", "Hill"}) {
    LoadAir("Tree");
    LoadAir(other, SetB);
    for (const char* name : {"Potential Air Temperature", "Leaf Temperature"}) {
      navigator.variables.data = LastVariableNamed(navigator.Source().Header(), {name});
      ASSERT_GT(navigator.variables.data, 0) << name;
      Cut(PlaneXZ, 4, true);
      EXPECT_GT(GlobalMap->Datalayer.Legend.DataMinvalue, -30) << name;
      EXPECT_LT(GlobalMap->Datalayer.Legend.DataMaxvalue, 30) << name;
    }
  }
  EXPECT_EQ(ExtractConnection.LastActionDone, acCompare2D);
}

TEST_F(KernelResults, TheSunAtAReceptorBecomesADiagram) {
  const ScriptedUser agreeing({"Yes"});
  ASSERT_TRUE(ImportSolarAccessFile(Files("Bare", "", ".SI").at(0)));
  const int midsummer = 171, midnight = 143, noon = 143 - 72;
  EXPECT_NE(GlobalMap->Speciallayer.Data(midsummer, midnight), 0);
  EXPECT_NE(GlobalMap->Speciallayer.Data(midsummer, midnight), GlobalMap->Speciallayer.Data(midsummer, noon));
}

}  // namespace
}  // namespace quorvel
