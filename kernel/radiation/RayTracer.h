#pragma once

#include <cstdint>
#include <vector>

#include "kernel/model/SunPosition.h"
#include "kernel/model/grid/GridCell.h"
#include "kernel/radiation/RayGrid.h"
#include "kernel/radiation/RayPath.h"
#include "kernel/radiation/ViewFactors.h"

namespace quorvel {

// Rays through the grid. They end at buildings and terrain; single walls and leaves let a part of the light pass.
// RayGrid must be up to date. All routines only read and may run side by side.

// How a canopy takes light away.
enum tACRTMode_SWRad : std::uint8_t {
  calcSWDir,           // plain extinction of the beam
  ACRT_dirPri_DifSec,  // the beam, and the diffuse light that leaves scatter forward from it
  ACRT_dirPri_Only,    // the beam alone
  ACRT_difPri,         // diffuse light
  ACRT_dirPri_PAI      // the beam, for leaves whose angles spread like the surface of an ellipsoid
};

// What a ray has met on its way.
struct tRayLoss {
  double passing = 1;    // share of the light behind buildings, terrain and single walls
  double leafArea = 0;   // m² of leaves per m² across the ray
  double absorbing = 0;  // the same without what the leaves let through

  void PassLeaves(const tGridCell& cell, double length);
};
tRayLoss TraceRay(const tRayPath& path, int i, int j);

// Share of the light that the leaves on the way of a ray let pass.
double CanopyTransmission(const tRayLoss& loss, double height, tACRTMode_SWRad mode);
// Share of the light that comes through all; below 0.001 it counts as 0.
double Transmission(const tRayLoss& loss, double height, tACRTMode_SWRad mode);
double TraceRayTransmission(const tRayPath& path, int i, int j, tACRTMode_SWRad mode);

// What a ray sees, as shares of 1.
struct tSight : tUpperViewshed {
  double Diffuse = 1;  // diffuse light that the leaves on the whole way let pass, as if there were no buildings
};
tSight TraceRayViewshed(const tRayPath& path, int i, int j);

// The ways from the cells of every level towards the sun.
class tSunPaths {
 public:
  explicit tSunPaths(const tSunVector& sun);
  const tRayPath& operator[](int level) const { return paths_[level]; }

 private:
  std::vector<tRayPath> paths_;
};

// Direct sun below 5 % counts as shade.
inline constexpr double ShadeLimit = 0.05;
// The way that a canopy takes the direct sun away under the settings.
tACRTMode_SWRad DirectSunMode();
bool IsCellShaded(const tRayPath& toSun, int i, int j);

// The faces through which a ray has come into a cell, in the order x, y, z. Calls visit(cell, axis) with the cell that
// carries the face.
template <class Visit>
void ForEachCrossedFace(const tGridCell& cell, const tRayCell& way, const Visit& visit) {
  const auto [i, j, k] = cell;
  if (way.moveI) visit(tGridCell{i + (way.moveI < 0), j, k}, 0);
  if (way.moveJ) visit(tGridCell{i, j + (way.moveJ < 0), k}, 1);
  if (way.moveK) visit(tGridCell{i, j, k + (way.moveK < 0)}, 2);
}

bool CrossesSingleWall(const tGridCell& cell, const tRayCell& way);

// Calls meet(cell of the way, contents) for the cells on a ray's way that are not empty, until it returns false.
template <class Meet>
void FollowRay(const tRayPath& path, int i, int j, const Meet& meet) {
  const std::uint8_t* ground = RayGrid.Ground(i, j);
  const int* places = path.Places();
  for (int n = 0; n < path.Size(); ++n)
    if (const std::uint8_t contents = ground[places[n]]; contents && !meet(path[n], contents)) return;
}

}  // namespace quorvel
