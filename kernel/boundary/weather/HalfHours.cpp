#include "kernel/boundary/weather/HalfHours.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "kernel/model/Clock.h"
#include "kernel/model/Degrees.h"

namespace quorvel {

namespace {

using namespace std::chrono;

constexpr float tPreImpulse::*LinearValues[] = {&tPreImpulse::fdirRad,   &tPreImpulse::fdifRad,  &tPreImpulse::flwRad,
                                                &tPreImpulse::flClouds,  &tPreImpulse::fmClouds, &tPreImpulse::fhClouds,
                                                &tPreImpulse::fPressure, &tPreImpulse::fTemp,    &tPreImpulse::fQSpec};

bool HasWind(const tPreImpulse& step) { return !IsMissing(step.fWindSpeed) && !IsMissing(step.fWindDir); }

// The wind is interpolated as a vector: between 350 and 10 degrees it comes from the north.
tPreImpulse Between(const tPreImpulse& a, const tPreImpulse& b, double share) {
  const auto linear = [share](double from, double to) { return from + (to - from) * share; };
  tPreImpulse step;
  for (const auto value : LinearValues)
    if (!IsMissing(a.*value) && !IsMissing(b.*value)) step.*value = float(linear(a.*value, b.*value));
  if (HasWind(a) && HasWind(b)) {
    const double u = linear(-a.fWindSpeed * SinDeg(a.fWindDir), -b.fWindSpeed * SinDeg(b.fWindDir));
    const double v = linear(-a.fWindSpeed * CosDeg(a.fWindDir), -b.fWindSpeed * CosDeg(b.fWindDir));
    step.fWindSpeed = float(std::hypot(u, v));
    step.fWindDir = float(getWindDirFromUandV(u, v));
  }
  return step;
}

// Adds the half hours between two steps. They take their share of what has fallen before the later one.
void Refine(const tPreImpulse& a, tPreImpulse& b, std::vector<tPreImpulse>& added) {
  const auto length = duration_cast<minutes>(abs(b.fDateTime - a.fDateTime));
  const auto count = length / HalfHour;
  if (count < 2) return;
  b.fPrecipitation /= float(count);
  for (int n = 1; n < count; ++n) {
    tPreImpulse step = Between(a, b, duration<double>(n * HalfHour) / length);
    step.fDateTime = a.fDateTime + n * HalfHour;
    step.fPrecipitation = b.fPrecipitation;
    added.push_back(step);
  }
}

}  // namespace

void SortByTime(std::vector<tPreImpulse>& steps) { std::ranges::stable_sort(steps, {}, &tPreImpulse::fDateTime); }

int FirstBreak(const std::vector<tPreImpulse>& steps) {
  for (int n = 1; n < std::ssize(steps); ++n)
    if (steps[n].fDateTime - steps[n - 1].fDateTime != HalfHour) return n;
  return -1;
}

std::vector<tPreImpulse> RefineToClosedYear(std::vector<tPreImpulse> steps, EarliestStep earliest) {
  if (steps.empty()) return steps;
  SortByTime(steps);
  std::vector<tPreImpulse> added;
  for (std::size_t n = 1; n < steps.size(); ++n) Refine(steps[n - 1], steps[n], added);

  const tPreImpulse last = steps.back();
  tPreImpulse& first = steps.front();
  const DateTime ownTime = first.fDateTime;
  first.fDateTime = MovedByYears(ownTime, 1);
  Refine(last, first, added);
  if (earliest == EarliestStep::OpensTheYear) first.fDateTime = ownTime;

  steps.insert(steps.end(), added.begin(), added.end());
  SortByTime(steps);
  return steps;
}

}  // namespace quorvel
