#pragma once

#include <cstdint>
#include <vector>

#include "kernel/radiation/ViewDirections.h"

namespace quorvel {

// The place in a cell where a ray starts, from the cell's centre, m.
struct tRayOffset {
  double x = 0, y = 0, z = 0;
};

// A cell on the way of a ray, seen from the column in which it starts.
struct tRayCell {
  std::int16_t di, dj, k;           // columns from the start, and level
  std::int8_t moveI, moveJ, moveK;  // 1 or -1 along the axes whose face the ray crosses into the cell
  float distance;                   // from the start to the first point in the cell, m
  double length;                    // way through the cell, m
};

// The way of a ray through the grid. Rays of one direction pass the same cells, whatever the column in which they
// start: the way is found once for each level, and following it takes no more than look-ups.
//
// A ray moves in steps of a fraction of a cell; the settings give the fraction below and above a height. All columns
// count with the width of those in the middle of the grid.
class tRayPath {
 public:
  // RayGrid must be up to date.
  tRayPath(int level, const tTraceAngle& direction, const tRayOffset& offset = {});

  // From the start to the ground (level 0), to where nothing stands any more, or across the whole grid.
  int Size() const { return static_cast<int>(cells_.size()); }
  const tRayCell& operator[](int n) const { return cells_[n]; }
  const int* Places() const { return places_.data(); }  // of the cells in RayGrid

  const tTraceAngle& Direction() const { return direction_; }

 private:
  void Add(const tRayCell& cell);

  tTraceAngle direction_;
  std::vector<tRayCell> cells_;
  std::vector<int> places_;
};

}  // namespace quorvel
