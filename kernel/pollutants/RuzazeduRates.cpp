#include <algorithm>
#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/pollutants/Ruzazedu.h"

namespace quorvel {

// Measured deposition velocities of five materials and how they change with concentration, humidity and light.

namespace {

constexpr double VelocityFactor = 1.5;  // on the measured velocities
constexpr double UsefulLight = 0.02;    // share of the light that the materials use
constexpr double LeastSunHeight = 5;    // for the averaged material, degrees

double Flux(double velocity, double C, double leastVelocity = 0) {
  return std::max(velocity * VelocityFactor, leastVelocity) * C * AirDensity;
}

double SunIsUp() { return SunPosition.height < LeastSunHeight ? 0 : 1; }

}  // namespace

float RuzazeduRateNO(int material, float C, double I, double RH) {
  const double d = C * double(AirDensity), E = UsefulLight * I;
  double velocity = 0;
  switch (material) {
    case 1: {
      const double concentration = d > 0 ? std::clamp(5.88 - 0.747 * std::log(d), 0.0, 4.0) : 1;
      const double humidity = 4.383 - 0.856 * std::log(std::clamp(RH, 30.0, 70.0));
      const double weak = std::min(E, 10.0), strong = std::max(E / 10, 1.0);
      const double light = std::clamp((0.011 + 0.18 * weak - 0.008 * weak * weak) * strong, 0.0, 2.5);
      velocity = 0.0028 * concentration * humidity * light;
      break;
    }
    case 2: {
      const double concentration = d > 1 ? std::min(39.47 / d + 0.651, 2.5) : 1;
      RH = std::clamp(RH, 15.0, 70.0);
      velocity = E < 0.1 ? 0 : 0.0063 * concentration * (1.024 + 0.003 * RH - 6.515e-5 * RH * RH);
      break;
    }
    case 3:
      RH = std::clamp(RH, 15.0, 70.0);
      velocity = E < 0.1 ? 0 : 0.0065 * (10.978 + 0.009 * RH - 0.00178 * RH * RH);
      break;
    case 4:
      velocity = E < 1 ? 0 : 0.00273;
      break;
    case 5:
      velocity = 0.0121 * SunIsUp();
      break;
  }
  return static_cast<float>(Flux(velocity, C));
}

float RuzazeduRateNO2(int material, float C, double I, double RH) {
  const double E = UsefulLight * I;
  double velocity = 0, least = 0;
  switch (material) {
    case 2: {
      const double weak = std::min(E, 20.0);
      const double light = 0.26 + 0.132 * weak - 0.007 * weak * weak;
      velocity = 0.0039 * (1.607 - 0.013 * std::clamp(RH, 15.0, 70.0)) * light;
      least = 0.001;
      break;
    }
    case 3:
      velocity = E < 0.1 ? 0.2 * 0.005 : 0.005;
      break;
    case 4:
      velocity = 0.00273 * std::min(E / 10, 1.0);
      break;
    case 5:
      velocity = 0.0025 * SunIsUp();
      break;
  }
  return static_cast<float>(Flux(velocity, C, least));
}

float RuzazeduRateO3(int material, float C) {
  return material == 5 ? static_cast<float>(Flux(0.0041 * SunIsUp(), C)) : 0;
}

}  // namespace quorvel
