#pragma once

#include <span>
#include <string>
#include <vector>

#include "viewer/map2d/page/Primitives.h"

namespace quorvel {

enum tScaleLogic { slLinear, slLog10 };

inline constexpr TMapPoint NoCell{-999, -999};

// The borders of the columns or the rows, in metres from the first.
class GridLines {
 public:
  GridLines(const std::vector<float>& spacing, int cells);

  float operator[](int line) const { return lines_[line]; }
  float Extent() const { return lines_.back(); }
  int CellAt(float position) const;  // a border belongs to the cell before it; -1 outside

 private:
  std::vector<float> lines_;
};

// The geometry of the page and what stands on it besides layers and legends: frame, titles, footnotes, axes.
// Column 0 is at the left, row 0 at the TOP of the page, whatever OriginAtTop says: that only turns the y axis'
// numbers.
class TMapLayout {
 public:
  enum { RectangularCore = 1, CircularCore = 2 };                         // mapCoreShape
  enum { NoLabels = -1, GridLabels = 0, MapLabels = 1, UserLabels = 2 };  // AxisLabelstyle
  enum { HeadingAbove = 0, HeadingBeside = 1, Minimal = 2 };              // Layoutstyle
  enum { FitToPage = 1 };                                                 // Scalemode; all else is fixed
  enum { InformalLanguage = 0, German = 1, English = 2, French = 3 };     // language

  TMapLayout() { ResetMapLayout(1, 1, 1, 1); }

  // --- Settings ---
  int language = English;
  int legendBoxSpacing = 150;
  int x_grids = 1, y_grids = 1;
  int mapCoreShape = RectangularCore;
  int AxisLabelstyle = GridLabels;
  TMapAxisStyle XAxisStyle, YAxisStyle;
  tScaleLogic XAxisScale = slLinear, YAxisScale = slLinear;  // drawing is always linear
  std::vector<std::string> xlabels, ylabels;
  float delta_x = 1, delta_y = 1;         // of the uniform grid that the layout was reset to, m
  std::vector<float> xspacing, yspacing;  // m
  TMapText bodytext1, bodytext2;          // the left and the right footnote
  TMapText Maintitle, subtitle;
  std::string figureNumber;
  int Scale = 1;
  TMapRect PlotArea;  // the cells that are shown
  bool Showgrids = false;
  bool DrawTransparent = false;
  bool Drawgray = false;  // cells outside the plot area are grey instead of absent
  bool OriginAtTop = false;
  bool useAbsKoord = true;  // the axes count metres, not cells
  bool DrawMapBorder = true;
  bool DrawFootnote = true;
  TArea2D DistPolar2Viewframe;  // insets of a circular core
  int Scalemode = FitToPage;
  float PixelUnitFixed = 20;  // page units per metre when the scale is fixed
  int Layoutstyle = HeadingBeside;
  std::string GlobalFontname;
  TMapNorthArrow NorthArrow;

  // --- Computed by SetMapHelperGeometry and SetupDimensions, in page units unless said otherwise ---
  TMapRect ViewFrame;
  TMapRect MapHelperGeometry;                       // the room for the core
  TMapRect MapCore;                                 // the cells
  float pixel_XUnit = 1, Pixel_Yunit = 1;           // page units per metre
  std::vector<float> DistOrigin_xm, DistOrigin_ym;  // from the origin to each cell's centre, m
  std::vector<int> _xc, _xup;                       // centre and left edge of each column
  std::vector<int> _yc, _yup;                       // centre and upper edge of each row

  Canvas* mycanvas = nullptr;                    // while a PageCanvas exists
  const std::string* DataLegendTitle = nullptr;  // for the macro %LD; set by the map document

  void SizeArrays(int xx, int yy);  // to xx + 1 and yy + 1 entries, which keep their values
  void ResetMapLayout(int xx, int yy, float dx, float dy);
  void RenewUserLabels();  // for new cells: the distances, and no longer shown
  void SetMapHelperGeometry();
  void SetupDimensions();
  void SetDisplayArea(int x1, int y1, int x2, int y2) { PlotArea = {x1, y1, x2, y2}; }

  bool isinPlotarea(int i, int j) const {
    return i >= PlotArea.x1 && i <= PlotArea.x2 && j >= PlotArea.y1 && j <= PlotArea.y2;
  }
  bool isinMapCore(int x, int y) const { return MapCore.Contains(x, y); }
  TMapRect ShownCells() const;  // the plot area as far as it lies in the grid

  TMapRect WholeGrid() const { return {0, 0, x_grids - 1, y_grids - 1}; }

  // A row of the arrays as the user counts it, from the origin; and such a row back as one of the arrays.
  template <class Number>
  Number FlipRow(Number row) const {
    return OriginAtTop ? row : y_grids - row - 1;
  }

  GridLines ColumnLines() const { return {xspacing, x_grids}; }
  GridLines RowLines() const { return {yspacing, y_grids}; }
  std::span<const int> ColumnEdges() const { return std::span(_xup).first(x_grids + 1); }
  std::span<const int> RowEdges() const { return std::span(_yup).first(y_grids + 1); }

  // The cell (x: column, y: row) under a point of the page, or at metres from the upper left corner; else NoCell.
  TMapPoint FindGridbyPixel(float px, float py) const;
  TMapPoint FindGridbyUnit(float ux, float uy) const;

  // %c copyright, %v program, %d date, %t time, %D both, %f file name, %F path, %n figure number, %N with its word,
  // %LD title of the data legend.
  std::string ExpandTextMacros(const std::string& text) const;

  // --- Drawing on mycanvas ---
  void SetTextDefaults();
  // Breaks lines at "\" and wraps them to the length; returns the height. With a room above 0, all lines are
  // written so much smaller that the widest fits.
  int PlotTextBox(int x, int y, const std::string& text, int lineLength, int room = 0);
  void DrawMapFrame(bool is3D);
  void DrawMapFootnote();
  int DrawTitle();  // returns from where on the column of the legends is free
  void LabelXAxis();
  void LabelYAxis();
};

// The lines that PlotTextBox writes.
std::vector<std::string> WrapText(const std::string& text, int lineLength);

// A coordinate as topographic maps write it: 5403045 is "54" and "03,045".
struct SplitLabel {
  std::string first, second;
};
SplitLabel SplitCoordinateLabel(double value);

}  // namespace quorvel
