#pragma once

#include <cmath>

namespace quorvel {

// What the records of EPW and TRY files derive from their values; T in K. A run wants neither: it takes the air's own
// temperature, and a humidity per mass of air.

inline double PotentialTemperature(double T, double hPa) { return T * std::pow(1000 / hPa, 2.0 / 7); }

inline double VapourDensity(double vapourPa, double T) { return vapourPa / (T * 461.52) * 1000; }  // g/m³

}  // namespace quorvel
