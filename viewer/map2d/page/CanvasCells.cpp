// Cells without seams: pixel by pixel where the device has pixels, else as rectangles that overlap.

#include <algorithm>
#include <cmath>
#include <vector>

#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

// The pixels along one axis whose centres lie in a cell, and that cell for each of them.
struct PixelCells {
  int first = 0;
  std::vector<int> cells;
};

PixelCells CellsOfPixels(std::span<const int> edges, double scale, double shift, int pixels) {
  const auto pixelAt = [&](int edge) { return std::clamp(RoundToPage(edge * scale + shift), 0, pixels); };
  PixelCells result{pixelAt(edges.front()), {}};
  for (int cell = 0; cell + 1 < std::ssize(edges); ++cell)
    while (result.first + std::ssize(result.cells) < pixelAt(edges[cell + 1])) result.cells.push_back(cell);
  return result;
}

QRgb Opaque(TColor color) { return qRgb(RedOf(color), GreenOf(color), BlueOf(color)); }

bool ArePainted(const Field2<TColor>& colors, int from, int to, int row) {
  for (int i = from; i < to; ++i)
    if (colors(i, row) == clNone) return false;
  return true;
}

}  // namespace

void Canvas::FillCells(std::span<const int> xEdges, std::span<const int> yEdges, const Field2<TColor>& colors) {
  ApplyMode(QPainter::RasterOp_SourceAndDestination);
  painter_.save();
  painter_.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform, false);
  if (hasPixels_)
    FillCellsByPixel(xEdges, yEdges, colors);
  else
    FillCellsByRun(xEdges, yEdges, colors);
  painter_.restore();
}

void Canvas::FillCellsByPixel(std::span<const int> xEdges, std::span<const int> yEdges, const Field2<TColor>& colors) {
  const QPaintDevice& device = *painter_.paintEngine()->paintDevice();
  const PixelCells columns = CellsOfPixels(xEdges, toDevice_.m11(), toDevice_.dx(), device.width());
  const PixelCells rows = CellsOfPixels(yEdges, toDevice_.m22(), toDevice_.dy(), device.height());
  const int width = static_cast<int>(columns.cells.size()), height = static_cast<int>(rows.cells.size());
  if (width == 0 || height == 0) return;

  // Strip by strip, so that a large picture needs no second one beside it.
  constexpr int StripHeight = 32;
  QImage strip(width, StripHeight, QImage::Format_ARGB32_Premultiplied);
  const QRgb nothing = Mode == PenMode::Mask ? Opaque(clWhite) : 0;
  painter_.setWorldTransform(toDevice_.inverted(), true);
  for (int top = 0; top < height; top += StripHeight) {
    const int lines = std::min(StripHeight, height - top);
    for (int y = 0; y < lines; ++y) {
      auto* line = reinterpret_cast<QRgb*>(strip.scanLine(y));
      const int row = rows.cells[top + y];
      if (y > 0 && row == rows.cells[top + y - 1]) {
        std::copy_n(line - width, width, line);
        continue;
      }
      for (int x = 0; x < width; ++x) {
        const TColor color = colors(columns.cells[x], row);
        line[x] = color == clNone ? nothing : Opaque(color);
      }
    }
    painter_.drawImage(columns.first, rows.first + top, strip, 0, 0, width, lines);
  }
}

// A viewer that smooths edges lets the page shine through where two rectangles only touch. So each run of equal cells
// reaches under its right and lower neighbours, which are painted later.
void Canvas::FillCellsByRun(std::span<const int> xEdges, std::span<const int> yEdges, const Field2<TColor>& colors) {
  const int columns = static_cast<int>(xEdges.size()) - 1, rows = static_cast<int>(yEdges.size()) - 1;
  const bool overlap = Mode == PenMode::Copy;
  for (int j = 0; j < rows; ++j) {
    for (int from = 0, to = 0; from < columns; from = to) {
      const TColor color = colors(from, j);
      while (to < columns && colors(to, j) == color) ++to;
      if (color == clNone) continue;
      const int right = overlap && to < columns && colors(to, j) != clNone ? to + 1 : to;
      const int bottom = overlap && j + 1 < rows && ArePainted(colors, from, right, j + 1) ? j + 2 : j + 1;
      painter_.fillRect(QRectF(QPointF(xEdges[from], yEdges[j]), QPointF(xEdges[right], yEdges[bottom])),
                        ToQColor(color));
    }
  }
}

}  // namespace quorvel
