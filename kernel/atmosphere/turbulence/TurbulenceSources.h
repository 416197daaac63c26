#pragma once

#include "kernel/numerics/transport/Transport.h"

namespace quorvel {

// Production and destruction of turbulence by shear, buoyancy, leaves, walls and ground.

// E and its dissipation as they are during the many steps of an update.
extern RowField TKERows, DissipationRows;

void AllocateTurbulenceSources();  // sizes the work fields from the size of the grid

// For an update: sets the surface values of E and its dissipation, copies both fields into their rows, and renews what
// depends on wind, temperature, exchange coefficients, leaves and walls.
void PrepareTurbulenceSources();

// The sources of a slice in one step.
void AddSourcesOfE(int i, const SliceTerms& terms);
void AddSourcesOfEps(int i, const SliceTerms& terms);

}  // namespace quorvel
