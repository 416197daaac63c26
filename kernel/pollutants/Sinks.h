#pragma once

namespace quorvel {

// What a species loses to gravity, ground, roofs, leaves and ruzazedualytic surfaces.

// The longest step up to dt in which no cell loses more than half of what it holds.
double CalcStablePollutantTimeStep(double dt, int species);

// Adds gains and losses of a column in a step of dt seconds to `sinkRate`, by level in µg/(kg s), and books what has
// been deposited.
void CalcPollutantSinks(double dt, int species, int i, int j, double* sinkRate);

}  // namespace quorvel
