#include "kernel/boundary/forcing/ForcingStep.h"

#include <algorithm>
#include <limits>

#include "common/text/StrictNumbers.h"
#include "kernel/model/Degrees.h"

namespace quorvel {

namespace {

constexpr double LeastRoughness = 1e-3;  // m

}  // namespace

bool tImpulse::HasWind(int level) const {
  return !IsMissing(fProfileData(WindU, level)) && !IsMissing(fProfileData(WindV, level));
}

double tImpulse::getWindSpeedValue(int level) const {
  return std::hypot(double(fProfileData(WindU, level)), double(fProfileData(WindV, level)));
}

double tImpulse::getWindDirValue(int level) const {
  if (std::abs(getHeight(level)) < CompareEpsilon) return 0;
  return getWindDirFromUandV(fProfileData(WindU, level), fProfileData(WindV, level));
}

void tImpulse::setUVVectorsFromWindSpdAndDir(int level, double speed, double direction) {
  fProfileData(WindU, level) = static_cast<float>(-speed * SinDeg(direction));
  fProfileData(WindV, level) = static_cast<float>(-speed * CosDeg(direction));
}

void tImpulse::setUVVectorsFromWindSpdAndDirTotal(double speed, double direction, double measuredHeight, double z0) {
  const double lower = std::max(LeastWind, speed * LogLawRatio(getHeight(1), measuredHeight, z0));
  setUVVectorsFromWindSpdAndDir(1, lower, direction);
  setUVVectorsFromWindSpdAndDir(2, lower * LogLawRatio(getHeight(2), getHeight(1), z0), direction);
}

void tImpulse::ClearProfile() {
  fDataSource = fInvalid;
  fProfileData = TArray2DFloat(ProfileRows, 3);
  fProfileData.Fill(Missing);
  for (int level = 0; level < 3; ++level) fProfileData(Height, level) = 0;
}

std::optional<float> ReadStepNumber(std::string_view text) {
  const auto value = StrictReal(text);
  if (!value || std::abs(*value) > std::numeric_limits<float>::max()) return {};
  return float(*value);
}

double getWindDirFromUandV(double u, double v) {
  if (std::hypot(u, v) < CompareEpsilon) return 0;
  return LiftedDirection(std::atan2(-u, -v) / Radians(1));
}

double LogLawRatio(double z, double referenceHeight, double z0) {
  z0 = std::max(z0, LeastRoughness);
  if (referenceHeight <= z0) return 1;
  return std::max(0.0, std::log(z / z0)) / std::log(referenceHeight / z0);
}

}  // namespace quorvel
