// PENDING: result files and their folders
#include "kernel/output/Output.h"

#include "kernel/output/OutputFolders.h"
#include "kernel/runcontrol/state/RunInfo.h"

namespace quorvel {

std::string OutputRoot, LogFolder, InflowFolder, SoilFolder, SurfaceFolder, AtmosphereFolder, NetCDFFolder,
    NestingFolder, RadiationFolder, ReceptorsFolder, BuildingsFolder, BuildingsStaticFolder, BuildingsDynamicFolder,
    BuildingsBPSFolder, VegetationFolder, VegetationStaticFolder, VegetationDynamicFolder, SolarAccessFolder,
    AgentsFolder, PollutantsFolder, RuzazeduFolder, RuzazeduSurfaceFolder, RuzazeduBuildingsFolder, FrondelFolder,
    ObjectsFolder, BoughwayFolder;

bool SetupOutputFolders() {
  OutputRoot = SimOutputFolder;
  InflowFolder = OutputRoot + "/inflow";
  SolarAccessFolder = OutputRoot + "/solaraccess";
  ReceptorsFolder = OutputRoot + "/receptors";
  return true;
}

void WriteStaticOutputFiles() {}
void WriteOutputFiles(const std::string&, const std::string&, tSimFileState) {}
void WriteAtmosphereQDX(const std::string&, const std::string&, tSimFileState) {}
void WriteReceptorTimeSeries(float) {}
void WriteBuildingTimeSeries(const std::string&, const std::string&) {}
void WritePlantTimeSeries(const std::string&, const std::string&) {}
void WriteRuzazeduMaterialProfile() {}
void WriteZadiRuzevQDX(const tZadiRuzevColumnHires&, int, const std::string&, tSimFileState) {}
void FillQDXModelDescription(TQDXFile&) {}

}  // namespace quorvel
