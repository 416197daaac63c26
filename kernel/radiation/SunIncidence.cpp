#include "kernel/radiation/SunIncidence.h"

#include <algorithm>

#include "kernel/model/Degrees.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

// Direct light on a horizontal plane per light along the beam.
float HorizontalFactor(const tSunVector& sun) { return static_cast<float>(std::max(0.0, SinDeg(sun.height))); }

float SlopeFactor(const tSunVector& sun, double inclination, double exposition) {
  const double cosine = SinDeg(inclination) * CosDeg(sun.azimuth - exposition) * CosDeg(sun.height) +
                        SinDeg(sun.height) * CosDeg(inclination);
  return static_cast<float>(std::clamp(cosine, 0.0, 1.0));
}

}  // namespace

void CalcSunIncidenceFlat(const tSunVector& sun) { DirectSWHorFactor.Fill(HorizontalFactor(sun)); }

void CalcSunIncidenceDEM(const tSunVector& sun) {
  LambertFactor.Fill(HorizontalFactor(sun));
  if (!DEMPresent) return;
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      if (SurfaceInclination(i, j) > 0) LambertFactor(i, j) = LambertFactorOfColumn(i, j, sun);
  });
}

float LambertFactorOfColumn(int i, int j, const tSunVector& sun) {
  return DEMPresent && SurfaceInclination(i, j) > 0
             ? SlopeFactor(sun, SurfaceInclination(i, j), SurfaceExposition(i, j))
             : HorizontalFactor(sun);
}

}  // namespace quorvel
