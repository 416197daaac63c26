#include <array>

#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/solaraccess/SolarAccess.h"

namespace quorvel {

namespace {

// A lower face of a cell that carries a wall: 0 = x, 1 = y, 2 = z.
struct tWallPlace {
  int i, j, k, direction;
};

// The sun of a face is that of a point just off its middle, on the side of the air: in its own cell, or in the cell
// before when its own is a building.
bool IsSeenFromOwnCell(const tWallPlace& face) { return !IsBuildingCell(face.i, face.j, face.k); }

std::vector<tWallPlace> FindWalls(int border) {
  std::vector<tWallPlace> walls;
  for (int i = border + 1; i <= NX - border; ++i)
    for (int j = border + 1; j <= NY - border; ++j)
      for (int k = 1; k <= NZ; ++k)
        for (int direction = 0; direction < 3; ++direction)
          if (GetFaceWallDBIndex({i, j, k}, direction) > Missing) walls.push_back({i, j, k, direction});
  return walls;
}

tRayPath PathFromFace(int k, int axis, bool inOwnCell, const tSunVector& sun) {
  constexpr double Distance = 0.2;                                      // from the face, m
  const std::array<double, 3> size{GridSpacingX, GridSpacingY, DZ[k]};  // the border counts like the area
  std::array<double, 3> offset{};
  offset[axis] = -size[axis] / 2 + (inOwnCell ? Distance : -Distance);
  return {k, {sun.height, sun.azimuth}, {offset[0], offset[1], offset[2]}};
}

// The ways to the sun from the faces of every level.
class tFacePaths {
 public:
  explicit tFacePaths(const tSunVector& sun) {
    for (int k = 0; k <= NZ; ++k)
      for (int axis = 0; axis < 3; ++axis)
        for (const bool inOwnCell : {false, true}) paths_.push_back(PathFromFace(k, axis, inOwnCell, sun));
  }
  const tRayPath& operator[](const tWallPlace& face) const {
    return paths_[(face.k * 3 + face.direction) * 2 + IsSeenFromOwnCell(face)];
  }

 private:
  std::vector<tRayPath> paths_;
};

}  // namespace

tFacadeSun CalcFacadeShading(const tSunPeriod& period, int border) {
  RayGrid.Update();
  const std::vector<tWallPlace> walls = FindWalls(border);
  tFacadeSun sun;
  for (auto& field : sun.sunny) field.Resize(NX + 1, NY + 1, NZ + 1);
  sun.daylight = ForEachSunStep(period, "Getting 3D shading facades for ", [&](const tSunVector& position) {
    const tFacePaths toSun(position);
    ParallelFor(0, static_cast<int>(walls.size()) - 1, [&](int n) {
      const auto& [i, j, k, direction] = walls[n];
      sun.sunny[direction](i, j, k) += !IsCellShaded(toSun[walls[n]], i, j);
    });
  });
  return sun;
}

}  // namespace quorvel
