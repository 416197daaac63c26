#include <algorithm>
#include <chrono>
#include <string>

#include "kernel/boundary/PossibleAir.h"
#include "kernel/boundary/SurfaceHumidity.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/boundary/forcing/ForcingProfiles.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Log.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"

namespace quorvel {

tFOFile ForcingFile, RunForcing;
bool ForcingActive = false;
bool ForceT = false, ForceQ = false, ForceWind = false, ForcePrecip = false;
bool ForceRad = false, ForceClouds = false, ForcePollutants = false;
bool Nudging = false;
double NudgingFactor = 1;

namespace {

constexpr double LowSun = 2.5;  // degrees; below it a horizontal plane tells nothing about the beam

std::string TimeOfRun(DateTime t) { return DateToModelYearStr(t) + " " + TimeToHMSStr(t); }

void PostForcingError(const std::string& text) { PostLogLine("** [FORCING]: " + text + " **", fStError); }

// Copies the steps of the run into RunForcing.
bool TakePeriod() {
  const DateTime start = ModelDateTime, end = start + std::chrono::hours(SimHours);
  if (YearOf(start) != YearOf(end)) ForcingFile.add2ndYear();
  const tStartEndIdx period = ForcingFile.checkIfValidData(start, end);
  if (!period.allValid) {
    PostForcingError("The run needs a step with data at " + TimeOfRun(start) + " and at " + TimeOfRun(end));
    return false;
  }
  const auto steps = ForcingFile.fTimesteps.begin();
  RunForcing.fTimesteps.assign(steps + period.startIdx, steps + period.endIdx + 1);
  return true;
}

bool IsGiven(double value) { return !IsMissing(value); }
bool IsTemperature(double T) { return IsGiven(T) && T != 0; }  // a gap in a line of the file is read as 0

bool EveryLevel(const tImpulse& step, tImpulse::ProfileRow row, bool (*valid)(double) = IsGiven) {
  for (int level = 0; level < step.getHeightLevelCount(); ++level)
    if (!valid(step.fProfileData(row, level))) return false;
  return true;
}

bool HasTemperature(const tImpulse& step) { return EveryLevel(step, tImpulse::PotentialT, IsTemperature); }
bool HasHumidity(const tImpulse& step) { return EveryLevel(step, tImpulse::SpecHumidity); }
bool HasWind(const tImpulse& step) { return EveryLevel(step, tImpulse::WindU) && EveryLevel(step, tImpulse::WindV); }
bool HasRadiation(const tImpulse& step) {
  return IsGiven(step.fdirRad) && IsGiven(step.fdifRad) && IsGiven(step.flwRad);
}
bool HasClouds(const tImpulse& step) {
  return IsGiven(step.flClouds) && IsGiven(step.fmClouds) && IsGiven(step.fhClouds);
}
bool HasPrecipitation(const tImpulse& step) { return IsGiven(step.fPrecipitation); }

using Test = bool (*)(const tImpulse&);

bool EveryStep(Test has) { return std::all_of(RunForcing.fTimesteps.begin(), RunForcing.fTimesteps.end(), has); }

// Whether the forcing drives a quantity: only with a valid value in every step of the run.
bool Drives(bool wanted, Test has, const std::string& name) {
  if (!wanted) return false;
  const auto& steps = RunForcing.fTimesteps;
  const auto gap = std::find_if_not(steps.begin(), steps.end(), has);
  if (gap == steps.end()) return true;
  PostForcingError("The forcing file has no valid " + name + " at " + TimeOfRun(gap->fDateTime));
  return false;
}

// The first thing in a step that no air can have, if the run takes it.
std::string FaultOfStep(const tImpulse& step) {
  std::string fault;
  for (int level = 0; level < step.getHeightLevelCount() && fault.empty(); ++level) {
    if (ForceT) fault = TemperatureFault(step.fProfileData(tImpulse::PotentialT, level));
    if (ForceQ && fault.empty()) fault = HumidityFault(step.fProfileData(tImpulse::SpecHumidity, level));
    if (ForceWind && fault.empty()) fault = WindFault(float(step.getWindSpeedValue(level)));
  }
  return fault;
}

bool IsPossible() {
  for (const tImpulse& step : RunForcing.fTimesteps)
    if (const std::string fault = FaultOfStep(step); !fault.empty()) {
      PostForcingError("The forcing file has " + fault + " at " + TimeOfRun(step.fDateTime));
      return false;
    }
  return true;
}

// Direct radiation on a horizontal plane becomes that on a plane normal to the beam. Under a low sun a few minutes of
// error in a file's times would make that brighter than the sun.
void TurnToBeam(tImpulse& step) {
  const double sunHeight = CalcSunPosition(step.fDateTime).height;
  if (step.fRadSurface == fHorizontal && sunHeight > LowSun) {
    step.fdirRad = float(step.fdirRad / SinDeg(sunHeight));
    step.fRadSurface = fLambert;
  }
  step.fdirRad = std::clamp(step.fdirRad, 0.f, float(SolarConstant));
}

void SetSurfaceHumidity(tImpulse& step) {
  TArray2DFloat& profile = step.fProfileData;
  profile(tImpulse::SpecHumidity, 0) =
      float(CalcInitialSurfaceHumidity(profile(tImpulse::PotentialT, 0), profile(tImpulse::SpecHumidity, 1)));
}

// The units and planes of the model instead of those of the file.
void ConvertSteps() {
  if (ForceWind) RunForcing.reCalcUV_Model(ModelRotation);
  for (tImpulse& step : RunForcing.fTimesteps) {
    if (ForceRad) TurnToBeam(step);
    if (ForceT && ForceQ) SetSurfaceHumidity(step);
    step.fPrecipitation *= 0.001f * WaterDensity;  // mm to kg/m²
  }
}

}  // namespace

bool SetupFullForcing(bool forceT, bool forceQ, bool forceWind, bool forceRadClouds, bool forcePrecip, bool nudging,
                      float nudgingFactor, tInterpolMethod method) {
  if (!TakePeriod()) {
    PostErrorBlock({"ERROR: The simulation start/end time does not match the forcing steps!"});
    return false;
  }
  ForcingActive = true;
  Nudging = nudging, NudgingFactor = nudgingFactor;
  ForceT = Drives(forceT, HasTemperature, "temperature");
  ForceQ = Drives(forceQ, HasHumidity, "humidity");
  ForceWind = Drives(forceWind, HasWind, "wind");
  ForcePrecip = Drives(forcePrecip, HasPrecipitation, "precipitation");
  ForceRad = forceRadClouds && EveryStep(HasRadiation);
  ForceClouds = !ForceRad && Drives(forceRadClouds, HasClouds, "cloud cover");
  if (!ForceRad && !ForceClouds) Drives(forceRadClouds, HasRadiation, "radiation");  // tells what that one lacks
  if (ForceT != forceT || ForceQ != forceQ || ForceWind != forceWind || ForcePrecip != forcePrecip ||
      (ForceRad || ForceClouds) != forceRadClouds || !IsPossible()) {
    PostErrorBlock({"ERROR: Forced data contains invalid values for the paramaters which shall be forced!",
                    "ERROR: Update forcing data with valid values or disable forcing of the paramater containing "
                    "invalid values!"});
    return false;
  }

  ConvertSteps();
  DefineModelGrid();
  if (!GridValid) return false;
  RegridForcingProfiles(method);
  SetCurrentForcingStep(ModelDateTime);
  AdjustFlowUpdateInterval();
  LastWindNudgeTime = LastTNudgeTime = LastQNudgeTime = ModelDateTime;
  return true;
}

}  // namespace quorvel
