#include <algorithm>
#include <cmath>

#include "common/text/Numbers.h"
#include "kernel/boundary/forcing/ForcingStep.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/boundary/nesting/NestingCheck.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/numerics/SurfaceLayer.h"

namespace quorvel {

bool NestRadiation = false, NestClouds = false, NestPollutants = false;
std::array<bool, 10> NestedSpecies{};
tNSTGuest RegriddedNesting;
std::vector<tNestedQuantity> QuantitiesOfHost;

namespace {

constexpr float SmallDissipation = 1e-3f;  // m²/s³

bool IsTaken(const tNestedQuantity& quantity, tDataOrigin origin) {
  if (quantity.kind == tNestedQuantity::Pollutant) return NestPollutants && NestedSpecies[quantity.type - fUser + 1];
  return quantity.kind == tNestedQuantity::Air || origin == fQuorvel;
}

// --- Profiles --------------------------------------------------------------------------------------------------------

// Under the column that the profile with this index stands for, m.
int TerrainAtBorder(tInflowBorder border, int n) {
  return RunsAlongI(border) ? TerrainHeight(n + 1, border == fFront ? 1 : NY)
                            : TerrainHeight(border == fLeft ? 1 : NX, n + 1);
}

// The host counts its heights from its ground, the model from the bottom of its grid.
void RaiseHeights(tInflowProfile& profile, int terrain) {
  for (int level = 0; level < profile.getHeightLevelCount(); ++level)
    if (!IsMissing(profile.getHeight(level))) profile.setHeightValue(level, profile.getHeight(level) + float(terrain));
}

// The four decimals of a text file leave nothing of a small dissipation, and the air would mix without bounds. The
// exchange that belongs to it tells it.
void RestoreDissipation(tInflowProfile& profile, int k) {
  const double E = profile.getTKEValue(k), Km = profile.getKmValue(k);
  if (profile.getEpsValue(k) < SmallDissipation && E > 0 && Km > 0) profile.setEpsValue(k, float(CMu * E * E / Km));
}

tInflowProfile Regridded(const tInflowProfile& loaded) {
  tInflowProfile profile(tInflowProfile::RowCount, NZ1D + 1);
  profile.fGridPositionI = loaded.fGridPositionI, profile.fGridPositionJ = loaded.fGridPositionJ;
  profile.fHostPositionX = loaded.fHostPositionX, profile.fHostPositionY = loaded.fHostPositionY;
  for (int k = 0; k <= NZ1D; ++k) {
    profile.setHeightValue(k, float(ZLevel[k]));
    for (const tNestedQuantity& quantity : QuantitiesOfHost) {
      // The line that goes on above the host's last level may cross zero.
      const float value = GetProfileValueAtHeight(loaded, quantity.type, profile.getHeight(k));
      profile.fProfileData(quantity.row, k) = quantity.mayBeNegative ? value : std::max(value, 0.f);
    }
    RestoreDissipation(profile, k);
  }
  return profile;
}

tNestTimeStep Regridded(tNestTimeStep& loaded, const tSkyValues& sky) {
  tNestTimeStep step;
  step.fDateTime = loaded.fDateTime, step.fWindInflow = loaded.fWindInflow;
  for (const auto value : sky) step.*value = loaded.*value;
  for (const tInflowBorder border : AllBorders)
    for (int n = 0; n < BorderColumnCount(border); ++n) {
      tInflowProfile& profile = loaded.Profiles(border)[n];
      RaiseHeights(profile, TerrainAtBorder(border, n));
      step.Profiles(border).push_back(Regridded(profile));
    }
  return step;
}

void Regrid(tNSTGuest& loaded) {
  tNSTGuest& run = RegriddedNesting = {};
  run.fFiletype = loaded.fFiletype, run.fVersion = loaded.fVersion, run.fEncryptionLevel = loaded.fEncryptionLevel;
  run.fdX = loaded.fdX, run.fdY = loaded.fdY, run.fGridsII = loaded.fGridsII, run.fGridsJJ = loaded.fGridsJJ;
  run.fDataOrigin = loaded.fDataOrigin;
  for (tNestTimeStep& step : loaded.fNestTimeStepList)
    run.fNestTimeStepList.push_back(Regridded(step, loaded.GivenSkyValues()));
}

void TellOfSpareProfiles(const tNestTimeStep& step) {
  const auto columns = std::ssize(step.fInflowFront), rows = std::ssize(step.fInflowLeft);
  if (columns > NX || rows > NY)
    PostNestingNotice("The data are made for " + IntText(columns) + " x " + IntText(rows) + " columns, the grid has " +
                      IntText(NX) + " x " + IntText(NY) + ": only the first profiles of each border are used");
}

// --- What the data lack ----------------------------------------------------------------------------------------------

float DirectionOfTopWind(const tNestTimeStep& step) {
  const double inGrid = getWindDirFromUandV(step.MeanOfAllBorders(tInflowProfile::WindU, NZ1D),
                                            step.MeanOfAllBorders(tInflowProfile::WindV, NZ1D));
  return float(DirectionOnMap(inGrid));
}

// A NetCDF file has no direction and leaves 0 in all steps; a text file may omit it.
void CompleteWindDirections(std::vector<tNestTimeStep>& steps) {
  const bool none = std::ranges::all_of(steps, [](const tNestTimeStep& step) {
    return std::abs(step.fWindInflow) < CompareEpsilon || IsMissing(step.fWindInflow);
  });
  for (tNestTimeStep& step : steps)
    if (none || IsMissing(step.fWindInflow)) step.fWindInflow = DirectionOfTopWind(step);
}

// What a step lacks of the sky can't be interpolated: the run then keeps its own.
void LeaveOutMissingSky(std::vector<tNestTimeStep>& steps) {
  const auto lacks = [&](float tNestTimeStep::*value) { return std::ranges::any_of(steps, IsMissing, value); };
  if (NestRadiation && (lacks(&tNestTimeStep::fdirRad) || lacks(&tNestTimeStep::fdifRad))) {
    PostNestingNotice("Not every step has direct and diffuse radiation: the run computes its own");
    NestRadiation = false;
  }
  if (NestRadiation && lacks(&tNestTimeStep::flwRad)) {
    PostNestingNotice("Not every step has long-wave radiation: the run computes its own");
    for (tNestTimeStep& step : steps) step.flwRad = Missing;
  }
  if (NestClouds && std::ranges::any_of(CloudsOfStep, lacks)) {
    PostNestingNotice("Not every step has a cloud cover: the run keeps that of the simulation");
    NestClouds = false;
  }
}

// With the places and heights of the profiles, and a time that no run has.
void StartWorkingSteps() {
  NestStepNow = RegriddedNesting.fNestTimeStepList.front();
  NestStepNow.fDateTime = DateTime::min();
  NestStepRate = NestStepNow;
}

}  // namespace

bool SetupNestingBoundary() {
  DefineModelGrid();
  if (!GridValid) return false;

  tNSTGuest& loaded = GetNSTGuest();
  QuantitiesOfHost.clear();
  for (const tNestedQuantity& quantity : NestedQuantities)
    if (IsTaken(quantity, loaded.fDataOrigin)) QuantitiesOfHost.push_back(quantity);
  if (const std::string fault = FindNestingFault(loaded, QuantitiesOfHost); !fault.empty()) {
    PostNestingError(fault);
    return false;
  }

  TellOfSpareProfiles(loaded.fNestTimeStepList.front());
  Regrid(loaded);
  CompleteWindDirections(RegriddedNesting.fNestTimeStepList);
  LeaveOutMissingSky(RegriddedNesting.fNestTimeStepList);
  StartWorkingSteps();
  return true;
}

}  // namespace quorvel
