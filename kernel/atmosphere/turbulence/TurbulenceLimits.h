#pragma once

namespace quorvel {

// The limits within which E and its dissipation are kept after every step.

inline constexpr float DistanceFromCeiling = 0.001F;  // at which a dissipation above E is held

inline float BelowCeiling(float eps, float E) {
  const float held = E > DistanceFromCeiling ? E - DistanceFromCeiling : E;
  return eps > E ? held : eps;
}

void AllocateTurbulenceLimits();  // from the size of the grid
void FindGroundLimits();          // from the terrain and the levels

// Add the changes of a row to TKERows or DissipationRows and clip it. What a limit holds has come to rest, however hard
// it is pushed: its change becomes 0.
void TakeRowOfE(int i, int k, float* changes);
void TakeRowOfEps(int i, int k, float* changes);

}  // namespace quorvel
