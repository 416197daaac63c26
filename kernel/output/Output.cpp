#include "kernel/output/Output.h"

#include <filesystem>
#include <system_error>
#include <thread>

#include "common/system/Paths.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"
#include "kernel/output/netcdf/NetCDFOutput.h"
#include "kernel/output/pairs/RuzazeduFiles.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/output/pairs/ViewFiles.h"
#include "kernel/output/partners/AgentFile.h"
#include "kernel/output/partners/BuildingExport.h"
#include "kernel/output/partners/FrondelFiles.h"
#include "kernel/output/series/BuildingFiles.h"
#include "kernel/output/series/InflowProfile.h"
#include "kernel/output/series/ObjectFiles.h"
#include "kernel/output/series/PlantFiles.h"
#include "kernel/output/series/ReceptorFiles.h"

namespace quorvel {

std::chrono::milliseconds OutputFolderPause{1000};

namespace {

void WriteStaticBuildingFiles() {
  ShowHeader3("Building Files: Static Data...");
  WriteBuildingStaticQDX(OutputBaseName + "_BLDG_StaticData", "Static building data " + SimName, fsNormal);
  ShowHeader3("Building Files: Info Data...");
  WriteBuildingList(OutputBaseName);
  WriteBuildingStatistics(OutputBaseName);
  ShowHeader3("Building Files: Dynamic Data...");
  WriteBuildingFileHeaders(OutputBaseName);
}

void WriteStaticVegetationFiles() {
  ShowHeader3("Vegetation Files: Static Data...");
  WriteVegetationList(OutputBaseName);
  ShowHeader3("Vegetation Files: Dynamic Data...");
  WritePlantFileHeaders(OutputBaseName);
}

void WriteLegends() {
  const auto write = [](const std::string& folder, const std::string& name, const auto& database) {
    WriteResultFile(folder, OutputBaseName + name, [&](const std::string& path) { database.WriteDB2SLDFile(path); });
  };
  ShowHeader3(".SLDX Definition files");
  if (OutputSurface) write(SurfaceFolder, "_Surfaces.SLDX", ProfileDB);
  if (OutputBuildings) write(BuildingsFolder, "_Walls.SLDX", WallDB);
  if (OutputBuildings) write(BuildingsFolder, "_SingleWalls.SLDX", SingleWallDB);
}

bool FindOutputFolder() {
  constexpr int attempts = 60;
  for (int n = 1; n <= attempts; ++n) {
    if (FolderExists(OutputRoot)) return true;
    std::this_thread::sleep_for(OutputFolderPause);
  }
  PostLogLine("?? Warning: Could not connect to output folder \"" + OutputRoot +
                  "\" for writing outputs!\nOutputs will be skipped to continue the simulation. Please make sure the "
                  "output folder " +
                  OutputRoot + " is reconnected",
              fStError);
  return false;
}

bool FindDiskSpace() {
  constexpr double megabyte = 1048576;
  std::error_code error;
  const auto space = std::filesystem::space(OutputRoot, error);
  if (error) return true;  // unknown
  const std::string drive = "on drive \"" + OutputRoot + "\" for outputs!\n";
  switch (JudgeDiskSpace(space.available / megabyte)) {
    case DiskSpace::Enough:
      return true;
    case DiskSpace::Low:
      PostLogLine("?? Warning: Low disk space " + drive +
                      "Simulation will continue for now, please make sure the drive will have enough space for the "
                      "following outputs",
                  fStWarning);
      return true;
    case DiskSpace::None:
      PostLogLine("?? Warning: No enough disk space " + drive +
                      "Outputs will be skipped to continue the simulation. Please make sure the drive will have enough "
                      "space for the following outputs",
                  fStError);
  }
  return false;
}

// Empty when a result set can be written.
std::string ReasonToSkip() {
  if (!FindOutputFolder()) return "skipped, the output folder was not there";
  return FindDiskSpace() ? "" : "skipped, not enough disk space";
}

void WriteNetCDF(const std::string& marker, const std::string& time, tSimFileState state) {
  if (NetCDFAllInOneFile)
    WriteNetCDFAllDataInOneFile(OutputBaseName + "_" + time, SimName, state);
  else
    WriteNetCDFAllData(OutputBaseName + "_" + marker + time, SimName);
}

}  // namespace

DiskSpace JudgeDiskSpace(double freeSpace) {
  const double cells = double(NX) * NY * NZ;
  const double comfortable = cells >= 1600000 ? 25000 : cells >= 350000 ? 15000 : 5000;
  return freeSpace <= 50 ? DiskSpace::None : freeSpace < comfortable ? DiskSpace::Low : DiskSpace::Enough;
}

void WriteStaticOutputFiles() {
  ShowHeader3("Receptor Files...");
  if (ReceptorsActive) CreateReceptorFiles();
  if (OutputBuildings) WriteStaticBuildingFiles();
  if (OutputVegetation) WriteStaticVegetationFiles();
  if (OutputFrondel) {
    ShowHeader3("Frondel Files");
    WriteFrondelFiles(OutputBaseName);
  }
  ShowHeader3("QUORObjects...");
  if (OutputObjects) InitStatusFiles(OutputBaseName);
  WriteLegends();
}

void WriteOutputFiles(const std::string& title, const std::string& marker, tSimFileState state) {
  const SkippingFiles skipping(ReasonToSkip());
  const std::string time = ModelDateISOStr() + "_" + ModelTimeStr();
  const auto nameOf = [&](const std::string& tag) { return OutputBaseName + tag + marker + time; };

  if (OutputAtmosphere) WriteAtmosphereQDX(nameOf("_AT_"), title, state);
  if (OutputSoil) WriteSoilQDX(nameOf("_SO_"), title, state);
  if (OutputSurface) WriteSurfaceQDX(nameOf("_FX_"), title, state);
  if (OutputRadiation) WriteRadiationQDX(nameOf("_RD_"), title, state);
  if (OutputVegetation) WriteVegetationQDX(nameOf("_VEG_"), title, state);
  if (OutputBuildings) WriteBuildingQDX(nameOf("_BLDG_"), title, state);
  if (OutputFrondel) WriteFrondelData(nameOf("_FD_"), title, state);
  if (OutputNesting) WriteNestingQDX(nameOf("_NST_"), title, state);
  if (OutputAgents) WriteStrolvanData(nameOf("_"));
  if (SourcesActive) WritePollutantQDX(nameOf("_POLU_"), title, state);
  if (RuzazeduActive) WriteRuzazeduData(nameOf("_PH_"), state);
  if (OutputNetCDF && state != fsCheck) WriteNetCDF(marker, time, state);
  WriteInflowProfile(time);
  if (OutputBPS && state != fsCheck)
    ExportBuildingCSV();  // its row of air at 0 K would stay in the tables of later runs
  if (IVSResolution.IVSOn()) WriteIVSReceptorFiles(nameOf("_IVS_"), title, state);
}

void WriteReceptorTimeSeries(float minutes) {
  WriteAtmosphereReceptors(minutes);
  WriteSoilReceptors(minutes);
  WriteSurfaceReceptors(minutes);
}

}  // namespace quorvel
