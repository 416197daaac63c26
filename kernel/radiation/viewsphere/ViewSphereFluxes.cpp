#include "kernel/model/CpuSettings.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/radiation/WallSides.h"
#include "kernel/radiation/viewsphere/SphereStore.h"
#include "kernel/radiation/viewsphere/ViewSphere.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

// What everything sends out that a sphere can see, once for all cells. What leaves reflect depends on the reflected
// light that they received in the update before, which the fields still hold.
void UpdateSources() {
  ObjectSources.resize(NumberOfSeenObjects());
  const int firstBuilding = NumberOf({.kind = SeenBuilding, .index = 0});
  ParallelFor(0, firstBuilding - 1, [](int n) { ObjectSources[n] = SourceOf(SeenObjectOf(n)); });
  const auto reflected = GetBuildingMeans([](const TBuildingWall& wall) { return wall.GetSWReflected(); });
  const auto emitted = GetBuildingMeans([](const TBuildingWall& wall) { return wall.GetLWEmitted(); });
  for (int n = 0; n <= BuildingCount; ++n) ObjectSources[firstBuilding + n] = {reflected[n], emitted[n]};
  ParallelFor(0, int(LeafCells.size()) - 1, [](int n) { LeafSources[n] = SourceOfLeaves(LeafCells[n]); });
}

// Sum of what a cell receives from one half of its view.
tSource FluxFrom(int half, const tSphereLevel& level, const tSeen* seen) {
  tSource flux;
  const auto& directions = *level.directions;
  for (std::size_t n = 0; n < directions.size(); ++n) {
    const double weight = directions[n].weight[half], transmission = seen[n].transmission;
    if (weight == 0) continue;
    const tSource &object = ObjectSources[seen[n].object], &leaves = LeafSources[seen[n].leaves];
    flux.SW += weight * (object.SW * transmission + leaves.SW * (1 - transmission));
    flux.LW += weight * (object.LW * transmission + leaves.LW * (1 - transmission));
  }
  return flux;
}

void FluxesOfCell(int i, int j, int k) {
  const tSphereLevel& level = SphereLevels[k];
  const tSeen* seen = level.seen.Column(i, j);
  const auto store = [&](int half, const tGridCell& cell) {
    const tSource flux = FluxFrom(half, level, seen);
    RadiationFields[half](cell.i, cell.j, cell.k) = float(flux.SW);
    LWFluxes[half](cell.i, cell.j, cell.k) = float(flux.LW);
  };
  const tGridCell here{i, j, k};
  store(ViewDown, here), store(ViewUp, here);
  ForEachWallSide(i, j, k, [&](const tWallSide& side) {
    if (!side.SharesHemisphere(here)) store(side.viewDir, side.cell);
  });
}

// Mean of what a pedestrian sees in each sector, weighted with the share of the upper half that is no sky.
void FluxesOfPedestrian(int i, int j) {
  const int k = BioClimateLevel(i, j);
  if (AirCell(i, j, k) != 1) return;
  std::array<tSource, 8> sum;
  std::array<int, 8> count{};
  double solid = 0;
  for (int n = 0; const tSphereDirection& direction : *SphereLevels[k].directions) {
    const tSeen& seen = SphereLevels[k].seen(i, j, n++);
    if (seen.object == SeenNothing) continue;
    const tSource& object = ObjectSources[seen.object];
    sum[direction.sector].SW += object.SW * seen.transmission;
    sum[direction.sector].LW += object.LW * seen.transmission;
    ++count[direction.sector];
    if (seen.object != SeenSky) solid += direction.weight[ViewUp] * seen.transmission;
  }
  for (int s = 0; s < 8; ++s) {
    const double weight = count[s] > 0 ? solid / count[s] : 0;
    SectorSWBioLevel[s](i, j) = float(sum[s].SW * weight);
    SectorLWBioLevel[s](i, j) = float(sum[s].LW * weight);
  }
}

}  // namespace

void CalcEnvironmentRadiationFluxesIVS_VFContrib() {
  ShowHeader2("Calculating hires radiation fields...");
  if (CPUSettings.UseMultiCore) ShowHeader3("Updating hires radiation fields (parallel)...");
  UpdateSources();
  ParallelForUneven(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        if (AirCell(i, j, k) == 1) FluxesOfCell(i, j, k);
  });
}

void CalcRadiationFluxesIVSAgents() {
  ShowHeader2("Calculating hires radiation fields for agents...");
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j) FluxesOfPedestrian(i, j);
  });
}

}  // namespace quorvel
