#include "kernel/radiation/ReflectedFluxes.h"

#include <algorithm>

#include "kernel/model/Mean.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/GridLoops.h"
#include "kernel/numerics/Emission.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/radiation/WallSides.h"
#include "kernel/radiation/viewsphere/ViewSphere.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/soil/SurfaceBalance.h"

namespace quorvel {

namespace {

constexpr double SoilEmissivity = 0.96, LeafEmissivity = 0.97;

// What the surroundings send out on average, W/m².
struct MeanSources {
  double wallSW = 0, soilSW = 0;
  double wallLW = 0, soilLW = 0, leafLW = 0;

  double SW(const tViewshed& view) const { return view.Building * wallSW + view.Soil * soilSW; }
  double LW(const tViewshed& view) const {
    // The sky's share counts the light that glass, sails and leaves let through. Their own heat stands in its place.
    const double sky = std::min(view.Sky, std::max(0.0, 1 - view.Building - view.Soil - view.Vegetation));
    return view.Building * wallLW + view.Soil * soilLW + view.Vegetation * leafLW + sky * LWDownTop;
  }
};

// Of the upright walls; roofs and floors stand in where there is none.
void AverageWalls(MeanSources& sources) {
  const auto isUpright = [](const TBuildingWall& wall) { return wall.WallType != 2; };
  const bool anyUpright = std::ranges::any_of(WallElements, isUpright);
  int count = 0;
  for (const TBuildingWall& wall : WallElements) {
    if (anyUpright && !isUpright(wall)) continue;
    sources.wallSW += wall.GetSWReflected(), sources.wallLW += wall.GetLWEmitted();
    ++count;
  }
  if (count > 0) sources.wallSW /= count, sources.wallLW /= count;
}

double MeanGroundReflection() {
  Mean mean;
  ForEachColumn([&](int i, int j) {
    if (AirCell(i, j, TerrainLevel(i, j) + 1) == 1) mean.Add(SurfSWReflected(i, j));
  });
  return mean.ValueOr(0);
}

MeanSources AverageSurroundings() {
  MeanSources sources;
  AverageWalls(sources);
  sources.soilSW = MeanGroundReflection();
  sources.soilLW = CalcEmission(SoilEmissivity, GetMeanSurfaceTemperature());
  sources.leafLW = CalcEmission(LeafEmissivity, GetMeanLeafTemperature());
  return sources;
}

void FluxesOfCell(int i, int j, int k, const MeanSources& sources) {
  const auto store = [&](int viewDir, const tGridCell& cell, const tViewshed& view) {
    RadiationFields[viewDir](cell.i, cell.j, cell.k) = float(sources.SW(view));
    LWFluxes[viewDir](cell.i, cell.j, cell.k) = float(sources.LW(view));
  };
  const tGridCell here{i, j, k};
  store(ViewUp, here, ViewShedGrid(i, j, k));
  store(ViewDown, here, ViewShedGridDown(i, j, k));
  ForEachWallSide(i, j, k, [&](const tWallSide& side) {
    if (!side.SharesHemisphere(here))
      store(side.viewDir, side.cell, FaceViewShedGrid(side.cell.i, side.cell.j, side.cell.k, side.face));
  });
}

// The view factors don't tell the sectors apart.
void FluxesOfPedestrians(int i, int j, const MeanSources& sources) {
  const tViewshed& view = ViewShedGrid(i, j, BioClimateLevel(i, j));
  for (auto& sector : SectorSWBioLevel) sector(i, j) = float(sources.SW(view));
  for (auto& sector : SectorLWBioLevel) sector(i, j) = float(sources.LW(view));
}

}  // namespace

void CalcReflectionAndLongwaveFluxes() {
  if (IVSResolution.IVSOn()) {
    CalcEnvironmentRadiationFluxesIVS_VFContrib();
    CalcRadiationFluxesIVSAgents();
    return;
  }
  const MeanSources sources = AverageSurroundings();
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j) {
      for (int k = 1; k <= NZ; ++k)
        if (AirCell(i, j, k) == 1) FluxesOfCell(i, j, k, sources);
      FluxesOfPedestrians(i, j, sources);
    }
  });
}

}  // namespace quorvel
