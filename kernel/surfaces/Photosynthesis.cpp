// PENDING: photosynthesis
#include "kernel/surfaces/Photosynthesis.h"

#include <algorithm>

namespace quorvel {

double CO2ConversionFactor(double airTemp, double humidity) {
  constexpr double gasConstantAir = 287.05, gasConstantVapour = 461.05;  // J/(kg K)
  constexpr double pressure = 101300;                                    // Pa
  constexpr double molarMassCO2 = 44.0, molarMassAir = 28.9;             // g/mol
  const double moistFactor = 1 + (gasConstantVapour / gasConstantAir - 1) * humidity / 1000;
  const double density = pressure / (gasConstantAir * std::max(airTemp, 273.13) * moistFactor);
  return molarMassCO2 / molarMassAir * density;
}

AgsLeaf CalcAgsLeaf(const AgsInput&) { return {1, 0}; }
void CalcAgsGrid() {}

}  // namespace quorvel
