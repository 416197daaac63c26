#include <cmath>
#include <filesystem>

#include "common/system/Paths.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/LostFiles.h"
#include "kernel/output/Output.h"
#include "kernel/output/OutputLock.h"
#include "kernel/output/series/ReceptorFiles.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
namespace fs = std::filesystem;

class Output : public OutputWorld {};

TEST_F(Output, FoldersOfWantedTopics) {
  ReceptorList = {{"A/B", 2, 2}};
  SimOutputFolder = folder / "results";
  OutputSoil = OutputBuildings = true;
  const std::string log = LogOf([] { EXPECT_TRUE(SetupOutputFolders()); });
  std::vector<std::string> folders;
  for (const auto& entry : fs::recursive_directory_iterator(SimOutputFolder))
    folders.push_back(fs::relative(entry.path(), SimOutputFolder));
  EXPECT_THAT(folders, testing::UnorderedElementsAre("log", "inflow", "soil", "receptors", "receptors/A_B", "buildings",
                                                     "buildings/static", "buildings/dynamic"));
  EXPECT_EQ(RadiationFolder, SimOutputFolder + "/radiation");  // known all the same
  EXPECT_THAT(log, HasSubstr("  ... Checking:" + SoilFolder + " | (Missing, Folder Created)\n"));
  EXPECT_THAT(LogOf(SetupOutputFolders), HasSubstr("  ... Checking:" + SoilFolder + " | (OK)\n"));
}

TEST_F(Output, OneRunAtATimeWritesTheSameResults) {
  const auto taken = [&](const std::string& name) { return !OutputLock().Take(folder.Path(), name); };
  {
    OutputLock day;
    ASSERT_TRUE(day.Take(folder.Path(), "Day/1"));
    EXPECT_TRUE(taken("Day/1"));
    EXPECT_FALSE(taken("Night"));
  }
  EXPECT_FALSE(taken("Day/1"));
  EXPECT_FALSE(fs::exists(folder / "Day_1.lock"));
  EXPECT_TRUE(OutputLock().Take(folder / "missing", "Day")) << "only another run is a reason to stop";
}

TEST_F(Output, FoldersThatCannotBeMade) {
  folder.Write("file", "");
  SimOutputFolder = folder / "file/results", InstallRoot = folder / "suite";
  EXPECT_THAT(LogOf(SetupOutputFolders), HasSubstr("(Missing, could not be created)\n?? Warning: Could not create "));
  EXPECT_EQ(OutputRoot, folder / "suite/output");
  EXPECT_TRUE(FolderExists(InflowFolder));

  SimOutputFolder = folder / "file/results", InstallRoot = folder / "file";
  EXPECT_THAT(LogOf([] { EXPECT_FALSE(SetupOutputFolders()); }), HasSubstr("No output folder could be created"));
}

TEST_F(Output, FilesOfAStep) {
  WriteOutputFiles("Test", "", fsNormal);
  EXPECT_THAT(Files(), ElementsAre("inflow/Inflow_Run_2018-06-21_12.00.00.1D"));

  OutputAtmosphere = OutputSoil = OutputSurface = OutputRadiation = OutputVegetation = OutputBuildings = true;
  ModelYear = 2021;
  EXPECT_EQ(LogOf([] { WriteOutputFiles("Test", " (initialisation)", fsInitialisation); }), "");
  const std::string time = " (initialisation)2021-06-21_12.00.00.QDX";
  for (const std::string name : {"atmosphere/Run_AT_", "soil/Run_SO_", "surface/Run_FX_", "radiation/Run_RD_",
                                 "vegetation/Run_VEG_", "buildings/dynamic/Run_BLDG_"})
    EXPECT_THAT(Files(), Contains(name + time));
}

// A lost folder and a blocked file cost what should have gone there, with a message each.
TEST_F(Output, ObstaclesCostOnlyTheirFiles) {
  OutputSoil = OutputSurface = true;
  fs::remove_all(SoilFolder);
  folder.Write("surface", "a file stands in the way of the folder");
  const std::string log = LogOf([] { WriteOutputFiles("Test", "", fsNormal); });
  EXPECT_EQ(log, "!! Error: Could not write output file " + SurfaceFolder + "/Run_FX_2018-06-21_12.00.00.QDT\n");
  EXPECT_THAT(Files(), Contains("soil/Run_SO_2018-06-21_12.00.00.QDX"));

  OutputFolderPause = {};
  fs::rename(OutputRoot, OutputRoot + " away");  // the drive is lost
  EXPECT_THAT(LogOf([] { WriteOutputFiles("Test", "", fsNormal); }),
              HasSubstr("?? Warning: Could not connect to output folder \"" + OutputRoot + "\" for writing outputs!"));
  ReceptorList = {{"R1", 2, 2}};
  EXPECT_THAT(LogOf([] { WriteReceptorTimeSeries(1); }), HasSubstr("!! Error: Could not write output file"));
  EXPECT_FALSE(fs::exists(OutputRoot));
  fs::rename(OutputRoot + " away", OutputRoot);
}

TEST_F(Output, CountsTheFilesThatItLoses) {
  OutputSurface = true;
  WriteOutputFiles("Test", "", fsNormal);
  EXPECT_THAT(LostFilesReport(), ElementsAre());

  ReceptorList = {{"R1", 2, 2}};
  CreateReceptorFiles();
  fs::remove(ReceptorsFolder + "/R1/ATM Run R1.1DT");
  LogOf([] { WriteReceptorTimeSeries(1), WriteReceptorTimeSeries(2); });  // one series, however many rows
  OutputFolderPause = {};
  fs::rename(OutputRoot, OutputRoot + " away");
  LogOf([] { WriteOutputFiles("Test", "", fsNormal); });
  fs::rename(OutputRoot + " away", OutputRoot);
  EXPECT_THAT(LostFilesReport(),
              ElementsAre("!! Result files that are missing or incomplete: 4", "!!      1: No such file or directory",
                          "!!      1: header of a data file that is lost",
                          "!!      2: skipped, the output folder was not there"));
}

TEST_F(Output, NoticesValuesThatAreNotFinite) {
  OutputSoil = true;
  ReceptorList = {{"inf nan", 2, 2}};
  const auto watch = [](const std::function<void()>& write) {
    NotFiniteResult.clear();
    write();
    return NotFiniteResult;
  };
  const auto writeSet = [] { WriteOutputFiles("Test", "", fsNormal); };
  const auto writeSeries = [] { CreateReceptorFiles(), WriteReceptorTimeSeries(1); };
  EXPECT_EQ(watch(writeSet) + watch(writeSeries), "");
  for (const double value : {std::nan(""), HUGE_VAL}) {
    SoilTemp(2, 2, 3) = value;
    EXPECT_THAT(watch(writeSet), HasSubstr("Temperature"));
    EXPECT_EQ(watch(writeSeries), "a text table");
  }
}

TEST_F(Output, RoomOnTheDisk) {
  struct {
    int nx, ny, nz;
    double freeSpace;
    DiskSpace expected;
  } cases[] = {{100, 100, 34, 5000, DiskSpace::Enough}, {100, 100, 34, 4999, DiskSpace::Low},
               {100, 100, 35, 14999, DiskSpace::Low},   {100, 100, 35, 15000, DiskSpace::Enough},
               {200, 200, 40, 24999, DiskSpace::Low},   {200, 200, 40, 25000, DiskSpace::Enough},
               {10, 10, 10, 51, DiskSpace::Low},        {10, 10, 10, 50, DiskSpace::None}};
  for (const auto& [nx, ny, nz, freeSpace, expected] : cases) {
    NX = nx, NY = ny, NZ = nz;
    EXPECT_EQ(JudgeDiskSpace(freeSpace), expected) << nx << " " << freeSpace;
  }
}

// Everything that a run begins with, and nothing for topics that are off.
TEST_F(Output, StaticFiles) {
  WriteStaticOutputFiles();
  EXPECT_THAT(Files(), ElementsAre());
  OutputSurface = OutputBuildings = OutputVegetation = ReceptorsActive = true;
  ReceptorList = {{"R1", 2, 2}};
  LogOf(WriteStaticOutputFiles);
  EXPECT_THAT(Files(),
              ElementsAre("buildings/Run_SingleWalls.SLDX", "buildings/Run_Walls.SLDX",
                          "buildings/static/Run Building List.DAT", "buildings/static/Run Buildings Statistic.DAT",
                          "buildings/static/Run_BLDG_StaticData.QDT", "buildings/static/Run_BLDG_StaticData.QDX",
                          "receptors/R1/ATM Run R1.1DT", "receptors/R1/FLX Run R1.1DT", "receptors/R1/SOI Run R1.1DT",
                          "surface/Run_Surfaces.SLDX", "vegetation/Run_Plants3D.SLDX",
                          "vegetation/static/Run Vegetation List.DAT"));
}

}  // namespace
}  // namespace quorvel
