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
#include "kernel/setup/description/SectionAppliers.h"

namespace quorvel {

namespace {

// The reference values of the run are those of the border where the wind enters first.
void TakeInflowFromNesting() {
  if (RegriddedNesting.fNestTimeStepList.empty()) return;
  const tNestTimeStep& first = *RegriddedNesting.fNestTimeStepList.front();
  WindDir = first.fWindInflow;
  const tInflowBorder border = first.getInflowBorder(WindDir, ModelRotation);
  Temp2500m = first.getTa2500m(border);
  SpecHum2500m = first.getQspec2500m(border);
  WindSpeed = first.getWind10m(border);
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
  if (!SetupFullForcing(section.fForceT, section.fForceQ, section.fForceWind, section.fForceRadClouds,
                        section.fForcePrecip, section.fNudging, section.fNudgingFactor, section.fInterpolMethod))
    return false;
  MinFlowInterval = section.fMinFlowsteps;
  PostLogLine("::  Setting up full forcing finished!", fStSmall);
  return true;
}

bool ApplyNestingSection(const tNestingSection& section, const std::string& descriptionFile) {
  const std::string path = FileOfProject(section.fFileName, descriptionFile);
  tNSTGuest& nesting = GetNSTGuest();
  if (!(ExtensionOf(path) == ".nc" ? nesting.LoadFromNetCDFFile(path) : nesting.LoadFromFile(path)))
    PostLogLine("** [NESTING]: The nesting file " + path + " seems to be corrupted. **", fStError);
  if (!nesting.checkIfValidStartEndDate(ModelDateTime, ModelDateTime + std::chrono::hours(SimHours))) {
    PostErrorBlock({"ERROR: The simulation start/end time does not match the nesting steps!"});
    return false;
  }

  NestingActive = true;
  NestRadiation = nesting.fDataOrigin == fQuorvel;
  NestClouds = !NestRadiation;
  std::copy(section.fSpecies.begin(), section.fSpecies.end(), NestedSpecies.begin() + 1);
  NestPollutants = std::find(section.fSpecies.begin(), section.fSpecies.end(), true) != section.fSpecies.end();
  SetupNestingBoundary();
  TakeInflowFromNesting();
  return true;
}

}  // namespace quorvel
