#include "viewer/map2d/metafile/MetafilePicture.h"

#include <QPainterPath>
#include <QProcess>
#include <QRegularExpression>
#include <QSvgRenderer>
#include <QTemporaryDir>
#include <QtEndian>
#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <vector>

#include "common/system/Files.h"
#include "common/system/LittleEndian.h"
#include "viewer/map2d/metafile/MetafileRecords.h"
#include "viewer/map2d/metafile/PlainMetafile.h"

namespace quorvel {
namespace {

// Places in the header of an enhanced metafile.
constexpr std::size_t BoundsAt = 8, FrameAt = 24, KeyAt = 40, FileSizeAt = 48, RecordCountAt = 52, PixelsAt = 72,
                      MillimetresAt = 80, HeaderSize = 88;

std::uint32_t LongAt(const std::string& bytes, std::size_t place) { return qFromLittleEndian<quint32>(&bytes[place]); }

bool IsEnhanced(const std::string& bytes) {
  return bytes.size() >= HeaderSize && LongAt(bytes, 0) == 1 && LongAt(bytes, KeyAt) == EnhancedKey;
}

// Where each record before the last one starts. Raises unless they lead to it.
std::vector<std::size_t> RecordPlaces(const std::string& bytes) {
  constexpr std::uint32_t EndOfFile = 14;
  std::vector<std::size_t> places;
  for (std::size_t place = 0; place + 8 <= bytes.size();) {
    const std::size_t size = LongAt(bytes, place + 4);
    if (size < 8 || size % 4 != 0 || size > bytes.size() - place) break;
    if (LongAt(bytes, place) == EndOfFile) return places;
    places.push_back(place);
    place += size;
  }
  throw std::runtime_error("it is incomplete or damaged");
}

// The converter heeds a pen's width only when its style says "geometric", which that of a simple pen never does, and
// takes it for pixels whatever the drawing's units are.
void PutPenWidthsIntoPixels(std::string& bytes) {
  enum : std::uint32_t { WindowExtent = 9, ViewportExtent = 11, MapMode = 17, SimplePen = 38, ExtendedPen = 95 };
  constexpr std::uint32_t Geometric = 0x10000, Isotropic = 7;
  double window = 1, viewport = 1;
  bool scaled = false;
  for (const std::size_t place : RecordPlaces(bytes)) {
    const std::uint32_t type = LongAt(bytes, place), size = LongAt(bytes, place + 4);
    const auto magnitudeAt = [&](std::size_t at) { return std::abs(double(std::int32_t(LongAt(bytes, place + at)))); };
    if (type == WindowExtent && size >= 12) window = std::max(magnitudeAt(8), 1.0);
    if (type == ViewportExtent && size >= 12) viewport = magnitudeAt(8);
    if (type == MapMode && size >= 12) scaled = magnitudeAt(8) >= Isotropic;

    const std::size_t styleAt = type == SimplePen ? 12 : 28, widthAt = styleAt + 4;
    if ((type != SimplePen && type != ExtendedPen) || size < widthAt + 4) continue;
    const int pixels = std::max(1, RoundToPage(magnitudeAt(widthAt) * (scaled ? viewport / window : 1)));
    qToLittleEndian<qint32>(pixels, &bytes[place + widthAt]);
    if (type == SimplePen && pixels > 1)
      qToLittleEndian<quint32>(LongAt(bytes, place + styleAt) | Geometric, &bytes[place + styleAt]);
  }
}

enum Shape : std::uint32_t { Polygon = 3, Ellipse = 42, Rectangle, RoundRectangle, ShortPolygon = 86 };

// A rectangle, a rounded one or an ellipse as the record of a polygon.
std::string AsPolygon(const std::string& record) {
  const auto number = [&](std::size_t at) { return double(std::int32_t(LongAt(record, at))); };
  const QRectF box(QPointF(number(8), number(12)), QPointF(number(16), number(20)));
  const std::uint32_t type = LongAt(record, 0);
  QPainterPath shape;
  if (type == Ellipse)
    shape.addEllipse(box);
  else if (type == RoundRectangle && record.size() >= 32)
    shape.addRoundedRect(box, number(24) / 2, number(28) / 2);
  else
    shape.addRect(box);
  const QPolygon corners = shape.toFillPolygon().toPolygon();
  std::string result = Longs({Polygon, 28 + 8 * corners.size()}) + record.substr(8, 16) + Longs({corners.size()});
  for (const QPoint corner : corners) result += Longs({corner.x(), corner.y()});
  return result;
}

// In a path, the converter leaves a polygon open, and a rectangle or an ellipse spoils the whole drawing.
void CloseShapesOfPaths(std::string& bytes) {
  enum : std::uint32_t { BeginPath = 59, EndPath = 60, CloseFigure = 61, AbortPath = 68 };
  std::string result;
  std::size_t end = 0;
  std::uint32_t count = LongAt(bytes, RecordCountAt);
  bool inPath = false;
  for (const std::size_t place : RecordPlaces(bytes)) {
    const std::string record = bytes.substr(place, LongAt(bytes, place + 4));
    const std::uint32_t type = LongAt(record, 0);
    end = place + record.size();
    if (type == BeginPath || type == EndPath || type == AbortPath) inPath = type == BeginPath;
    const bool box = type >= Ellipse && type <= RoundRectangle && record.size() >= 24;
    result += inPath && box ? AsPolygon(record) : record;
    if (!inPath || !(box || type == Polygon || type == ShortPolygon)) continue;
    result += Longs({CloseFigure, 8});
    ++count;
  }
  bytes = result + bytes.substr(end);
  qToLittleEndian<quint32>(bytes.size(), &bytes[FileSizeAt]);
  qToLittleEndian<quint32>(count, &bytes[RecordCountAt]);
}

// The converter shows the bounds of what is drawn. A site plan must keep its margins, so the frame takes their place.
void WidenBoundsToFrame(std::string& bytes) {
  for (std::size_t side = 0; side < 4; ++side) {
    const double pixels = LongAt(bytes, PixelsAt + side % 2 * 4), mm = LongAt(bytes, MillimetresAt + side % 2 * 4);
    if (pixels == 0 || mm == 0) return;
    const auto hundredths = static_cast<std::int32_t>(LongAt(bytes, FrameAt + 4 * side));
    qToLittleEndian<qint32>(RoundToPage(hundredths / 100.0 * pixels / mm), &bytes[BoundsAt + 4 * side]);
  }
}

// A program of its own does it, so that no file can bring the viewer down.
QByteArray ConvertToSvg(const std::string& bytes) {
  constexpr int Patience = 60'000;  // ms
  const QTemporaryDir folder;
  if (!folder.isValid()) throw std::runtime_error("there is no folder for temporary files");
  const QString input = folder.filePath("picture.emf"), output = folder.filePath("picture.svg");
  WriteFileBytes(input.toStdString(), bytes);
  QProcess converter;
  converter.start("emf2svg-conv", {"-i", input, "-o", output});
  if (!converter.waitForStarted()) throw std::runtime_error("the program emf2svg-conv is not installed");
  if (!converter.waitForFinished(Patience) || converter.exitStatus() != QProcess::NormalExit ||
      converter.exitCode() != 0)
    throw std::runtime_error("it is damaged");
  QString svg = QString::fromStdString(ReadFileBytes(output.toStdString()).value_or(""));
  // It draws a pixel's outline around areas that have none, which makes a small drawing fat.
  svg.replace(R"(stroke-width="1px")", R"(stroke-width="0.2")");
  // It closes whatever is drawn as a path. Areas need that, open lines must not have it; only those end in this way.
  static const QRegularExpression closedLine(R"re(Z (" stroke="[^>]*[^ ] fill="none" />))re");
  return svg.replace(closedLine, R"(\1)").toUtf8();
}

class EnhancedMetafile : public MetafilePicture {
 public:
  explicit EnhancedMetafile(std::string bytes) {
    PutPenWidthsIntoPixels(bytes);
    CloseShapesOfPaths(bytes);
    WidenBoundsToFrame(bytes);
    if (!svg_.load(ConvertToSvg(bytes))) throw std::runtime_error("it is damaged");
  }

  void Draw(QPainter& painter, const QRectF& target) const override {
    painter.save();
    painter.setClipRect(target);
    svg_.render(&painter, target);
    painter.restore();
  }

  QSize Size() const override { return svg_.defaultSize(); }

 private:
  mutable QSvgRenderer svg_;
};

bool IsRaster(const std::string& bytes) {
  return bytes.starts_with("\x89PNG") || bytes.starts_with("\xFF\xD8\xFF") || bytes.starts_with("GIF8");
}

class RasterPicture : public MetafilePicture {
 public:
  explicit RasterPicture(const std::string& bytes) : image_(QImage::fromData(QByteArrayView(bytes))) {
    if (image_.isNull()) throw std::runtime_error("it is damaged or too large");
  }

  void Draw(QPainter& painter, const QRectF& target) const override {
    painter.save();
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(target, image_);
    painter.restore();
  }

  QSize Size() const override { return image_.size(); }

 private:
  QImage image_;
};

}  // namespace

std::shared_ptr<const MetafilePicture> LoadMetafile(const std::string& filename) try {
  auto bytes = ReadFileBytes(filename);
  if (!bytes) throw std::runtime_error("it can't be read");
  if (IsEnhanced(*bytes)) return std::make_shared<EnhancedMetafile>(std::move(*bytes));
  if (IsRaster(*bytes)) return std::make_shared<RasterPicture>(*bytes);
  return std::make_shared<PlainMetafile>(std::move(*bytes));
} catch (const std::runtime_error& reason) {
  throw std::runtime_error("The metafile " + filename + " can't be shown: " + reason.what() + ".");
}

}  // namespace quorvel
