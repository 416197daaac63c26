#pragma once

#include "common/system/DateTime.h"

namespace quorvel {

// One radiation update for a time of the model clock: the sun, the model top, the light in every cell, albedo, fluxes
// and mean radiant temperature.
void ActRadiation(DateTime t);

}  // namespace quorvel
