#pragma once

#include <QImage>
#include <QPolygon>
#include <cstdint>
#include <memory>
#include <string>

#include "viewer/map2d/page/Primitives.h"

namespace quorvel {

enum class MetafileKind { Plain, Enhanced };  // WMF with a placeable header; EMF

inline constexpr std::uint32_t PlaceableKey = 0x9AC6CDD7;  // at the start of a plain metafile
inline constexpr std::uint32_t EnhancedKey = 0x464D4520;   // " EMF", at byte 40 of an enhanced one

// How a picture is combined with what lies below it.
enum RasterOperation : std::uint32_t { CopySource = 0x00CC0020, AndSource = 0x008800C6, OrSource = 0x00EE0086 };

// The records of one metafile of the page's size, which is 290 x 210 mm. Both kinds have the same few, each in its own
// form. Coordinates have 16 bits.
class MetafileRecords {
 public:
  static constexpr int UnitsPerPageUnit = 8;
  static constexpr int Width = MapPageWidth * UnitsPerPageUnit, Height = MapPageHeight * UnitsPerPageUnit;
  static constexpr int ObjectSlots = 3;

  // The records that hold one number.
  enum Setting { SaveState, RestoreState, SelectObject, DeleteObject, SetFillMode, SetMixMode };

  static std::unique_ptr<MetafileRecords> Make(MetafileKind kind);
  virtual ~MetafileRecords() = default;

  virtual void Set(Setting setting, int value = 0) = 0;
  // The slot must be the lowest free one. With clNone they draw nothing.
  virtual void CreatePen(int slot, TColor color, int width) = 0;
  virtual void CreateBrush(int slot, TColor color) = 0;
  virtual void ClipTo(const QRect& box) = 0;
  virtual void Outline(const QPolygon& points, bool closed) = 0;
  virtual void Picture(const QRect& target, const QImage& picture) = 0;  // RGB32, or premultiplied where it has alpha
  virtual std::string WholeFile() = 0;
};

}  // namespace quorvel
