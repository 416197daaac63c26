#pragma once

#include <QImage>
#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

#include "common/system/FieldMemory.h"
#include "viewer/map2d/palette/Palette.h"
#include "viewer/scene3d/geometry/Box.h"

namespace quorvel {

// Geometry as the layers build it and the renderer draws it.

struct Rgba {
  std::uint8_t r = 0, g = 0, b = 0, a = 255;
  bool operator==(const Rgba&) const = default;
};
inline constexpr Rgba Black{}, White{255, 255, 255};

// A transparency of 0 is opaque, one of 1 invisible.
inline Rgba ToRgba(const tNRGBcolor& colour, float transparency = 0) {
  const auto byte = [](float part) { return std::uint8_t(part > 0 ? std::min(part, 1.0f) * 255 + 0.5f : 0); };
  return {byte(colour.r), byte(colour.g), byte(colour.b), byte(1 - transparency)};
}

// A direction in four bytes.
class Normal {
 public:
  Normal() = default;
  Normal(const QVector3D& unit) : parts_{Packed(unit.x()), Packed(unit.y()), Packed(unit.z())} {}
  QVector3D Direction() const { return QVector3D(parts_[0], parts_[1], parts_[2]) / 127; }

 private:
  static std::int8_t Packed(float part) { return std::abs(part) < 1.001f ? part * 127 + std::copysign(0.5f, part) : 0; }
  std::array<std::int8_t, 4> parts_{0, 0, 127, 0};
};

struct Vertex {
  QVector3D position;
  Rgba colour;
  Normal normal = {};
};

// Geometry can take hundreds of megabytes. In the large pages of field memory it is built in half the time.
template <class T>
struct FieldAllocator {
  using value_type = T;
  T* allocate(std::size_t count) { return static_cast<T*>(AllocateFieldMemory(count * sizeof(T))); }
  void deallocate(T* block, std::size_t) { FreeFieldMemory(block); }
  bool operator==(const FieldAllocator&) const = default;
};
template <class T>
using LongList = std::vector<T, FieldAllocator<T>>;

enum class Primitive { Quads, Triangles, Lines };

// How a surface takes the light.
enum class Finish {
  Plain,   // with the material of the 3D layout
  Keyed,   // the same, but never brighter than its colour, which stands for a value in a legend
  Dull,    // without any highlight
  Glossy,  // with a small highlight in its own colour
  Unlit
};

// Primitives that are drawn in one go.
struct Batch {
  Primitive primitive = Primitive::Quads;
  Finish finish = Finish::Plain;
  bool translucent = false;
  bool closed = false;  // bodies whose faces run counter-clockwise as seen from outside; their backs are not drawn
  float lineWidth = 1;  // pixels
  QImage texture = {};  // covers each quad, whose corners are its top left, bottom left, bottom right and top right
  LongList<Vertex> vertices = {};
  LongList<std::uint32_t> indices = {};  // of triangles and lines; without any, the vertices in their order

  static Batch Lines(float width) {
    return {.primitive = Primitive::Lines, .finish = Finish::Unlit, .lineWidth = width};
  }

  void AddQuad(const Quad& corners, Normal normal, Rgba colour) {
    for (const QVector3D& corner : corners) vertices.push_back({corner, colour, normal});
  }
  void AddLine(const QVector3D& from, const QVector3D& to, Rgba colour) {
    vertices.push_back({from, colour});
    vertices.push_back({to, colour});
  }
  // Three edges of a face: the fourth is its neighbour's.
  void AddBorder(const Quad& corners, Rgba colour) {
    for (int n = 0; n < 3; ++n) AddLine(corners[n], corners[n + 1], colour);
  }
};

using Mesh = std::vector<Batch>;

// A finished mesh never changes. The renderer uploads it once and keeps its buffers for as long as it lives.
using SharedMesh = std::shared_ptr<const Mesh>;

// One of many copies of a mesh.
struct Copy {
  QVector3D position;
  Rgba colour;
};

// The batches, without copying their vertices.
Mesh MeshOf(auto&&... batches) {
  Mesh mesh;
  (mesh.push_back(std::move(batches)), ...);
  return mesh;
}

}  // namespace quorvel
