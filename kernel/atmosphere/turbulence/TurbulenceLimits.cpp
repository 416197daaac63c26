#include "kernel/atmosphere/turbulence/TurbulenceLimits.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/atmosphere/turbulence/TurbulenceSources.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

namespace {

// Right above the ground the logarithmic law has more dissipation than E lets through. There its mixing length is the
// limit, as in the column; E would grow a hundredfold. That holds in this layer, and in the first air cell over the
// ground, whatever its height.
constexpr double GroundLayer = 0.4;  // m

RowField GroundLimit;           // the least dissipation over E^1.5, 1/m; 0 in other cells
std::vector<int> HighestLimit;  // level up to which that is set, by slice

void FindGroundLimitsOfSlice(int i) {
  const int groundLevels =
      static_cast<int>(std::lower_bound(ZLevel.begin() + 1, ZLevel.begin() + NZ, GroundLayer) - ZLevel.begin()) - 1;
  int highest = groundLevels;
  for (int j = 2; j < NY; ++j) highest = std::clamp(TerrainLevel(i, j) + 1, highest, NZ - 1);
  HighestLimit[i] = highest;

  for (int k = 1; k <= highest; ++k)
    std::fill_n(GroundLimit.Row(i, k), EndOfRow(), k <= groundLevels ? float(LeastDissipation(1, k)) : 0);
  for (int j = 2; j < NY; ++j)
    ForEachCellOnTerrain(i, j, [=](int k) {
      GroundLimit(i, j, k) = std::max(GroundLimit(i, j, k), float(DissipationOfLogLaw(1, DZ[k] / 2)));
    });
}

}  // namespace

void AllocateTurbulenceLimits() {
  GroundLimit.Allocate();
  HighestLimit.resize(NX + 1);
}

void FindGroundLimits() { ParallelFor(2, NX - 1, FindGroundLimitsOfSlice); }

void TakeRowOfE(int i, int k, float* changes) {
  float* E = TKERows.Row(i, k);
  for (int j = FirstInner; j < NY; j += Lanes) {
    const Floats now = Load(E + j) + Load(changes + j);
    Store(E + j, now < 0 ? AllLanes(0.001F) : now);
  }
}

void TakeRowOfEps(int i, int k, float* changes) {
  const float *E = TKERows.Row(i, k), least = float(LeastDissipation(1, k));
  float* eps = DissipationRows.Row(i, k);
  const int end = EndOfInner();
#pragma omp simd
  for (int j = FirstInner; j < end; ++j) {
    const float now = eps[j] + changes[j], insteadOfNegative = least * E[j] * std::sqrt(E[j]);
    changes[j] = now >= E[j] - DistanceFromCeiling ? 0 : changes[j];
    eps[j] = BelowCeiling(now < 0 ? insteadOfNegative : now, E[j]);
  }
  if (k > HighestLimit[i]) return;
  const float* limit = GroundLimit.Row(i, k);
#pragma omp simd
  for (int j = FirstInner; j < end; ++j) {
    changes[j] = limit[j] > 0 ? 0 : changes[j];
    eps[j] = std::max(eps[j], limit[j] * E[j] * std::sqrt(E[j]));
  }
}

}  // namespace quorvel
