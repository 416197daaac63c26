#include <algorithm>
#include <chrono>
#include <cmath>

#include "kernel/boundary/forcing/ForcingStep.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

tNestTimeStep NestStepNow, NestStepRate;

namespace {

// Of NestStepNow, in the units of the data: air and turbulence over the border where the wind comes in, pollutants over
// all four.
tInflowProfile MeanProfile(0, 0);

// --- In time ---------------------------------------------------------------------------------------------------------

// The two steps around the model time. Outside the data the nearest end holds.
struct Interval {
  const tNestTimeStep& current = *RegriddedNesting.getCurrentBaseNestTimeStep(ModelDateTime);
  const tNestTimeStep& next = *RegriddedNesting.getNextNestTimeStep();
  double length = std::max(SecondsBetween(current.fDateTime, next.fDateTime), MinValue);  // a single step has none
  double elapsed = SecondsBetween(current.fDateTime, std::clamp(ModelDateTime, current.fDateTime, next.fDateTime));
};

// Sets every value of a step that the host gives to a function of those of two other steps.
template <class Function>
void Combine(tNestTimeStep& result, const tNestTimeStep& a, const tNestTimeStep& b, const Function& function) {
  for (const auto value : RegriddedNesting.GivenSkyValues()) result.*value = float(function(a.*value, b.*value));
  const int levels = NZ1D + 1;
  for (const tInflowBorder border : AllBorders) {
    tNestTimeStep::Border& profiles = result.Profiles(border);
    const tNestTimeStep::Border &ofA = a.Profiles(border), &ofB = b.Profiles(border);
    for (std::size_t n = 0; n < profiles.size(); ++n)
      for (const tNestedQuantity& quantity : QuantitiesOfHost) {
        const float *first = &ofA[n].fProfileData(quantity.row, 0), *second = &ofB[n].fProfileData(quantity.row, 0);
        std::transform(first, first + levels, second, &profiles[n].fProfileData(quantity.row, 0), function);
      }
  }
}

void CalcNestingRates(const Interval& interval) {
  Combine(NestStepRate, interval.current, interval.next,
          [length = interval.length](double from, double to) { return (to - from) / length; });
  NestStepRate.fDateTime = interval.next.fDateTime;
}

float InterpolateNestingInTime(float from, float to, const Interval& interval) {
  const double share = interval.elapsed / interval.length;
  return float(from * (1 - share) + to * share);
}

// It turns the short way, also across north.
float WindDirection(const Interval& interval) {
  float from = interval.current.fWindInflow, to = interval.next.fWindInflow;
  if (std::abs(from - to) <= 180) return InterpolateNestingInTime(from, to, interval);
  (from < to ? from : to) += 360;
  const float direction = InterpolateNestingInTime(from, to, interval);
  return direction >= 360 ? direction - 360 : direction;
}

void CalcMeanProfile() {
  MeanProfile.setLengthProfileData(tInflowProfile::RowCount, NZ1D + 1);
  const tInflowBorder inflow = tNestTimeStep::getInflowBorder(NestStepNow.fWindInflow, float(ModelRotation));
  for (const tNestedQuantity& quantity : QuantitiesOfHost) {
    float* mean = &MeanProfile.fProfileData(quantity.row, 0);
    if (quantity.kind == tNestedQuantity::Pollutant)
      for (int k = 0; k <= NZ; ++k) mean[k] = NestStepNow.MeanOfAllBorders(quantity.row, k);
    else
      for (int k = 0; k <= NZ1D; ++k) mean[k] = NestStepNow.getMeanProfileValue(inflow, quantity.type, k);
  }
}

void InterpolateNestTimeStep() {
  const Interval interval;
  if (NestStepRate.fDateTime != interval.next.fDateTime) CalcNestingRates(interval);
  // At the end of the data the last step itself: a rounded rate would take what ends at 0 below it.
  const bool atEnd = ModelDateTime >= interval.next.fDateTime;
  Combine(NestStepNow, atEnd ? interval.next : interval.current, NestStepRate,
          [elapsed = atEnd ? 0 : interval.elapsed](double value, double rate) { return value + rate * elapsed; });
  NestStepNow.fDateTime = ModelDateTime;
  NestStepNow.fWindInflow = WindDirection(interval);
  if (NestClouds) LimitClouds(NestStepNow);
  CalcMeanProfile();
}

// --- Into the model --------------------------------------------------------------------------------------------------

void TakeMean(tInflowProfile::Row row, std::vector<double>& column, int lastLevel, double divisor = 1) {
  for (int k = 0; k <= lastLevel; ++k) column[k] = MeanProfile.fProfileData(row, k) / divisor;
}

void TakeColumn() {
  using enum tInflowProfile::Row;
  TakeMean(WindU, U1D, NZ1D), TakeMean(WindV, V1D, NZ1D);
  TakeMean(T, T1D, NZ1D), TakeMean(Qspec, Q1D, NZ1D);
  if (RegriddedNesting.fDataOrigin == fQuorvel) {
    TakeMean(TKE, TKE1D, NZ1D), TakeMean(Eps, Eps1D, NZ1D), TakeMean(Ri, Ri1D, NZ1D);
    TakeMean(Km, Km1D, NZ1D), TakeMean(KmLimit, KmLimit1D, NZ1D), TakeMean(KH, Kh1D, NZ1D);
    TakeMean(MixLength, MixingLength1D, NZ1D);
    TakeMean(TChange, LwCooling1D, NZ1D, 3600);  // K/h to K/s
  }
  TKE1D[NZ1D] = Eps1D[NZ1D] = LwCooling1D[NZ1D] = 0;
  for (auto* profile : {&Km1D, &KmLimit1D, &MixingLength1D}) (*profile)[NZ1D] = (*profile)[NZ1D - 1];
  std::copy_n(T1D.begin() + 1, NZ, TRefProfile.begin() + 1);
}

}  // namespace

// The model gets its values at every call: the column's own steps may have written there in between.
void UpdateNestingInflow() {
  if (NestStepNow.fDateTime != ModelDateTime) InterpolateNestTimeStep();
  if (NestClouds) {
    CloudsLow = NestStepNow.flClouds;
    CloudsMiddle = NestStepNow.fmClouds;
    CloudsHigh = NestStepNow.fhClouds;
  }
  for (int s = 1; NestPollutants && s <= MaxPollutants; ++s)
    if (NestedSpecies[s])
      TakeMean(tInflowProfile::RowOfSpecies(s), PollutantBoundaryProfile[s], NZ, AirDensity);  // µg/m³ to µg/kg
}

void UpdateNestingForcing() {
  UpdateNestingInflow();
  WindDir = NestStepNow.fWindInflow;
  WindSpeed = NestStepNow.getWind10m(fFront);
  const tInflowProfile& corner = NestStepNow.fInflowFront.front();
  UGeostrophic = corner.getWindUValue(NZ1D), VGeostrophic = corner.getWindVValue(NZ1D);
  SetInflowOutflowBorders(UGeostrophic, VGeostrophic);
  TakeColumn();
}

}  // namespace quorvel
