#pragma once

#include "kernel/model/Constants.h"

namespace quorvel {

// Longwave radiation that a surface sends out at a temperature in K, W/m².
inline double CalcEmission(double emissivity, double T) { return emissivity * StefanBoltzmann * T * T * T * T; }

}  // namespace quorvel
