#include "tests/kernel/Weather.h"

namespace quorvel {

tImpulse Weather(DateTime t, double T, double q, double speed, double direction) {
  constexpr int levels = 5;
  constexpr float heights[levels] = {0, 2, 10, 100, 2500};
  tImpulse step;
  step.fDateTime = t;
  step.fdirRad = 400, step.fdifRad = 100, step.flwRad = 320;
  step.flClouds = 2, step.fmClouds = 1, step.fhClouds = 0;
  step.fPrecipitation = 0, step.fPressure = 1013;
  step.fProfileData.Resize(tImpulse::ProfileRows, levels);
  for (int level = 0; level < levels; ++level) {
    step.fProfileData(tImpulse::Height, level) = heights[level];
    step.fProfileData(tImpulse::PotentialT, level) = float(T);
    step.fProfileData(tImpulse::SpecHumidity, level) = float(q);
    step.setUVVectorsFromWindSpdAndDir(level, speed * LogLawRatio(heights[level], 10, 0.1), direction);
  }
  return step;
}

}  // namespace quorvel
