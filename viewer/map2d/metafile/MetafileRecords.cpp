#include "viewer/map2d/metafile/MetafileRecords.h"

#include <algorithm>
#include <initializer_list>

#include "common/system/LittleEndian.h"

namespace quorvel {
namespace {

constexpr int NullPen = 5, NullBrush = 1, Anisotropic = 8;
constexpr int BitmapHeaderSize = 40;

std::string PointWords(const QPolygon& points) {
  std::string bytes;
  for (const QPoint& point : points) bytes += Words({point.x(), point.y()});
  return bytes;
}

// A device-independent bitmap, rows from the bottom: of 32 bits where the picture has alpha, else of 24.
std::string Bitmap(const QImage& picture) {
  const QImage rows = picture.hasAlphaChannel() ? picture : picture.convertToFormat(QImage::Format_BGR888);
  const int used = rows.width() * rows.depth() / 8, padding = -used & 3;
  std::string bytes = Longs({BitmapHeaderSize, rows.width(), rows.height()}) + Words({1, rows.depth()}) +
                      Longs({0, std::int64_t{used + padding} * rows.height(), 0, 0, 0, 0});
  for (int y = rows.height() - 1; y >= 0; --y)
    bytes.append(reinterpret_cast<const char*>(rows.constScanLine(y)), used).append(padding, '\0');
  return bytes;
}

// A plain metafile has no transparency. One picture blackens the places of the other's colours, and both leave the rest
// as it is. What is half transparent becomes a fine pattern.
std::pair<QImage, QImage> SplitTransparent(const QImage& picture) {
  constexpr int Pattern[4][4] = {{8, 136, 40, 168}, {200, 72, 232, 104}, {56, 184, 24, 152}, {248, 120, 216, 88}};
  QImage holes(picture.size(), QImage::Format_RGB32), colours(picture.size(), QImage::Format_RGB32);
  holes.fill(Qt::white);
  colours.fill(Qt::black);
  for (int y = 0; y < picture.height(); ++y) {
    const auto* from = reinterpret_cast<const QRgb*>(picture.constScanLine(y));
    auto *hole = reinterpret_cast<QRgb*>(holes.scanLine(y)), *colour = reinterpret_cast<QRgb*>(colours.scanLine(y));
    for (int x = 0; x < picture.width(); ++x) {
      if (qAlpha(from[x]) <= Pattern[y % 4][x % 4]) continue;
      hole[x] = qRgb(0, 0, 0);
      colour[x] = qUnpremultiply(from[x]) | 0xFF000000;
    }
  }
  return {holes, colours};
}

class PlainRecords : public MetafileRecords {
 public:
  PlainRecords() {
    Add(0x0103, Words({Anisotropic}));
    Add(0x020B, Words({0, 0}));  // the window's origin and extent
    Add(0x020C, Words({Height, Width}));
  }

  void Set(Setting setting, int value) override {
    constexpr int Types[] = {0x001E, 0x0127, 0x012D, 0x01F0, 0x0106, 0x0104};
    Add(Types[setting], setting == SaveState ? "" : Words({value}));
  }
  void CreatePen(int, TColor color, int width) override {
    Add(0x02FA, Words({color == clNone ? NullPen : 0, width, 0}) + Longs({color & clWhite}));
  }
  void CreateBrush(int, TColor color) override {
    Add(0x02FC, Words({color == clNone ? NullBrush : 0}) + Longs({color & clWhite}) + Words({0}));
  }
  void ClipTo(const QRect& box) override { Add(0x0416, Words({box.bottom() + 1, box.right() + 1, box.y(), box.x()})); }
  void Outline(const QPolygon& points, bool closed) override {
    Add(closed ? 0x0324 : 0x0325, Words({points.size()}) + PointWords(points));
  }
  void Picture(const QRect& target, const QImage& picture) override {
    if (!picture.hasAlphaChannel()) return AddPicture(target, picture, CopySource);
    const auto [holes, colours] = SplitTransparent(picture);
    AddPicture(target, holes, AndSource);
    AddPicture(target, colours, OrSource);
  }

  std::string WholeFile() override {
    constexpr int UnitsPerInch = 254 * UnitsPerPageUnit, HeaderWords = 9;
    constexpr int Checksum = (PlaceableKey & 0xFFFF) ^ (PlaceableKey >> 16) ^ Width ^ Height ^ UnitsPerInch;
    Add(0, "");
    return Longs({PlaceableKey}) + Words({0, 0, 0, Width, Height, UnitsPerInch, 0, 0, Checksum}) +
           Words({1, HeaderWords, 0x0300}) + Longs({HeaderWords + std::ssize(records_) / 2}) + Words({ObjectSlots}) +
           Longs({largest_}) + Words({0}) + records_;
  }

 private:
  void Add(int type, const std::string& content) {
    const std::int64_t words = 3 + std::ssize(content) / 2;
    largest_ = std::max(largest_, words);
    records_ += Longs({words}) + Words({type}) + content;
  }

  void AddPicture(const QRect& target, const QImage& picture, RasterOperation operation) {
    Add(0x0F43, Longs({operation}) + Words({0, picture.height(), picture.width(), 0, 0}) +
                    Words({target.height(), target.width(), target.y(), target.x()}) + Bitmap(picture));
  }

  std::string records_;
  std::int64_t largest_ = 0;
};

// Its objects count from 1, and its device has one pixel for each page unit.
class EnhancedRecords : public MetafileRecords {
 public:
  EnhancedRecords() {
    Add(17, Longs({Anisotropic}));
    Add(9, Longs({Width, Height}));  // the extents of window and viewport
    Add(11, Longs({MapPageWidth, MapPageHeight}));
  }

  void Set(Setting setting, int value) override {
    constexpr int Types[] = {33, 34, 37, 40, 19, 20};
    const bool namesObject = setting == SelectObject || setting == DeleteObject;
    Add(Types[setting], setting == SaveState ? "" : Longs({namesObject ? value + 1 : value}));
  }
  void CreatePen(int slot, TColor color, int width) override {
    Add(38, Longs({slot + 1, color == clNone ? NullPen : 0, width, 0, color & clWhite}));
  }
  void CreateBrush(int slot, TColor color) override {
    Add(39, Longs({slot + 1, color == clNone ? NullBrush : 0, color & clWhite, 0}));
  }
  void ClipTo(const QRect& box) override { Add(30, Longs({box.x(), box.y(), box.right() + 1, box.bottom() + 1})); }
  void Outline(const QPolygon& points, bool closed) override {
    Add(closed ? 86 : 87, Bounds(points.boundingRect()) + Longs({points.size()}) + PointWords(points));
  }
  void Picture(const QRect& target, const QImage& picture) override {
    if (picture.hasAlphaChannel()) return Blend(target, picture);
    constexpr int BitmapStart = 80;
    const std::string bitmap = Bitmap(picture);
    Add(81, Bounds(target) + Longs({target.x(), target.y(), 0, 0, picture.width(), picture.height()}) +
                Longs({BitmapStart, BitmapHeaderSize, BitmapStart + BitmapHeaderSize,
                       std::ssize(bitmap) - BitmapHeaderSize, 0, CopySource, target.width(), target.height()}) +
                bitmap);
  }

  std::string WholeFile() override {
    constexpr int HeaderSize = 88;
    Add(14, Longs({0, 16, 20}));
    return Longs({1, HeaderSize, 0, 0, MapPageWidth - 1, MapPageHeight - 1}) +
           Longs({0, 0, MapPageWidth * 10, MapPageHeight * 10}) +  // hundredths of a millimetre
           Longs({EnhancedKey, 0x10000, HeaderSize + std::ssize(records_), count_ + 1}) + Words({ObjectSlots + 1, 0}) +
           Longs({0, 0, 0, MapPageWidth, MapPageHeight, MapPageWidth / 10, MapPageHeight / 10}) + records_;
  }

 private:
  static std::string Bounds(const QRect& box) {
    return Longs({box.x() / UnitsPerPageUnit, box.y() / UnitsPerPageUnit, box.right() / UnitsPerPageUnit + 1,
                  box.bottom() / UnitsPerPageUnit + 1});
  }

  void Blend(const QRect& target, const QImage& picture) {
    constexpr int BitmapStart = 108, ByPixel = 0x01FF0000, One = 0x3F800000;  // that of single precision
    const std::string bitmap = Bitmap(picture);
    Add(114, Bounds(target) + Longs({target.x(), target.y(), target.width(), target.height(), ByPixel, 0, 0}) +
                 Longs({One, 0, 0, One, 0, 0}) +  // the source is not turned
                 Longs({0, 0, BitmapStart, BitmapHeaderSize, BitmapStart + BitmapHeaderSize}) +
                 Longs({std::ssize(bitmap) - BitmapHeaderSize, picture.width(), picture.height()}) + bitmap);
  }

  void Add(int type, const std::string& content) {
    records_ += Longs({type, 8 + std::ssize(content)}) + content;
    ++count_;
  }

  std::string records_;
  int count_ = 0;
};

}  // namespace

std::unique_ptr<MetafileRecords> MetafileRecords::Make(MetafileKind kind) {
  if (kind == MetafileKind::Plain) return std::make_unique<PlainRecords>();
  return std::make_unique<EnhancedRecords>();
}

}  // namespace quorvel
