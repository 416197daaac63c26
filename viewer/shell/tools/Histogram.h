#pragma once

#include <array>
#include <string>
#include <vector>

#include "viewer/map2d/page/Primitives.h"
#include "windows/charts/Chart.h"
#include "windows/tables/Sheet.h"

namespace quorvel {

struct HistogramSet {
  static constexpr std::size_t MaxValues = 27'000'000;  // further ones are dropped

  std::string title;
  bool shown = false;
  std::vector<float> values = {};
  float minimum = 0, maximum = 1;
  int below = 0, above = 0;  // as counted last
  std::vector<int> counts = {};

  void ClearData();
  void AddData(float value);
  double Percent(int inClass) const { return 100.0 * counts[inClass] / values.size(); }
};

// The frequencies of two sets of values in the same classes. TfrmHistogram shows it.
class Histogram {
 public:
  static constexpr int MaxClasses = 1000;

  std::array<HistogramSet, 2> sets{{{"Data 1", true}, {"Data 2", false}}};  // as bars, and as a line
  float first = 0, last = 1, width = 1;
  std::string title = "Histogram", axisTitle = "X Axis";
  bool percent = true, autoFit = true;

  // The first set becomes the values of the data, contour, symbol, iso-surface or facade layer, without obstacles and
  // missing cells.
  void TakeLayer(LayerCode code);
  void AutoFit(const HistogramSet& set, int classes);
  void CountData();  // before what follows

  int Classes() const { return static_cast<int>(sets[0].counts.size()); }
  bool HasData() const { return !sets[0].values.empty() || !sets[1].values.empty(); }
  ChartContent Diagram() const;
  Sheet DataGrid() const;
  std::vector<std::string> TextLines() const;
  void Export() const;  // asks for a file

 private:
  double Bound(int inClass) const { return first + inClass * double(width); }
  double Centre(int inClass) const { return Bound(inClass) + width / 2.0; }
  std::string RangeText(int inClass) const;
  void Count(HistogramSet& set, int classes) const;
};

}  // namespace quorvel
