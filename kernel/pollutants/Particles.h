#pragma once

namespace quorvel {

// Small particles and droplets in the air, by their diameter in µm. The diameter has to be above 0.

double CalcCunninghamFactor(double diameter);                   // slip between a small particle and the air
double CalcParticleReynolds(double diameter, double velocity);  // velocity in m/s
double CalcSettlingVelocity(double diameter, double density);   // m/s; density in kg/m³
double CalcBrownianDiffusivity(double diameter);                // m²/s

}  // namespace quorvel
