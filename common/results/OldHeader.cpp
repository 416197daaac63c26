#include <algorithm>

#include "common/results/QDXFile.h"
#include "common/system/DateTime.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

constexpr std::string_view StampPattern = "HH.MM.SS_DD.MM.YYYY.QDI";

// The time stamp at the end of a file name, with the extension; empty when the name is too short.
std::string_view StampOf(std::string_view filename) {
  return filename.size() < StampPattern.size() ? std::string_view()
                                               : filename.substr(filename.size() - StampPattern.size());
}

std::string StampPart(std::string_view stamp, std::size_t first, std::size_t count) {
  return stamp.empty() ? "" : std::string(stamp.substr(first, count));
}

struct ContentMarker {
  std::string_view text;
  tSimFileContent content;
};

// Several may stand in one name: the last of them counts.
constexpr ContentMarker ContentMarkers[] = {{"_AT_", fcAtmosphere},
                                            {"_FX_", fcSurface},
                                            {"_PHFX_", fcSurface},
                                            {"_SO_", fcSoil},
                                            {"_SA_", fcSolarAccess},
                                            {"_POLU_", fcPollutants},
                                            {"_VEG_", fcVegetation},
                                            {"_HUM_", fcHumitor},
                                            {"_BLDG_", fcFacade},
                                            {"_BLDG_StaticData", fcFacadeStatic},
                                            {"_SAFAC_", fcFacadeSolarAccess}};

tSimFileContent ContentOf(std::string_view name) {
  tSimFileContent content = fcUnknown;
  for (const auto& marker : ContentMarkers)
    if (ContainsIgnoringCase(name, marker.text)) content = marker.content;
  return content;
}

tSimFileState StateOf(std::string_view name) {
  if (ContainsIgnoringCase(name, "(initialisation)")) return fsInitialisation;
  if (ContainsIgnoringCase(name, "PANIC")) return fsPanicDump;
  return ContainsIgnoringCase(name, "CHECK") ? fsCheck : fsNormal;
}

// The lines of an old header, one value each. Behind its end all lines are empty.
class HeaderLines {
 public:
  explicit HeaderLines(std::vector<std::string> lines) : lines_(std::move(lines)) {}

  std::string Text() { return next_ < lines_.size() ? lines_[next_++] : ""; }
  float Real() { return ReadFloat(Text()); }
  int Count() { return std::clamp<int>(ReadInt(Text()), 0, MaxListItems); }
  bool Marker(std::string_view marker) { return EqualsIgnoringCase(Text(), marker); }

 private:
  std::vector<std::string> lines_;
  std::size_t next_ = 0;
};

}  // namespace

std::int64_t FileStampToSeconds(std::string_view filename) {
  const std::string_view stamp = StampOf(filename);
  const auto part = [&](std::size_t first) -> std::int64_t { return ReadInt(StampPart(stamp, first, 2)); };
  return part(12) * 2592000 + part(9) * 86400 + part(0) * 3600 + part(3) * 60 + part(6);
}

int TQDXFile::ImportQDIFile(const std::string& filename) {
  if (filename.empty()) return -1;
  DataFilename = ExistingPath(WithExtension(filename, ".QDT"));
  auto lines = ReadTextLines(WithExtension(filename, ".QDI"));
  if (!lines) return -2;
  HeaderLines header(std::move(*lines));
  InfoFilename = filename;

  Title = header.Text();
  filetype = Title.starts_with("F_FAC") ? 3 : Title.starts_with("F_3D+") ? 2 : Title.starts_with("F_2DD") ? 1 : 255;
  fileversion =
      Title.starts_with("F_") ? ReadInt(std::string_view(Title).substr(std::min<std::size_t>(Title.size(), 5))) : 1;
  DataPerVariable = filetype == 3 ? 3 : 1;
  if (filetype != 255) Title = header.Text();

  const std::string name = FileNameOf(filename);
  fileContent = ContentOf(name);
  SimFileState = StateOf(name);
  canBuiltTimeSeries = fileContent >= fcAtmosphere && fileContent <= fcFacade;
  const bool solarAccess = fileContent == fcSolarAccess || fileContent == fcFacadeSolarAccess;
  const std::size_t behindID = fileContent == fcFacadeStatic ? 4 : solarAccess ? 14 : StampPattern.size();
  SimBaseID = name.substr(0, name.size() - std::min(behindID, name.size()));

  const std::string_view stamp = StampOf(name);
  simdate = StampPart(stamp, 9, 10);
  simtime = ReplaceAll(StampPart(stamp, 0, 8), ".", ":");
  if (!ReadDateTime(simdate)) {
    simdate = "23.06.2015";
    simtime = "23:00:00";
  } else if (ContainsIgnoringCase(name, "_SA_") || ContainsIgnoringCase(name, "_SAFAC_")) {
    simtime = "23:00:00";
  }
  TimeInfo.timevalue = FileStampToSeconds(name);

  GridsI = header.Count();
  GridsJ = header.Count();
  GridsK = header.Count();
  numberVars = header.Count();
  nameVars.resize(numberVars);
  for (std::string& variable : nameVars) variable = header.Text();
  SplitNamesAndUnits(nameVars, UnitVars);
  header.Text();
  sizedx.resize(GridsI);
  sizedy.resize(GridsJ);
  sizedz.resize(GridsK);
  for (float& size : sizedx) size = header.Real();
  for (auto size = sizedy.rbegin(); size != sizedy.rend(); ++size) *size = header.Real();  // the last row comes first
  for (float& size : sizedz) size = header.Real();

  Georef_x = Georef_y = 0;
  Locationname.clear();
  projectname = "unknown";
  Modelversion = "3.1";
  SimGUID = "0-not_defined";
  ModelRotation = Sunposition = WindInflow = -999;
  if (header.Marker("%GEOREF")) {
    Georef_x = header.Real();
    Georef_y = header.Real();
  }
  if (header.Marker("%LOCATION")) Locationname = header.Text();
  if (header.Marker("%ROTATION")) ModelRotation = header.Real();
  if (header.Marker("%SUNPOSITION")) Sunposition = header.Real();
  if (header.Marker("%WINDINFLOW")) WindInflow = header.Real();
  return 0;
}

}  // namespace quorvel
