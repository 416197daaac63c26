#pragma once

#include "kernel/boundary/forcing/ForcingStep.h"

namespace quorvel {

// A step of steady weather for tests: T and q (K, g/kg) at all heights, the wind by the logarithmic law with `speed` at
// 10 m (m/s) from `direction` (degrees). The heights are 0, 2, 10, 100 and 2500 m.
tImpulse Weather(DateTime t, double T = 290, double q = 8, double speed = 3, double direction = 225);

}  // namespace quorvel
