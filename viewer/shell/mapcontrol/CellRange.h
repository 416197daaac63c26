#pragma once

#include <algorithm>

#include "viewer/scene3d/Viewport3D.h"

namespace quorvel {

// One axis of a box of cells, in a grid whose last cell on that axis is `last`.
struct CellRange {
  CellRange(TViewport3D& box, const TViewport3D& grid, int axis)
      : lower(axis == 0   ? box.x1
              : axis == 1 ? box.y1
                          : box.z1),
        upper(axis == 0   ? box.x2
              : axis == 1 ? box.y2
                          : box.z2),
        last(std::max(0, axis == 0   ? grid.x2
                         : axis == 1 ? grid.y2
                                     : grid.z2)) {}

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
