#include "kernel/output/OutputFolders.h"

#include <vector>

#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/workspace/Workspace.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/netcdf/NetCDFFile.h"
#include "kernel/output/series/ReceptorFiles.h"

namespace quorvel {

std::string OutputRoot, LogFolder, InflowFolder, SoilFolder, SurfaceFolder, AtmosphereFolder, NetCDFFolder,
    NestingFolder, RadiationFolder, ReceptorsFolder, BuildingsFolder, BuildingsStaticFolder, BuildingsDynamicFolder,
    BuildingsBPSFolder, VegetationFolder, VegetationStaticFolder, VegetationDynamicFolder, SolarAccessFolder,
    AgentsFolder, PollutantsFolder, RuzazeduFolder, RuzazeduSurfaceFolder, RuzazeduBuildingsFolder, FrondelFolder,
    ObjectsFolder, BoughwayFolder;

namespace {

struct tTopicFolder {
  std::string& path;
  const char* name;  // below the root
  bool wanted;
};

std::vector<tTopicFolder> TopicFolders() {
  return {{LogFolder, "log", true},
          {InflowFolder, "inflow", true},
          {SoilFolder, "soil", OutputSoil},
          {SurfaceFolder, "surface", OutputSurface},
          {AtmosphereFolder, "atmosphere", OutputAtmosphere},
          {NetCDFFolder, "NetCDF", OutputNetCDF},
          {NestingFolder, "nesting", OutputNesting},
          {RadiationFolder, "radiation", OutputRadiation},
          {ReceptorsFolder, "receptors", true},
          {BuildingsFolder, "buildings", true},
          {BuildingsStaticFolder, "buildings/static", OutputBuildings},
          {BuildingsDynamicFolder, "buildings/dynamic", OutputBuildings},
          {BuildingsBPSFolder, "buildings/BPS", OutputBPS},
          {VegetationFolder, "vegetation", OutputVegetation},
          {VegetationStaticFolder, "vegetation/static", OutputVegetation},
          {VegetationDynamicFolder, "vegetation/dynamic", OutputVegetation},
          {SolarAccessFolder, "solaraccess", OutputSolarAccess},
          {AgentsFolder, "Agents", OutputAgents},
          {PollutantsFolder, "pollutants", SourcesActive},
          {RuzazeduFolder, "ruzazedu", RuzazeduActive},
          {RuzazeduSurfaceFolder, "ruzazedu/surface", RuzazeduActive},
          {RuzazeduBuildingsFolder, "ruzazedu/buildings", RuzazeduActive},
          {FrondelFolder, "Frondel", OutputFrondel},
          {ObjectsFolder, "QUORObjects", OutputObjects},
          {BoughwayFolder, "Boughway", BoughwayActive}};
}

void CheckFolder(const std::string& path) {
  const std::string start = "  ... Checking:" + path + " | ";
  if (FolderExists(path))
    PostLogLine(start + "(OK)", fStSmall);
  else if (CreateFolder(path))
    PostLogLine(start + "(Missing, Folder Created)", fStSmall);
  else
    PostLogLine(start + "(Missing, could not be created)", fStError);
}

// A relative folder lies in that of the project. False when neither it nor the one in the installation can be made: a
// run of days would leave nothing.
bool SetRoot() {
  PostLogLine(":: Root output folder requested by simulation: " + SimOutputFolder, fSt);
  SimOutputFolder = ExistingPath(PathInFolder(CurrentProject ? CurrentProject->AbsolutePath() : "", SimOutputFolder));
  CheckFolder(SimOutputFolder);
  if (!FolderExists(SimOutputFolder)) {
    const std::string instead = InstallRoot + "/output";
    PostLogLine("?? Warning: Could not create folder \"" + SimOutputFolder + "\" for output !\nI will use folder " +
                    instead + " instead!",
                fStError);
    SimOutputFolder = instead;
    CheckFolder(SimOutputFolder);
  }
  OutputRoot = SimOutputFolder;
  return FolderExists(OutputRoot);
}

bool CheckNetCDF() {
  ShowHeader3("NetCDF output: DLL check...");
  const bool complete = NetCDFMissingRuntimeDLLs().empty();
  if (!complete)
    PostLogLine(
        "Error in Writing NetCDF outputs: Unable to load DLL(s). Please install the Unidata Windows NetCDF package to "
        "run the simulation with enabled output setting of writing NetCDF files. Otherwise disable NetCDF output "
        "writing in the VOZO Output settings.",
        fStError);
  ShowHeader3("");
  return complete;
}

}  // namespace

bool SetupOutputFolders() {
  PostLogLine("*");
  PostLogLine("Checking/Setting up folder structure...");
  if (!SetRoot()) {
    PostLogLine("!! Error: No output folder could be created. The simulation will not start.", fStError);
    return false;
  }
  bool ready = true;
  for (const auto& [path, name, wanted] : TopicFolders()) {
    path = OutputRoot + "/" + name;
    if (wanted) CheckFolder(path);
    if (&path == &NetCDFFolder && wanted) ready = CheckNetCDF();
    if (&path == &ReceptorsFolder)
      for (const tReceptor& receptor : ReceptorList) CheckFolder(ReceptorFolder(receptor));
  }
  return ready;
}

}  // namespace quorvel
