#include "viewer/map2d/page/MapLayout.h"

#include <algorithm>
#include <cmath>

#include "common/text/Numbers.h"

namespace quorvel {
namespace {

double PositiveOrOne(double value) { return value > 0 && std::isfinite(value) ? value : 1; }

// Page units per metre for a map of these extents: the first step that leaves less than the margin free, but never
// more than fits.
float FittingUnit(double width, double height, const TMapRect& room) {
  constexpr int Margin = 100;
  constexpr double FinestStep = 1e4;  // beyond it a step changes next to nothing
  const int roomX = room.x2 - room.x1, roomY = room.y2 - room.y1;
  const double largest = std::min(roomX / width, roomY / height);
  const double withMargin = std::min((roomX - Margin) / width, (roomY - Margin) / height);
  if (withMargin > FinestStep) return static_cast<float>(withMargin);
  float unit = 0.01f;
  while (unit <= withMargin) unit = static_cast<float>(unit + 0.1);
  return static_cast<float>(std::min<double>(unit, largest));
}

void PlaceCells(const std::vector<float>& spacing, int cells, int start, double unit, std::vector<int>& edges,
                std::vector<int>& centres) {
  const GridLines lines(spacing, cells);
  for (int n = 0; n <= cells; ++n) {
    edges[n] = start + RoundToPage(lines[n] * unit);
    centres[n] = edges[n] + RoundToPage(spacing[n] * unit * 0.5);
  }
}

void MeasureCentres(const std::vector<float>& spacing, int cells, bool fromFirst, std::vector<float>& distances) {
  double before = 0;
  for (int step = 0; step < cells; ++step) {
    const int n = fromFirst ? step : cells - 1 - step;
    distances[n] = static_cast<float>(before + spacing[n] / 2.0);
    before += spacing[n];
  }
}

}  // namespace

GridLines::GridLines(const std::vector<float>& spacing, int cells) : lines_(cells + 1) {
  double sum = 0;
  for (int n = 0; n < cells; ++n) {
    sum += spacing[n];
    lines_[n + 1] = static_cast<float>(sum);
  }
}

int GridLines::CellAt(float position) const {
  if (!(position >= 0 && position <= Extent()) || lines_.size() < 2) return -1;
  return static_cast<int>(std::lower_bound(lines_.begin() + 1, lines_.end() - 1, position) - lines_.begin()) - 1;
}

void TMapLayout::SizeArrays(int xx, int yy) {
  const auto size = [](int cells, auto&... arrays) { (arrays.resize(cells + 1), ...); };
  size(xx, xlabels, xspacing, DistOrigin_xm, _xc, _xup);
  size(yy, ylabels, yspacing, DistOrigin_ym, _yc, _yup);
}

void TMapLayout::ResetMapLayout(int xx, int yy, float dx, float dy) {
  GlobalFontname = "Tahoma";
  mapCoreShape = RectangularCore;
  DistPolar2Viewframe = {100, 100, 100, 100};
  AxisLabelstyle = GridLabels;
  XAxisStyle = {.labeloffset = 100, .name = "X"};
  YAxisStyle = {.labeloffset = 120, .name = "Y"};
  XAxisScale = YAxisScale = slLinear;

  Maintitle = {.caption = " <TITLE>", .fontname = GlobalFontname, .fontsize = 50};
  subtitle = {.caption = " <SUBTITLE>", .fontname = GlobalFontname};
  bodytext1 = {.caption = " Quorvel", .fontname = GlobalFontname};
  bodytext2 = {.caption = " <Right foot>", .fontname = GlobalFontname};
  figureNumber = "1";
  language = English;

  ViewFrame.x1 = ViewFrame.y1 = 50;
  useAbsKoord = DrawMapBorder = DrawFootnote = true;
  OriginAtTop = Showgrids = DrawTransparent = Drawgray = false;
  Layoutstyle = HeadingBeside;
  NorthArrow = {.Center = {2500, MapPageHeight - 300}, .fontname = GlobalFontname};
  Scalemode = FitToPage;
  PixelUnitFixed = 20;
  legendBoxSpacing = 150;
  Scale = 1;

  x_grids = xx;
  y_grids = yy;
  delta_x = dx;
  delta_y = dy;
  PlotArea = WholeGrid();
  SizeArrays(xx, yy);
  std::fill_n(xspacing.begin(), xx, dx);
  std::fill_n(yspacing.begin(), yy + 1, dy);
  RenewUserLabels();
}

void TMapLayout::RenewUserLabels() {
  const GridLines columns = ColumnLines(), rows = RowLines();
  for (int i = 0; i < x_grids; ++i) xlabels[i] = FixedText(columns[i], 2);
  for (int j = 0; j <= y_grids; ++j) ylabels[j] = FixedText(rows.Extent() - rows[j], 2);
  if (AxisLabelstyle == UserLabels) AxisLabelstyle = GridLabels;
}

void TMapLayout::SetMapHelperGeometry() {
  ViewFrame.x2 = Layoutstyle == HeadingAbove ? 2300 : 2050;
  ViewFrame.y2 = 2000;
  if (Layoutstyle == HeadingAbove)
    MapHelperGeometry = {ViewFrame.x1 + 300, ViewFrame.y1 + 250, ViewFrame.x2, 1750};
  else if (Layoutstyle == Minimal)
    MapHelperGeometry = {200, 50, ViewFrame.x2, ViewFrame.y2 - 50};
  else
    MapHelperGeometry = {ViewFrame.x1 + 200, ViewFrame.y1 + 50, ViewFrame.x2, ViewFrame.y2 - 250};
}

void TMapLayout::SetupDimensions() {
  x_grids = std::max(x_grids, 1);
  y_grids = std::max(y_grids, 1);
  if (std::ssize(_xup) <= x_grids || std::ssize(_yup) <= y_grids) SizeArrays(x_grids, y_grids);
  if (mapCoreShape == CircularCore) {
    const TArea2D& inset = DistPolar2Viewframe;
    const int left = ViewFrame.x1 + inset.x1, top = ViewFrame.y1 + inset.y1;
    const int side = std::min(ViewFrame.x2 - inset.x2 - left, ViewFrame.y2 - inset.y2 - top);
    MapCore = {left, top, left + side, top + side};
    return;
  }

  const TMapRect& room = MapHelperGeometry;
  const double extentX = PositiveOrOne(ColumnLines().Extent()), extentY = PositiveOrOne(RowLines().Extent());
  const double scaleX = PositiveOrOne(XAxisStyle.Scale), scaleY = PositiveOrOne(YAxisStyle.Scale);
  const float unit = Scalemode == FitToPage ? FittingUnit(extentX * scaleX, extentY * scaleY, room) : PixelUnitFixed;
  pixel_XUnit = static_cast<float>(unit * scaleX);
  Pixel_Yunit = static_cast<float>(unit * scaleY);

  const double width = extentX * pixel_XUnit, height = extentY * Pixel_Yunit;
  MapCore.x1 = room.x1 + RoundToPage((room.x2 - room.x1 - width) / 2);
  MapCore.y1 = room.y1 + RoundToPage((room.y2 - room.y1 - height) / 2);
  MapCore.x2 = MapCore.x1 + RoundToPage(width);
  MapCore.y2 = MapCore.y1 + RoundToPage(height);

  MeasureCentres(xspacing, x_grids, true, DistOrigin_xm);
  MeasureCentres(yspacing, y_grids, OriginAtTop, DistOrigin_ym);
  PlaceCells(xspacing, x_grids, MapCore.x1, pixel_XUnit, _xup, _xc);
  PlaceCells(yspacing, y_grids, MapCore.y1, Pixel_Yunit, _yup, _yc);
}

TMapRect TMapLayout::ShownCells() const {
  return {std::max(PlotArea.x1, 0), std::max(PlotArea.y1, 0), std::min(PlotArea.x2, x_grids - 1),
          std::min(PlotArea.y2, y_grids - 1)};
}

TMapPoint TMapLayout::FindGridbyPixel(float px, float py) const {
  // The core's right and lower edges are rounded, and may lie a little beyond the last grid line.
  if (!MapCore.Contains(px, py)) return NoCell;
  return FindGridbyUnit(std::min((px - MapCore.x1) / pixel_XUnit, ColumnLines().Extent()),
                        std::min((py - MapCore.y1) / Pixel_Yunit, RowLines().Extent()));
}

TMapPoint TMapLayout::FindGridbyUnit(float ux, float uy) const {
  const TMapPoint cell{ColumnLines().CellAt(ux), RowLines().CellAt(uy)};
  return cell.x < 0 || cell.y < 0 ? NoCell : cell;
}

}  // namespace quorvel
