#include "viewer/map2d/metafile/PlainValues.h"

#include <cmath>
#include <stdexcept>

#include "common/text/Encoding.h"

namespace quorvel::wmf {

void Refuse() { throw std::runtime_error("it is incomplete or damaged"); }

QPen ReadPen(Numbers& values) {
  constexpr Qt::PenStyle Styles[] = {Qt::SolidLine,      Qt::DashLine, Qt::DotLine,   Qt::DashDotLine,
                                     Qt::DashDotDotLine, Qt::NoPen,    Qt::SolidLine, Qt::SolidLine};
  const Qt::PenStyle style = Styles[values.Unsigned() & 7];
  const double width = std::abs(values.Point().x());
  return {values.Color(), width, style, Qt::RoundCap, Qt::RoundJoin};
}

QBrush ReadBrush(Numbers& values) {
  constexpr Qt::BrushStyle Hatches[] = {Qt::HorPattern,   Qt::VerPattern,   Qt::FDiagPattern,
                                        Qt::BDiagPattern, Qt::CrossPattern, Qt::DiagCrossPattern};
  const int style = values.Unsigned();
  const QColor color = values.Color();
  return {color, style == 0 ? Qt::SolidPattern : style == 2 ? Hatches[values.Unsigned() % 6] : Qt::NoBrush};
}

QString ReadText(std::string_view bytes) { return QString::fromStdString(TextOfWindows1252(bytes)); }

Font ReadFont(Numbers& values) {
  Font font;
  font.height = static_cast<int>(values.Point().x());
  font.angle = values.Point().x() / 10;
  font.face.setBold(values.Signed() > 550);
  font.face.setItalic(values.Bytes(8)[0] != 0);
  font.face.setFamilies({ReadText(values.Rest().substr(0, values.Rest().find('\0'))), "Liberation Sans"});
  return font;
}

QPainterPath ReadPolygons(int count, Numbers& values) {
  Numbers sizes(values.Bytes(2 * count));
  QPainterPath path;
  while (count-- > 0) {
    path.addPolygon(values.Points(sizes.Unsigned()));
    path.closeSubpath();
  }
  return path;
}

QPainterPath ReadArc(int type, Numbers& values) {
  const QPointF end = values.BackwardsPoint(), start = values.BackwardsPoint();
  const QRectF box = values.BackwardsBox();
  const auto angleTo = [&](QPointF point) {
    const QPointF ray = point - box.center();
    return QLineF(0, 0, ray.x() * box.height(), ray.y() * box.width()).angle();
  };
  const double from = angleTo(start), sweep = angleTo(end) - from;
  QPainterPath path(box.center());
  if (type != Pie) path.arcMoveTo(box, from);
  path.arcTo(box, from, sweep > 0 ? sweep : sweep + 360);
  if (type != Arc) path.closeSubpath();
  return path;
}

}  // namespace quorvel::wmf
