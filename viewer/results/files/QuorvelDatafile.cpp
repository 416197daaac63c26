#include "viewer/results/files/QuorvelDatafile.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "viewer/results/files/ExtractProgress.h"
#include "viewer/results/files/RecordFile.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

constexpr float TerrainCode = 2;
constexpr int NestingVolumes = 26;  // the further variables of a nesting result hold one layer each

// A stretch of the data file that holds a value, or three, for each cell.
struct Block {
  std::int64_t start;
  int layers;
  int perCell;
  bool topFirst = false;
};

bool HoldsOneValuePerColumn(const TQDXFile& header, int v) {
  return header.fileContent == fcNestingData && v > NestingVolumes;
}

Block BlockOf(const TQDXFile& header, int v) {
  // Whatever its header says, this one holds the object codes and then lists that are no grid.
  if (header.fileContent == fcBoughwayGridding) return {0, header.GridsK, 1};
  if (!HoldsOneValuePerColumn(header, v))
    return {header.GetVariableStart(v), header.GridsK, header.DataPerVariable, header.zZeroAtTop};
  const std::int64_t layer = std::int64_t(header.GridsI) * header.GridsJ * header.DataPerVariable;
  return {header.GetVariableStart(NestingVolumes + 1) + (v - NestingVolumes - 1) * layer, 1, header.DataPerVariable};
}

// The records up to the end of a variable.
std::int64_t EndOf(const TQDXFile& header, int v) {
  const Block block = BlockOf(header, v);
  return block.start + std::int64_t(header.GridsI) * header.GridsJ * block.perCell * block.layers;
}

// Then it belongs to another grid, and would give wrong values instead of none. What an old version wrote behind its
// variables isn't known, nor how long the lists of a gridding are.
bool IsLargerThanDescribed(const TQDXFile& header, const RecordFile& file) {
  const bool isDescribed = header.fileContent < fcBoughwayGridding && HasExtension(header.InfoFilename, ".QDX");
  return isDescribed && file.Holds(EndOf(header, std::max(header.numberVars, 1)) + 1);
}

// When header and data file were written.
std::array<std::filesystem::file_time_type, 2> WritingTimes(const TQDXFile& header) {
  std::error_code missing;
  return {std::filesystem::last_write_time(ExistingPath(header.InfoFilename), missing),
          std::filesystem::last_write_time(ExistingPath(header.DataFilename), missing)};
}

// Levels that the block doesn't hold are missing. A file that is too short costs no memory.
bool ReadBlock(const TQDXFile& header, const Block& block, const std::string& progress, TDataSelection& into) {
  RecordFile file(header.DataFilename);
  const std::size_t layerSize = std::size_t(header.GridsI) * header.GridsJ * block.perCell;
  if (!file.Holds(block.start + layerSize * block.layers)) return false;

  into.SizeI = header.GridsI;
  into.SizeJ = header.GridsJ;
  into.SizeK = header.GridsK;
  into.PerCell = block.perCell;
  into.SourceFile = header.DataFilename;
  into.Data.resize(layerSize * header.GridsK);
  std::fill(into.Data.begin() + layerSize * block.layers, into.Data.end(), MissingValue);

  bool complete = true;
  for (int k = 0; k < block.layers && complete; ++k) {
    ShowExtractProgress(progress, static_cast<int>(RoundToWhole(100.0 * k / block.layers)));
    const int level = block.topFirst ? block.layers - 1 - k : k;
    complete = file.Read(block.start + k * layerSize, std::span(into.Data).subspan(level * layerSize, layerSize));
  }
  ShowExtractStatus("");
  return complete;
}

// An exact 0 counts as empty, like a missing value.
void Convert(TDataSelection& selection, const char* from, const char* to, double factor, double offset) {
  if (selection.VarUnit != from) return;
  selection.VarUnit = to;
  for (float& value : selection.Data)
    value = value == MissingValue || value == 0 ? value : static_cast<float>(value * factor + offset);
}

bool IsDifferenceInKelvin(const TDataSelection& selection) {
  return selection.VarUnit == "K" &&
         (ContainsIgnoringCase(selection.VarName, "Delta") || ContainsIgnoringCase(selection.VarName, "Diff"));
}

}  // namespace

std::string NameWithUnit(const TQDXFile& header, int v) {
  const std::string& unit = header.UnitVars[v - 1];
  return header.nameVars[v - 1] + (unit.empty() ? "" : "(" + unit + ")");
}

int LastVariableNamed(const TQDXFile& header, const std::vector<std::string>& words) {
  for (int v = header.numberVars; v > 0; --v)
    for (const std::string& word : words)
      if (ContainsIgnoringCase(NameWithUnit(header, v), word)) return v;
  return 0;
}

bool TQuorvelDatafile::Fail(const std::string& message) {
  if (!std::exchange(failureTold, true)) User().Tell(Severity::Error, message);
  return false;
}

bool TQuorvelDatafile::ReportUnreadable() {
  return Fail("I/O Error TQuorvelDatafile: Cannot access data file " + associatedQDXFile.DataFilename + " !");
}

bool TQuorvelDatafile::HasChanged() const {
  return IsLoaded() && FileExists(associatedQDXFile.InfoFilename) && WritingTimes(associatedQDXFile) != written_;
}

bool TQuorvelDatafile::FitsItsHeader() {
  const TQDXFile& header = associatedQDXFile;
  const RecordFile file(header.DataFilename);
  if (!file.Holds(EndOf(header, 1))) return ReportUnreadable();
  return !IsLargerThanDescribed(header, file) || ReportForeign();
}

bool TQuorvelDatafile::ReportForeign() {
  return Fail("The data file " + associatedQDXFile.DataFilename +
              " is not the one that its header describes. Is the simulation being repeated?");
}

bool TQuorvelDatafile::GetDataValues(int v) {
  const TQDXFile& header = associatedQDXFile;
  if (v < 1 || v > header.numberVars) return false;
  Dataselection.VarName = header.nameVars[v - 1];
  Dataselection.VarUnit = header.UnitVars[v - 1];
  if (!ReadBlock(header, BlockOf(header, v), "Extracting data | " + Dataselection.VarName, Dataselection))
    return ReportUnreadable();

  if (IsDifferenceInKelvin(Dataselection)) return true;
  if (optConvertTempToC) Convert(Dataselection, "K", "°C", 1, -273.15);
  if (optConvertTempToF) Convert(Dataselection, "°C", "F", 1.8, 32);
  return true;
}

bool TQuorvelDatafile::GetFacadeObjects() {
  const Block objects{.start = 0, .layers = associatedQDXFile.GridsK, .perCell = 1};
  return ReadBlock(associatedQDXFile, objects, "Extracting data | Objects", ObjectData) || ReportUnreadable();
}

bool TQuorvelDatafile::ReadPoint(int i, int j, int k, int component) {
  const TQDXFile& header = associatedQDXFile;
  RecordFile file(header.DataFilename);
  if (IsLargerThanDescribed(header, file)) return ReportForeign();
  bool complete = true;
  for (int v = 1; v <= header.numberVars; ++v) {
    const Block block = BlockOf(header, v);
    const std::int64_t layer = HoldsOneValuePerColumn(header, v) ? 0 : k;
    if (i < 0 || i >= header.GridsI || j < 0 || j >= header.GridsJ || layer < 0 || layer >= block.layers) continue;
    const std::int64_t cell = i + header.GridsI * (j + header.GridsJ * layer);
    float value = 0;
    if (file.Read(block.start + block.perCell * cell + component, std::span(&value, 1)))
      PointDataSelection.Value[v - 1] = value;
    else
      complete = false;
  }
  return complete || ReportUnreadable();
}

bool TQuorvelDatafile::GetDataPointValues(int i, int j, int k) {
  PointDataSelection.Value.assign(associatedQDXFile.numberVars, MissingValue);
  if (BlockOf(associatedQDXFile, 1).perCell == 1) return ReadPoint(i, j, k, 0);
  return Fail("Trying to read point data from a multi-layer file");
}

bool TQuorvelDatafile::GetDataPointValuesFacades(int i, int j, int k, int direction) {
  PointDataSelection.Value.assign(associatedQDXFile.numberVars, MissingValue);
  if (associatedQDXFile.DataPerVariable == 3)
    return ReadPoint(i, j, k, direction == 1 || direction == 2 ? direction : 0);
  return Fail("BUG: Trying to read facade point data from a non-facade file");
}

void TQuorvelDatafile::GetDEMDelta() {
  const TQDXFile& header = associatedQDXFile;
  written_ = WritingTimes(header);
  DEMoffset = {};
  ObjectData = {};
  HasTerrain = false;
  const int v = LastVariableNamed(header, {"Classed LAD and Shelters", "Objects"});
  if (v == 0 || header.DataPerVariable != 1) return;
  Block objects = BlockOf(header, v);
  objects.topFirst = false;
  if (!ReadBlock(header, objects, "Extracting DEM", ObjectData)) return;
  DEMoffset = Field2<int>(header.GridsI, header.GridsJ);

  for (int k = 0; k < header.GridsK; ++k)
    for (int j = 0; j < header.GridsJ; ++j)
      for (int i = 0; i < header.GridsI; ++i)
        if (ObjectData(i, j, k) == TerrainCode) {
          DEMoffset(i, j) = k + 1;
          HasTerrain = true;
        }
}

int TQuorvelDatafile::LevelOverTerrain(int i, int j, int cutLevel) const {
  constexpr double SameHeight = 0.001;  // m; the sizes are rounded
  const int ground = HasTerrain ? DEMoffset(i, j) : 0;
  if (ground == 0 || cutLevel >= associatedQDXFile.GridsK) return cutLevel;
  const std::vector<float>& sizes = associatedQDXFile.sizedz;
  const auto centre = [&](int from, int level) {
    return std::accumulate(sizes.begin() + from, sizes.begin() + level, sizes[level] / 2.0);
  };
  const double height = centre(0, cutLevel);
  const double top = std::accumulate(sizes.begin() + ground, sizes.end(), 0.0);
  if (height > top + SameHeight) return associatedQDXFile.GridsK;
  const auto distance = [&](int level) { return std::abs(centre(ground, level) - height); };
  int nearest = ground;
  while (nearest + 1 < associatedQDXFile.GridsK && distance(nearest + 1) < distance(nearest) - SameHeight) ++nearest;
  return nearest;
}

}  // namespace quorvel
