#include "viewer/map2d/metafile/PlainMetafile.h"

#include <QFontMetricsF>
#include <QPainterPath>
#include <algorithm>
#include <cmath>
#include <span>
#include <stdexcept>
#include <string_view>
#include <variant>
#include <vector>

#include "viewer/map2d/metafile/MetafileRecords.h"
#include "viewer/map2d/metafile/PlainValues.h"

namespace quorvel {
namespace {

using namespace wmf;

// Transparent pictures come as two: one blackens what the other then colours. As pictures with alpha they do the same
// on every device.
QImage Combinable(const QImage& picture, std::uint32_t operation) {
  if (operation != AndSource && operation != OrSource) return picture;
  QImage result = picture.convertToFormat(QImage::Format_ARGB32_Premultiplied);
  for (int y = 0; y < result.height(); ++y)
    for (QRgb& pixel : std::span(reinterpret_cast<QRgb*>(result.scanLine(y)), result.width())) {
      const int r = qRed(pixel), g = qGreen(pixel), b = qBlue(pixel);
      const auto [low, high] = std::minmax({r, g, b});
      pixel = operation == OrSource ? qRgba(r, g, b, high) : qRgba(r - low, g - low, b - low, 255 - low);
    }
  return result;
}

class Player {
 public:
  Player(QPainter& painter, const QRectF& target) : painter_(painter), target_(target) { state_.clip = target; }

  // Returns the picture's size on a screen.
  QSize Play(std::string_view bytes) {
    constexpr double PixelsPerInch = 96;
    Numbers file(bytes);
    QSizeF size;
    if (Numbers(bytes).Long() == PlaceableKey) {
      file.Bytes(6);
      state_.window.setTopLeft(file.Point());
      state_.window.setBottomRight(file.Point());
      size = state_.window.normalized().size() * PixelsPerInch / std::max(file.Unsigned(), 1);
      file.Bytes(6);
    }
    const int storage = file.Unsigned();
    if ((storage != 1 && storage != 2) || file.Unsigned() != 9) throw std::runtime_error("it is no metafile");
    file.Bytes(14);
    painter_.setClipRect(target_);
    for (;;) {
      const std::size_t words = file.Long();
      const int type = file.Unsigned();
      if (words < 3) Refuse();
      if (type == EndOfFile) break;
      Numbers values(file.Bytes(2 * (words - 3)));
      if (!ChangeState(type, values) && !KeepObjects(type, values)) Draw(type, values);
    }
    if (state_.window.isNull()) throw std::runtime_error("it doesn't tell its size");
    return (size.isEmpty() ? state_.window.normalized().size() : size).toSize();
  }

 private:
  struct State {
    QRectF window;  // the part of the drawing's plane that fills the target
    QRectF clip;    // in the target's units
    QPen pen = QPen(Qt::black, 0);
    QBrush brush = Qt::white;
    Font font;
    QColor textColor = Qt::black;
    int textAlign = 0;
    Qt::FillRule fillRule = Qt::OddEvenFill;
    QPointF position;
  };
  struct Free {};
  struct Unused {};  // an object that takes a slot and changes nothing
  using Object = std::variant<Free, Unused, QPen, QBrush, Font>;

  QTransform ToTarget() const {
    const QRectF& window = state_.window;
    if (window.width() == 0 || window.height() == 0) return {};
    return QTransform::fromTranslate(target_.x(), target_.y())
        .scale(target_.width() / window.width(), target_.height() / window.height())
        .translate(-window.x(), -window.y());
  }

  bool ChangeState(int type, Numbers& values) {
    switch (type) {
      case SetWindowOrigin:
        state_.window.moveTopLeft(values.BackwardsPoint());
        return true;
      case SetWindowExtent:
        state_.window.setBottomRight(state_.window.topLeft() + values.BackwardsPoint());
        return true;
      case SetFillMode:
        state_.fillRule = values.Unsigned() == 2 ? Qt::WindingFill : Qt::OddEvenFill;
        return true;
      case SetTextColor:
        state_.textColor = values.Color();
        return true;
      case SetTextAlign:
        state_.textAlign = values.Unsigned();
        return true;
      case MoveTo:
        state_.position = values.BackwardsPoint();
        return true;
      case IntersectClip:
        state_.clip &= ToTarget().mapRect(values.BackwardsBox());
        painter_.setClipRect(state_.clip);
        return true;
      case SaveState:
        saved_.push_back(state_);
        return true;
      case RestoreState:
        Restore(values.Signed());
        return true;
      default:
        return false;
    }
  }

  void Restore(int which) {  // below 0: counted back from the last one
    const auto index = which < 0 ? std::ssize(saved_) + which : which - 1;
    if (index < 0 || index >= std::ssize(saved_)) return;
    state_ = saved_[index];
    saved_.resize(index);
    painter_.setClipRect(state_.clip);
  }

  bool KeepObjects(int type, Numbers& values) {
    switch (type) {
      case CreatePen:
        return Create(ReadPen(values));
      case CreateBrush:
        return Create(ReadBrush(values));
      case CreateFont:
        return Create(ReadFont(values));
      case CreateBitmapBrush:
      case CreatePatternBrush:
        return Create(QBrush(Qt::gray, Qt::Dense4Pattern));
      case CreatePalette:
      case CreateRegion:
        return Create(Unused{});
      case SelectObject:
        if (const std::size_t slot = values.Unsigned(); slot < objects_.size()) Select(objects_[slot]);
        return true;
      case DeleteObject:
        if (const std::size_t slot = values.Unsigned(); slot < objects_.size()) objects_[slot] = Free{};
        return true;
      default:
        return false;
    }
  }

  bool Create(Object object) {
    const auto slot = std::ranges::find_if(objects_, [](const Object& o) { return std::holds_alternative<Free>(o); });
    (slot == objects_.end() ? objects_.emplace_back() : *slot) = std::move(object);
    return true;
  }

  void Select(const Object& object) {
    if (const auto* pen = std::get_if<QPen>(&object)) state_.pen = *pen;
    if (const auto* brush = std::get_if<QBrush>(&object)) state_.brush = *brush;
    if (const auto* font = std::get_if<Font>(&object)) state_.font = *font;
  }

  void Draw(int type, Numbers& values) {
    QPainterPath path;
    switch (type) {
      case LineTo:
        path.moveTo(state_.position);
        path.lineTo(state_.position = values.BackwardsPoint());
        return DrawShape(path, false);
      case Polyline:
        path.addPolygon(values.Points(values.Unsigned()));
        return DrawShape(path, false);
      case Polygon:
      case Polygons:
        return DrawShape(ReadPolygons(type == Polygon ? 1 : values.Unsigned(), values));
      case Rectangle:
        path.addRect(values.BackwardsBox());
        return DrawShape(path);
      case RoundRectangle: {
        const QPointF corner = values.BackwardsPoint() / 2;
        path.addRoundedRect(values.BackwardsBox(), corner.x(), corner.y());
        return DrawShape(path);
      }
      case Ellipse:
        path.addEllipse(values.BackwardsBox());
        return DrawShape(path);
      case Arc:
      case Pie:
      case Chord:
        return DrawShape(ReadArc(type, values), type != Arc);
      case TextOut:
      case ExtendedTextOut:
        return DrawTextRecord(type, values);
      case CopyBitmap:
      case StretchBitmap:
      case StretchIndependentBitmap:
        return DrawBitmap(type, values);
    }
  }

  void DrawShape(QPainterPath path, bool filled = true) {
    QPen pen = state_.pen;
    pen.setWidthF(std::min(pen.widthF() * std::abs(ToTarget().m11()), double{MapPageWidth}));
    if (pen.widthF() * painter_.deviceTransform().m11() < 1) pen.setWidth(0);  // one pixel at least
    path.setFillRule(state_.fillRule);
    painter_.setPen(pen);
    painter_.setBrush(filled ? state_.brush : QBrush());
    painter_.drawPath(ToTarget().map(path));
  }

  void DrawTextRecord(int type, Numbers& values) {
    if (type == TextOut) {
      const int length = values.Unsigned();
      const QString text = ReadText(values.Bytes(length + length % 2).substr(0, length));
      return DrawText(values.BackwardsPoint(), text);
    }
    constexpr int WithBox = 6;
    const QPointF place = values.BackwardsPoint();
    const int length = values.Unsigned();
    if (values.Unsigned() & WithBox) values.Bytes(8);
    DrawText(place, ReadText(values.Bytes(length)));
  }

  void DrawText(QPointF place, const QString& text) {
    enum { AtPosition = 1, Right = 2, Centre = 6, Bottom = 8, Baseline = 24 };
    constexpr int Pixels = 100;
    QFont face = state_.font.face;
    face.setPixelSize(Pixels);
    const QFontMetricsF metrics(face);
    const int height = state_.font.height, align = state_.textAlign;
    const double scale = height > 0 ? height / metrics.height() : -height / double{Pixels};
    const double width = metrics.horizontalAdvance(text);
    const double x = (align & Centre) == Centre ? -width / 2 : align & Right ? -width : 0;
    const double y = (align & Baseline) == Baseline ? 0 : align & Bottom ? -metrics.descent() : metrics.ascent();

    QPainterPath letters;
    letters.setFillRule(Qt::WindingFill);
    letters.addText(x, y, face, text);
    const QTransform toTarget = ToTarget();
    const QPointF anchor = toTarget.map(align & AtPosition ? state_.position : place);
    QTransform placing = QTransform::fromTranslate(anchor.x(), anchor.y());
    placing.scale(scale * std::abs(toTarget.m11()), scale * std::abs(toTarget.m22())).rotate(-state_.font.angle);
    painter_.fillPath(placing.map(letters), state_.textColor);
  }

  void DrawBitmap(int type, Numbers& values) {
    constexpr std::size_t FileHeaderSize = 14, SmallestRecord = 40;
    if (values.Rest().size() < SmallestRecord) return;  // a copy within the picture
    const std::uint32_t operation = values.Long();
    if (type == StretchIndependentBitmap) values.Bytes(2);
    QRectF part = type == CopyBitmap ? QRectF(values.BackwardsPoint(), QSizeF()) : values.BackwardsPlace();
    const QRectF place = values.BackwardsPlace();
    if (type == CopyBitmap) part.setSize(place.size());

    QByteArray file = QByteArray("BM").leftJustified(FileHeaderSize, '\0');
    const QImage picture =
        Combinable(QImage::fromData(file.append(values.Rest().data(), values.Rest().size()), "BMP"), operation);
    const QRectF shown(ToTarget().map(place.topLeft()), ToTarget().map(place.bottomRight()));
    painter_.drawImage(shown.normalized(), picture.mirrored(shown.width() < 0, shown.height() < 0), part.normalized());
  }

  QPainter& painter_;
  const QRectF target_;
  State state_;
  std::vector<State> saved_;
  std::vector<Object> objects_;
};

}  // namespace

PlainMetafile::PlainMetafile(std::string bytes) : bytes_(std::move(bytes)) {
  QImage trial(8, 8, QImage::Format_RGB32);  // what plays once plays always
  QPainter painter(&trial);
  size_ = Player(painter, trial.rect()).Play(bytes_);
}

void PlainMetafile::Draw(QPainter& painter, const QRectF& target) const {
  painter.save();
  Player(painter, target).Play(bytes_);
  painter.restore();
}

}  // namespace quorvel
