#include "kernel/numerics/MoistAir.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"

namespace quorvel {

namespace {

constexpr double ColdLimit = 260;         // K; the saturation formulas end here
constexpr double VapourRatio = 611.2;     // specific humidity in g/kg per vapour pressure over air pressure
constexpr double Psychrometer = 6.53e-4;  // 1/K
constexpr int WetBulbMaxSteps = 2000;

}  // namespace

double CalcQSat(double T) {
  T = std::max(T, ColdLimit);
  const double pressure = 0.6112 * std::exp(17.67 * (T - 273.16) / (T - 29.66));  // kPa
  return pressure / (RefPressure / 10) * VapourRatio;
}

double CalcESat(double T) {
  if (T < ColdLimit) return 0.5;
  return 6.112 * std::exp(17.67 * (T - ZeroCelsius) / (T - 29.66));
}

double QToVapourPressure(double q) { return q / VapourRatio * RefPressure; }

double CalcTdew(double q, double T) {
  const double vapour = QToVapourPressure(q);
  if (std::abs(CalcESat(T) - vapour) < 0.2) return T;
  double guess = T - 5, result = T;
  int steps = 0;
  bool settled = false;
  while (!settled && steps <= WetBulbMaxSteps) {
    result = T - (CalcESat(guess) - vapour) / (RefPressure * Psychrometer);
    const double difference = result - guess;
    settled = std::abs(difference) <= 0.1;
    if (!settled) guess += 0.1 * difference;
    ++steps;
  }
  if (steps > WetBulbMaxSteps) PostLogLine("?? Could not find correct Tdew, canceled after 2000 steps ??", fStError);
  return result;
}

double CalcLatentHeat(double T) { return (2.501 - 0.00237 * (T - 273.13)) * 1000000; }

double CalcVapourDiffusivity(double T) { return 2.495e-5 * std::pow(T / 292.99, 2.334); }

double CalcRelativeHumidity(double q, double T) { return 100 * q / CalcQSat(T); }

double VapourPressureForRadiation(double q) { return q / 1000 * RefPressure / MolarRatioH2O; }

}  // namespace quorvel
