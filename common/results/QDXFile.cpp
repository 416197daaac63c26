#include "common/results/QDXFile.h"

#include <algorithm>
#include <limits>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/DateTime.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

// The values of a spacing list, as many as announced; the count becomes what the list holds.
std::vector<float> ReadSpacing(const TDataXStorage& file, std::string_view tag, int& count) {
  std::vector<float> sizes = file.GetTagValueAsFloatCollection(0, tag);
  sizes.resize(std::min<std::size_t>(sizes.size(), std::max(count, 0)));
  count = static_cast<int>(sizes.size());
  return sizes;
}

int TwoDigits(std::string_view text, std::size_t first) {
  return text.size() > first ? ReadInt(text.substr(first, 2)) : 0;
}

std::size_t OpeningBracket(std::string_view text) {
  if (text.ends_with(')') || text.ends_with(']')) {
    const char close = text.back(), open = close == ')' ? '(' : '[';
    int depth = 0;
    for (std::size_t n = text.size(); n-- > 0;) {
      depth += (text[n] == close) - (text[n] == open);
      if (depth == 0) return n;
    }
  }
  return text.find_last_of("([");
}

std::string_view WithoutLastCharacter(std::string_view text) {
  while (!text.empty() && (text.back() & 0xC0) == 0x80) text.remove_suffix(1);
  return text.substr(0, text.empty() ? 0 : text.size() - 1);
}

}  // namespace

void SplitNamesAndUnits(std::vector<std::string>& names, std::vector<std::string>& units) {
  units.assign(names.size(), "");
  for (std::size_t n = 0; n < names.size(); ++n) {
    const std::size_t bracket = OpeningBracket(names[n]);
    if (bracket == std::string::npos) continue;
    units[n] = WithoutLastCharacter(std::string_view(names[n]).substr(bracket + 1));
    names[n].resize(bracket);
  }
}

void TQDXFile::WriteFile(const std::string& filename) const {
  std::vector<std::string> names(nameVars.begin(),
                                 nameVars.begin() + std::min<std::size_t>(numberVars, nameVars.size()));
  for (std::string& name : names) std::replace(name.begin(), name.end(), ',', ';');  // a comma parts the names

  TDataXInfo info;
  info.ContentInfo = "QDX Quorvel Simulation Data Definition";
  info.Version = 101;
  info.Remark = "This file links to the QDT file of the same name";
  TDataXStorage file;
  file.SetDataXFileMetadata(info);
  file.InitXFileWriter(filename);

  file.InitNewElement("datadescription");
  file.AddTagAsInt("data_type", filetype);
  file.AddTagAsInt("data_content", fileContent);
  file.AddTagAsBool("data_zorientation", zZeroAtTop);
  file.AddTagAsInt("data_health_status", SimFileState);
  file.AddTagAsInt("data_spatial_dim", SpatialDimensions);
  file.AddTagAsInt("nr_xdata", GridsI);
  file.AddTagAsInt("nr_ydata", GridsJ);
  file.AddTagAsInt("nr_zdata", GridsK);
  file.AddTagAsFloatCollection("spacing_x", sizedx);
  file.AddTagAsFloatCollection("spacing_y", sizedy);
  file.AddTagAsFloatCollection("spacing_z", sizedz);
  file.FinalizeElement();

  file.InitNewElement("variables");
  file.AddTagAsInt("Data_per_variable", DataPerVariable);
  file.AddTagAsInt("nr_variables", numberVars);
  file.AddTagAsStringCollection("name_variables", names);
  file.FinalizeElement();

  file.InitNewElement("modeldescription");
  file.AddTagAsString("title", Title);
  file.AddTagAsString("simulation_basename", SimBaseID);
  file.AddTagAsString("simulation_date", simdate);
  file.AddTagAsString("simulation_time", simtime);
  file.AddTagAsString("projectname", projectname);
  file.AddTagAsString("locationname", Locationname);
  file.AddTagAsFloat("model_rotation", ModelRotation);
  file.AddTagAsFloat("location_georef_lat", Georef_Lat);
  file.AddTagAsFloat("location_georef_lon", Georef_Lon);
  file.AddTagAsInt("location_georef_xy_utmzone", GeorefXY_UTMZone);
  file.AddTagAsFloat("location_georef_x", Georef_x);
  file.AddTagAsFloat("location_georef_y", Georef_y);
  file.FinalizeElement();

  file.InitNewElement("quorvel_reference");
  file.AddTagAsString("quorvel_version", Modelversion);
  file.AddTagAsString("quorvel_GUID", SimGUID);
  file.FinalizeElement();

  file.InitNewElement("additional_info");
  file.AddTagAsFloat("sunposition", Sunposition);
  file.AddTagAsFloat("windinflow", WindInflow);
  file.FinalizeElement();

  file.FinalizeXDataFile();
}

int TQDXFile::ReadFile(const std::string& filename) {
  TDataXStorage file;
  if (!StartsWithIgnoringCase(file.GetDataXFileMetadata(filename).ContentInfo, "QDX")) return -1;
  DataFilename = ExistingPath(WithExtension(filename, ".QDT"));
  InfoFilename = filename;
  if (file.InitXFileReader(filename) != 1) return -2;

  file.Collectelements("datadescription");
  filetype = static_cast<std::uint8_t>(file.GetTagValueAsInt(0, "data_type", 0));
  fileContent = static_cast<tSimFileContent>(
      std::clamp<int>(file.GetTagValueAsInt(0, "data_content", 0), fcUnknown, fcBoughwayWindSectors));
  zZeroAtTop = file.GetTagValueAsBool(0, "data_zorientation", false);
  SimFileState = static_cast<tSimFileState>(
      std::clamp<int>(file.GetTagValueAsInt(0, "data_health_status", 0), fsNormal, fsPanicDump));
  SpatialDimensions = file.GetTagValueAsInt(0, "data_spatial_dim", 0);
  GridsI = file.GetTagValueAsInt(0, "nr_xdata", 0);
  GridsJ = file.GetTagValueAsInt(0, "nr_ydata", 0);
  GridsK = file.GetTagValueAsInt(0, "nr_zdata", 0);
  sizedx = ReadSpacing(file, "spacing_x", GridsI);
  sizedy = ReadSpacing(file, "spacing_y", GridsJ);
  sizedz = ReadSpacing(file, "spacing_z", GridsK);
  canBuiltTimeSeries = fileContent != fcSolarAccess && fileContent != fcFacadeStatic &&
                       fileContent != fcFacadeSolarAccess && fileContent != fcZadiRuzev;

  file.Collectelements("variables");
  DataPerVariable = file.GetTagValueAsInt(0, "Data_per_variable", 1);
  nameVars = file.GetTagValueAsStringCollection(0, "name_variables", "VAR");
  nameVars.resize(std::min<std::size_t>(nameVars.size(), std::max(file.GetTagValueAsInt(0, "nr_variables", 0), 0)));
  numberVars = static_cast<int>(nameVars.size());
  SplitNamesAndUnits(nameVars, UnitVars);

  file.Collectelements("modeldescription");
  Title = file.GetTagValueAsString(0, "title", "(unknown title)");
  SimBaseID = file.GetTagValueAsString(0, "simulation_basename", "");
  simdate = file.GetTagValueAsString(0, "simulation_date", "UNKNOWN_DATE");
  simtime = file.GetTagValueAsString(0, "simulation_time", "UNKNOWN_TIME");
  projectname = file.GetTagValueAsString(0, "projectname", "UNKNOWN_PROJECT");
  Locationname = file.GetTagValueAsString(0, "locationname", "UNKNOWN_LOCATION");
  ModelRotation = file.GetTagValueAsFloat(0, "model_rotation", 0);
  Georef_Lat = file.GetTagValueAsFloat(0, "location_georef_lat", 0);
  Georef_Lon = file.GetTagValueAsFloat(0, "location_georef_lon", 0);
  GeorefXY_UTMZone = file.GetTagValueAsInt(0, "location_georef_xy_utmzone", -1);
  Georef_x = file.GetTagValueAsFloat(0, "location_georef_x", 0);
  Georef_y = file.GetTagValueAsFloat(0, "location_georef_y", 0);
  TimeInfo.timevalue = TwoDigits(simdate, 3) * 2678400LL + TwoDigits(simdate, 0) * 86400 +
                       TwoDigits(simtime, 0) * 3600 + TwoDigits(simtime, 3) * 60 + TwoDigits(simtime, 6);

  file.Collectelements("quorvel_reference");
  Modelversion = file.GetTagValueAsString(0, "quorvel_version", "UNKNOWN_VERSION");
  SimGUID = file.GetTagValueAsString(0, "quorvel_GUID", "UNKNOWN_SIMGUID");

  file.Collectelements("additional_info");
  Sunposition = file.GetTagValueAsFloat(0, "sunposition", -999);
  WindInflow = file.GetTagValueAsFloat(0, "windinflow", -999);
  fileversion = 0;
  return 0;
}

std::int64_t TQDXFile::GetLayerSize() const { return std::int64_t(GridsI) * GridsJ * GridsK * DataPerVariable; }

std::int64_t TQDXFile::GetVariableStart(int v) const {
  const std::int64_t objectBlock = filetype == 3 ? std::int64_t(GridsI) * GridsJ * GridsK : 0;
  return objectBlock + (v - 1) * GetLayerSize();
}

std::int64_t TQDXFile::CalendarSeconds() const {
  const auto time = ReadDateTime(simdate, simtime);
  return time ? std::chrono::floor<std::chrono::seconds>(*time).time_since_epoch().count()
              : std::numeric_limits<std::int64_t>::min();
}

}  // namespace quorvel
