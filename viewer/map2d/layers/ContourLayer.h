#pragma once

#include <vector>

#include "viewer/map2d/layers/DataLayer.h"

namespace quorvel {

// For levels above, at and below 0. Styles are indices of LineStyle, widths page units.
struct TContourlineSettings {
  TColor color = clBlack, colorZero = clBlack, colorNegative = clBlack;
  int style = 0, styleZero = 0, styleNegative = 1;
  int width = 1, widthZero = 1, widthNegative = 1;
};

struct TLabelsSettings {
  bool show = true;
  bool InIsolineColor = false;
  bool negativeItalic = true;
  int labelfreq = 10;  // the larger, the fewer labels; less than 1 counts as 1
  int nrdigits = 2;
  int restrict = 1;  // 1 and 2: only pieces of a line longer than 4 and 10 page units are labelled
};

// The levels; it has no box on the page.
class TContourLayerLegend : public TBaseLayerLegend {
 public:
  static constexpr int MaxLevels = 249;

  using TBaseLayerLegend::TBaseLayerLegend;

  float DisplayMinValue = 0, DisplayMaxValue = 1, LineInterval = 0.1f;

  std::vector<double> Levels() const;  // they end one interval above DisplayMaxValue

  void Plot(bool) override {}
  int GetHeight() const override { return 0; }
};

// Isolines of a grid of its own. Cells that hold the legend's NoDataID get none.
class TContourLayer : public TBaseMaplayer {
 public:
  explicit TContourLayer(TMapLayout& layout) : TBaseMaplayer(layout), legend(layout) {}

  TContourLayerLegend legend;
  const TSpeciallayer* assignedSpeciallayer = nullptr;
  const TDatalayer* assignedDatalayer = nullptr;
  TContourlineSettings contourlines;
  int IgnoreIDvalue = 1;  // with IgnoreSpecials, cells of this special code get no lines
  bool IgnoreSpecials = true;
  bool useDatacolor = false;
  TLabelsSettings labels;

  void ResetLayerSettings() override;
  void FindMinMax() override;  // of the cells that have a value
  void DrawLayer() override;
};

}  // namespace quorvel
