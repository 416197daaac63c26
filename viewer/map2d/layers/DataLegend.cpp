#include "viewer/map2d/layers/DataLegend.h"

#include <algorithm>
#include <iterator>

#include "common/text/Numbers.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

struct Words {
  std::string below, above, to, noData;
};

const Words& WordsOf(int language) {
  static const Words words[] = {{" unner ", " druebr ", " nach ", " nikkes "},
                                {" unter ", " über ", " bis ", " Keine Daten "},
                                {" below ", " above ", " to ", " No Data "},
                                {" sous ", " sur ", " a ", " Pas des valeurs "}};
  return words[language >= 0 && language < std::ssize(words) ? language : int{TMapLayout::English}];
}

}  // namespace

void TDatalayerLegend::ResetSettings() {
  ResetBase("<Place title data>", "<Place unit>");
  Visible = true;
  firstvalueLegend = Stepsize = 1;
  firstcolor = numbercolors = 10;
  nrdigits = 2;
  autoscale = SkipNodataID = ignorespecials = ShowMinMaxData = ShowNotClassifiedData = true;
  invertLegendColors = multicolor = Shownodatafield = classifieddata = false;
  Classification = {};
  NoDataSpace = 20;
  MinMaxSpace = 30;
}

void TDatalayerLegend::Fit() {
  if (!autoscale) return;
  const double range = double{DataMaxvalue} - DataMinvalue;
  Stepsize = range > 0 ? static_cast<float>(range / Steps()) : 1;
  firstvalueLegend = DataMinvalue;
}

void TDatalayerLegend::FitTo(float minimum, float maximum) {
  DataMinvalue = minimum;
  DataMaxvalue = maximum;
  Fit();
}

PalettePosition TDatalayerLegend::QueryColorbyValue(float value, bool Grayscale) const {
  const int last = Steps() - 1;
  const double steps = (double{value} - firstvalueLegend) / Step();
  const int step = steps >= last ? last : steps > 0 ? static_cast<int>(steps) : 0;
  const float fraction = steps > 0 && step < last ? static_cast<float>(steps - step) : 0;
  const int index = IndexOfStep(step);
  return {Grayscale ? index - firstcolor + 20 : index, fraction};
}

PalettePosition TDatalayerLegend::QueryColorClassbyValue(float value) const {
  const std::vector<TDataClass>& classes = Classification.DataClass;
  for (int n = std::min(static_cast<int>(classes.size()), 10) - 1; n > 0; --n)
    if (value >= classes[n].lowerBound && value < classes[n].upperBound) return {n};
  return {0};
}

// With inverted colours the next step is the entry before, so that is where a step's colour runs to.
TColor TDatalayerLegend::ColorAt(PalettePosition position, bool grey) const {
  if (!multicolor) return ColorPalette->Selectcolor(position.index, 0, grey);
  if (invertLegendColors) position = {position.index - 1, 1 - position.fraction};
  return ColorPalette->SelectcolorMC(position.index, position.fraction, 0, grey);
}

TColor TDatalayerLegend::GetStepColor(float value, bool grey) const { return ColorAt(QueryColorbyValue(value), grey); }

TColor TDatalayerLegend::GetBrushColor(float value) const {
  return classifieddata ? ColorAt(QueryColorClassbyValue(value), false) : GetStepColor(value);
}

tNRGBcolor TDatalayerLegend::GetBrushColorNRGB(float value) const { return Color2NRGB(GetStepColor(value)); }

int TDatalayerLegend::GetHeight() const {
  if (!Visible) return 0;
  return 50 * Steps() + (Shownodatafield ? NoDataSpace + 50 : 0) + (ShowMinMaxData ? MinMaxSpace + 100 : 0);
}

std::string TDatalayerLegend::NumberText(double value) const {
  return FixedText(value, std::clamp(nrdigits, 0, 15), 3);
}

void TDatalayerLegend::Plot(bool) {
  if (!Visible) return;
  Fit();
  const int top = PlotTitle();
  if (classifieddata) multicolor = false;
  Position.x2 = LabelColumn();
  if (multicolor)
    PlotMulticolor(top);
  else
    PlotSteps(top);
  if (ShowMinMaxData) PlotMinMax();
}

void TDatalayerLegend::PlotSteps(int top) {
  Canvas& canvas = *Layout.mycanvas;
  const Words& words = WordsOf(Layout.language);
  const int pitch = fineadjust.heightSymbols + fineadjust.VerticalSpaceSymbols;
  const int rows = classifieddata ? static_cast<int>(Classification.DataClass.size()) : Steps();
  const auto plotRow = [&](int y, TColor color, const std::string& label) {
    canvas.Brush = {color};
    canvas.Rectangle(Position.x1, y, Position.x1 + fineadjust.WidthSymbols, y + fineadjust.heightSymbols);
    Position.x2 = std::max(Position.x2, PlotLabel(LabelColumn(), y, label));
  };
  const auto labelOf = [&](int row) {
    if (classifieddata) return Classification.DataClass[row].Title;
    const std::string below = words.below + StepText(row + 1) + " " + nameDataUnit;
    const std::string above = words.above + StepText(row) + " " + nameDataUnit;
    if (row == 0) return rows == 1 ? below + "," + above : below;
    return row == rows - 1 ? above : " " + StepText(row) + words.to + StepText(row + 1) + " " + nameDataUnit;
  };

  for (int row = 0; row < rows; ++row)
    plotRow(top + row * pitch, ColorPalette->Selectcolor(IndexOfStep(row), 0), labelOf(row));
  const int y = top + rows * pitch + NoDataSpace;
  if (classifieddata ? ShowNotClassifiedData : Shownodatafield)
    plotRow(y, clWhite, classifieddata ? Classification.TitleAllOtherValues : words.noData);
  Position.y2 = y + fineadjust.heightSymbols;
}

void TDatalayerLegend::PlotMulticolor(int top) {
  constexpr int Band = 50, StripsPerBand = 10;
  Canvas& canvas = *Layout.mycanvas;
  const int left = Position.x1, right = left + fineadjust.WidthSymbols, barTop = top + 20;

  const int strips = (Steps() - 1) * StripsPerBand;
  Field2<TColor> colors(1, strips);
  std::vector<int> edges{barTop};
  for (int n = 0; n < strips; ++n) {
    colors(0, n) = ColorAt({IndexOfStep(n / StripsPerBand), (n % StripsPerBand + 1.f) / StripsPerBand}, false);
    edges.push_back(edges.back() + Band / StripsPerBand);
  }
  canvas.FillCells(std::array{left, right}, edges, colors);
  canvas.Brush = NoBrush;
  canvas.Rectangle(left, barTop, right, edges.back());

  for (int n = 0; n < Steps(); ++n) {
    const std::string label = n == 0 ? "< " + StepText(n) : n == Steps() - 1 ? "> " + StepText(n) : StepText(n) + " ";
    canvas.Line(right, barTop + Band * n, right + 20, barTop + Band * n);
    Position.x2 = std::max(Position.x2, PlotLabel(LabelColumn(), top + Band * n - 2, label + " " + nameDataUnit));
  }
  Position.y2 = edges.back();

  if (!Shownodatafield) return;
  const int y = Position.y2 + NoDataSpace;
  canvas.Rectangle(left, y, right, y + 40);
  PlotLabel(LabelColumn(), Position.y2 + 25, WordsOf(Layout.language).noData);
  Position.y2 = y + 50;
}

void TDatalayerLegend::PlotMinMax() {
  Layout.mycanvas->Font.Color = clBlack;
  PlotLabel(Position.x1, Position.y2 + MinMaxSpace, "Min: " + NumberText(DataMinvalue) + " " + nameDataUnit);
  PlotLabel(Position.x1, Position.y2 + MinMaxSpace + 40, "Max: " + NumberText(DataMaxvalue) + " " + nameDataUnit);
  Position.y2 += MinMaxSpace + 40;
}

void TDatalayerLegend::DrawLegendColorBar(Canvas& canvas, TColor Background, bool ShowSelection) const {
  constexpr int Side = 10, PerRow = 10, Squares = 20;
  const int gap = ShowSelection ? 4 : 0;
  canvas.Mark(QRectF(0, 0, 130, 130), Background);
  if (multicolor) {
    const int top = gap + (invertLegendColors ? Side : 0);
    ColorPalette->DrawColorRow(canvas, 0, top, true);
    ColorPalette->DrawColorRow(canvas, PerRow, top + Side, true);
    return;
  }
  const int last = firstcolor + Steps() - 1;
  for (int n = 0; n < Squares; ++n) {
    const bool upper = (n < PerRow) != invertLegendColors;
    const int x = n % PerRow * Side;
    canvas.Mark(QRectF(x, upper ? gap : gap + Side, Side, Side),
                ColorPalette->Selectcolor(invertLegendColors ? last - n : n, 0));
    if (!ShowSelection || n < firstcolor || n > last) continue;
    const int line = upper ? gap / 2 : gap + gap / 2 + 2 * Side, tickTop = upper ? line : line - gap + 1;
    canvas.Mark(QRectF(x, line, Side, 1), clRed);
    if (n == firstcolor) canvas.Mark(QRectF(x, tickTop, 1, gap), clRed);
    if (n == last) canvas.Mark(QRectF(x + 8, tickTop, 1, gap), clRed);
  }
}

}  // namespace quorvel
