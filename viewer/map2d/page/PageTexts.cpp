// Titles, footnotes and frames of the page.

#include <QString>
#include <algorithm>
#include <string_view>
#include <utility>

#include "common/system/DateTime.h"
#include "common/system/Paths.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/map2d/page/Canvas.h"
#include "viewer/map2d/page/MapLayout.h"

namespace quorvel {
namespace {

constexpr int FrameRight = MapPageWidth - 50;

// Where the first line of a text ends: behind the last break point that fits, else behind the first one there is.
qsizetype FirstLineLength(const QString& text, int lineLength) {
  qsizetype length = 0;
  for (qsizetype n = 1; n < text.size(); ++n) {
    const bool blank = text[n] == ' ' || text[n] == '\t';
    if (!blank && text[n] != '-') continue;
    const qsizetype visible = blank ? n : n + 1;
    if (visible > lineLength && length > 0) break;
    length = n + 1;
  }
  return length > 0 ? length : text.size();
}

std::string FigureWord(int language) {
  if (language == TMapLayout::German) return "Abbildung ";
  return language == TMapLayout::English || language == TMapLayout::French ? "Figure " : "";
}

}  // namespace

std::vector<std::string> WrapText(const std::string& text, int lineLength) {
  std::vector<std::string> lines;
  for (QString rest : QString::fromStdString(text).split('\\')) {
    do {
      const qsizetype length = rest.size() > lineLength ? FirstLineLength(rest, lineLength) : rest.size();
      QString line = rest.left(length);
      rest.remove(0, length);
      if (!rest.isEmpty() && line.back().isSpace()) line.chop(1);
      lines.push_back(line.toStdString());
    } while (!rest.isEmpty());
  }
  return lines;
}

std::string TMapLayout::ExpandTextMacros(const std::string& text) const {
  const DateTime now = LocalNow();
  const std::pair<std::string_view, std::string> macros[] = {
      {"%c", "© Quorvel"},
      {"%v", ViewerTitle},
      {"%d", DateText(now)},
      {"%t", TimeText(now)},
      {"%D", DateTimeText(now)},
      {"%f", FileNameOf(MapFileName)},
      {"%F", MapFileName},
      {"%n", figureNumber},
      {"%N", FigureWord(language) + figureNumber},
      {"%LD", DataLegendTitle ? *DataLegendTitle : ""},
  };
  std::string result;
  for (std::string_view rest = text; !rest.empty();) {
    const auto* macro = std::ranges::find_if(macros, [&](const auto& m) { return rest.starts_with(m.first); });
    const bool found = macro != std::end(macros);
    const std::string_view taken = found ? macro->first : rest.substr(0, rest[0] == '%' ? 2 : 1);
    result += found ? std::string_view(macro->second) : taken;
    rest.remove_prefix(taken.size());
  }
  return result;
}

void TMapLayout::SetTextDefaults() {
  mycanvas->Brush = {};
  mycanvas->Pen = {};
  mycanvas->Mode = PenMode::Copy;
  mycanvas->Font = {GlobalFontname};
}

int TMapLayout::PlotTextBox(int x, int y, const std::string& text, int lineLength, int room) {
  const std::vector<std::string> lines = WrapText(text, lineLength);
  double widest = 1;
  for (const std::string& line : lines) widest = std::max<double>(widest, mycanvas->TextWidth(line));
  int height = 0;
  for (const std::string& line : lines) {
    mycanvas->TextOut(x, y + height, line, room * (mycanvas->TextWidth(line) / widest));
    height = RoundToPage(double(height) + mycanvas->Font.Height);
  }
  return height;
}

int TMapLayout::DrawTitle() {
  if (Layoutstyle != HeadingAbove && Layoutstyle != HeadingBeside) return ViewFrame.y1;
  const bool above = Layoutstyle == HeadingAbove;
  const int x = above ? (MapCore.x1 + MapCore.x2) / 2 : 2500;
  const int y = above ? (MapCore.y1 + 25) / 2 : ViewFrame.y1 + 100;
  const int room = 2 * (std::min(x - ViewFrame.x1, FrameRight - x) - 15);

  mycanvas->Font = {.Name = Maintitle.fontname,
                    .Height = Maintitle.fontsize,
                    .Horizontal = AlignX::Centre,
                    .Vertical = AlignY::Bottom};
  const int titleHeight = PlotTextBox(x, y, ExpandTextMacros(Maintitle.caption), above ? 80 : 30, room);
  mycanvas->Font.Height = 30;
  if (above)
    PlotTextBox(x, y + titleHeight, ExpandTextMacros(subtitle.caption), 80, room);
  else
    mycanvas->TextOut(x, y + titleHeight, ExpandTextMacros(subtitle.caption), room);
  return above ? ViewFrame.y1 : y + titleHeight;
}

void TMapLayout::DrawMapFootnote() {
  if (!DrawFootnote || Layoutstyle == Minimal) return;
  mycanvas->Font = {.Name = bodytext1.fontname, .Height = 30, .Bold = true};
  const std::string left = ExpandTextMacros(bodytext1.caption), right = ExpandTextMacros(bodytext2.caption);
  // They share the line by their widths, so that both get smaller alike before they meet.
  constexpr int Gap = 40;
  const double leftWidth = mycanvas->TextWidth(left), rightWidth = mycanvas->TextWidth(right);
  const double share = (FrameRight - Gap - double(ViewFrame.x1)) / std::max(leftWidth + rightWidth, 1.0);
  mycanvas->TextOut(ViewFrame.x1, MapPageHeight - 80, left, share * leftWidth);
  mycanvas->Font.Horizontal = AlignX::Right;
  mycanvas->TextOut(FrameRight, MapPageHeight - 80, right, share * rightWidth);
  mycanvas->Font.Bold = false;
}

void TMapLayout::DrawMapFrame(bool is3D) {
  Canvas& canvas = *mycanvas;
  canvas.Pen = {clBlack, 2};
  canvas.Brush = NoBrush;
  canvas.Mode = PenMode::Copy;
  const auto [x1, y1, x2, y2] = MapCore;
  if (!is3D && mapCoreShape == CircularCore) {
    canvas.Ellipse(x1, y1, x2, y2);
  } else if (!is3D) {
    canvas.Rectangle(MapCore);
    canvas.Rectangle(AxisLabelstyle == GridLabels ? TMapRect{x1 - 15, y1, x2, y2 + 15}
                                                  : TMapRect{x1 - 25, y1 - 25, x2 + 25, y2 + 25});
  }
  if (!DrawMapBorder || Layoutstyle == Minimal) return;
  canvas.Rectangle(ViewFrame.x1, ViewFrame.y1, FrameRight, MapPageHeight - 100);
  if (Layoutstyle == HeadingBeside) canvas.Line(ViewFrame.x2, ViewFrame.y1, ViewFrame.x2, ViewFrame.y2);
}

}  // namespace quorvel
