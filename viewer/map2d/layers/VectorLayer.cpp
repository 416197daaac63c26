#include "viewer/map2d/layers/VectorLayer.h"

#include <array>
#include <cmath>
#include <random>
#include <vector>

#include "common/text/Numbers.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {

// Gathers the strokes of arrows of one colour and draws them together.
class TVectorlayer::Arrows {
 public:
  explicit Arrows(Canvas& canvas) : canvas_(canvas) { canvas_.Mode = PenMode::Copy; }
  ~Arrows() { Draw(); }

  void SetColor(TColor color) {
    if (color != color_ || strokes_.size() > 4096) Draw();
    color_ = color;
  }
  void AddStroke(QPointF from, QPointF to) { strokes_.emplace_back(from, to); }
  void AddHead(const std::array<QPointF, 3>& corners) { heads_.push_back(corners); }

 private:
  void Draw() {
    canvas_.Pen = {color_, 0};
    canvas_.Brush = {color_};
    canvas_.Lines(strokes_);
    for (const auto& head : heads_) canvas_.Polygon(head);
    strokes_.clear();
    heads_.clear();
  }

  Canvas& canvas_;
  TColor color_ = clBlack;
  std::vector<QLineF> strokes_;
  std::vector<std::array<QPointF, 3>> heads_;
};

void TVectorlayer::ClearLayer() {
  ClearGrid(Data);
  ClearGrid(Data2);
}

void TVectorlayer::ResetLayerSettings() {
  Visible = false;
  Legend.ResetSettings();
}

void TVectorlayer::DrawLayer() {
  constexpr int MostRandomVectors = 200'000;  // more only blacken the map, and freeze the viewer
  if (!Visible) return;
  if (Legend.UseDatacolors && AssignedDatalayer->Legend.autoscale) AssignedDatalayer->FindMinMax();
  Arrows arrows(*Layout.mycanvas);
  if (Legend.useRandomVectors)
    DrawRandomVectors(arrows, std::min(Legend.NrRandomVectors, MostRandomVectors));
  else
    DrawGridVectors(arrows);
}

void TVectorlayer::DrawGridVectors(Arrows& arrows) const {
  const TMapRect shown = Layout.ShownCells();
  for (int j = shown.y1; j <= shown.y2; ++j)
    for (int i = shown.x1; i <= shown.x2; ++i) DrawVectorArrow(arrows, Layout._xc[i], Layout._yc[j], i, j);
}

void TVectorlayer::DrawRandomVectors(Arrows& arrows, int count) const {
  const TMapRect& core = Layout.MapCore;
  if (core.x2 <= core.x1 || core.y2 <= core.y1) return;
  const GridLines columns = Layout.ColumnLines(), rows = Layout.RowLines();
  std::mt19937 random;  // the same points at every drawing: the print shows what the screen showed
  std::uniform_int_distribution across(0, core.x2 - core.x1 - 1), down(0, core.y2 - core.y1 - 1);
  for (int n = 0; n < count; ++n) {
    const int x = across(random), y = down(random);
    const int i = columns.CellAt(x / Layout.pixel_XUnit), j = rows.CellAt(y / Layout.Pixel_Yunit);
    if (i >= 0 && j >= 0 && Layout.isinPlotarea(i, j)) DrawVectorArrow(arrows, core.x1 + x, core.y1 + y, i, j);
  }
}

void TVectorlayer::DrawVectorArrow(Arrows& arrows, int px, int py, int i, int j) const {
  const double right = Data(i, j), down = -Data2(i, j);
  const double magnitude = std::sqrt(right * right + down * down);
  if (!std::isfinite(magnitude) || Data(i, j) == Legend.NoDataID || Data2(i, j) == Legend.NoDataID) return;
  arrows.SetColor(Legend.UseDatacolors ? AssignedDatalayer->GetDataColor(i, j) : Legend.Color);
  const QPointF start(px, py);
  if (magnitude == 0) {
    if (Legend.PlotZero) arrows.AddStroke(start, start);
    return;
  }

  const QPointF tip = start + QPointF(RoundToPage(right / Legend.Scaling()), RoundToPage(down / Legend.Scaling()));
  const double cosine = right / magnitude, sine = down / magnitude;
  const auto corner = [&](double along, double across) {
    return tip + QPointF(RoundToWhole(along * cosine - across * sine), RoundToWhole(along * sine + across * cosine));
  };
  arrows.AddStroke(start, tip);
  if (Legend.FillVectorHeads) {
    arrows.AddHead({tip, corner(-4, 4), corner(-4, -4)});
  } else {
    arrows.AddStroke(tip, corner(-4, 4));
    arrows.AddStroke(tip, corner(-4, -4));
  }
}

void TVectorlayerLegend::ResetSettings() {
  ResetBase("<Place Title Vectors>", "<Place Unit>");
  Visible = PlotZero = useRandomVectors = FillVectorHeads = UseDatacolors = false;
  NrRandomVectors = 10000;
  scaling = DefaultScaling;
  NrArrows = 5;
  Color = clBlack;
}

void TVectorlayerLegend::Plot(bool) {
  if (!Visible) return;
  Canvas& canvas = *Layout.mycanvas;
  const int top = PlotTitle(), tail = Position.x1 + 10 * ArrowsShown();
  canvas.Pen = {Color, 2};
  canvas.Brush = {Color};
  Position.x2 = tail + 30;
  Position.y2 = top + 45 * ArrowsShown() - 41;
  for (int k = 1, y = top; k <= ArrowsShown(); ++k, y += 45) {
    const int tip = tail - 10 * k;
    canvas.Line(tail, y, tip, y);
    canvas.Polygon(std::array{QPointF(tip, y), QPointF(tip + 4, y - 4), QPointF(tip + 4, y + 4)});
    Position.x2 = PlotLabel(tail + 30, y - 20, FixedText(10.0 * k * Scaling(), 2, 2) + " " + nameDataUnit);
  }
}

}  // namespace quorvel
