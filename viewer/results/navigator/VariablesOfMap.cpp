// Which variables an opened map shows: a map file doesn't say.

#include <QScopedValueRollback>
#include <algorithm>
#include <numeric>

#include "common/text/Strings.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/extraction/CopyToMap.h"
#include "viewer/results/extraction/Extraction.h"
#include "viewer/results/navigator/DataNavigator.h"

namespace quorvel {

namespace {

// Of a simulation: building, terrain, spray, source, leaves by their density, and devices.
bool IsObjectCode(float code) {
  return (code >= 1 && code <= 4) || (code >= 11 && code <= 15) || code == 101 || code == 102;
}

}  // namespace

void DataNavigator::ChooseVariablesOfMap() {
  // The map can be shown without them, so a file that can't be read is not told.
  const QScopedValueRollback silentA(sets[SetA].file.failureTold, true), silentB(sets[SetB].file.failureTold, true);
  const bool in3D = GlobalMap->is3DMode;
  if (sets[SetA].HoldsFacades()) {
    variables.facade = VariableOfMap(lcFacade);
    return;
  }
  variables.data = VariableOfMap(in3D ? lcData3D : lcData);
  variables.contour = VariableOfMap(in3D ? lcIsoSurface : lcContour);
  if (!in3D) variables.symbol = VariableOfMap(lcSymbol);
  const auto specials = VariablesInTitle(sets[SetA].Header(), GlobalMap->Speciallayer.legend.Title);
  if (!specials.empty())
    variables.special = specials.front();
  else if (!in3D && GlobalMap->IsFilled(lcSpecial) && !VariableWithValuesOf(lcSpecial, {variables.special}) &&
           !ShowsObjects(variables.special))
    variables.special = 0;  // the default isn't what the map shows, say surfaces under the temperature of the air
}

// The one that the legend's title names, also of a layer without values: the sun doesn't shine at night. Among several,
// or under a title of the user's own, the values tell. 0 when nothing does.
int DataNavigator::VariableOfMap(int code) {
  const TBaseLayerLegend& legend = *GlobalMap->LegendOf(code);
  const TQDXFile& header = sets[SetA].Header();
  std::vector<int> named = VariablesInTitle(header, legend.Title);
  const auto hasOtherUnit = [&](int v) { return header.UnitVars[v - 1] != legend.nameDataUnit; };
  if (!std::ranges::all_of(named, hasOtherUnit)) std::erase_if(named, hasOtherUnit);  // else converted, or per cent
  if (named.size() == 1) return named.front();

  std::vector<int> all(header.numberVars);
  std::iota(all.begin(), all.end(), 1);
  return VariableWithValuesOf(code, named.empty() ? all : named);
}

// Whether the special layer shows the objects of an earlier run: trees and devices come and go, but most buildings
// stand where this variable has them. Zones of the user's own may bear the same numbers.
bool DataNavigator::ShowsObjects(int v) {
  bool only = true;
  GlobalMap->ForEachValue(lcSpecial, [&](float code) { only &= code <= 0 || IsObjectCode(code); });
  if (!only || v == 0) return false;

  TExtractOptions used = ExtractConnection.UsedExtractOptions;
  used.CompareMode = false;
  const TQuorvelDatafile& file = sets[used.SourceIsFileB ? SetB : SetA].file;
  const tCutCells cells = CellsOfCut(file.associatedQDXFile, used.ExtractType);
  if (!ReadAsShown(sets[SetA].file, sets[SetB].file, v, lcSpecial, used)) return false;
  if (MapGridsX != cells.columns || MapGridsY != cells.rows) return true;  // the next run replaces all layers
  TVistrelMap run;
  run.setLength2D(cells.columns, cells.rows);
  CopyData2Map(file, used, lcSpecial, run);

  int same = 0, different = 0;
  for (int i = 0; i < cells.columns; ++i)
    for (int j = 0; j < cells.rows; ++j) {
      const bool shown = IsObstacleCode(GlobalMap->Speciallayer.Data(i, j));
      const bool stands = IsObstacleCode(run.Speciallayer.Data(i, j));
      same += shown && stands;
      different += shown != stands;
    }
  return same >= different;
}

// The only candidate that holds the layer's extremes, read as the map's link says. An exact 0 may be an empty cell.
int DataNavigator::VariableWithValuesOf(int code, const std::vector<int>& candidates) {
  TExtractOptions used = ExtractConnection.UsedExtractOptions;
  if (code == lcSpecial) used.CompareMode = false;
  TBaseLayerLegend& legend = *GlobalMap->LegendOf(code);
  if (!GlobalMap->IsFilled(code) || (used.CompareMode && !SetsAreComparable())) return 0;
  ValueRange range;
  GlobalMap->ForEachValue(code, [&](float value) {
    if (value != 0 && value != MissingValue && value != legend.NoDataID) range.Count(value);
  });

  int found = 0;
  std::string variable;
  for (const int v : candidates) {
    const TDataSelection* shown = ReadAsShown(sets[SetA].file, sets[SetB].file, v, code, used);
    const auto holds = [&](float value) { return std::ranges::find(shown->Data, value) != shown->Data.end(); };
    if (!shown || !holds(range.Min()) || !holds(range.Max())) continue;
    if (found) return 0;
    found = v;
    variable = Trim(shown->VarName + shown->VarUnit);
  }
  if (found) {  // as after the run that has filled the layer
    legend.Variable = variable;
    ExtractConnection.LayerTimes[code] = sets[used.SourceIsFileB ? SetB : SetA].TimeAndRun();
  }
  return found;
}

}  // namespace quorvel
