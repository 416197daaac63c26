#include <algorithm>
#include <chrono>
#include <string>

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/setup/description/SectionAppliers.h"

namespace quorvel {

namespace {

// The reference values of the run are those of the border where the wind enters first.
void TakeInflowFromNesting() {
  const tNestTimeStep& first = RegriddedNesting.fNestTimeStepList.front();
  WindDir = first.fWindInflow;
  const tInflowBorder border = tNestTimeStep::getInflowBorder(first.fWindInflow, float(ModelRotation));
  Temp2500m = first.getTa2500m(border);
  SpecHum2500m = first.getQspec2500m(border);
  WindSpeed = first.getWind10m(border);
}

// A nesting takes the place of a full forcing in the same description. That no longer moves on from step to step, and
// would nudge the air at its first rate to the end of the run.
void SwitchOffFullForcing() {
  for (bool* on : {&ForcingActive, &ForceT, &ForceQ, &ForceWind, &ForcePrecip, &ForceRad, &ForceClouds, &Nudging})
    *on = false;
}

// The model clock has a year of its own. Data may lie in that one, as this model's results do, or in the real one.
bool FitToPeriod(tNSTGuest& nesting) {
  const auto coversRun = [&] {
    return nesting.checkIfValidStartEndDate(ModelDateTime, ModelDateTime + std::chrono::hours(SimHours));
  };
  if (coversRun()) return true;
  const std::string period =
      DateTimeText(nesting.getNestingStartDateTime()) + " to " + DateTimeText(nesting.getNestingEndDateTime());
  if (ModelYear != ClockYear) nesting.MoveByYears(ClockYear - ModelYear);
  if (coversRun()) return true;
  PostNestingError("The steps reach from " + period);
  return false;
}

}  // namespace

void ApplySimpleFoSection(const tSimpleFoSection& section) {
  for (int hour = 0; hour < 24; ++hour) {
    float temperature = section.fTAir[hour], humidity = section.fQrel[hour];
    if (!(temperature >= 200 && temperature <= 350)) {
      PostLogLine("** [SIMPLEFORCE]: Invalid value for T @ " + IntText(hour) + "h . Set to 293 K  **", fStError);
      temperature = 293;
    }
    if (!(humidity >= 1 && humidity <= 100)) {
      PostLogLine("** [SIMPLEFORCE]: Invalid value for q @ " + IntText(hour) + "h . Set to 50%  **", fStError);
      humidity = 50;
    }
    SimpleForcingT[hour] = temperature;
    SimpleForcingRelHum[hour] = humidity;
  }
}

bool ApplyFullFoSection(const tFullFoSection& section, const std::string& descriptionFile) {
  PostLogLine("::  Setting up full forcing...", fStSmall);
  const std::string path = FileOfProject(section.fFileName, descriptionFile);
  if (!ForcingFile.LoadFromFile(path)) {
    PostLogLine("** [FORCING]: The forcing file " + path +
                    " could not be found or is corrupted. Please make sure the file is in the right folder or load "
                    "and save it using the Aurevant **",
                fStError);
    return false;
  }
  if (section.fLimitWind2500) ForcingFile.LimitWindSpeed2500(section.fz_0, section.fMaxWind2500);
  MinFlowInterval = section.fMinFlowsteps;  // first: the set-up adapts the interval to the turn of the first step
  if (!SetupFullForcing(section.fForceT, section.fForceQ, section.fForceWind, section.fForceRadClouds,
                        section.fForcePrecip, section.fNudging, section.fNudgingFactor, section.fInterpolMethod)) {
    if (GridValid) PostLogLine("** [FORCING]: The run can't use the forcing file " + path + " **", fStError);
    return false;
  }
  PostLogLine("::  Setting up full forcing finished!", fStSmall);
  return true;
}

bool ApplyNestingSection(const tNestingSection& section, const std::string& descriptionFile) {
  const std::string path = FileOfProject(section.fFileName, descriptionFile);
  const auto refuseFile = [&path] {
    PostNestingError("The nesting file " + path + " seems to be corrupted.");
    return false;
  };
  tNSTGuest& nesting = GetNSTGuest() = {};
  if (!(ExtensionOf(path) == ".nc" ? nesting.LoadFromNetCDFFile(path) : nesting.LoadFromFile(path)))
    return refuseFile();
  // A file without any step is of another kind, which the set-up tells.
  if (!nesting.fNestTimeStepList.empty() && !FitToPeriod(nesting)) {
    PostErrorBlock({"ERROR: The simulation start/end time does not match the nesting steps!"});
    return false;
  }

  NestRadiation = nesting.fDataOrigin == fQuorvel;
  NestClouds = !NestRadiation;
  std::copy(section.fSpecies.begin(), section.fSpecies.end(), NestedSpecies.begin() + 1);
  NestPollutants = std::find(section.fSpecies.begin(), section.fSpecies.end(), true) != section.fSpecies.end();
  if (!SetupNestingBoundary()) return GridValid ? refuseFile() : false;
  NestingActive = true;
  SwitchOffFullForcing();
  TakeInflowFromNesting();
  return true;
}

}  // namespace quorvel
