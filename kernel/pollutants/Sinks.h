#pragma once

namespace quorvel {

// What a species loses to gravity, ground, roofs, leaves and ruzazedualytic surfaces.

// The longest step up to dt in which no cell loses more than half of what it holds.
double CalcStablePollutantTimeStep(double dt, int species);

// Gives gains and losses of a column in a step of dt seconds, µg/(kg s) by level, and books what has been deposited.
// `sinkRate` holds zeros before.
void CalcPollutantSinks(double dt, int species, int i, int j, double* sinkRate);

}  // namespace quorvel
