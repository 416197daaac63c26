#include "viewer/map2d/layers/BaseLayer.h"

#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

constexpr int RightLimit = MapPageWidth - 60;  // a little short of the page's frame

}  // namespace

void ClearGrid(Field2<float>& grid) {
  grid.Resize(MapGridsX + 1, MapGridsY + 1);
  grid.Fill(0);
}

void TBaseMaplayer::FindMinMax() {
  ValueRange range;
  for (int i = 0; i < Layout.x_grids; ++i)
    for (int j = 0; j < Layout.y_grids; ++j) range.Count(Data(i, j));
  MinValue = range.Min();
  MaxValue = range.Max();
}

bool TBaseMaplayer::HasValues(const Field2<float>& grid) const {
  for (int i = 0; i < Layout.x_grids; ++i)
    for (int j = 0; j < Layout.y_grids; ++j)
      if (grid(i, j) != 0) return true;
  return false;
}

float TBaseMaplayer::getdata(int i, int j) const {
  const bool inside = i >= 0 && i <= Layout.x_grids && j >= 0 && j <= Layout.y_grids;
  return inside && i < Data.SizeI() && j < Data.SizeJ() ? Data(i, j) : 0;
}

void TBaseLayerLegend::SetDefaultGraphStyles() {
  Layout.SetTextDefaults();
  SetLabelStyle();
  Layout.mycanvas->Font.Bold = Layout.mycanvas->Font.Italic = true;
}

void TBaseLayerLegend::SetLabelStyle() {
  Layout.mycanvas->Brush = {};
  Layout.mycanvas->Font = {.Name = Layout.GlobalFontname, .Color = Selected ? clRed : clBlack};
}

void TBaseLayerLegend::ShowBoundingBox() {
  Layout.mycanvas->Pen = {clSilver};
  Layout.mycanvas->Brush = NoBrush;
  Layout.mycanvas->Rectangle(Position);
}

int TBaseLayerLegend::PlotTitle() {
  SetDefaultGraphStyles();
  const int height = Layout.PlotTextBox(Position.x1, Position.y1, Title, 30, RightLimit - Position.x1);
  SetLabelStyle();
  return Position.y1 + height + fineadjust.distTitleSymbols;
}

int TBaseLayerLegend::PlotLabel(int x, int y, const std::string& text) {
  Layout.mycanvas->TextOut(x, y, text, RightLimit - x);
  return std::min(x + Layout.mycanvas->TextWidth(text), std::max(x, RightLimit));
}

}  // namespace quorvel
