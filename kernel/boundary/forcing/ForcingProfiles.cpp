#include "kernel/boundary/forcing/ForcingProfiles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

constexpr double TemperatureZ0 = 1e-3;  // m
constexpr double ScreenHeight = 2;      // where weather stations measure temperature and humidity, m

// Weight of the upper level for the height z between two levels.
double UpperWeight(double z, double lower, double upper, tInterpolMethod method) {
  const double w = (z - lower) / (upper - lower + MinValue);
  switch (method) {
    case fLinear:
      return w;
    case fCosine:
      return (1 - std::cos(w * std::numbers::pi)) / 2;
    case fCubic:
      return w * w * (3 - 2 * w);
    case fLogarithmic:
      return lower > 0 ? std::log(z / lower) / std::log(upper / lower) : w;
  }
  return w;
}

float InterpolateProfileAtHeight(const tImpulse& step, tImpulse::ProfileRow row, double z, tInterpolMethod method) {
  const int top = step.getHeightLevelCount() - 1;
  int upper = 0;
  while (upper < top && step.getHeight(upper) < z - CompareEpsilon) ++upper;
  const TArray2DFloat& profile = step.fProfileData;
  if (z > ColumnTop || z > step.getHeight(top)) return profile(row, top);
  if (upper == 0) return profile(row, 0);
  const double w = UpperWeight(z, step.getHeight(upper - 1), step.getHeight(upper), method);
  return float(profile(row, upper - 1) * (1 - w) + profile(row, upper) * w);
}

// Up to the lowest level of the forcing, wind and temperature follow the logarithmic law.
void ApplySurfaceLogProfile(const tImpulse& forcing, TArray2DFloat& profile, tImpulse::ProfileRow row, double z0) {
  const double lowest = forcing.getHeight(1);
  const float atGround = forcing.fProfileData(row, 0), above = forcing.fProfileData(row, 1);
  for (int k = 1; k <= NZ1D && ZLevel[k] <= lowest; ++k)
    profile(row, k) = float(atGround + (above - atGround) * LogLawRatio(ZLevel[k], lowest, z0));
}

// A weather year gives its lowest level the height of the wind's mast, but its humidity was measured in the screen. A
// straight line from the moist ground up to that level would give people in a desert the air of a meadow.
void ApplyScreenHumidity(const tImpulse& forcing, TArray2DFloat& profile) {
  const double lowest = forcing.getHeight(1);
  if ((forcing.fDataSource != fEPW && forcing.fDataSource != fTRY) || lowest <= ScreenHeight) return;
  const float atGround = forcing.fProfileData(tImpulse::SpecHumidity, 0);
  const float measured = forcing.fProfileData(tImpulse::SpecHumidity, 1);
  for (int k = 1; k <= NZ1D && ZLevel[k] <= lowest; ++k) {
    const double share = LogLawRatio(std::min(ZLevel[k], ScreenHeight), ScreenHeight, TemperatureZ0);
    profile(tImpulse::SpecHumidity, k) = float(atGround + (measured - atGround) * share);
  }
}

TArray2DFloat OnModelLevels(const tImpulse& step, tInterpolMethod method) {
  TArray2DFloat profile(tImpulse::ProfileRows, NZ1D + 1);
  for (int k = 0; k <= NZ1D; ++k) {
    profile(tImpulse::Height, k) = float(ZLevel[k]);
    for (const auto row : {tImpulse::PotentialT, tImpulse::WindU, tImpulse::WindV, tImpulse::SpecHumidity})
      profile(row, k) = InterpolateProfileAtHeight(step, row, ZLevel[k], method);
  }
  ApplySurfaceLogProfile(step, profile, tImpulse::PotentialT, TemperatureZ0);
  ApplySurfaceLogProfile(step, profile, tImpulse::WindU, RoughnessLength);
  ApplySurfaceLogProfile(step, profile, tImpulse::WindV, RoughnessLength);
  ApplyScreenHumidity(step, profile);
  return profile;
}

}  // namespace

void RegridForcingProfiles(tInterpolMethod method) {
  for (tImpulse& step : RunForcing.fTimesteps) step.fProfileData = OnModelLevels(step, method);
}

}  // namespace quorvel
