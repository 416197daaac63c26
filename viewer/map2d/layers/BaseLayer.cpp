#include "viewer/map2d/layers/BaseLayer.h"

#include <QScopedValueRollback>

#include "common/text/Strings.h"
#include "viewer/map2d/page/PageCanvas.h"

namespace quorvel {

void ClearGrid(Field2<float>& grid) {
  grid.Resize(MapGridsX + 1, MapGridsY + 1);
  grid.Fill(0);
}

void TBaseMaplayer::FindMinMax() {
  FindMinMaxOf([](int, int) { return true; });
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

void TBaseLayerLegend::ResetBase(const std::string& title, const std::string& unit) {
  defaultTitle_ = title;
  defaultUnit_ = unit;
  ForgetVariable();
  DataMinvalue = DataMaxvalue = 0;
  Selected = false;
  Position = {};
}

void TBaseLayerLegend::BeginVariable(const std::string& name, const std::string& unit) {
  const std::string variable(Trim(name + unit));
  if (!Variable.empty() && Variable != variable) ForgetVariable();
  Variable = variable;
}

void TBaseLayerLegend::ForgetVariable() {
  Title = defaultTitle_;
  nameDataUnit = defaultUnit_;
  NoDataID = MissingValue;
  Variable.clear();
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

int TBaseLayerLegend::MeasureHeight(bool Mode3d) {
  QImage nowhere(1, 1, QImage::Format_RGB32);
  const PageCanvas page(Layout, nowhere);
  Plot(Mode3d);
  return textBottom_ - Position.y1;
}

void TBaseLayerLegend::PlotScaled(double scale, bool Mode3d) {
  QPainter& painter = Layout.mycanvas->Painter();
  const QTransform page = painter.worldTransform();
  painter.translate((1 - scale) * QPointF(Position.x1, Position.y1));
  painter.scale(scale, scale);
  {
    Canvas scaled(painter);
    const QScopedValueRollback onScaled(Layout.mycanvas, &scaled);
    const QScopedValueRollback withScale(scale_, scale);
    Plot(Mode3d);
  }
  painter.setWorldTransform(page);
  Position.x2 = Position.x1 + RoundToPage(scale * (Position.x2 - Position.x1));
  Position.y2 = Position.y1 + RoundToPage(scale * (Position.y2 - Position.y1));
}

int TBaseLayerLegend::RightLimit() const {
  constexpr int NearTheFrame = MapPageWidth - 60;
  return Position.x1 + RoundToPage((NearTheFrame - Position.x1) / scale_);
}

int TBaseLayerLegend::PlotTitle() {
  SetDefaultGraphStyles();
  textBottom_ = Position.y1 + Layout.PlotTextBox(Position.x1, Position.y1, Title, 30, RightLimit() - Position.x1);
  SetLabelStyle();
  return textBottom_ + fineadjust.distTitleSymbols;
}

int TBaseLayerLegend::PlotLabel(int x, int y, const std::string& text) {
  Canvas& canvas = *Layout.mycanvas;
  canvas.TextOut(x, y, text, RightLimit() - x);
  textBottom_ = std::max(textBottom_, y + canvas.Font.Height);
  return std::min(x + canvas.TextWidth(text), std::max(x, RightLimit()));
}

}  // namespace quorvel
