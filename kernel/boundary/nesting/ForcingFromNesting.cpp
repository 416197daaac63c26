// A forcing from the means of all borders, for a run without a nesting of its own.
#include <algorithm>
#include <chrono>
#include <utility>

#include "kernel/boundary/forcing/ForcingFile.h"
#include "kernel/boundary/nesting/data/NSTGuest.h"
#include "kernel/model/Clock.h"
#include "kernel/model/fields/PollutantFields.h"

namespace quorvel {

namespace {

using namespace std::chrono;

constexpr int BackgroundLevel = 2;                                     // of the profiles
constexpr tDataSrc SourceOfOrigin[] = {fQuorNST, fWRFNST, fCOSMONST};  // by tDataOrigin
constexpr tInflowProfile::Row NestingRowOf[] = {tInflowProfile::Height, tInflowProfile::T, tInflowProfile::WindU,
                                                tInflowProfile::WindV, tInflowProfile::Qspec};  // by forcing row

tImpulse MeanOf(const tNestTimeStep& nested, tDataOrigin origin, int levels) {
  tImpulse step;
  step.fDateTime = nested.fDateTime;
  step.fDataSource = SourceOfOrigin[origin];
  step.flClouds = nested.flClouds, step.fmClouds = nested.fmClouds, step.fhClouds = nested.fhClouds;
  step.fPrecipitation = step.fPressure = step.fTemp = step.fQSpec = step.fWindSpeed = step.fWindDir = 0;
  step.fProfileData.Resize(tImpulse::ProfileRows, levels);
  for (int row = 0; row < tImpulse::ProfileRows; ++row)
    for (int k = 0; k < levels; ++k) step.fProfileData(row, k) = nested.MeanOfAllBorders(NestingRowOf[row], k);
  for (int s = 1; s <= MaxPollutants; ++s) {
    const float mean = nested.MeanOfAllBorders(tInflowProfile::RowOfSpecies(s), BackgroundLevel);
    step.fBckPollutantAr[s] = IsMissing(mean) ? 0 : mean;
  }
  return step;
}

// With the heights of the earlier step. Next to a missing value the new one is missing, too.
tImpulse Between(const tImpulse& earlier, const tImpulse& later, minutes elapsed) {
  const double share = duration<double>(elapsed) / floor<minutes>(later.fDateTime - earlier.fDateTime);
  const auto moveTowards = [share]<class Value>(Value& value, Value end) {
    value = IsMissing(value) || IsMissing(end) ? Missing : Value(value + (end - value) * share);
  };
  tImpulse step = earlier;
  step.fDateTime += elapsed;
  for (const auto clouds : {&tImpulse::flClouds, &tImpulse::fmClouds, &tImpulse::fhClouds})
    moveTowards(step.*clouds, later.*clouds);
  for (int s = 1; s <= MaxPollutants; ++s) moveTowards(step.fBckPollutantAr[s], later.fBckPollutantAr[s]);
  for (int row = tImpulse::PotentialT; row < tImpulse::ProfileRows; ++row)
    for (int k = 0; k < step.getHeightLevelCount(); ++k)
      moveTowards(step.fProfileData(row, k), later.fProfileData(row, k));
  return step;
}

// Adds the half hours after each step that leave another half hour up to the next one.
void FillGaps(std::vector<tImpulse>& steps) {
  std::ranges::stable_sort(steps, {}, &tImpulse::fDateTime);
  const std::size_t given = steps.size();
  for (std::size_t n = 1; n < given; ++n) {
    const auto halfHours = (steps[n].fDateTime - steps[n - 1].fDateTime) / HalfHour;
    for (int k = 1; k < halfHours; ++k) steps.push_back(Between(steps[n - 1], steps[n], k * HalfHour));
  }
}

}  // namespace

bool tFOFile::LoadFromNesting(const tNSTGuest& aNSTGuest) {
  const std::vector<tNestTimeStep>& nested = aNSTGuest.fNestTimeStepList;
  if (nested.empty() || nested[0].fInflowFront.empty()) return false;
  const int levels = nested[0].fInflowFront[0].getHeightLevelCount();
  if (levels <= BackgroundLevel) return false;

  std::vector<tImpulse> steps;
  for (const tNestTimeStep& step : nested) steps.push_back(MeanOf(step, aNSTGuest.fDataOrigin, levels));
  FillGaps(steps);
  ClearFOFile();
  FillYearNoData();
  MergeSteps(std::move(steps));
  return true;
}

}  // namespace quorvel
