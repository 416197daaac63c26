#include "viewer/scene3d/layers/Drift.h"

namespace quorvel {
namespace {

// One axis of InCells. The way is measured anew wherever it enters a cell of another size.
float WayInCells(float from, float way, float unit, int count, const auto& sizeOf) {
  const int ahead = way < 0 ? -1 : 1;
  float cells = 0;
  for (int cell = way < 0 ? std::ceil(from) - 1 : std::floor(from); cell >= 0 && cell < count;) {
    const float size = sizeOf(cell), scale = size > 0 ? unit / size : 1;
    do cell += ahead;
    while (cell >= 0 && cell < count && sizeOf(cell) == size);
    const float toChange = (way < 0 ? cell + 1 : cell) - from - cells;
    if (cell < 0 || cell >= count || std::abs(way * scale) <= std::abs(toChange)) return cells + way * scale;
    way -= toChange / scale;
    cells += toChange;
  }
  return cells + way;
}

}  // namespace

std::mt19937& SceneRandom() {
  static std::mt19937 generator;
  return generator;
}

int RandomBelow(int count) { return count > 1 ? std::uniform_int_distribution(0, count - 1)(SceneRandom()) : 0; }

std::optional<p3D> RandomFreePoint(const TSpeciallayer3D& obstacles, const TViewport3D& box) {
  constexpr int MostDraws = 200;
  const auto draw = [](int low, int high, int count) -> float {
    low = std::clamp(low, 0, std::max(count - 1, 0));
    return low + RandomBelow(std::clamp(high, 0, std::max(count, 0)) - low);
  };
  for (int n = 0; n < MostDraws; ++n) {
    const p3D p{draw(box.x1, box.x2, obstacles.x_grids()), draw(box.y1, box.y2, obstacles.y_grids()),
                draw(box.z1, box.z2, obstacles.z_grids())};
    if (!IsObstacleCode(obstacles.At(p))) return p;
  }
  return std::nullopt;
}

std::vector<p3D> MarkerCells(const TSpeciallayer3D& specials, int code) {
  std::vector<p3D> cells;
  if (code == 0) return cells;
  for (int j = 0; j < specials.y_grids(); ++j)
    for (int i = 0; i < specials.x_grids(); ++i)
      for (int k = 0; k <= specials.z_grids(); ++k)
        if (specials.At(i, j, k) == code) cells.push_back({float(i), float(j), float(k)});
  return cells;
}

std::array<float, 3> InCells(const TMapLayout3D& layout, const p3D& from, const std::array<float, 3>& step) {
  if (!layout.isIn3DDomain(from)) return step;
  const TMapLayout& plan = *layout.Layout2DContext;
  const float unit = plan.xspacing[0];
  const int nx = plan.x_grids, ny = plan.y_grids, nz = layout.z_grids;
  return {WayInCells(from.x, step[0], unit, nx, [&](int i) { return plan.xspacing[i]; }),
          WayInCells(from.y, step[1], unit, ny, [&](int j) { return plan.yspacing[ny - 1 - j]; }),
          WayInCells(from.z, step[2], unit, nz, [&](int k) { return layout.zspacing[k]; })};
}

p3D Drifted(const p3D& from, const std::array<float, 3>& step, int turbulence) {
  const auto spread = [&] {
    return turbulence > 0 ? std::uniform_int_distribution(-turbulence, turbulence - 1)(SceneRandom()) / 1000.0f : 0;
  };
  return {from.x + step[0] + spread(), from.y + step[1] + spread(), from.z + step[2] + spread()};
}

p3D SlideAlongWalls(const TSpeciallayer3D& obstacles, const p3D& from, const p3D& blocked,
                    const std::array<float, 3>& step) {
  constexpr int Passes = 10;  // an axis may come free once another has been taken back
  constexpr float p3D::*Axes[] = {&p3D::x, &p3D::y, &p3D::z};
  p3D to = blocked;
  for (int pass = 0; pass < Passes; ++pass)
    for (int axis = 0; axis < 3; ++axis) {
      to.*Axes[axis] = from.*Axes[axis] + step[axis];
      if (IsObstacleCode(obstacles.At(to))) to.*Axes[axis] = from.*Axes[axis];
    }
  return to;
}

}  // namespace quorvel
