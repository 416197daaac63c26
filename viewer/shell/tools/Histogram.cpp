#include "viewer/shell/tools/Histogram.h"

#include <algorithm>
#include <cmath>

#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Conversions.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "windows/UserPort.h"
#include "windows/tables/Export.h"

namespace quorvel {

namespace {

constexpr int ClassesOfALayer = 50;

// Calls visit(value, special code of its cell). Walls stand beside obstacles, not in them.
void ForEachValue(LayerCode code, const auto& visit) {
  TVistrelMap& map = *GlobalMap;
  if (const Field2<float>* grid = map.Grid2D(code)) {
    for (int j = 0; j < map.Maplayout.y_grids; ++j)
      for (int i = 0; i < map.Maplayout.x_grids; ++i) visit((*grid)(i, j), map.Speciallayer.Data(i, j));
  } else if (map.is3DMode) {
    ForEachCell(map.Maplayout3D.WholeGrid(), [&](int i, int j, int k) {
      if (code == lcIsoSurface) return visit(map.IsoSurfaceLayer3D.At(i, j, k), map.Special3D.At(i, j, k));
      for (const float wall : map.FacadeLayer3D.At(i, j, k)) visit(wall, 0);
    });
  }
}

}  // namespace

void HistogramSet::ClearData() { *this = {title, shown}; }

void HistogramSet::AddData(float value) {
  if (values.size() == MaxValues || !std::isfinite(value)) return;
  minimum = values.empty() ? value : std::min(minimum, value);
  maximum = values.empty() ? value : std::max(maximum, value);
  values.push_back(value);
}

void Histogram::TakeLayer(LayerCode code) {
  const TBaseLayerLegend& legend = *GlobalMap->LegendOf(code);
  sets[0].ClearData();
  ForEachValue(code, [&](float value, float special) {
    const bool obstacle = GlobalMap->Datalayer.Legend.ignorespecials && IsObstacleCode(special);
    if (value != legend.NoDataID && !obstacle) sets[0].AddData(value);
  });
  AutoFit(sets[0], ClassesOfALayer);
  sets[0].title = legend.Title;
  axisTitle = legend.nameDataUnit;
  title = "Distribution " + GlobalMap->Maplayout.ExpandTextMacros(GlobalMap->Maplayout.Maintitle.caption);
}

void Histogram::AutoFit(const HistogramSet& set, int classes) {
  if (!autoFit || set.values.empty()) return;
  if (set.minimum == set.maximum) {
    first = set.minimum - 0.5f;
    last = set.minimum + 0.5f;
    width = 1;
    return;
  }
  first = static_cast<float>(set.minimum - 0.01 * std::abs(set.minimum));
  last = static_cast<float>(set.maximum + 0.01 * std::abs(set.maximum));
  const double exact = (double(last) - first) / classes, rounded = RoundToDigit(exact, -2);
  width = static_cast<float>(rounded != 0 ? rounded : exact);
  const double classesNeeded = std::floor((double(set.maximum) - first) / width) + 1;
  last = std::max(last, static_cast<float>(first + classesNeeded * width));
}

void Histogram::CountData() {
  if (width == 0) width = 1;
  const double classes = RoundToWhole((double(last) - first) / width);
  for (HistogramSet& set : sets) Count(set, classes > 0 ? static_cast<int>(std::min<double>(classes, MaxClasses)) : 0);
}

// What lies between the end of the last class and `last` is counted nowhere.
void Histogram::Count(HistogramSet& set, int classes) const {
  std::vector<double> upperBounds;
  for (int n = 1; n <= classes; ++n) upperBounds.push_back(Bound(n));
  set.counts.assign(classes, 0);
  set.below = set.above = 0;
  for (const float value : set.values) {
    if (value < first)
      ++set.below;
    else if (value > last)
      ++set.above;
    else if (const auto inClass = std::ranges::upper_bound(upperBounds, value) - upperBounds.begin(); inClass < classes)
      ++set.counts[inClass];
  }
}

ChartContent Histogram::Diagram() const {
  ChartContent chart{
      .title = title, .bottom = {axisTitle, first, Bound(Classes())}, .legend = ChartContent::LegendBelow};
  double highest = 0;
  for (const HistogramSet& set : sets) {
    ChartSeries series{&set == &sets[0] ? ChartSeries::Bars : ChartSeries::Line, set.title};
    for (int n = 0; n < Classes() && set.values.size() > 1; ++n) {
      series.points.push_back({Centre(n), percent ? set.Percent(n) : set.counts[n]});
      highest = std::max(highest, series.points.back().y);
    }
    if (set.shown) chart.series.push_back(std::move(series));
  }
  chart.left = {percent ? "%" : "N", 0, !percent ? highest + 10 : highest < 90 ? highest + 3 : 100};
  return chart;
}

std::string Histogram::RangeText(int inClass) const {
  return FixedText(Bound(inClass), 4) + "-" + FixedText(Bound(inClass + 1), 4);
}

Sheet Histogram::DataGrid() const {
  Sheet grid{title, {{"Classes (" + axisTitle + ") ,", sets[0].title + "(%)", "(N)", sets[1].title + "(%)", "(N)"}}};
  for (int n = 0; n < Classes(); ++n) {
    std::vector<Cell>& row = grid.rows.emplace_back(1, RangeText(n));
    for (const HistogramSet& set : sets) {
      row.push_back(set.values.empty() ? Cell() : Cell(set.Percent(n), 2));
      row.push_back(set.values.empty() ? Cell() : Cell(set.counts[n]));
    }
  }
  return grid;
}

std::vector<std::string> Histogram::TextLines() const {
  const auto written = [](const HistogramSet& set) { return set.shown && !set.values.empty(); };
  const std::string unit = BlanksToUnderscores(axisTitle);
  std::string heading = "#Class_Range(" + unit + ") Class_Center(" + unit + ") ";
  for (const HistogramSet& set : sets)
    if (set.shown) heading += " " + BlanksToUnderscores(set.title) + "(%) " + BlanksToUnderscores(set.title) + "(N) ";
  if (sets[0].shown && sets[1].shown) heading += " Delta1-2(%) Delta1-2(N) ";

  std::vector<std::string> lines{heading};
  for (int n = 0; n < Classes(); ++n) {
    std::string line = RangeText(n) + " " + FixedText(Centre(n), 4);
    for (const HistogramSet& set : sets)
      if (written(set)) line += " " + FixedText(set.Percent(n), 2) + " " + IntText(set.counts[n]);
    if (written(sets[0]) && written(sets[1]))
      line += " " + FixedText(sets[0].Percent(n) - sets[1].Percent(n), 2) + " " +
              FixedText(sets[0].counts[n] - sets[1].counts[n], 1);
    lines.push_back(line);
  }
  return lines;
}

void Histogram::Export() const {
  const auto path = User().ChooseFile({.purpose = FilePrompt::Save,
                                       .title = "Save Histogram data ",
                                       .filter = "Textfile (*.TXT);;MS Exel (*.XLS);;ASCII-File (*.DAT)",
                                       .extension = "text",
                                       .start = MapsDir + "/" + SafeFileName(title) + ".txt"});
  if (!path) return;
  if (!HasExtension(*path, ".xls"))
    WriteTextLines(*path, TextLines());
  else if (SaveGridAsExcel(DataGrid(), *path))
    User().Tell(Severity::Information, "Exported to " + *path + " !");
}

}  // namespace quorvel
