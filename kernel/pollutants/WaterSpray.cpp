#include "kernel/pollutants/WaterSpray.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string>

#include "common/text/Numbers.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/pollutants/Particles.h"
#include "kernel/pollutants/Species.h"
#include "kernel/pollutants/SprayDroplets.h"

namespace quorvel {

double SprayDropletMass = 0, SprayDropletRadius = 0, SpraySettlingVelocity = 0, SprayVentilationFactor = 1;

namespace {

// Evaporation of a falling droplet against one at rest.
double VentilationFactor(double diameter, double velocity) {
  const double x = std::cbrt(0.74) * std::sqrt(CalcParticleReynolds(diameter, velocity));
  return std::min(x >= 1.4 ? 0.78 + 0.308 * x : 1 + 0.108 * x * x, 2.0);
}

}  // namespace

void InitWaterSprayModel() {
  const double diameter = ParticleDiameter[SpUser];
  SprayDropletRadius = diameter * 0.5 / 1e6;
  SprayDropletMass = WaterDensity * 4 / 3 * std::numbers::pi * std::pow(SprayDropletRadius, 3) * 1e6;
  SpraySettlingVelocity = CalcSettlingVelocity(diameter, WaterDensity);
  SprayVentilationFactor = VentilationFactor(diameter, SpraySettlingVelocity);

  PostLogLine("*");
  PostLogLine("Water Spray Model Settings : --------------------------------");
  PostLogLine("Droplet Diameter (µm)       :" + FixedText(diameter, 2), fStSmall);
  PostLogLine("Settling Velocity (m/s)     :" + FixedText(SpraySettlingVelocity, 2), fStSmall);
  PostLogLine("Static Ventilation Factor   :" + FixedText(SprayVentilationFactor, 2), fStSmall);
  PostLogLine("*");
}

}  // namespace quorvel
