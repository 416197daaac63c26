#pragma once

#include <QPainter>
#include <QPainterPath>
#include <cstdint>
#include <string_view>
#include <utility>

#include "windows/Theme.h"

// What the records of a plain metafile hold. Reading beyond a record's end raises std::runtime_error.
namespace quorvel::wmf {

enum RecordType {
  EndOfFile = 0x0000,
  SaveState = 0x001E,
  CreatePalette = 0x00F7,
  SetFillMode = 0x0106,
  RestoreState = 0x0127,
  SelectObject = 0x012D,
  SetTextAlign = 0x012E,
  CreateBitmapBrush = 0x0142,
  DeleteObject = 0x01F0,
  CreatePatternBrush = 0x01F9,
  SetTextColor = 0x0209,
  SetWindowOrigin = 0x020B,
  SetWindowExtent = 0x020C,
  LineTo = 0x0213,
  MoveTo = 0x0214,
  CreatePen = 0x02FA,
  CreateFont = 0x02FB,
  CreateBrush = 0x02FC,
  Polygon = 0x0324,
  Polyline = 0x0325,
  IntersectClip = 0x0416,
  Ellipse = 0x0418,
  Rectangle = 0x041B,
  TextOut = 0x0521,
  Polygons = 0x0538,
  RoundRectangle = 0x061C,
  CreateRegion = 0x06FF,
  Arc = 0x0817,
  Pie = 0x081A,
  Chord = 0x0830,
  CopyBitmap = 0x0940,
  ExtendedTextOut = 0x0A32,
  StretchBitmap = 0x0B41,
  StretchIndependentBitmap = 0x0F43,
};

[[noreturn]] void Refuse();

// Takes numbers off the front of bytes. Most records hold their values backwards: y before x.
class Numbers {
 public:
  explicit Numbers(std::string_view bytes) : rest_(bytes) {}

  std::string_view Rest() const { return rest_; }
  std::string_view Bytes(std::size_t count) {
    if (count > rest_.size()) Refuse();
    return std::exchange(rest_, rest_.substr(count)).substr(0, count);
  }
  int Unsigned() {
    const std::string_view two = Bytes(2);
    return std::uint8_t(two[0]) | std::uint8_t(two[1]) << 8;
  }
  int Signed() { return static_cast<std::int16_t>(Unsigned()); }
  std::uint32_t Long() {
    const std::uint32_t low = Unsigned();
    return low | std::uint32_t(Unsigned()) << 16;
  }
  QColor Color() { return ToQColor(static_cast<int>(Long())); }
  QPointF Point() { return QPointF{double(Signed()), double(Signed())}; }
  QPointF BackwardsPoint() { return Point().transposed(); }
  QRectF BackwardsBox() {
    const QPointF lowerRight = BackwardsPoint();
    return QRectF(BackwardsPoint(), lowerRight).normalized();
  }
  QRectF BackwardsPlace() {  // height, width, y, x
    const QPointF size = BackwardsPoint();
    return {BackwardsPoint(), QSizeF(size.x(), size.y())};
  }
  QPolygonF Points(int count) {
    QPolygonF points;
    while (count-- > 0) points.append(Point());
    return points;
  }

 private:
  std::string_view rest_;
};

struct Font {
  QFont face = QFont("Liberation Sans");
  int height = -12;  // below 0: of the letters, else of the line
  double angle = 0;
};

QPen ReadPen(Numbers& values);
QBrush ReadBrush(Numbers& values);
Font ReadFont(Numbers& values);
QString ReadText(std::string_view bytes);
QPainterPath ReadPolygons(int count, Numbers& values);
QPainterPath ReadArc(int type, Numbers& values);  // counter-clockwise between the rays through two points

}  // namespace quorvel::wmf
