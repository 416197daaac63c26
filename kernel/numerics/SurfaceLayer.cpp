#include "kernel/numerics/SurfaceLayer.h"

#include <algorithm>
#include <cmath>

#include "common/system/Hypot.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Rounded.h"

namespace quorvel {

namespace {

constexpr double UnstableKm = 7.4, UnstableKh = 5.328;
constexpr double FreeConvectionLimit = -5.5;  // Richardson number from which the wind no longer matters
constexpr double CalmLimit = 3;               // Richardson number from which there is no turbulence
constexpr double SmoothestSurface = 1e-4;     // m, in the exchange of momentum

double DragCoefficient(double z, double z0) {
  const double profile = std::log((z + z0) / z0);
  return KappaVK * KappaVK / (profile * profile);
}

double RichardsonNumber(double z, double speed, double tAir, double tSurface) {
  const double Ri =
      Gravity * z * (tAir - tSurface) / (0.5 * (tAir + tSurface) * (speed + MinValue) * (speed + MinValue));
  return std::abs(Ri) > 1e9 ? Ri : Rounded(Ri);
}

double StableFactor(double Ri) { return 1 / ((1 + 4.7 * Ri) * (1 + 4.7 * Ri)); }

double UnstableFactor(double Ri, double weight, double drag, double z, double z0) {
  return 1 - 9.4 * Ri / (1 + weight * 9.4 * drag * std::sqrt((z + z0) / z0) * std::sqrt(-Ri));
}

// `neutral` is the largest Richardson number of either sign that counts as neutral.
double KmWithStability(double z, double speed, double z0, double tAir, double tSurface, double neutral) {
  const double Ri = RichardsonNumber(z, speed, tAir, tSurface);
  z0 = std::max(z0, SmoothestSurface);
  if (Ri >= CalmLimit) return KmMin;
  if (Ri <= FreeConvectionLimit) return std::max(CalcKFreeConvection(tSurface, tAir, z, z0), KmMin);
  const double drag = DragCoefficient(z, z0);
  const double factor = std::abs(Ri) <= neutral ? 1
                        : Ri < 0                ? UnstableFactor(Ri, UnstableKm, drag, z, z0)
                                                : StableFactor(Ri);
  return std::max(speed * drag * factor * z, KmMin);
}

}  // namespace

double CalcKmStabUV(double z, double u, double v, double z0, double tAir, double tSurface) {
  return KmWithStability(z, Hypot2D(u, v) + 0.01, z0, tAir, tSurface, CompareEpsilon);
}

double CalcKmStab(double z, double speed, double z0, double tAir, double tSurface) {
  return KmWithStability(z, speed, z0, tAir, tSurface, 0);
}

double CalcKhStab(double z, double speed, double z0, double tAir, double tSurface) {
  const double Ri = RichardsonNumber(z, speed, tAir, tSurface);
  if (Ri >= CalmLimit) return KhMin;
  if (Ri <= FreeConvectionLimit) return std::max(CalcKFreeConvection(tSurface, tAir, z, z0), KhMin);
  const double drag = DragCoefficient(z, z0);
  const double factor = Ri == 0 ? KhPerKm : Ri < 0 ? UnstableFactor(Ri, UnstableKh, drag, z, z0) : StableFactor(Ri);
  return std::max(speed * drag * factor * z, KhMin);
}

double CalcKmNeutralUV(double z, double u, double v, double z0) { return CalcKmNeutral(z, Hypot2D(u, v), z0); }

double CalcKmNeutral(double z, double speed, double z0) { return std::max(speed * DragCoefficient(z, z0) * z, KmMin); }

double CalcKhNeutral(double z, double speed, double z0) {
  return std::max(KhPerKm * speed * DragCoefficient(z, z0) * z, KhMin);
}

double CalcKFreeConvection(double tSurface, double tAir, double z, double z0) {
  const double difference = tAir - tSurface;
  if (std::abs(tAir) <= CompareEpsilon || std::abs(difference) <= CompareEpsilon) return 0.001;
  const double profile = 3 * (std::pow(z + z0, -0.333) - std::pow(z0, -0.333));
  return -1.3 * std::sqrt(Gravity / tAir) * std::pow(difference / profile, 1.5) / difference * z;
}

double CalcUStarFromK(double K, double z, double u, double v) {
  return std::max(std::sqrt(K * Hypot2D(u, v) / z), 1e-5);
}

double CalcUStarLog(double z, double u, double v, double z0) {
  return KappaVK * Hypot2D(u, v) / std::abs(std::log((z + z0) / z0));
}

double CalcLogLawGradient(double z, double wind, double z0) { return CalcUStarLog(z, wind, 0, z0) / (KappaVK * z); }

double CalcLogLawKm(double z, double speedAt10m, double z0) {
  return KappaVK * KappaVK * speedAt10m * z / std::log(10 / z0);
}

}  // namespace quorvel
