#include "viewer/map2d/metafile/MetafileDevice.h"

#include <QPaintEngine>
#include <QPainter>
#include <QPainterPath>
#include <cmath>
#include <optional>
#include <utility>

#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

using Records = MetafileRecords;

constexpr QRectF Reach(-8000, -8000, 40000, 40000);  // the page and as much around it as 16 bits hold

// Whole units without repeated points, and no more of them than one record holds.
QPolygon RecordPoints(const QPolygonF& line) {
  const qsizetype step = 1 + line.size() / 32000;
  QPolygon points;
  for (qsizetype n = 0; n < line.size(); n += step) {
    const QPoint point = line[n].toPoint();
    if (points.size() < 2 || point != points.back()) points.append(point);
  }
  return points;
}

bool InReach(const QRectF& bounds) { return Reach.contains(bounds.topLeft()) && Reach.contains(bounds.bottomRight()); }

TColor ColorOf(const QBrush& brush) {
  return brush.style() == Qt::NoBrush || brush.color().alpha() == 0 ? clNone : FromRgb(brush.color().rgb());
}

}  // namespace

// Qt brings every shape and every text here as a path.
class MetafileDevice::Engine : public QPaintEngine {
 public:
  explicit Engine(MetafileKind kind) : QPaintEngine(AllFeatures), records(Records::Make(kind)) {
    records->Set(Records::SaveState);  // the only way back from a clip
    records->CreatePen(penSlot_, clNone, 0);
    records->CreateBrush(brushSlot_, clNone);
    SelectTools();
  }

  const std::unique_ptr<Records> records;

  Type type() const override { return User; }
  bool begin(QPaintDevice*) override { return true; }
  bool end() override {
    records->Set(Records::RestoreState, -1);
    return true;
  }
  void updateState(const QPaintEngineState&) override {}  // the painter is asked when something is drawn

  void drawPath(const QPainterPath& path) override {
    Fill(path, ColorOf(painter()->brush()));
    Stroke(path);
  }

  void drawPolygon(const QPointF* points, int count, PolygonDrawMode mode) override {
    QPainterPath path;
    path.addPolygon(QList<QPointF>(points, points + count));
    if (mode == PolylineMode) return Stroke(path);
    path.closeSubpath();
    path.setFillRule(mode == OddEvenMode ? Qt::OddEvenFill : Qt::WindingFill);
    drawPath(path);
  }
  using QPaintEngine::drawPolygon;

  void drawPixmap(const QRectF& target, const QPixmap& pixmap, const QRectF& part) override {
    drawImage(target, pixmap.toImage(), part, {});
  }

  void drawImage(const QRectF& target, const QImage& image, const QRectF& part, Qt::ImageConversionFlags) override {
    const QRectF place = ToUnits().mapRect(target);
    if (!InReach(place) || part.isEmpty()) return;
    QImage shown(part.size().toSize().expandedTo({1, 1}),
                 image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    shown.fill(Qt::transparent);
    QPainter(&shown).drawImage(shown.rect(), image, part);
    FollowPainter();
    records->Picture(place.toRect(), shown.mirrored(ToUnits().m11() < 0, ToUnits().m22() < 0));
  }

 private:
  QTransform ToUnits() const {
    return painter()->combinedTransform() * QTransform::fromScale(Records::UnitsPerPageUnit, Records::UnitsPerPageUnit);
  }

  void Fill(const QPainterPath& path, TColor color) {
    if (color == clNone) return;
    UseTools(clNone, 0, color);
    Change(fillMode_, Records::SetFillMode, path.fillRule() == Qt::OddEvenFill ? 1 : 2);
    for (QPolygonF area : ToUnits().map(path).toFillPolygons()) {
      if (!InReach(area.boundingRect())) area = area.intersected(Reach);
      if (area.size() > 2 && InReach(area.boundingRect())) records->Outline(RecordPoints(area), true);
    }
  }

  void Stroke(const QPainterPath& path) {
    QPen pen = painter()->pen();
    const TColor color = pen.style() == Qt::NoPen ? clNone : ColorOf(pen.brush());
    if (color == clNone) return;
    const double scale = std::sqrt(std::abs(ToUnits().determinant()));
    if (pen.isCosmetic()) pen.setWidthF(std::max(1.0, pen.widthF()) * Records::UnitsPerPageUnit / scale);
    const QPainterPath placed = ToUnits().map(path);
    if (pen.style() != Qt::SolidLine || !InReach(placed.controlPointRect()))
      return Fill(QPainterPathStroker(pen).createStroke(path), color);

    UseTools(color, std::min(RoundToPage(pen.widthF() * scale), Records::Width), brushColor_);
    for (const QPolygonF& line : placed.toSubpathPolygons()) records->Outline(RecordPoints(line), false);
  }

  // A new tool takes the one free slot; the old one frees its own.
  void UseTools(TColor penColor, int penWidth, TColor brushColor) {
    FollowPainter();
    if (std::pair(penColor, penWidth) != pen_) {
      pen_ = {penColor, penWidth};
      records->CreatePen(freeSlot_, penColor, penWidth);
      Replace(penSlot_);
    }
    if (std::exchange(brushColor_, brushColor) != brushColor) {
      records->CreateBrush(freeSlot_, brushColor);
      Replace(brushSlot_);
    }
  }

  void Replace(int& slot) {
    records->Set(Records::SelectObject, freeSlot_);
    records->Set(Records::DeleteObject, slot);
    std::swap(slot, freeSlot_);
  }

  void SelectTools() {
    records->Set(Records::SelectObject, penSlot_);
    records->Set(Records::SelectObject, brushSlot_);
  }

  void Change(int& present, Records::Setting setting, int value) {
    if (std::exchange(present, value) != value) records->Set(setting, value);
  }

  // Its clip, as a rectangle, and the way it mixes colours with the page.
  void FollowPainter() {
    std::optional<QRect> clip;
    if (painter()->hasClipping()) clip = (ToUnits().mapRect(painter()->clipBoundingRect()) & Reach).toRect();
    if (std::exchange(clip_, clip) != clip) {
      records->Set(Records::RestoreState, -1);
      records->Set(Records::SaveState);
      if (clip) records->ClipTo(*clip);
      SelectTools();
      fillMode_ = mixMode_ = 0;
    }
    constexpr int MaskPen = 9, CopyPen = 13;
    const bool copies = painter()->compositionMode() == QPainter::CompositionMode_SourceOver;
    Change(mixMode_, Records::SetMixMode, copies ? CopyPen : MaskPen);
  }

  int penSlot_ = 0, brushSlot_ = 1, freeSlot_ = 2;
  std::pair<TColor, int> pen_{clNone, 0};  // colour and width
  TColor brushColor_ = clNone;
  int fillMode_ = 0, mixMode_ = 0;
  std::optional<QRect> clip_;
};

MetafileDevice::MetafileDevice(MetafileKind kind) : engine_(std::make_unique<Engine>(kind)) {}
MetafileDevice::~MetafileDevice() = default;

std::string MetafileDevice::Finish() { return engine_->records->WholeFile(); }

QPaintEngine* MetafileDevice::paintEngine() const { return engine_.get(); }

int MetafileDevice::metric(PaintDeviceMetric metric) const {
  switch (metric) {
    case PdmWidth:
      return MapPageWidth;
    case PdmHeight:
      return MapPageHeight;
    case PdmWidthMM:
      return MapPageWidth / 10;
    case PdmHeightMM:
      return MapPageHeight / 10;
    case PdmNumColors:
      return 1 << 24;
    case PdmDepth:
      return 24;
    case PdmDevicePixelRatio:
      return 1;
    case PdmDevicePixelRatioScaled:
      return static_cast<int>(devicePixelRatioFScale());
    default:  // dots per inch
      return 254;
  }
}

}  // namespace quorvel
