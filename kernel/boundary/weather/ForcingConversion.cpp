// Between a data source, with values at one height, and a forcing, with profiles.

#include <algorithm>
#include <utility>

#include "kernel/boundary/forcing/ForcingFile.h"
#include "kernel/boundary/weather/HalfHours.h"
#include "kernel/boundary/weather/MetDataSource.h"
#include "kernel/model/Constants.h"

namespace quorvel {

namespace {

constexpr float DefaultZ0 = 0.1f;  // m

bool HoldsRadiation(const tPreImpulse& step) {
  return !IsMissing(step.fdirRad) || !IsMissing(step.fdifRad) || !IsMissing(step.flwRad);
}

bool HoldsClouds(const tPreImpulse& step) {
  return !IsMissing(step.flClouds) || !IsMissing(step.fmClouds) || !IsMissing(step.fhClouds);
}

// No file stores the choice, so a series that was read from one says radiation whatever it holds.
SkyValues SkyValuesOf(const std::vector<tPreImpulse>& steps, SkyValues stated) {
  const bool onlyClouds = std::ranges::none_of(steps, HoldsRadiation) && std::ranges::any_of(steps, HoldsClouds);
  return stated == SkyValues::Radiation && onlyClouds ? SkyValues::Clouds : stated;
}

void KeepOnly(SkyValues sky, tPreImpulse& step) {
  if (sky != SkyValues::Radiation) step.fdirRad = step.fdifRad = step.flwRad = Missing;
  if (sky != SkyValues::Clouds) step.flClouds = step.fmClouds = step.fhClouds = Missing;
}

tImpulse WithProfile(const tPreImpulse& measured, const tMetDataSource& source) {
  tImpulse step;
  static_cast<tPreImpulse&>(step) = measured;
  step.fDataSource = source.fDataSource;
  step.fRadSurface = source.fRadSurface;
  // Diffuse light above the global one, as many files have it, would leave a negative beam.
  if (!IsMissing(step.fdirRad)) step.fdirRad = std::max(step.fdirRad, 0.f);

  const float heights[] = {0, source.fMeasurementHeightTempQ, ColumnTop};
  TArray2DFloat& profile = step.fProfileData;
  profile.Resize(tImpulse::ProfileRows, 3);
  for (int level = 0; level < 3; ++level) {
    profile(tImpulse::Height, level) = heights[level];
    profile(tImpulse::PotentialT, level) = measured.fTemp;
    profile(tImpulse::SpecHumidity, level) = measured.fQSpec;
    profile(tImpulse::WindU, level) = profile(tImpulse::WindV, level) = level == 0 ? 0 : Missing;
  }
  if (!IsMissing(measured.fWindSpeed) && !IsMissing(measured.fWindDir))
    step.setUVVectorsFromWindSpdAndDirTotal(measured.fWindSpeed, measured.fWindDir, source.fMeasurementHeightWind,
                                            source.fZ0 > 0 ? source.fZ0 : DefaultZ0);
  return step;
}

// A profile that has no first level leaves its values missing.
tPreImpulse AtFirstLevel(const tImpulse& step) {
  tPreImpulse measured = step;
  measured.fTemp = measured.fQSpec = measured.fWindSpeed = measured.fWindDir = Missing;
  if (step.getHeightLevelCount() < 2) return measured;
  measured.fTemp = step.fProfileData(tImpulse::PotentialT, 1);
  measured.fQSpec = step.fProfileData(tImpulse::SpecHumidity, 1);
  if (step.HasWind(1)) {
    measured.fWindSpeed = float(step.getWindSpeedValue(1));
    measured.fWindDir = float(step.getWindDirValue(1));
  }
  return measured;
}

}  // namespace

void tFOFile::LoadFromMetDataSource(const tMetDataSource& aMetDataSource) {
  const SkyValues sky = SkyValuesOf(aMetDataSource.fTimesteps, aMetDataSource.fRadOrCloudsOrNothing);
  std::vector<tImpulse> steps;
  for (const tPreImpulse& measured : aMetDataSource.fTimesteps) {
    steps.push_back(WithProfile(measured, aMetDataSource));
    KeepOnly(sky, steps.back());
  }
  MergeSteps(std::move(steps));
}

tMetDataSource tFOFile::ExportToMetDataSource() const {
  tMetDataSource source;
  for (const tImpulse& step : fTimesteps) {
    if (step.fDataSource == fInvalid) continue;
    source.fDataSource = std::max(source.fDataSource, step.fDataSource);
    source.fRadSurface = step.fRadSurface;
    if (step.getHeightLevelCount() > 1)
      source.fMeasurementHeightTempQ = source.fMeasurementHeightWind = float(step.getHeight(1));
    source.fTimesteps.push_back(AtFirstLevel(step));
  }
  source.fRadOrCloudsOrNothing = SkyValuesOf(source.fTimesteps, fForceRadOrClouds);
  for (tPreImpulse& step : source.fTimesteps) KeepOnly(source.fRadOrCloudsOrNothing, step);
  SortByTime(source.fTimesteps);
  return source;
}

}  // namespace quorvel
