#include "kernel/boundary/nesting/NestingCheck.h"

#include <algorithm>
#include <cmath>

#include "common/text/Numbers.h"
#include "kernel/boundary/PossibleAir.h"
#include "kernel/boundary/forcing/ForcingStep.h"
#include "kernel/model/Clock.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

constexpr const char* BorderNames[] = {"front", "rear", "left", "right"};

// Neither infinite nor the 1e37 that NetCDF gives for what was never written.
bool IsNumber(float value) { return std::abs(value) < 1e30f; }

// A host's humidity may fall a little below 0, which the run takes as 0.
std::string FaultOfAir(tNestingProfileType type, float value) {
  if (type == fTa) return TemperatureFault(value);
  if (type == fQspec) return HumidityFault(std::max(value, 0.f));
  return type == fWindU || type == fWindV || type == fWindW ? WindFault(std::abs(value)) : "";
}

std::string FaultOfHeights(const tInflowProfile& profile) {
  float below = Missing;
  for (int level = 0; level < profile.getHeightLevelCount(); ++level) {
    const float height = profile.getHeight(level);
    if (IsMissing(height)) continue;
    if (!IsNumber(height) || height < below) return "has heights that don't rise";
    below = height;
  }
  return IsMissing(below) ? "has no level" : "";
}

std::string FaultOfValues(const tInflowProfile& profile, const tNestedQuantity& quantity) {
  bool given = false;
  for (int level = 0; level < profile.getHeightLevelCount(); ++level) {
    const float value = profile.ValueOrMissing(quantity.row, level);
    if (IsMissing(profile.getHeight(level)) || IsMissing(value)) continue;
    if (!IsNumber(value)) return "has no number as " + std::string(quantity.name);
    if (const std::string fault = FaultOfAir(quantity.type, value); !fault.empty()) return "has " + fault;
    given = true;
  }
  return given || quantity.kind == tNestedQuantity::Pollutant ? "" : "has no " + std::string(quantity.name);
}

std::string FaultOfBorder(const tNestTimeStep& step, tInflowBorder border,
                          const std::vector<tNestedQuantity>& quantities) {
  const tNestTimeStep::Border& profiles = step.Profiles(border);
  const std::string name = "the " + std::string(BorderNames[border]) + " border";
  const int needed = BorderColumnCount(border);
  if (std::ssize(profiles) < needed)
    return name + " has " + IntText(std::ssize(profiles)) + " profiles, but the grid needs " + IntText(needed);
  for (int n = 0; n < needed; ++n) {
    std::string fault = FaultOfHeights(profiles[n]);
    for (const tNestedQuantity& quantity : quantities)
      if (fault.empty()) fault = FaultOfValues(profiles[n], quantity);
    if (!fault.empty()) return "profile " + IntText(n + 1) + " of " + name + " " + fault;
  }
  return "";
}

std::string FaultOfStep(const tNestTimeStep& step, const tSkyValues& sky,
                        const std::vector<tNestedQuantity>& quantities) {
  if (!IsNumber(step.fWindInflow)) return "the direction of the wind is no number";
  for (const auto value : sky)
    if (!IsNumber(step.*value)) return "radiation or cloud cover is no number";
  for (const tInflowBorder border : AllBorders)
    if (std::string fault = FaultOfBorder(step, border, quantities); !fault.empty()) return fault;
  return "";
}

}  // namespace

int BorderColumnCount(tInflowBorder border) { return RunsAlongI(border) ? NX : NY; }

std::string FindNestingFault(const tNSTGuest& data, const std::vector<tNestedQuantity>& quantities) {
  if (data.fNestTimeStepList.empty()) return "The file holds no time steps";
  for (const tNestTimeStep& step : data.fNestTimeStepList)
    if (const std::string fault = FaultOfStep(step, data.GivenSkyValues(), quantities); !fault.empty())
      return "On " + DayAndMonthText(step.fDateTime) + " at " + TimeText(step.fDateTime) + " " + fault;
  return "";
}

}  // namespace quorvel
