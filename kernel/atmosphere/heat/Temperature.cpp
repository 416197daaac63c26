#include "kernel/atmosphere/heat/Temperature.h"

#include <algorithm>
#include <string>
#include <vector>

#include "kernel/atmosphere/AirBorders.h"
#include "kernel/atmosphere/heat/LongwaveHeating.h"
#include "kernel/atmosphere/heat/SurfaceMean.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/Mean.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/numerics/transport/Transport.h"
#include "kernel/objects/SimulationObjects.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

namespace {

void FillFromColumn() {
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j) {
      PotTemp(i, j, 0) = SoilTempUpper;
      for (int k = 1; k <= NZ; ++k) PotTemp(i, j, k) = AirCell(i, j, k) ? T1D[k] : IndoorTemp;
    }
  });
}

// A side of an air cell where a building needs a wall.
struct WallCheck {
  tViewDir side;
  const char* name;
};
constexpr WallCheck WallChecks[] = {{ViewEast, "West wall"}, {ViewNorth, "South wall"}, {ViewUp, "Roof"},
                                    {ViewWest, "East wall"}, {ViewSouth, "North wall"}, {ViewDown, "Overhang"}};

// The element at that side takes the temperature of what lies behind it.
void StartWall(const tGridCell& cell, const WallCheck& check) {
  const tGridCell behind = CellBehindWall(cell, check.side);
  if (!IsBuildingCell(behind.i, behind.j, behind.k)) return;
  const int element = WallElementAtSide(cell, check.side);
  if (element >= 0)
    WallElements[element].SetConstTemp(GetTAtCell(behind));
  else
    PostLogLine("? Undefined wall index where wall is required at " + CellText(cell) + " (" + check.name + ")",
                fStError);
}

void StartWalls() {
  for (int k = 1; k < NZ; ++k)
    for (int j = 2; j < NY; ++j)
      for (int i = 2; i < NX; ++i)
        if (AirCell(i, j, k))
          for (const WallCheck& check : WallChecks) StartWall({i, j, k}, check);
  for (TBuildingWall& wall : WallElements)
    if (wall.IsSingleWall) wall.SetConstTemp(GetTAtCell(wall.FreeCell));
}

// Heat that walls and ground give to the air of a column, K/s.
void AddSurfaceHeat(int i, int j, double* source) {
  PrefetchWallsAhead(i, j, &TBuildingWall::T_WallSystem);
  const double* T = PotTemp.Column(i, j);
  for (const WallFace& face : WallFacesOfColumn(i, j)) {
    const TBuildingWall& wall = WallElements[face.element];
    source[face.k] += wall.Kh_WallSystem * (wall.T_WallSystem - T[face.k]) / (face.distance * face.width);
  }
  ForEachCellOnTerrain(i, j,
                       [&](int k) { source[k] += KhVert(i, j, 0) * (T[0] - T[k]) / (DZ[k] * DistZMinus(i, j, k)); });
}

void AddHeatSources(int i, int j, double* source) {
  AddSurfaceHeat(i, j, source);
  const auto add = [&](const Field3<double>& field) {
    const double* heating = field.Column(i, j);
    for (int k = 1; k < NZ; ++k) source[k] += heating[k];
  };
  if (LeafColumn(i, j)) add(LeafHeatFlux);
  add(LwDivHeating);
  if (SprayActive) add(SprayCooling);
  if (ObjectsActive) add(ObjectTFluxGrid);
  if (AirConHeat) add(AirConHeatSource);
}

void SetLateralBoundaryT() {
  if (NestingActive)
    SetBordersFromNesting(PotTemp, &tInflowProfile::getTValue, T1D);
  else
    SetBordersByType(PotTemp, LBCTypeTQ, T1D);
}

// Advances the air temperature by dt seconds.
void ADI_T(double dt) {
  const Transport transport{.exchangeFactor = KhPerKm, .ends = EndsByType(LBCTypeTQ, T1D), .top = T1D[NZ]};
  const LargestChange largest = AdvanceTransport(PotTemp, transport, dt, AddHeatSources);
  MaxDeltaT = largest.value;
  WarnOfInstability("dT/dt", largest);
  SetLateralBoundaryT();
}

// The one-dimensional column over dt; a forcing or a nesting gives it instead.
void AdvanceColumn(double dt) {
  TSurfRef = ForceT ? T1D[0] : MeanSurfaceValue(PotTemp, TSurfRef);
  CalcLwCooling1D();
  if (NestingActive) {
    UpdateNestingForcing();
    TSurfRef = T1D[0];
  } else if (!ForceT) {
    CalcT1D(dt);
  }
  SurfTLowerLimit = T1D[1] - 100;  // a cold store in the desert is 80 K cooler than the air outside
  SurfTResetValue = T1D[1];
}

}  // namespace

void InitTemperature3D() {
  FillFromColumn();
  StartWalls();
}

void UpdateTemperature(double dt) {
  AdvanceColumn(dt);
  CalcReferenceTProfile();
  CalcLwCooling();
  ADI_T(dt);
}

void CalcReferenceTProfile() {
  if (LBCTypeTQ == ForcedBorders || NestingActive) {
    std::copy_n(T1D.begin() + 1, NZ, TRefProfile.begin() + 1);
    return;
  }
  Field2<double> sums(NX + 1, NZ + 1);  // by slice and level
  Field2<int> counts(NX + 1, NZ + 1);
  ParallelFor(1, NX, [&, top = NZ](int i) {
    double* sum = &sums(i, 0);
    int* count = &counts(i, 0);
    for (int j = 1; j <= NY; ++j) {
      const double* T = PotTemp.Column(i, j);
      const std::uint8_t* air = AirCell.Column(i, j);
#pragma omp simd simdlen(8)
      for (int k = 0; k <= top; ++k) sum[k] += air[k] * T[k], count[k] += air[k];
    }
  });
  for (int k = 1; k <= NZ; ++k) {
    Mean mean;
    for (int i = 1; i <= NX; ++i) mean.Add(Mean{sums(i, k), counts(i, k)});
    TRefProfile[k] = mean.ValueOr(T1D[k]);
  }
}

void SaveTSnapshot() {
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j) std::copy_n(PotTemp.Column(i, j), NZ + 1, PotTempAtOutput.Column(i, j));
  });
  TSnapshotTime = static_cast<float>(ModelTime);
}

}  // namespace quorvel
