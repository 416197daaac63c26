// PENDING: nesting in a host model. Its loaders refuse every file, so that no run is computed without its borders.
#include "kernel/boundary/nesting/Nesting.h"

#include "kernel/model/Log.h"

namespace quorvel {

static bool Refuse() {
  PostLogLine("!! This version can't take its borders from a larger model: it reads no nesting files.", fStError);
  return false;
}

tNSTGuest RegriddedNesting;
tNestTimeStep NestStepNow;
bool NestRadiation = false, NestClouds = false, NestPollutants = false;
std::array<bool, 10> NestedSpecies{};

tInflowBorder tNestTimeStep::getInflowBorder(double, double) const { return fFront; }
float tNestTimeStep::getTa2500m(tInflowBorder) const { return 0; }
float tNestTimeStep::getQspec2500m(tInflowBorder) const { return 0; }
float tNestTimeStep::getWind10m(tInflowBorder) const { return 0; }
float tNestTimeStep::getMeanProfileValue(tInflowBorder, tNestingProfileType, int) const { return 0; }

bool tNSTGuest::LoadFromFile(const std::string&) { return Refuse(); }
bool tNSTGuest::LoadFromNetCDFFile(const std::string&) { return Refuse(); }
bool tNSTGuest::checkIfValidStartEndDate(DateTime, DateTime) const { return false; }

tNSTGuest& GetNSTGuest() {
  static tNSTGuest data;
  return data;
}

void SetupNestingBoundary() {}
void UpdateNestingForcing() {}
void UpdateNestingInflow() {}

}  // namespace quorvel
