#pragma once

#include <QColor>
#include <QLineF>
#include <QPainter>
#include <span>
#include <string>

#include "common/system/Field.h"
#include "viewer/map2d/page/Primitives.h"
#include "windows/Theme.h"

namespace quorvel {

// Both in the order of their indices in files.
enum class FillStyle { Solid, Horizontal, Vertical, ForwardDiagonal, BackwardDiagonal, Cross, DiagonalCross, Clear };
enum class LineStyle { Solid, Dash, Dot, DashDot, DashDotDot, Clear };
FillStyle FillStyleAt(int index);  // solid for an index that names none
LineStyle LineStyleAt(int index);

enum class PenMode { Copy, Mask };  // Mask lets dark things on the page shine through: colour AND page
enum class AlignX { Left, Centre, Right };
enum class AlignY { Top, Bottom };

struct CanvasPen {
  TColor Color = clBlack;
  int Width = 1;  // a line is never thinner than one unit, nor than one pixel
  LineStyle Style = LineStyle::Solid;
};

struct CanvasBrush {
  TColor Color = clWhite;
  FillStyle Style = FillStyle::Solid;  // the page shows between the lines of a hatch
};

struct CanvasFont {
  std::string Name = {};
  int Height = 40;  // of a line of text
  TColor Color = clBlack;
  bool Bold = false, Italic = false;
  AlignX Horizontal = AlignX::Left;
  AlignY Vertical = AlignY::Top;
  double Angle = 0;  // degrees, counter-clockwise
};

inline constexpr CanvasPen NoPen{.Style = LineStyle::Clear};
inline constexpr CanvasBrush NoBrush{.Style = FillStyle::Clear};

inline TColor FromRgb(QRgb rgb) { return MakeColor(qRed(rgb), qGreen(rgb), qBlue(rgb)); }

// What maps are drawn on, be it a picture, a printer or a metafile. Shapes are filled with the brush and outlined with
// the pen. Its units are those of the painter when the canvas is made; they may be scaled and shifted, not turned.
class Canvas {
 public:
  explicit Canvas(QPainter& painter);
  Canvas(const Canvas&) = delete;
  ~Canvas();

  CanvasPen Pen;
  CanvasBrush Brush;
  CanvasFont Font;
  PenMode Mode = PenMode::Copy;

  void Line(double x1, double y1, double x2, double y2);
  void Lines(std::span<const QLineF> lines);
  void Polyline(std::span<const QPointF> points);  // dashes run on around its corners
  void Rectangle(double x1, double y1, double x2, double y2);
  void Rectangle(const TMapRect& box) { Rectangle(box.x1, box.y1, box.x2, box.y2); }
  void Ellipse(double x1, double y1, double x2, double y2);
  void Pie(double x1, double y1, double x2, double y2, double fraction);  // clockwise from 12 o'clock
  void Polygon(std::span<const QPointF> corners);

  // Fills a rectangle without an outline; it covers one pixel at least.
  void Mark(const QRectF& box, TColor color);

  // Fills the cells between these edges without seams. Cells of clNone stay as they are.
  void FillCells(std::span<const int> xEdges, std::span<const int> yEdges, const Field2<TColor>& colors);

  // One line of text. With a room above 0, a text that is wider is written so much smaller that it fits.
  void TextOut(double x, double y, const std::string& text, double room = 0);
  int TextWidth(const std::string& text) const;

  void StretchDraw(const TMapRect& target, const QImage& picture);

  QPainter& Painter() { return painter_; }  // for pictures that draw themselves

 private:
  void ApplyMode(QPainter::CompositionMode mask = QPainter::CompositionMode_Multiply);
  void ApplyTools();
  double PenPixels() const;
  QPointF Crisp(double x, double y) const;
  void Hatch(const QRectF& box);
  void FillCellsByPixel(std::span<const int> xEdges, std::span<const int> yEdges, const Field2<TColor>& colors);
  void FillCellsByRun(std::span<const int> xEdges, std::span<const int> yEdges, const Field2<TColor>& colors);

  QPainter& painter_;
  const bool hasPixels_;
  const QTransform toDevice_;
};

}  // namespace quorvel
