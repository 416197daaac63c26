#pragma once

#include <array>
#include <string>

#include "viewer/shell/graphs/GraphTable.h"

namespace quorvel {

inline constexpr std::array SeriesStyles{"<global default>", "lines", "points", "linespoints",
                                         "impulses",         "dots",  "steps",  "histeps"};
inline constexpr std::array SmoothingModes{"<none>", "unique", "csplines", "acsplines", "bezier", "sbezier"};

struct tSeriesSettings {
  bool selected = false;
  bool secondValueAxis = false;
  bool secondIndependentAxis = false;
  int lineStyle = 0;      // in SeriesStyles
  int skipCount = 0;      // points left out at the start
  int pointInterval = 0;  // every n-th point is used
  int smoothMode = 0;     // in SmoothingModes
  bool hiddenInSheet = false;
  bool fromFile1 = true, fromFile2 = false;
};

struct GraphAxis {
  enum Type { Linear, Log10, Log2 };

  const char* name;  // as gnuplot calls it
  std::string title;
  Type type = Linear;
  bool showZeroAxis = false;
  bool autoscale = true;
  float minimum = 0, maximum = 0;
};

// All that a chart is made of: the data, and what the user has chosen. Another file leaves the choices as they are.
struct Graph {
  enum IndependentAxis { X, Y };
  enum Axis { X1, X2, Y1, Y2 };

  std::array<std::string, 2> dataFiles;  // empty until loaded; the second has the columns of the first
  GraphTable table;
  std::array<tSeriesSettings, MaxGraphVariables> series;  // of variable k at k - 1

  IndependentAxis independentAxis = Y;
  std::array<int, 2> independentVariables{};  // 0 is none
  bool dateTimeAxis = false, optimiseDateLabels = false;
  int globalStyle = 1;  // in SeriesStyles
  std::array<GraphAxis, 4> axes{{{"x", "X1"}, {"x2", "X2"}, {"y", "Y1"}, {"y2", "Y2"}}};
  int legendPosition = 1;  // 0 is no legend
  std::string legendTitle;
  bool legendFrame = false;
  std::array<bool, 4> borders{true, true, true, true};  // bottom, left, top, right
};

}  // namespace quorvel
