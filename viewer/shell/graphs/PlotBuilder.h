#pragma once

#include "viewer/shell/graphs/Gnuplot.h"
#include "viewer/shell/graphs/Graph.h"

namespace quorvel {

enum class FileReferences { RealPaths, Macros };  // a script with macros serves for other files, too
enum class ScriptExtent { FullSettings, PlotCommand };

// Appends the gnuplot commands that draw the graph. Without an independent variable it tells the user so and returns
// false.
bool BuildGnuplotScript(const Graph& graph, ScriptLines& target, FileReferences references, ScriptExtent extent);

}  // namespace quorvel
