#pragma once

namespace quorvel {

// Brings the turbulence into balance with the wind: steps until E, its dissipation and the exchange hardly change. An
// unstable iteration starts again with a lower relax factor; one that nothing helps leaves a panic dump and goes on.
void CalcNewTurbulence();

}  // namespace quorvel
