#include "viewer/map2d/layers/SymbolLayer.h"

#include <cmath>

#include "common/text/Numbers.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {

void TSymbollayerLegend::ResetSettings() {
  ResetBase("<Place Title Symbol>", "%");
  Visible = false;
  normalizevalue = 100;
  Symbolcolor = clBlack;
  drawoptionexceeing = ExceedingFull;
  scalesymbol = 0.8f;
  numbersymbols = 5;
}

void TSymbollayerLegend::Plot(bool) {
  if (!Visible) return;
  Canvas& canvas = *Layout.mycanvas;
  numbersymbols = std::min(numbersymbols, MaxSymbols);
  const int x = Position.x1, top = PlotTitle();
  canvas.Font.Height = 30;
  canvas.Font.Vertical = AlignY::Bottom;
  Position.x2 = x + 130;
  Position.y2 = top + 80 * numbersymbols;
  for (int n = 0; n < numbersymbols; ++n) {
    const int y = top + 80 * n;
    const double fraction = numbersymbols == 1 ? 1 : n / (numbersymbols - 1.0);
    canvas.Brush = {Symbolcolor};
    if (fraction > 0) canvas.Pie(x + 20, y, x + 90, y + 70, fraction);
    canvas.Brush = NoBrush;
    canvas.Ellipse(x + 20, y, x + 90, y + 70);
    Position.x2 = PlotLabel(x + fineadjust.distLabelSymbols + 100, y + 48,
                            FixedText(fraction * normalizevalue, 2) + " " + nameDataUnit);
  }
}

void TSymbollayer::ResetLayerSettings() {
  Visible = false;
  legend.ResetSettings();
}

void TSymbollayer::DrawLayer() {
  if (!Visible) return;
  if (legend.normalizevalue == 0) legend.normalizevalue = 1;
  const TMapRect shown = Layout.ShownCells();
  for (int y = shown.y1; y <= shown.y2; ++y)
    for (int x = shown.x1; x <= shown.x2; ++x) DrawGrid(x, y, Data(x, y));
}

void TSymbollayer::DrawGrid(int x, int y, float value) {
  if (value == legend.NoDataID || std::isnan(value)) return;
  Canvas& canvas = *Layout.mycanvas;
  const TMapRect cell{Layout._xup[x], Layout._yup[y], Layout._xup[x + 1], Layout._yup[y + 1]};
  const int cx = (cell.x1 + cell.x2) / 2, cy = (cell.y1 + cell.y2) / 2;
  const int diameter = RoundToPage(std::min(cell.x2 - cell.x1, cell.y2 - cell.y1) * legend.scalesymbol);
  const int radius = std::clamp(diameter / 2, 0, MapPageWidth);
  canvas.Pen = {};
  canvas.Brush = {};
  canvas.Ellipse(cx - radius, cy - radius, cx + radius, cy + radius);

  double fraction = double{value} / legend.normalizevalue;
  TColor color = legend.Symbolcolor;
  if (!(fraction > 0.01)) return;
  if (fraction > 1) {
    const int option = legend.drawoptionexceeing;
    if (option == TSymbollayerLegend::ExceedingEmpty) return;
    if (option == TSymbollayerLegend::ExceedingRed) color = clRed;
    const bool full = option == TSymbollayerLegend::ExceedingFull || option == TSymbollayerLegend::ExceedingRed;
    fraction = full ? 1 : fraction - std::ceil(fraction) + 1;  // else the sector starts anew at each full turn
  }
  canvas.Pen = {color};
  canvas.Brush = {color};
  canvas.Pie(cx - radius, cy - radius, cx + radius, cy + radius, fraction);
}

}  // namespace quorvel
