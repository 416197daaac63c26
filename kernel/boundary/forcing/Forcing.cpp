#include "kernel/boundary/forcing/Forcing.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <vector>

#include "common/system/Hypot.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

const tImpulse* CurrentForcingStep = nullptr;
tImpulse ForcingRates, ForcingNow;

namespace {

using Value = float tPreImpulse::*;
constexpr std::array<Value, 3> Radiation{&tPreImpulse::fdirRad, &tPreImpulse::fdifRad, &tPreImpulse::flwRad};
constexpr std::array<Value, 3> Clouds{&tPreImpulse::flClouds, &tPreImpulse::fmClouds, &tPreImpulse::fhClouds};

void CalcForcingRates() {
  const tImpulse &now = *CurrentForcingStep, &next = *GetNextForcingStep();
  const double seconds = SecondsBetween(now.fDateTime, next.fDateTime);
  const auto rate = [seconds](double from, double to) { return (to - from) / seconds; };

  ForcingRates.fDateTime = next.fDateTime;
  for (const auto& values : {Radiation, Clouds})
    for (const Value value : values) ForcingRates.*value = float(rate(now.*value, next.*value));
  ForcingRates.fPrecipitation = float(rate(0, next.fPrecipitation));  // what a step holds has fallen before it
  for (int s = 1; s <= MaxPollutants; ++s)
    ForcingRates.fBckPollutantAr[s] = rate(now.fBckPollutantAr[s], next.fBckPollutantAr[s]);
  ForcingRates.fProfileData.Resize(tImpulse::ProfileRows, NZ1D + 1);
  for (int row = tImpulse::PotentialT; row < tImpulse::ProfileRows; ++row)
    for (int k = 0; k <= NZ1D; ++k)
      ForcingRates.fProfileData(row, k) = float(rate(now.fProfileData(row, k), next.fProfileData(row, k)));
}

// Seconds since the current step. Behind the last step its values stay.
double ForcedSeconds() {
  return SecondsBetween(CurrentForcingStep->fDateTime, std::min(ModelDateTime, ForcingRates.fDateTime));
}

void Interpolate(const std::array<Value, 3>& values) {
  const double seconds = ForcedSeconds();
  for (const Value value : values)
    ForcingNow.*value = float(CurrentForcingStep->*value + ForcingRates.*value * seconds);
}

void InterpolateProfile(tImpulse::ProfileRow row, std::vector<double>& column) {
  const double seconds = ForcedSeconds();
  for (int k = 0; k <= NZ1D; ++k)
    column[k] = CurrentForcingStep->fProfileData(row, k) + ForcingRates.fProfileData(row, k) * seconds;
}

// Of the column, at 10 m or at its first level where that lies higher. Between two levels it grows as the logarithm.
double ReferenceWindSpeed() {
  int above = 2;
  while (above < NZ1D && ZLevel[above] < 10) ++above;
  const int below = above - 1;
  const double share = std::clamp(std::log(10 / ZLevel[below]) / std::log(ZLevel[above] / ZLevel[below]), 0.0, 1.0);
  return std::lerp(Hypot2D(U1D[below], V1D[below]), Hypot2D(U1D[above], V1D[above]), share);
}

}  // namespace

// The last step only ends an interval: it never becomes the current one.
void SetCurrentForcingStep(DateTime t) {
  const std::vector<tImpulse>& steps = RunForcing.fTimesteps;
  const auto next = std::upper_bound(steps.begin() + 1, steps.end() - 1, t,
                                     [](DateTime time, const tImpulse& step) { return time < step.fDateTime; });
  CurrentForcingStep = &next[-1];
  CalcForcingRates();
}

const tImpulse* GetNextForcingStep() { return CurrentForcingStep + 1; }

void InterpolateForcedRadiation() { Interpolate(Radiation); }

void InterpolateForcedClouds() {
  Interpolate(Clouds);
  LimitClouds(ForcingNow);
  CloudsLow = ForcingNow.flClouds, CloudsMiddle = ForcingNow.fmClouds, CloudsHigh = ForcingNow.fhClouds;
}

void InterpolateForcedBackgroundPollutants() {
  const double seconds = ForcedSeconds();
  for (int s = 1; s <= MaxPollutants; ++s) {
    ForcingNow.fBckPollutantAr[s] = CurrentForcingStep->fBckPollutantAr[s] + ForcingRates.fBckPollutantAr[s] * seconds;
    std::fill_n(PollutantBoundaryProfile[s].begin(), NZ + 1, ForcingNow.fBckPollutantAr[s]);
  }
}

void InterpolateForcedWindProfile() {
  InterpolateProfile(tImpulse::WindU, U1D);
  InterpolateProfile(tImpulse::WindV, V1D);
  UGeostrophic = U1D[NZ1D], VGeostrophic = V1D[NZ1D];
  WindDir = DirectionOnMap(getWindDirFromUandV(UGeostrophic, VGeostrophic));
  WindSpeed = ReferenceWindSpeed();
  SetInflowOutflowBorders(UGeostrophic, VGeostrophic);
}

void InterpolateForcedTemperatureProfile() { InterpolateProfile(tImpulse::PotentialT, T1D); }
void InterpolateForcedHumidityProfile() { InterpolateProfile(tImpulse::SpecHumidity, Q1D); }

double GetForcedPrecipitation(double dt) { return ForcingRates.fPrecipitation * dt; }

}  // namespace quorvel
