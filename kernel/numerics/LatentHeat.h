#pragma once

#include "kernel/model/Constants.h"
#include "kernel/numerics/MoistAir.h"

namespace quorvel {

// Latent heat that a vapour flux of (g/kg) m/s takes from a surface at a temperature in K, W/m². Frozen ones give none.
inline double CalcLatentHeatFlux(double surfaceTemp, double vapourFlux) {
  return surfaceTemp > ZeroCelsius ? AirDensity * CalcLatentHeat(surfaceTemp) * vapourFlux / 1000 : 0;
}

}  // namespace quorvel
