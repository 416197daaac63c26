// Ticks, labels and titles of both axes.

#include <algorithm>
#include <cmath>
#include <vector>

#include "common/text/Numbers.h"
#include "viewer/map2d/page/Canvas.h"
#include "viewer/map2d/page/MapLayout.h"

namespace quorvel {
namespace {

constexpr int LabelTick = 34, SkippedLabelTick = 15, MinorTick = 6;
constexpr int LabelHeight = 40;
constexpr int Leeway = 12;  // by which a label may be shifted

// One axis as it is walked from its origin.
struct Axis {
  TMapAxisStyle& style;
  const std::vector<float>& spacing;
  const std::vector<std::string>& userLabels;
  int cells;
  bool backwards;  // the origin lies at the last grid line
  int start;       // of the origin on the page
  double unit;     // page units per metre, with the sign of the walk
  double labelTolerance;
};

struct Label {
  int place;
  std::string text;
  std::string smallText = {};  // stands before the text in the style of topographic maps
};

struct Marks {
  std::vector<Label> labels;
  std::vector<int> minorTicks;
};

bool IsMultiple(double value, double step, double tolerance) {
  constexpr double SinglePrecision = 2e-7;  // a step of 0.1 is stored a little too large
  const double quotient = std::abs(value / step) * (1 + SinglePrecision);
  return quotient - std::trunc(quotient) < tolerance + quotient * 2 * SinglePrecision;
}

Label MakeLabel(const TMapLayout& layout, const Axis& axis, int place, int line, double value) {
  const double shown = layout.useAbsKoord ? value + axis.style.Origin : value;
  switch (layout.AxisLabelstyle) {
    case TMapLayout::GridLabels:
      return {place, FixedText(shown, layout.useAbsKoord ? 2 : 0)};
    case TMapLayout::MapLabels: {
      const SplitLabel parts = SplitCoordinateLabel(shown);
      return {place, parts.second, parts.first};
    }
    case TMapLayout::UserLabels:
      return {place, axis.userLabels[line]};
    default:
      return {place, ""};
  }
}

Marks FindMarks(const TMapLayout& layout, const Axis& axis) {
  if (axis.style.tickfreq == 0) axis.style.tickfreq = 1;
  if (axis.style.labelFreq == 0) axis.style.labelFreq = 1;
  Marks marks;
  double distance = 0;
  for (int step = 0; step <= axis.cells; ++step) {
    const int line = axis.backwards ? axis.cells - step : step;
    if (step > 0) distance = RoundToDigit(distance + axis.spacing[axis.backwards ? line : line - 1], -3);
    const double value = layout.useAbsKoord ? distance : step;
    const int place = axis.start + RoundToPage(distance * axis.unit);
    if (IsMultiple(value, axis.style.labelFreq, axis.labelTolerance))
      marks.labels.push_back(MakeLabel(layout, axis, place, line, value));
    if (IsMultiple(value, axis.style.tickfreq, 0.001)) marks.minorTicks.push_back(place);
  }
  return marks;
}

// Only every so many labels are written where they would run into each other: the least number that leaves each its
// room. The ticks of the others are shorter.
std::size_t LabelStride(const std::vector<Label>& labels, int room) {
  const auto leavesRoom = [&](std::size_t stride) {
    for (std::size_t n = stride; n < labels.size(); n += stride)
      if (std::abs(labels[n].place - labels[n - stride].place) < room) return false;
    return true;
  };
  for (std::size_t decade = 1;; decade *= 10)
    for (const int factor : {1, 2, 5})
      if (leavesRoom(factor * decade)) return factor * decade;
}

// The ticks as those of an x axis: the core reaches from `near`, where the labels are, to `far`.
std::vector<QLineF> TickLines(const Marks& marks, std::size_t stride, int near, int far, bool bothSides) {
  const int outwards = SignOf(near - far);
  std::vector<QLineF> lines;
  const auto add = [&](int place, int length) {
    lines.emplace_back(place, near, place, near + outwards * length);
    if (bothSides) lines.emplace_back(place, far, place, far - outwards * length);
  };
  for (std::size_t n = 0; n < marks.labels.size(); ++n)
    add(marks.labels[n].place, n % stride == 0 ? LabelTick : SkippedLabelTick);
  for (const int place : marks.minorTicks) add(place, MinorTick);
  return lines;
}

int WidestLabel(const Canvas& canvas, const std::vector<Label>& labels) {
  int widest = 1;
  for (const Label& label : labels) widest = std::max(widest, canvas.TextWidth(label.smallText + label.text));
  return widest;
}

void WriteInHeight(Canvas& canvas, int height, AlignX alignment, int x, int y, const std::string& text) {
  canvas.Font.Height = height;
  canvas.Font.Horizontal = alignment;
  canvas.TextOut(x, y, text);
}

}  // namespace

SplitLabel SplitCoordinateLabel(double value) {
  const auto whole = static_cast<long long>(std::isfinite(value) ? std::min(std::abs(value), 1e15) : 0);
  const auto padded = [](long long number, std::size_t digits) {
    const std::string text = IntText(number);
    return std::string(digits - text.size(), '0') + text;
  };
  return {(value <= -1 ? "-" : "") + IntText(whole / 100000),
          padded(whole % 100000 / 1000, 2) + "," + padded(whole % 1000, 3)};
}

void TMapLayout::LabelXAxis() {
  Canvas& canvas = *mycanvas;
  const Marks marks =
      FindMarks(*this, {XAxisStyle, xspacing, xlabels, x_grids, false, MapCore.x1, pixel_XUnit, 0.0001});
  SetTextDefaults();
  WriteInHeight(canvas, LabelHeight, AlignX::Centre, (MapCore.x1 + MapCore.x2) / 2,
                RoundToPage(double(MapCore.y2) + XAxisStyle.labeloffset), XAxisStyle.name);

  const int widest = WidestLabel(canvas, marks.labels);
  const std::size_t stride = LabelStride(marks.labels, widest + 2 * Leeway);
  const int rightLimit = Layoutstyle == HeadingBeside ? ViewFrame.x2 - 6 : MapPageWidth;  // a line of the frame
  for (std::size_t n = 0; n < marks.labels.size(); n += stride) {
    const Label& label = marks.labels[n];
    const int overhang = label.place + widest / 2 - rightLimit;
    if (overhang > Leeway) break;
    const int x = label.place - std::max(overhang, 0);
    if (AxisLabelstyle == MapLabels) {
      WriteInHeight(canvas, 25, AlignX::Right, x - 10, MapCore.y2 + 30, label.smallText);
      WriteInHeight(canvas, 30, AlignX::Left, x - 10, MapCore.y2 + 45, label.text);
    } else {
      canvas.TextOut(x, MapCore.y2 + 35, label.text);
    }
  }

  if (XAxisStyle.LinesThroughMap)
    for (const Label& label : marks.labels) canvas.Line(label.place, MapCore.y1, label.place, MapCore.y2);
  canvas.Pen.Width = 2;
  canvas.Lines(TickLines(marks, stride, MapCore.y2, MapCore.y1, AxisLabelstyle == MapLabels));
}

void TMapLayout::LabelYAxis() {
  Canvas& canvas = *mycanvas;
  const Marks marks = FindMarks(
      *this, OriginAtTop ? Axis{YAxisStyle, yspacing, ylabels, y_grids, false, MapCore.y1, Pixel_Yunit, 0.001}
                         : Axis{YAxisStyle, yspacing, ylabels, y_grids, true, MapCore.y2, -Pixel_Yunit, 0.0001});
  SetTextDefaults();
  // Beside a wide map the title would leave the frame or the page.
  const int leftmost = Layoutstyle == Minimal ? 0 : ViewFrame.x1 + 5;
  const int titleLeft = std::max(leftmost, RoundToPage(MapCore.x1 - 100.0 - YAxisStyle.labeloffset));
  canvas.Font.Angle = 90;
  WriteInHeight(canvas, LabelHeight, AlignX::Centre, titleLeft, (MapCore.y1 + MapCore.y2) / 2, YAxisStyle.name);

  canvas.Font = {.Name = GlobalFontname, .Vertical = AlignY::Bottom};
  // Long numbers get smaller before they reach the title.
  const int labelRight = MapCore.x1 - 35, room = labelRight - titleLeft - LabelHeight - 5;
  const int height = std::clamp(LabelHeight * room / WidestLabel(canvas, marks.labels), 24, LabelHeight);
  const std::size_t stride = LabelStride(marks.labels, LabelHeight);
  for (std::size_t n = 0; n < marks.labels.size(); n += stride) {
    const Label& label = marks.labels[n];
    if (AxisLabelstyle == MapLabels) {
      WriteInHeight(canvas, 25, AlignX::Right, MapCore.x1 - 125, label.place - 15, label.smallText);
      WriteInHeight(canvas, 30, AlignX::Left, MapCore.x1 - 125, label.place, label.text);
    } else {
      WriteInHeight(canvas, height, AlignX::Right, labelRight, label.place + height / 2 - 3, label.text);
    }
  }

  if (YAxisStyle.LinesThroughMap)
    for (const Label& label : marks.labels) canvas.Line(MapCore.x1, label.place, MapCore.x2, label.place);
  std::vector<QLineF> ticks = TickLines(marks, stride, MapCore.x1, MapCore.x2, AxisLabelstyle == MapLabels);
  for (QLineF& tick : ticks) tick = {tick.p1().transposed(), tick.p2().transposed()};
  canvas.Pen.Width = 2;
  canvas.Lines(ticks);
}

}  // namespace quorvel
