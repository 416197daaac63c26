#pragma once

#include <algorithm>
#include <array>

#include "viewer/scene3d/Viewport3D.h"

namespace quorvel {

// One axis of a box of cells, in a grid whose last cell on that axis is `last`.
struct CellRange {
  static constexpr std::array Lower{&TViewport3D::x1, &TViewport3D::y1, &TViewport3D::z1};
  static constexpr std::array Upper{&TViewport3D::x2, &TViewport3D::y2, &TViewport3D::z2};

  CellRange(TViewport3D& box, const TViewport3D& grid, int axis)
      : lower(box.*Lower[axis]), upper(box.*Upper[axis]), last(std::max(0, grid.*Upper[axis])) {}

  void Correct() { Set(lower, upper); }
  void Whole() { Set(0, last); }
  void Thin() { Set(lower, lower); }
  void Move(int cells) {
    Correct();
    Set(lower + cells, upper + cells);
  }
  void Set(int from, int to) {
    lower = std::clamp(from, 0, last);
    upper = std::clamp(to, lower, last);
  }

  int &lower, &upper;
  const int last;
};

}  // namespace quorvel
