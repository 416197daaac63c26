#include "viewer/map2d/page/Canvas.h"

#include <QFontMetricsF>
#include <QPaintEngine>
#include <algorithm>
#include <cmath>
#include <vector>

namespace quorvel {
namespace {

constexpr int HatchPitch = 16;
constexpr int WidestPen = 200;  // thousands of wider lines take minutes

// Texts are measured and set at one size and scaled from there, so that they take the same room on every device.
constexpr int FontPixels = 100;
constexpr double LinePixels = 1.2 * FontPixels;

QFont ReferenceFont(const CanvasFont& font) {
  QFont reference;
  reference.setFamilies({QString::fromStdString(font.Name), "Liberation Sans"});
  reference.setPixelSize(FontPixels);
  reference.setBold(font.Bold);
  reference.setItalic(font.Italic);
  reference.setHintingPreference(QFont::PreferNoHinting);
  reference.setStyleStrategy(QFont::NoSubpixelAntialias);
  return reference;
}

// Dashes and gaps in page units, for a thin line.
QList<double> Dashes(LineStyle style) {
  switch (style) {
    case LineStyle::Dash:
      return {18, 9};
    case LineStyle::Dot:
      return {4, 6};
    case LineStyle::DashDot:
      return {18, 7, 4, 7};
    case LineStyle::DashDotDot:
      return {18, 6, 4, 6, 4, 6};
    default:
      return {};
  }
}

// The first place of the hatch's raster, which is the same all over the page, from a position on.
double FirstHatchLine(double position) { return std::ceil(position / HatchPitch) * HatchPitch; }

// Lines x + slope * y = const, as far as they lie in the box.
void AddDiagonals(std::vector<QLineF>& lines, const QRectF& box, int slope) {
  const double low = std::min(slope * box.top(), slope * box.bottom()), high = low + box.height();
  for (double sum = FirstHatchLine(box.left() + low); sum < box.right() + high; sum += HatchPitch) {
    const double from = std::max(box.left(), sum - high), to = std::min(box.right(), sum - low);
    lines.emplace_back(from, slope * (sum - from), to, slope * (sum - to));
  }
}

}  // namespace

FillStyle FillStyleAt(int index) {
  return index >= 0 && index <= static_cast<int>(FillStyle::Clear) ? static_cast<FillStyle>(index) : FillStyle::Solid;
}

LineStyle LineStyleAt(int index) {
  return index >= 0 && index <= static_cast<int>(LineStyle::Clear) ? static_cast<LineStyle>(index) : LineStyle::Solid;
}

Canvas::Canvas(QPainter& painter)
    : painter_(painter),
      hasPixels_(painter.paintEngine()->type() == QPaintEngine::Raster),
      toDevice_(painter.deviceTransform()) {
  painter_.save();
  painter_.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing | QPainter::SmoothPixmapTransform);
}

Canvas::~Canvas() { painter_.restore(); }

void Canvas::ApplyMode(QPainter::CompositionMode mask) {
  // A printer can't combine colours. Cells that let the paper shine through would no longer match their legend.
  if (painter_.paintEngine()->type() == QPaintEngine::Pdf)
    Mode = PenMode::Copy;
  else
    painter_.setCompositionMode(Mode == PenMode::Mask ? mask : QPainter::CompositionMode_SourceOver);
}

double Canvas::PenPixels() const { return std::max(1.0, std::round(std::min(Pen.Width, WidestPen) * toDevice_.m11())); }

void Canvas::ApplyTools() {
  ApplyMode();
  painter_.setBrush(Brush.Style == FillStyle::Solid ? QBrush(ToQColor(Brush.Color)) : QBrush());
  if (Pen.Style == LineStyle::Clear) return painter_.setPen(Qt::NoPen);

  const double width = hasPixels_ ? PenPixels() / toDevice_.m11() : std::clamp(Pen.Width, 1, WidestPen);
  QPen pen(ToQColor(Pen.Color), width, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin);
  if (hasPixels_ && PenPixels() == 1) pen.setWidth(0);  // Qt's fast line of one pixel
  if (QList<double> dashes = Dashes(Pen.Style); !dashes.empty()) {
    for (double& length : dashes) length *= std::max(1.0, width / 3) / width;  // Qt counts in widths
    pen.setDashPattern(dashes);
    pen.setCapStyle(Qt::FlatCap);
  }
  painter_.setPen(pen);
}

// The nearest point through which an upright or level line covers whole pixels.
QPointF Canvas::Crisp(double x, double y) const {
  if (!hasPixels_) return {x, y};
  const bool odd = Pen.Style != LineStyle::Clear && std::fmod(PenPixels(), 2) == 1;
  const auto snap = [odd](double position, double scale, double shift) {
    const double pixel = position * scale + shift;
    return ((odd ? std::floor(pixel) + 0.5 : std::round(pixel)) - shift) / scale;
  };
  return {snap(x, toDevice_.m11(), toDevice_.dx()), snap(y, toDevice_.m22(), toDevice_.dy())};
}

void Canvas::Line(double x1, double y1, double x2, double y2) {
  const QLineF line(x1, y1, x2, y2);
  Lines({&line, 1});
}

void Canvas::Lines(std::span<const QLineF> lines) {
  std::vector<QLineF> drawn(lines.begin(), lines.end());
  for (QLineF& line : drawn)
    if (line.dx() == 0 || line.dy() == 0) line = {Crisp(line.x1(), line.y1()), Crisp(line.x2(), line.y2())};
  ApplyTools();
  painter_.drawLines(drawn.data(), static_cast<int>(drawn.size()));
}

void Canvas::Polyline(std::span<const QPointF> points) {
  ApplyTools();
  painter_.drawPolyline(points.data(), static_cast<int>(points.size()));
}

void Canvas::Rectangle(double x1, double y1, double x2, double y2) {
  Hatch(QRectF(QPointF(x1, y1), QPointF(x2, y2)).normalized());
  ApplyTools();
  painter_.drawRect(QRectF(Crisp(x1, y1), Crisp(x2, y2)));
}

// Hatches are plain lines, so they look the same on every device.
void Canvas::Hatch(const QRectF& wholeBox) {
  using enum FillStyle;
  const FillStyle style = Brush.Style;
  if (style == Solid || style == Clear) return;
  const QPaintDevice& device = *painter_.paintEngine()->paintDevice();
  const QRectF box = wholeBox & toDevice_.inverted().mapRect(QRectF(0, 0, device.width(), device.height()));
  std::vector<QLineF> lines;
  if (style == Horizontal || style == Cross)
    for (double y = FirstHatchLine(box.top()); y < box.bottom(); y += HatchPitch)
      lines.emplace_back(box.left(), y, box.right(), y);
  if (style == Vertical || style == Cross)
    for (double x = FirstHatchLine(box.left()); x < box.right(); x += HatchPitch)
      lines.emplace_back(x, box.top(), x, box.bottom());
  if (style == ForwardDiagonal || style == DiagonalCross) AddDiagonals(lines, box, -1);
  if (style == BackwardDiagonal || style == DiagonalCross) AddDiagonals(lines, box, 1);

  const CanvasPen outline = std::exchange(Pen, {Brush.Color, 2});
  Lines(lines);
  Pen = outline;
}

void Canvas::Ellipse(double x1, double y1, double x2, double y2) {
  ApplyTools();
  painter_.drawEllipse(QRectF(QPointF(x1, y1), QPointF(x2, y2)));
}

void Canvas::Pie(double x1, double y1, double x2, double y2, double fraction) {
  if (fraction >= 1) return Ellipse(x1, y1, x2, y2);
  constexpr int FullCircle = 360 * 16;
  ApplyTools();
  painter_.drawPie(QRectF(QPointF(x1, y1), QPointF(x2, y2)), FullCircle / 4, -RoundToPage(fraction * FullCircle));
}

void Canvas::Polygon(std::span<const QPointF> corners) {
  ApplyTools();
  painter_.drawPolygon(corners.data(), static_cast<int>(corners.size()));
}

void Canvas::Mark(const QRectF& box, TColor color) {
  const double least = hasPixels_ ? 1 / toDevice_.m11() : 1;
  ApplyMode();
  painter_.setRenderHint(QPainter::Antialiasing, false);
  painter_.fillRect(QRectF(box.topLeft(), box.size().expandedTo({least, least})), ToQColor(color));
  painter_.setRenderHint(QPainter::Antialiasing);
}

void Canvas::TextOut(double x, double y, const std::string& text, double room) {
  if (text.empty() || Font.Height == 0) return;
  const QFont font = ReferenceFont(Font);
  const QFontMetricsF metrics(font);
  const QString letters = QString::fromStdString(text);
  const double width = metrics.horizontalAdvance(letters);
  const double height = std::min(std::abs(double(Font.Height)), double{MapPageHeight});
  const double scale = room > 0 ? std::min(height / LinePixels, room / width) : height / LinePixels;
  const double before = Font.Horizontal == AlignX::Left ? 0 : Font.Horizontal == AlignX::Centre ? width / 2 : width;

  ApplyMode(QPainter::CompositionMode_SourceOver);
  const QTransform page = painter_.worldTransform();
  painter_.translate(x, y);
  painter_.rotate(-Font.Angle);
  painter_.translate(0, Font.Vertical == AlignY::Top ? height / 2 : -height / 2);  // to the middle of the line
  painter_.scale(scale, scale);
  painter_.setFont(font);
  painter_.setPen(ToQColor(Font.Color));
  painter_.drawText(QPointF(-before, (metrics.ascent() - metrics.descent()) / 2), letters);
  painter_.setWorldTransform(page);
}

int Canvas::TextWidth(const std::string& text) const {
  const double width = QFontMetricsF(ReferenceFont(Font)).horizontalAdvance(QString::fromStdString(text));
  return RoundToPage(width * std::abs(double(Font.Height)) / LinePixels);
}

void Canvas::StretchDraw(const TMapRect& target, const QImage& picture) {
  ApplyMode(QPainter::RasterOp_SourceAndDestination);
  painter_.drawImage(QRectF(QPointF(target.x1, target.y1), QPointF(target.x2, target.y2)), picture);
}

}  // namespace quorvel
