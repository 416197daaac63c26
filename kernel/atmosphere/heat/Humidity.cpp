#include "kernel/atmosphere/heat/Humidity.h"

#include <algorithm>

#include "kernel/atmosphere/AirBorders.h"
#include "kernel/atmosphere/heat/SurfaceMean.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/numerics/transport/Transport.h"
#include "kernel/objects/SimulationObjects.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

namespace {

// Vapour that walls and ground give to the air of a column, g/kg per s.
void AddSurfaceVapour(int i, int j, double* source) {
  PrefetchWallsAhead(i, j, &TBuildingWall::q_FluxWall);
  const double* q = SpecHumField.Column(i, j);
  for (const WallFace& face : WallFacesOfColumn(i, j)) source[face.k] += WallElements[face.element].q_FluxWall;
  ForEachCellOnTerrain(i, j,
                       [&](int k) { source[k] += KhVert(i, j, 0) * (q[0] - q[k]) / (DZ[k] * DistZMinus(i, j, k)); });
}

void AddVapourSources(int i, int j, double* source) {
  AddSurfaceVapour(i, j, source);
  const auto add = [&](double factor, const Field3<double>& field) {
    const double* vapour = field.Column(i, j);
    for (int k = 1; k < NZ; ++k) source[k] += factor * vapour[k];
  };
  if (LeafColumn(i, j)) add(1, LeafVapourFlux);
  if (SprayActive) add(-0.77519379845, SprayEvaporation);  // 1 / air density: g/m³ become g/kg
  if (ObjectsActive) add(1, ObjectQFluxGrid);
}

// Droplets evaporate only until the air is saturated.
void CapAtSaturation(int i, int j) {
  double* q = SpecHumField.Column(i, j);
  for (int k = 1; k < NZ; ++k) q[k] = std::min(q[k], CalcQSat(PotTemp(i, j, k)));
}

void SetLateralBoundaryQ() {
  if (NestingActive)
    SetBordersFromNesting(SpecHumField, &tInflowProfile::getQspecValue, Q1D);
  else
    SetBordersByType(SpecHumField, LBCTypeTQ, Q1D);
}

// Advances the humidity by dt seconds.
void ADI_Q(double dt) {
  const Transport transport{.exchangeFactor = KhPerKm, .ends = EndsByType(LBCTypeTQ, Q1D), .top = Q1D[NZ]};
  const LargestChange largest = AdvanceTransport(SpecHumField, transport, dt, AddVapourSources,
                                                 SprayActive ? ClipColumn(CapAtSaturation) : nullptr);
  MaxDeltaQ = largest.value;
  WarnOfInstability("dq/dt", largest);
  SetLateralBoundaryQ();
}

}  // namespace

void UpdateHumidity(double dt) {
  QSurfMean = ForceQ ? Q1D[0] : MeanSurfaceValue(SpecHumField, QSurfMean);
  if (NestingActive)
    UpdateNestingForcing();
  else
    CalcQ1D(dt);
  ADI_Q(dt);
}

}  // namespace quorvel
