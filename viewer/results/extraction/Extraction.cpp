#include "viewer/results/extraction/Extraction.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/text/Strings.h"
#include "viewer/results/extraction/CopyToMap.h"
#include "viewer/results/extraction/MapTitleWords.h"
#include "viewer/results/files/ExtractProgress.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

bool HoldsVariable(const TQuorvelDatafile& file, int v, const std::string& set) {
  if (v <= file.associatedQDXFile.numberVars) return true;
  User().Tell(Severity::Error, "Error: The requested variable is not available in File Set " + set);
  return false;
}

bool ReadVariable(TQuorvelDatafile& file, int v, const TExtractOptions& options) {
  file.optConvertTempToC = options.ConvertToC;
  file.optConvertTempToF = options.ConvertToF;
  ShowExtractStatus("Getting data...");
  const bool read = file.GetDataValues(v);
  ShowExtractStatus("");
  return read;
}

void CopySpacing(const TQDXFile& header, int code, const TExtractOptions& options) {
  if (code <= lcSymbol)
    Copy2DSpacing2Map(header, options.ExtractType, GlobalMap->Maplayout);
  else
    Copy3DSpacing2Map(header, GlobalMap->Maplayout, GlobalMap->Maplayout3D);
}

// The words that both names begin with: "Flow" of "Flow u" and "Flow v". The second name when there are none.
std::string SharedName(const std::string& first, const std::string& second) {
  const std::size_t same = std::ranges::mismatch(first, second).in1 - first.begin();
  const std::size_t end = first.substr(0, same).rfind(' ');
  return end == std::string::npos ? second : first.substr(0, end);
}

bool IsFromMapFile(int code) {
  const auto time = ExtractConnection.LayerTimes.find(code);
  return time == ExtractConnection.LayerTimes.end() || time->second.empty();
}

// Typed texts of a map file may tell of this variable, too, unless they name another one or its unit.
bool TellsOfAnother(const TBaseLayerLegend& legend, const TQDXFile& header, std::string_view name,
                    std::string_view unit) {
  const std::string &title = legend.Title, &typedUnit = legend.nameDataUnit;
  const bool isScale = &legend == &GlobalMap->Symbollayer.legend && typedUnit == "%";  // whatever they show
  return (!EqualsIgnoringCase(Trim(title), Trim(name)) && !VariablesInTitle(header, title).empty()) ||
         (Trim(typedUnit) != Trim(unit) && !Trim(typedUnit).empty() && !isScale &&
          std::ranges::find(header.UnitVars, typedUnit) != header.UnitVars.end());
}

// Before the layer is filled, for its legend knows what marks an empty cell. Isolines, symbols and iso-surfaces keep
// the texts that the user types until they get another variable, and are named only where he has typed no title.
void NameLegend(const TQDXFile& header, int code, const TExtractOptions& options, const std::string& title,
                const std::string& unit) {
  TBaseLayerLegend* legend = GlobalMap->LegendOf(code == lcSpecial3D ? lcSpecial : code);  // a scene has no own one
  if (!legend) return;
  const bool named = code == lcData3D || code == lcFacade || (options.useVarnames && code <= lcVectorY);
  if (!named && IsFromMapFile(code) && !TellsOfAnother(*legend, header, title, unit)) legend->Variable.clear();
  if (code != lcVectorY) legend->BeginVariable(title, unit);
  if (!named && options.useVarnames) legend->NameUntitled(title);
  if (!named) return;
  legend->Title = code == lcVectorY ? SharedName(legend->Title, title) : title;  // x has been named just before
  if (code != lcSpecial) legend->nameDataUnit = unit;
}

// A cut is cleared first, for a bird's-eye view doesn't write its empty cells.
void ReplaceLayer(const TQuorvelDatafile& file, int code, const TExtractOptions& options) {
  if (options.ExtractType != etVolume) GlobalMap->ClearData(code);
  CopyData2Map(file, options, code, *GlobalMap);
}

void KeepInput(const TQuorvelDatafile& file, int code, tHelperData& helper, const TExtractOptions& options) {
  ReplaceLayer(file, code, options);
  helper.Name = file.associatedQDXFile.DataFilename;
  helper.VarName = file.Dataselection.VarName;
}

bool IsVectorComponent(int code) {
  return code == lcVectorX || code == lcVectorY || (code >= lcParticleX && code <= lcParticleZ);
}

float Difference(float observation, float reference, int code, const TExtractOptions& options) {
  const int missing = (observation == MissingValue) + (reference == MissingValue);
  if (missing == 2) return code == lcFacade ? MissingValue : 0;
  if (missing == 1) return IsVectorComponent(code) ? 0 : MissingValue;
  if (!options.Compare_percent) return static_cast<float>(double(observation) - reference);
  const float limit = options.Compare_percentLimit == 0 ? 1e-5f : options.Compare_percentLimit;
  if (reference == 0 || std::abs(reference) < limit) return 0;
  return static_cast<float>((double(observation) / reference - 1) * 100);
}

// Of what both files have read, with the name and unit that legends get.
TDataSelection DifferenceOf(const TQuorvelDatafile& a, const TQuorvelDatafile& b, int code,
                            const TExtractOptions& options) {
  const std::vector<float>& observed = (options.Compare_inverted ? b : a).Dataselection.Data;
  const std::vector<float>& expected = (options.Compare_inverted ? a : b).Dataselection.Data;
  TDataSelection result = a.Dataselection;
  for (std::size_t n = 0; n < result.Data.size(); ++n)
    result.Data[n] = Difference(observed[n], expected[n], code, options);
  const bool percent = options.Compare_percent;
  result.VarName = MapTitleWord(percent ? twRelative : twAbsolute, GlobalMap->Maplayout.language) + result.VarName;
  result.VarUnit = percent ? "%" : result.VarUnit == "°C" ? "K" : result.VarUnit;
  return result;
}

}  // namespace

std::vector<int> VariablesNamed(const TQDXFile& header, std::string_view name, const std::string* unit) {
  std::vector<int> found;
  for (int v = 1; v <= header.numberVars; ++v)
    if (Trim(header.nameVars[v - 1]) == Trim(name) && (!unit || header.UnitVars[v - 1] == *unit)) found.push_back(v);
  return found;
}

std::vector<int> VariablesInTitle(const TQDXFile& header, std::string_view title) {
  const std::string_view name = NameInTitle(title);
  std::vector<int> found = VariablesNamed(header, name);
  for (int v = 1; v <= header.numberVars && found.empty(); ++v)  // typed by hand
    if (EqualsIgnoringCase(Trim(header.nameVars[v - 1]), Trim(name)))
      found = VariablesNamed(header, header.nameVars[v - 1]);
  return found;
}

int SameVariable(const TQDXFile& header, int v, const TQDXFile& other) {
  if (v < 1 || v > header.numberVars) return v;
  const std::string &name = header.nameVars[v - 1], &unit = header.UnitVars[v - 1];
  if (const std::vector<int> same = VariablesNamed(other, name, &unit); !same.empty()) {
    const std::vector<int> here = VariablesNamed(header, name, &unit);
    return same[std::min<std::size_t>(std::ranges::find(here, v) - here.begin(), same.size() - 1)];
  }
  const std::vector<int> there = VariablesNamed(other, name);
  if (there.size() == 1 && VariablesNamed(header, name).size() == 1) return there.front();
  const bool renamed = there.empty() && v <= other.numberVars && other.UnitVars[v - 1] == unit &&
                       VariablesNamed(header, other.nameVars[v - 1]).empty();
  return renamed ? v : other.numberVars + 1;
}

const TDataSelection* ReadAsShown(TQuorvelDatafile& a, TQuorvelDatafile& b, int v, int code,
                                  const TExtractOptions& options) {
  const int inB = SameVariable(a.associatedQDXFile, v, b.associatedQDXFile);
  const bool needsA = options.CompareMode || !options.SourceIsFileB, needsB = options.CompareMode || !needsA;
  if ((needsA && !ReadVariable(a, v, options)) || (needsB && !ReadVariable(b, inB, options))) return nullptr;
  if (options.CompareMode) a.Dataselection = DifferenceOf(a, b, code, options);
  return &(needsA ? a : b).Dataselection;
}

Extracted ExtractVariable2Layer(TQuorvelDatafile& file, int v, int code, const TExtractOptions& options) {
  if (v < 1) return Extracted::Nothing;
  if (!HoldsVariable(file, v, options.SourceIsFileB ? "B" : "A")) return Extracted::Failed;
  CopySpacing(file.associatedQDXFile, code, options);
  if (!ReadVariable(file, v, options)) {
    GlobalMap->ClearData(code);
    if (code == lcFacade) GlobalMap->FacadeLayer3D.ClearLayer(GlobalMap->FacadeLayer3D.Legend.NoDataID);
    return Extracted::Failed;
  }
  NameLegend(file.associatedQDXFile, code, options, file.Dataselection.VarName, file.Dataselection.VarUnit);
  ReplaceLayer(file, code, options);
  if (code == lcData)  // it no longer comes from a comparison
    GlobalMap->Datalayer.HelperData1.Name = GlobalMap->Datalayer.HelperData2.Name = "";
  return Extracted::Done;
}

Extracted CompareFileSets(TQuorvelDatafile& a, TQuorvelDatafile& b, int v, int code, const TExtractOptions& options) {
  if (v < 1) return Extracted::Nothing;
  const int inB = SameVariable(a.associatedQDXFile, v, b.associatedQDXFile);
  if (!HoldsVariable(a, v, "A") || !HoldsVariable(b, inB, "B")) return Extracted::Failed;
  if (!ReadVariable(a, v, options) || !ReadVariable(b, inB, options)) return Extracted::Failed;
  CopySpacing(a.associatedQDXFile, code, options);
  TDataSelection difference = DifferenceOf(a, b, code, options);
  NameLegend(a.associatedQDXFile, code, options, difference.VarName, difference.VarUnit);
  const TQuorvelDatafile& observation = options.Compare_inverted ? b : a;
  const TQuorvelDatafile& reference = options.Compare_inverted ? a : b;
  if (code == lcData) {
    KeepInput(reference, lcHelper1, GlobalMap->Datalayer.HelperData1, options);
    KeepInput(observation, lcHelper2, GlobalMap->Datalayer.HelperData2, options);
  }

  a.Dataselection = std::move(difference);
  ReplaceLayer(a, code, options);
  return Extracted::Done;
}

Extracted ReadSpecial3DFromDatafile(TQuorvelDatafile& file) {
  if (!file.GetFacadeObjects()) return Extracted::Failed;
  CopyVolume(file.ObjectData, lcSpecial3D, *GlobalMap);
  Copy3DSpacing2Map(file.associatedQDXFile, GlobalMap->Maplayout, GlobalMap->Maplayout3D);
  return Extracted::Done;
}

}  // namespace quorvel
