#pragma once

#include <algorithm>
#include <limits>
#include <string>

#include "common/system/Field.h"
#include "viewer/base/MissingValue.h"
#include "viewer/map2d/page/MapLayout.h"

namespace quorvel {

// The extremes of the values that were counted; 9999 and -1111 when there were none. What is no number isn't counted.
class ValueRange {
 public:
  void Count(float value) {
    min_ = std::min(min_, value);
    max_ = std::max(max_, value);
  }
  float Min() const { return min_ <= max_ ? min_ : 9999; }
  float Max() const { return min_ <= max_ ? max_ : -1111; }

 private:
  float min_ = std::numeric_limits<float>::infinity(), max_ = -std::numeric_limits<float>::infinity();
};

// Sizes a grid to the map's counts + 1 and sets every cell to 0.
void ClearGrid(Field2<float>& grid);

// A layer with a value for each cell. Layers and legends draw on the layout's mycanvas.
class TBaseMaplayer {
 public:
  explicit TBaseMaplayer(TMapLayout& layout) : Layout(layout) { ClearGrid(Data); }
  TBaseMaplayer(const TBaseMaplayer&) = delete;
  virtual ~TBaseMaplayer() = default;

  bool Visible = false;
  Field2<float> Data;  // (column, row from the top)
  float MaxValue = 0, MinValue = 0;
  TMapLayout& Layout;

  virtual void ClearLayer() { ClearGrid(Data); }
  virtual void ResetLayerSettings() = 0;
  virtual void FindMinMax();
  virtual void DrawLayer() = 0;
  virtual bool hasData() const { return HasValues(Data); }

  float getdata(int i, int j) const;  // 0 outside the array

 protected:
  bool HasValues(const Field2<float>& grid) const;
  void FindMinMaxOf(const auto& counts) {  // of the cells (i, j) that count
    ValueRange range;
    for (int i = 0; i < Layout.x_grids; ++i)
      for (int j = 0; j < Layout.y_grids; ++j)
        if (counts(i, j)) range.Count(Data(i, j));
    MinValue = range.Min();
    MaxValue = range.Max();
  }
};

// A box on the page that explains a layer.
class TBaseLayerLegend {
 public:
  explicit TBaseLayerLegend(TMapLayout& layout) : Layout(layout) {}
  virtual ~TBaseLayerLegend() = default;

  float NoDataID = MissingValue;
  bool Visible = false;
  bool Selected = false;  // its texts are red
  std::string Title = "<Place title>";
  std::string nameDataUnit = "<Place unit>";
  float DataMinvalue = 0, DataMaxvalue = 0;
  std::string Variable;  // that title, unit and NoDataID tell of; empty before the first run
  TArea2D Position;      // the document sets the upper left corner, Plot the lower right one
  TMapLayout& Layout;
  struct {
    int distTitleSymbols = 30, distLabelSymbols = 30;
    int WidthSymbols = 100, heightSymbols = 40;
    int VerticalSpaceSymbols = 10;
  } fineadjust;

  void ResetBase(const std::string& title, const std::string& unit);  // all above but Visible
  // The layer gets this variable: what has been said of another one goes, what tells of looks stays.
  void BeginVariable(const std::string& name, const std::string& unit);
  void ForgetVariable();
  void NameUntitled(const std::string& name) {
    if (Title == defaultTitle_) Title = name;
  }
  void ForgetTitle() { Title = defaultTitle_; }

  virtual void Plot(bool Mode3d) = 0;
  virtual int GetHeight() const { return Visible ? Position.y2 - Position.y1 : 0; }

  int MeasureHeight(bool Mode3d);  // down to its last text; GetHeight is only an estimate, without the title
  void PlotScaled(double scale, bool Mode3d);  // its upper left corner stays

  void SetDefaultGraphStyles();  // for the title
  void SetLabelStyle();
  void ShowBoundingBox();
  bool PointinLegend(int x, int y) const { return Position.Contains(x, y); }

 protected:
  int PlotTitle();                                       // returns where the symbols begin
  int PlotLabel(int x, int y, const std::string& text);  // never beyond the page's frame; returns where it ends
  int LabelColumn() const { return Position.x1 + fineadjust.WidthSymbols + fineadjust.distLabelSymbols; }

 private:
  int RightLimit() const;

  std::string defaultTitle_ = Title, defaultUnit_ = nameDataUnit;
  double scale_ = 1;    // while it is plotted
  int textBottom_ = 0;  // of the last plot
};

// An overlay without a grid.
class TGraphiclayer {
 public:
  explicit TGraphiclayer(TMapLayout& layout) : Layout(layout) {}
  TGraphiclayer(const TGraphiclayer&) = delete;

  bool Visible = false;
  TMapLayout& Layout;
};

}  // namespace quorvel
