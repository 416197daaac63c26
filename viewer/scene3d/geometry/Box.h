#pragma once

#include <QVector3D>
#include <array>

namespace quorvel {

enum Side { LowX, HighX, LowY, HighY, LowZ, HighZ };
inline constexpr Side AllSides[] = {LowX, HighX, LowY, HighY, LowZ, HighZ};

// From a cell to its neighbour across each side.
struct CellStep {
  int i, j, k;
};
inline constexpr CellStep StepAcross[] = {{-1, 0, 0}, {1, 0, 0}, {0, -1, 0}, {0, 1, 0}, {0, 0, -1}, {0, 0, 1}};

inline QVector3D OutwardNormal(Side side) {
  return QVector3D(StepAcross[side].i, StepAcross[side].j, StepAcross[side].k);
}

using Quad = std::array<QVector3D, 4>;

// A box along the axes of the scene.
struct Box {
  QVector3D low, high;

  // The corners of a side in their order around it, the same order for opposite sides.
  Quad Face(Side side) const {
    const float x0 = low.x(), y0 = low.y(), z0 = low.z(), x1 = high.x(), y1 = high.y(), z1 = high.z();
    if (side == LowX || side == HighX) {
      const float x = side == LowX ? x0 : x1;
      return {{{x, y0, z0}, {x, y1, z0}, {x, y1, z1}, {x, y0, z1}}};
    }
    if (side == LowY || side == HighY) {
      const float y = side == LowY ? y0 : y1;
      return {{{x0, y, z0}, {x1, y, z0}, {x1, y, z1}, {x0, y, z1}}};
    }
    const float z = side == LowZ ? z0 : z1;
    return {{{x0, y0, z}, {x0, y1, z}, {x1, y1, z}, {x1, y0, z}}};
  }

  // The same, counter-clockwise as seen from outside.
  Quad OutwardFace(Side side) const {
    Quad corners = Face(side);
    if (side == LowX || side == HighY || side == HighZ) std::swap(corners[1], corners[3]);
    return corners;
  }
};

}  // namespace quorvel
