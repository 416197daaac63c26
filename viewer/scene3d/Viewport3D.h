#pragma once

namespace quorvel {

// A box of cells, both bounds included. A bound outside the grid is not set.
struct TViewport3D {
  int x1 = -1, x2 = 999;
  int y1 = -1, y2 = 999;
  int z1 = -1, z2 = 999;

  bool operator==(const TViewport3D&) const = default;
  bool Contains(int i, int j, int k) const { return i >= x1 && i <= x2 && j >= y1 && j <= y2 && k >= z1 && k <= z2; }

  // This box, with the grid's bound for each one that is not set.
  TViewport3D Within(const TViewport3D& grid) const {
    const auto lower = [](int bound, int last) { return bound >= 0 && bound <= last ? bound : 0; };
    const auto upper = [](int bound, int last) { return bound >= 0 && bound <= last ? bound : last; };
    return {lower(x1, grid.x2), upper(x2, grid.x2), lower(y1, grid.y2),
            upper(y2, grid.y2), lower(z1, grid.z2), upper(z2, grid.z2)};
  }
};

// Calls visit(i, j, k) for the cells of the box, k fastest.
void ForEachCell(const TViewport3D& box, const auto& visit) {
  for (int i = box.x1; i <= box.x2; ++i)
    for (int j = box.y1; j <= box.y2; ++j)
      for (int k = box.z1; k <= box.z2; ++k) visit(i, j, k);
}

}  // namespace quorvel
