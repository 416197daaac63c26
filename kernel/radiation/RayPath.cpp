#include "kernel/radiation/RayPath.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/Degrees.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/radiation/RayGrid.h"

namespace quorvel {

namespace {

struct Vector {
  double x, y, z;
};

Vector UnitVector(const tTraceAngle& direction) {
  const double horizontal = CosDeg(direction.height), angle = 450 - direction.Azimuth;
  return {horizontal * CosDeg(angle), horizontal * SinDeg(angle), SinDeg(direction.height)};
}

// Length of a step from a cell of a level: its size along the ray, times the fraction for its height.
double StepLength(int k, const Vector& along) {
  const double dz = along.z < 0 && k > 1 ? DZ[k - 1] : DZ[k];
  const double fraction = RadiationHeightBoundary > ZLevel[k] ? RayTraceStepHighRes : RayTraceStepLowRes;
  const double x = std::abs(along.x), y = std::abs(along.y), z = std::abs(along.z);
  return fraction * (x * GridSpacingX + y * GridSpacingY + z * dz) / (x + y + z);
}

// Columns between the start and a place along an axis, counted from the lower border of the start column. What lies
// beyond the width of the grid is outside for every start.
int ColumnsFromStart(double place, double width, int gridWidth) {
  // A division, as a product with the reciprocal can put a place on a border into the other cell.
  return int(std::clamp<double>(std::floor(place / width), -gridWidth, gridWidth));
}

int Sign(int x) { return (x > 0) - (x < 0); }

}  // namespace

void tRayPath::Add(const tRayCell& cell) {
  cells_.push_back(cell);
  places_.push_back(RayGrid.Place(cell.di, cell.dj, cell.k));
}

tRayPath::tRayPath(int level, const tTraceAngle& direction, const tRayOffset& offset) : direction_(direction) {
  const Vector along = UnitVector(direction);
  const Vector start = {GridSpacingX / 2 + offset.x, GridSpacingY / 2 + offset.y, ZLevel[level] + offset.z};

  Vector way = {0, 0, 0};
  for (;;) {
    const double z = Rounded(start.z + way.z);
    const int di = ColumnsFromStart(start.x + way.x, GridSpacingX, NX);
    const int dj = ColumnsFromStart(start.y + way.y, GridSpacingY, NY);
    const int k = GetKIndexOfHeight(z);
    if (k > NZ || (k == 0 && z > 0)) break;  // above the grid

    const double step = StepLength(k, along);
    if (cells_.empty()) {
      Add({std::int16_t(di), std::int16_t(dj), std::int16_t(k), 0, 0, 0, 0, step});
    } else if (const tRayCell last = cells_.back(); last.di == di && last.dj == dj && last.k == k) {
      cells_.back().length += step;
    } else {
      Add({std::int16_t(di), std::int16_t(dj), std::int16_t(k), std::int8_t(Sign(di - last.di)),
           std::int8_t(Sign(dj - last.dj)), std::int8_t(Sign(k - last.k)), float(std::hypot(way.x, way.y, way.z)),
           step});
    }
    if (k == 0 || std::abs(di) == NX || std::abs(dj) == NY) break;
    if (along.z >= 0 && z > RayGrid.Top()) break;

    way.x += step * along.x, way.y += step * along.y, way.z += step * along.z;
  }
}

}  // namespace quorvel
