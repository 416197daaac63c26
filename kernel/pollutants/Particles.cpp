#include "kernel/pollutants/Particles.h"

#include <cmath>
#include <numbers>

#include "kernel/model/Constants.h"

namespace quorvel {

namespace {

constexpr double MeanFreePath = 0.0651;         // of air molecules, µm
constexpr double BrownianTemperature = 293.15;  // K
constexpr double MetresPerMicrometre = 1e-6;
constexpr int SettlingRounds = 101;

double CalcDragCoefficient(double Re) {
  if (Re < 0.1) return 24 / Re;
  if (Re < 1) return 24 / Re * (1 + 0.1875 * Re + 0.05625 * Re * Re * std::log(2 * Re));
  if (Re < 900) return 24 / Re * (1 + 0.15 * std::pow(Re, 0.678));
  return 0.44;
}

double CalcStokesVelocity(double diameter, double density) {
  const double d = diameter * MetresPerMicrometre;
  return density * d * d * Gravity * CalcCunninghamFactor(diameter) / (18 * DynViscosity);
}

}  // namespace

double CalcCunninghamFactor(double diameter) {
  if (diameter > 10) return 1;
  const double paths = 2 * MeanFreePath / diameter;
  return 1 + paths * (1.257 + 0.4 * std::exp(-1.1 / paths));
}

double CalcParticleReynolds(double diameter, double velocity) {
  return AirDensity * velocity * (diameter * MetresPerMicrometre) / DynViscosity;
}

double CalcSettlingVelocity(double diameter, double density) {
  const double weight =
      4 * density * (diameter * MetresPerMicrometre) * Gravity * CalcCunninghamFactor(diameter) / (3 * AirDensity);
  double velocity = CalcStokesVelocity(diameter, density), before = velocity;
  for (int round = 0; round < SettlingRounds; ++round) {
    before = velocity;
    velocity = std::sqrt(weight / CalcDragCoefficient(CalcParticleReynolds(diameter, before)));
    if (std::abs(velocity - before) < 1e-4) return velocity;
  }
  return (before + velocity) / 2;  // the drag law jumps between its ranges, and the search swings across the jump
}

double CalcBrownianDiffusivity(double diameter) {
  return Boltzmann * BrownianTemperature * CalcCunninghamFactor(diameter) /
         (3 * std::numbers::pi * DynViscosity * (diameter * MetresPerMicrometre));
}

}  // namespace quorvel
