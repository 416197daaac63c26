#include "viewer/shell/scripts/MapReports.h"

#include <set>
#include <stdexcept>

#include "common/text/Numbers.h"
#include "viewer/document/VistrelMap.h"

namespace quorvel {
namespace {

constexpr const char* DataLayerLine = "Datalayer: _____________________________";

struct Statistics {
  long count = 0, positive = 0, zero = 0, negative = 0, excluded = 0;
  double sum = 0;
  double total = 0;  // of all cells of the map that hold a value
};

void ForEachCell(auto visit) {
  for (int x = 0; x < GlobalMap->Maplayout.x_grids; ++x)
    for (int y = 0; y < GlobalMap->Maplayout.y_grids; ++y) visit(x, y);
}

Statistics StatisticsOf(auto inArea) {
  Statistics result;
  ForEachCell([&](int x, int y) {
    const float value = GlobalMap->Datalayer.Data(x, y);
    const bool missing = value == GlobalMap->Datalayer.Legend.NoDataID || std::isnan(value);
    if (!missing) result.total += value;
    if (missing || IsObstacleCode(GlobalMap->Speciallayer.Data(x, y)) || !inArea(x, y)) {
      ++result.excluded;
      return;
    }
    ++result.count;
    ++(value > 0 ? result.positive : value < 0 ? result.negative : result.zero);
    result.sum += value;
  });
  return result;
}

void Require2DMap() {
  if (GlobalMap->is3DMode) throw std::runtime_error("the map is a scene, and reports tell of 2D maps only");
}

const std::string& Unit() { return GlobalMap->Datalayer.Legend.nameDataUnit; }

void WriteAveragesAndCounts(ScriptTerminal& output, const Statistics& cells, const std::string& area,
                            const std::string& none) {
  const auto average = [&](const std::string& of, long count) {
    return "Average value (" + of + ")   : " + GeneralText(cells.sum / count) + " " + Unit();
  };
  output.WriteLine(cells.count < 1 ? "Average value        : " + none : average(area, cells.count));
  if (cells.count > cells.zero) output.WriteLine(average("non-zero Data cells", cells.count - cells.zero));
  output.WriteLine("Nr of cells total    : " + IntText(cells.count));
  output.WriteLine("Cells where DATA>0   : " + IntText(cells.positive));
  output.WriteLine("Cells where DATA=0   : " + IntText(cells.zero));
  output.WriteLine("Cells where DATA<0   : " + IntText(cells.negative));
}

void WriteEnd(ScriptTerminal& output, const Statistics& cells) {
  output.WriteLine("END_____________________________________");
  output.WriteLine("data summed up        : " + GeneralText(cells.total));
}

}  // namespace

void AnalyseMap(ScriptTerminal& output) {
  Require2DMap();
  const TMapLayout& layout = GlobalMap->Maplayout;
  TDatalayer& data = GlobalMap->Datalayer;
  output.WriteLine("---- Map Analyse ----");
  output.WriteLine("Map: " + layout.Maintitle.caption);
  output.WriteLine("Map size:" + IntText(layout.x_grids) + " x " + IntText(layout.y_grids));
  data.FindMinMax();
  output.WriteLine(DataLayerLine);
  output.WriteLine("Min value            : " + GeneralText(data.MinValue) + Unit());
  output.WriteLine("Max value            : " + GeneralText(data.MaxValue) + Unit());

  const Statistics cells = StatisticsOf([](int, int) { return true; });
  output.WriteLine("Statistics (without cells where SPECIALLAYER=1 or 2)");
  WriteAveragesAndCounts(output, cells, "all", "N.A");
  output.WriteLine(std::string(40, '-'));
  output.WriteLine("Cells excluded above : " + IntText(cells.excluded));
  WriteEnd(output, cells);
}

void AnalyseMask(ScriptTerminal& output, bool outside) {
  Require2DMap();
  output.WriteLine(outside ? "---- Map Analyse (Mask Area excluded, Specials 1 and 2 excluded) ----"
                           : "---- Map Analyse (Mask Area only, Specials 1 and 2 excluded) ----");
  output.WriteLine("Map: " + GlobalMap->Maplayout.Maintitle.caption);
  output.WriteLine(DataLayerLine);
  const Statistics cells =
      StatisticsOf([=](int x, int y) { return (GlobalMap->Speciallayer.Mask(x, y) != 0) != outside; });
  WriteAveragesAndCounts(
      output, cells, outside ? "Mask Area Excluded, Specials 1 and 2 excluded" : "Only Mask, Specials 1 and 2 excluded",
      "no mask found");
  WriteEnd(output, cells);
}

void ListSpecials(ScriptTerminal& output) {
  Require2DMap();
  const TVistrelMap& map = *GlobalMap;
  std::set<std::string> rows;
  ForEachCell([&](int x, int y) {
    if (!map.Speciallayer.Mask(x, y)) return;
    std::string row = "\t" + IntText(x + 1) + "," + IntText(y + 1);
    for (const auto* layer :
         {&map.Datalayer.Data, &map.Vectorlayer.Data, &map.Vectorlayer.Data2, &map.Contourlayer.Data})
      row += "\t" + FixedText((*layer)(x, y), 2, 3);
    rows.insert(row);
  });
  output.Clear();
  output.WriteLine("Grid \tData \tVecU \tVecV \tIsolayer");
  output.WriteLine(std::string(43, '-'));
  for (const std::string& row : rows) output.WriteLine(row);
  if (rows.empty()) output.WriteLine("    << No Mask on speciallayer found in this map ! >> ");
}

}  // namespace quorvel
