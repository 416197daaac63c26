#pragma once

#include <algorithm>
#include <vector>

#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

// Transport in steps short enough that sinks don't empty a cell.

// The smallest limit of all cells, at most dt: lower(i, limit) lowers it for the cells of the slice i.
template <class Lower>
double SmallestOfSlices(double dt, const Lower& lower) {
  std::vector<double> limits(NX + 1, dt);
  ParallelFor(1, NX, [&](int i) { lower(i, limits[i]); });
  return *std::min_element(limits.begin(), limits.end());
}

// Covers dt seconds; stableStep() finds each next step.
template <class StableStep, class Advance>
void AdvanceInSubSteps(double dt, const StableStep& stableStep, const Advance& advance) {
  for (double left = dt; left > 0;) {
    const double step = std::min(stableStep(), left);
    left -= step;
    advance(step);
  }
}

}  // namespace quorvel
