#include "kernel/output/netcdf/NetCDFOutput.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <optional>
#include <utility>

#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/workspace/Location.h"
#include "common/workspace/Workspace.h"
#include "kernel/model/Clock.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/ResultFile.h"
#include "kernel/output/netcdf/Catalogue.h"
#include "kernel/output/netcdf/Coordinates.h"
#include "kernel/setup/area/AreaInput.h"
#include "kernel/surfaces/plants/PlantModel.h"

namespace quorvel {

namespace {

constexpr int Global = NetCDFFile::Global;
constexpr float LargestInteger = 2147483520.f;  // the next float no longer fits into 32 bits

enum class Times { One, All };

int LevelCount(tLevels levels) { return levels == tLevels::Surface ? 1 : levels == tLevels::Soil ? SoilLayers : NZ; }

std::string TimeUnits() {
  const auto zoneHours = static_cast<long long>(RoundToWhole(RoundToWhole(ModelLocation.timezoneLongitude) / 15));
  return "Hours since " + ModelDateISOStr() + " " + ModelClockStr() + " " + IntText(zoneHours);
}

// The writer of one file. It knows the IDs of the variables and what the records so far have said of sun and wind.
class tNetCDFOutput {
 public:
  tNetCDFOutput(std::string path, Times times) : fOutputpath(std::move(path)), fTimes(times) {}
  const std::string& Path() const { return fOutputpath; }

  void CreateWithFirstRecord(const std::string& simulationTitle);
  void AppendRecord(tSimFileState state);

 private:
  void Define(NetCDFFile& file, const std::string& simulationTitle);
  void setGlobalAttributes(NetCDFFile& file, const std::string& simulationTitle);
  void setTimeDependentAttributes(NetCDFFile& file);
  void DefineVariable(NetCDFFile& file, tOutputVariable& entry, const tSpaceDimensions& space, int time) const;
  NetCDFBlock RecordBlock(tLevels levels) const;
  void PutTime(NetCDFFile& file) const;
  void FinishRecord(NetCDFFile& file);

  const std::string fOutputpath;
  const Times fTimes;
  const DateTime fSimulationStartDT = ModelDateTime;
  tCatalogue fFullOutputVarList = setupFullOutputVarList();
  int fTimeID = -1;
  std::size_t NetCDFTimeIndex = 0;       // complete records in the file
  std::optional<DateTime> fRegularTime;  // of the last record, when a regular output appended it
  std::vector<float> fSunPosAttAr, fWindInflowAttAr;
};

// --- Defining --------------------------------------------------------------------------------------------------------

void tNetCDFOutput::Define(NetCDFFile& file, const std::string& simulationTitle) {
  const int time = fTimes == Times::All ? file.DefineDimension("Time", NetCDFFile::Unlimited) : -1;
  const tSpaceDimensions space = DefineSpaceDimensions(file);
  setGlobalAttributes(file, simulationTitle);
  if (fTimes == Times::All) {
    setTimeDependentAttributes(file);
    fTimeID = DefineAxis(file, {"Time", "Time", "", TimeUnits(), "T"}, time);
  }
  defineDimVars(file, space);
  for (tOutputVariable& entry : fFullOutputVarList) DefineVariable(file, entry, space, time);
  file.EndDefinitions();
}

void tNetCDFOutput::setGlobalAttributes(NetCDFFile& file, const std::string& simulationTitle) {
  const auto putUnlessEmpty = [&file](const char* name, std::string_view text) {
    if (!text.empty()) file.PutText(Global, name, text);
  };
  putUnlessEmpty("Title", ProductBanner);
  putUnlessEmpty("SimulationTitle", simulationTitle);
  putUnlessEmpty("SimulationDate", ModelDateStr());
  putUnlessEmpty("SimulationTime", ModelTimeStr());
  file.PutDoubles(Global, "SizeDX", std::span(DX).subspan(1, NX));
  file.PutDoubles(Global, "SizeDY", std::span(DY).subspan(1, NY));
  file.PutDoubles(Global, "SizeDZ", std::span(DZ).subspan(1, NZ));
  file.PutFloat(Global, "ModelRotation", float(ModelRotation));
  file.PutFloat(Global, "GeorefX", GeorefLowerLeft[0]);
  file.PutFloat(Global, "GeorefY", GeorefLowerLeft[1]);
  file.PutInt(Global, "UTMZone", UTMZoneOfSite());
  file.PutFloat(Global, "LocationLatitude", float(ModelLocation.latitude));
  file.PutFloat(Global, "LocationLongitude", float(ModelLocation.longitude));
  if (fTimes == Times::One) setTimeDependentAttributes(file);
  putUnlessEmpty("LocationName", ModelLocation.Name);
  putUnlessEmpty("SimGUID", RunID);
  putUnlessEmpty("ProjectName", CurrentProject ? CurrentProject->Name() : "");
}

void tNetCDFOutput::setTimeDependentAttributes(NetCDFFile& file) {
  fSunPosAttAr.resize(NetCDFTimeIndex + 1);
  fWindInflowAttAr.resize(NetCDFTimeIndex + 1);
  fSunPosAttAr.back() = float(CalcSunPosition(ModelDateTime).azimuth);  // there may have been no radiation update yet
  fWindInflowAttAr.back() = float(InflowDirectionOnGrid());
  file.PutFloats(Global, "SunPositionAzimuth", fSunPosAttAr);
  file.PutFloats(Global, "WindInflow", fWindInflowAttAr);
}

// A chunk is one step along the first dimension: a record, or in a file of one time a level or a row.
void tNetCDFOutput::DefineVariable(NetCDFFile& file, tOutputVariable& entry, const tSpaceDimensions& space,
                                   int time) const {
  std::vector<int> dimensions;
  if (fTimes == Times::All) dimensions.push_back(time);
  if (entry.levels != tLevels::Surface) dimensions.push_back(entry.levels == tLevels::Soil ? space.soil : space.k);
  dimensions.insert(dimensions.end(), {space.j, space.i});
  std::vector<std::size_t> chunks = RecordBlock(entry.levels).count;
  chunks.front() = 1;
  entry.variable.Define(file, dimensions, chunks);
  file.PutText(entry.variable.fID, "grid_mapping", GridMappingName);
}

// --- Writing ---------------------------------------------------------------------------------------------------------

NetCDFBlock tNetCDFOutput::RecordBlock(tLevels levels) const {
  NetCDFBlock block;
  const auto add = [&block](std::size_t start, int count) {
    block.start.push_back(start), block.count.push_back(count);
  };
  if (fTimes == Times::All) add(NetCDFTimeIndex, 1);
  if (levels != tLevels::Surface) add(0, LevelCount(levels));
  add(0, NY);
  add(0, NX);
  return block;
}

// Readers of these files expect every record but the first to be a second short.
void tNetCDFOutput::PutTime(NetCDFFile& file) const {
  using namespace std::chrono;
  const DateTime time = ModelDateTime - seconds(NetCDFTimeIndex > 0 ? 1 : 0);
  const auto value = float(duration<double, hours::period>(abs(time - fSimulationStartDT)).count());
  file.Write(fTimeID, {{NetCDFTimeIndex}, {1}}, std::span(&value, 1));
}

void tNetCDFOutput::FinishRecord(NetCDFFile& file) {
  PrepareAtmosphereQuantities();
  CalcPlantWindLoad();
  if (fTimes == Times::All) PutTime(file);
  std::vector<float> values;
  for (const auto& [variable, quantity, levels] : fFullOutputVarList) {
    CollectValues(quantity, {0, LevelCount(levels)}, values);
    if (variable.fNC_Type == NetCDFType::Int)
      for (float& value : values) value = std::min(value, LargestInteger);
    file.DropChunkCache(variable.fID);
    file.Write(variable.fID, RecordBlock(levels), values);
  }
  file.Close();
  ++NetCDFTimeIndex;
}

// The file gets its name when it is complete.
void tNetCDFOutput::CreateWithFirstRecord(const std::string& simulationTitle) {
  RequireWritable(fOutputpath);
  if (FileExists(fOutputpath) && !IsRegularFile(fOutputpath))
    throw std::runtime_error("a device or a pipe has its name");  // to which no file like this can be written
  const std::string unfinished = fOutputpath + ".part";
  try {
    NetCDFFile file(unfinished, NetCDFFile::Create);
    Define(file, simulationTitle);
    putDimVarDataWithoutTime(file);
    FinishRecord(file);
    std::filesystem::rename(unfinished, fOutputpath);
  } catch (...) {
    std::error_code ignored;
    std::filesystem::resize_file(unfinished, 0, ignored);  // the library may still hold it open, and its space
    std::filesystem::remove(unfinished, ignored);
    throw;
  }
}

void tNetCDFOutput::AppendRecord(tSimFileState state) {
  NetCDFFile file(fOutputpath, NetCDFFile::Update);
  if (state == fsNormal && fRegularTime == ModelDateTime) --NetCDFTimeIndex;
  fRegularTime.reset();
  setTimeDependentAttributes(file);
  file.EndDefinitions();
  FinishRecord(file);
  if (state == fsNormal) fRegularTime = ModelDateTime;
}

std::optional<tNetCDFOutput> NetCDFWriter;  // of the file of all times, once that exists

}  // namespace

void WriteNetCDFAllData(const std::string& name, const std::string& simulationTitle) {
  WriteNetCDFResult(name + ".nc", [&](const std::string& path) {
    tNetCDFOutput(path, Times::One).CreateWithFirstRecord(simulationTitle);
  });
}

void WriteNetCDFAllDataInOneFile(const std::string& name, const std::string& simulationTitle, tSimFileState state) {
  if (NetCDFWriter)
    return WriteNetCDFResult(FileNameOf(NetCDFWriter->Path()),
                             [state](const std::string&) { NetCDFWriter->AppendRecord(state); });
  WriteNetCDFResult(name + ".nc", [&](const std::string& path) {
    tNetCDFOutput writer(path, Times::All);
    writer.CreateWithFirstRecord(simulationTitle);
    NetCDFWriter.emplace(std::move(writer));
  });
}

void ReleaseNetCDFWriter() { NetCDFWriter.reset(); }

}  // namespace quorvel
