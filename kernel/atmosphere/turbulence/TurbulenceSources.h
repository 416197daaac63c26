#pragma once

#include "kernel/numerics/lines/LineSweep.h"

namespace quorvel {

// Production and destruction of turbulence by shear, buoyancy, leaves, walls and ground.

// Sizes the work fields from the allocation sizes.
void AllocateTurbulenceSources();

// Renews what depends on wind, temperature, exchange coefficients and walls, for the many steps that one update takes,
// and the surface values of E and its dissipation.
void PrepareTurbulenceSources();

// The sources of a column in one step.
void AddSourcesOfE(int i, int j, const TransportTerms& terms);
void AddSourcesOfEps(int i, int j, const TransportTerms& terms);

}  // namespace quorvel
