#include "viewer/shell/graphs/PlotBuilder.h"

#include <algorithm>
#include <span>

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

constexpr std::array FirstAxesFirst{Graph::X1, Graph::Y1, Graph::X2, Graph::Y2};

bool AnySelected(const Graph& graph, auto condition) {
  return std::ranges::any_of(std::span(graph.series).first(graph.table.names.size()),
                             [&](const tSeriesSettings& series) { return series.selected && condition(series); });
}

bool LiesOn(const Graph& graph, const tSeriesSettings& series, Graph::Axis secondAxis) {
  const bool independent = (secondAxis == Graph::X2) == (graph.independentAxis == Graph::X);
  return independent ? series.secondIndependentAxis : series.secondValueAxis;
}

bool IsUsed(const Graph& graph, Graph::Axis axis) {
  return axis == Graph::X1 || axis == Graph::Y1 ||
         AnySelected(graph, [&](const tSeriesSettings& series) { return LiesOn(graph, series, axis); });
}

void AddAxes(const Graph& graph, ScriptLines& target) {
  const auto name = [&](Graph::Axis axis) -> std::string { return graph.axes[axis].name; };
  target.push_back("# Enable/disable second x/y axis, Labels ----------");
  for (const auto axis : {Graph::X2, Graph::Y2})
    target.push_back((IsUsed(graph, axis) ? "set " : "unset ") + name(axis) + "tics");
  for (const auto axis : FirstAxesFirst) {
    const std::string title = IsUsed(graph, axis) ? graph.axes[axis].title : "";
    target.push_back("set " + name(axis) + "label " + GnuplotText(title) +
                     (axis == Graph::X1 && title.empty() ? " " : ""));
  }
  for (const auto axis : FirstAxesFirst)
    target.push_back(graph.axes[axis].showZeroAxis ? "set " + name(axis) + "zeroaxis linetype 0  "
                                                   : "unset " + name(axis) + "zeroaxis");
  for (const auto axis : FirstAxesFirst) {
    if (!IsUsed(graph, axis)) continue;
    const GraphAxis& scale = graph.axes[axis];
    target.push_back(scale.autoscale ? "set autoscale " + name(axis)
                                     : "set " + name(axis) + "range [" + FixedText(scale.minimum, 2) + ":" +
                                           FixedText(scale.maximum, 2) + "]");
  }
  target.push_back("unset logscale ");
  for (const auto axis : FirstAxesFirst)
    if (graph.axes[axis].type == GraphAxis::Linear) target.back() += name(axis);
  for (const GraphAxis& axis : graph.axes)
    if (axis.type != GraphAxis::Linear)
      target.push_back("set logscale " + std::string(axis.name) + (axis.type == GraphAxis::Log2 ? " 2" : ""));
}

std::string KeyLine(const Graph& graph) {
  constexpr std::array positions{"left top", "left bottom", "right top", "right bottom", "below", "outside"};
  if (graph.legendPosition == 0) return "set nokey";
  return "set key " + std::string(positions[graph.legendPosition - 1]) +
         (graph.legendTitle.empty() ? "" : " title " + GnuplotText(graph.legendTitle)) +
         (graph.legendFrame ? " box 1" : "");
}

void AddBorders(const Graph& graph, ScriptLines& target) {
  int bits = 0;
  for (std::size_t side = 0; side < graph.borders.size(); ++side) bits |= graph.borders[side] << side;
  if (bits != 15) target.insert(target.end(), {"# Set borders ---------------------", "set border " + IntText(bits)});
}

void AddTimeAxis(const Graph& graph, ScriptLines& target) {
  const bool x = graph.independentAxis == Graph::X;
  target.push_back("# Set Date/Time Axis DD.MM.YYYY HH:SS -------");
  target.push_back(x ? "set xdata time" : "set ydata time");
  if (graph.optimiseDateLabels) {
    target.push_back(x ? "set mxtics 6" : "set mytics 6");
    target.push_back(x ? "set xtics rotate 21600" : "set ytics 21600");
  }
  const bool points = graph.table.Cell(1, 2).find('.') != std::string::npos;  // as the receptors write their times
  target.push_back(points ? "set timefmt \"%d.%m.%Y  %H.%M\" " : "set timefmt \"%d.%m.%Y  %H:%M\" ");
}

void AddSettings(const Graph& graph, ScriptLines& target, const std::string& folder) {
  target.insert(target.end(), {"$VER", "cd " + folder});
  AddAxes(graph, target);
  target.push_back("# Global linestyle -------------");
  target.push_back("set style data " + std::string(SeriesStyles[graph.globalStyle]));
  target.push_back("# Settings key (legend) -------------");
  target.push_back(KeyLine(graph));
  AddBorders(graph, target);
  if (graph.dateTimeAxis) AddTimeAxis(graph, target);
  target.push_back("# Start plot  -------------");
}

// What follows the file in the plot command for one variable.
std::string PlotEntry(const Graph& graph, std::size_t variable) {
  const tSeriesSettings& series = graph.series[variable - 1];
  const std::string own = IntText(variable);
  const std::string independent = IntText(graph.independentVariables[series.secondIndependentAxis]);
  const bool x2 = LiesOn(graph, series, Graph::X2), y2 = LiesOn(graph, series, Graph::Y2);
  std::string entry;
  if (series.pointInterval != 0 || series.skipCount != 0)
    entry += " every " + IntText(series.pointInterval) + "::" + IntText(series.skipCount);
  entry += " using " + (graph.independentAxis == Graph::Y ? own + ":" + independent : independent + ":" + own);
  const std::string smoothing = SmoothingModes[series.smoothMode];
  if (smoothing == "acsplines") entry += ":(1.0)";  // gnuplot refuses them without weights
  if (series.smoothMode > 0) entry += " smooth " + smoothing;
  if (x2 || y2) entry += std::string(" axes ") + (x2 ? "x2" : "x1") + (y2 ? "y2" : "y1");
  entry += " title " + PlainGnuplotTitle(graph.table.names[variable - 1]);
  if (series.lineStyle > 0) entry += " with " + std::string(SeriesStyles[series.lineStyle]);
  return entry;
}

// Adds a line for each series of data file 1 or 2, each to be continued; false when there is none.
bool AddPlotEntries(const Graph& graph, ScriptLines& target, int file, std::string prefix) {
  const std::size_t before = target.size();
  for (std::size_t variable = 1; variable <= graph.table.names.size(); ++variable) {
    const tSeriesSettings& series = graph.series[variable - 1];
    if (!series.selected || !(file == 1 ? series.fromFile1 : series.fromFile2)) continue;
    target.push_back(prefix + PlotEntry(graph, variable) + ",\\");
    prefix = "                \"\"";  // the same file again
  }
  return target.size() > before;
}

}  // namespace

bool BuildGnuplotScript(const Graph& graph, ScriptLines& target, FileReferences references, ScriptExtent extent) {
  if (graph.independentVariables[0] == 0 && graph.independentVariables[1] == 0) {
    User().Tell(Severity::Error, "You must at least specify one independent axis !");
    return false;
  }
  const auto& [file1, file2] = graph.dataFiles;
  const bool real = references == FileReferences::RealPaths;
  // The script works in the folder of the first file, where the bare name of the second finds nothing, or the first.
  const char* macro2 = FolderOf(file1) == FolderOf(file2) ? "$DATAFILE2" : "$DATADIR2.\"/\".$DATAFILE2";

  if (extent == ScriptExtent::FullSettings)
    AddSettings(graph, target, real ? GnuplotText(FolderOf(file1)) : "$DATADIR");
  const bool fromFirst = AddPlotEntries(graph, target, 1, "plot " + (real ? GnuplotText(file1) : "$DATAFILE"));
  if (!fromFirst) target.emplace_back();
  AddPlotEntries(graph, target, 2, (fromFirst ? "     " : "plot ") + (real ? GnuplotText(file2) : macro2));
  if (!target.back().empty()) target.back().resize(target.back().size() - 2);
  return true;
}

}  // namespace quorvel
