#include "viewer/scene3d/MapLayout3D.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace quorvel {
namespace {

constexpr p3D Outside{-1, -1, -1};

std::vector<float> FirstSpacings(std::vector<float> spacings, int count) {
  spacings.resize(std::max(count, 0));
  return spacings;
}

std::vector<float> RunningSums(const std::vector<float>& spacings) {
  std::vector<float> lines(spacings.size() + 1);
  std::partial_sum(spacings.begin(), spacings.end(), lines.begin() + 1);
  return lines;
}

}  // namespace

TMapLayout3D::TMapLayout3D(TMapLayout& layout2D) : Layout2DContext(&layout2D) { ResetMap3DSettings(1, 1); }

void TMapLayout3D::ResetMap3DSettings(int zz, float dz) {
  static_cast<TSceneSettings3D&>(*this) = {};
  Camera = {};
  z_grids = zz;
  delta_z = dz;
  zspacing.assign(zz + 1, dz);
}

void TMapLayout3D::Set3DXYZBounds() {
  const TMapLayout& plan = *Layout2DContext;
  zspacing.resize(z_grids + 1);
  auto rowsFromSouth = FirstSpacings(plan.yspacing, plan.y_grids);
  std::ranges::reverse(rowsFromSouth);  // the page begins with the northern row

  absX = RunningSums(FirstSpacings(plan.xspacing, plan.x_grids));
  absY = RunningSums(rowsFromSouth);
  absheight = RunningSums(FirstSpacings(zspacing, z_grids));
  maxdx = absX.back();
  maxdy = absY.back();
  maxdz = absheight.back();
  halfx = -maxdx / 2;
  halfy = -maxdy / 2;
  mouse2ShiftFactor = std::clamp(250.0f / std::max({plan.x_grids, plan.y_grids, 1}), 1.0f, 10.0f);
}

TViewport3D TMapLayout3D::WholeGrid() const {
  return {0, Layout2DContext->x_grids - 1, 0, Layout2DContext->y_grids - 1, 0, z_grids - 1};
}

bool TMapLayout3D::isIn3DDomain(const p3D& p) const {
  return p.x >= 0 && p.x < Layout2DContext->x_grids && p.y >= 0 && p.y < Layout2DContext->y_grids && p.z >= 0 &&
         p.z < z_grids;
}

p3D TMapLayout3D::toMetersLeft(const p3D& p) const {
  return toMetersModelWorld({std::floor(p.x), std::floor(p.y), std::floor(p.z)});
}

p3D TMapLayout3D::toMetersModelWorld(const p3D& p) const {
  if (!isIn3DDomain(p)) return Outside;
  const int i = p.x, j = p.y, k = p.z;
  const bool measured = i + 1 < std::ssize(absX) && j + 1 < std::ssize(absY) && k + 1 < std::ssize(absheight);
  if (!measured) return Outside;
  const Box cell = CellBox(i, j, k);
  const QVector3D point = cell.low + QVector3D(p.x - i, p.y - j, p.z - k) * (cell.high - cell.low);
  return {point.x(), point.y(), point.z()};
}

}  // namespace quorvel
