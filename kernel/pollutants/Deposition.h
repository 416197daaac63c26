#pragma once

namespace quorvel {

// Fills DepositionSpeed of all species from the turbulence of the moment.
void CalcDepositionVelocities();

}  // namespace quorvel
