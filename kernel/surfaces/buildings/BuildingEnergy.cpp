// The step of all buildings: their walls, the heat that reaches the rooms, and what the rooms do with it.

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/buildings/SingleWalls.h"
#include "kernel/surfaces/greening/Greening.h"

namespace quorvel {

namespace {

constexpr double IndoorShareOfLight = 0.75;  // of the light that walls let in: what heats the indoor air
constexpr double WasteShare = 0.6;           // of the heat that the air conditioning takes out: what reaches the street

// Since the step before, s
double TakeTimeStep() {
  const double dt = ModelTime - LastBuildingUpdateTime;
  LastBuildingUpdateTime = ModelTime;
  return std::abs(dt) < CompareEpsilon ? DtMain : dt;
}

void ReportProblems(const TBuildingWall& wall, const tWallSearches& searches) {
  const auto report = [](const std::string& text) { PostLogLine("!! Problem: " + text, fStError); };
  if (searches.outside == tSurfaceSearch::NotFound)
    report("Can`t find wall outside temperature after 300 iterations. Reset to T0=293");
  if (searches.outside == tSurfaceSearch::Invalid)
    report("Invalid T0 for outside wall happened. Reset to reference value. Cell: " + CellText(wall.WallCell));
  if (searches.inside == tSurfaceSearch::NotFound)
    report("Can`t find wall inside temperature after 300 iterations. Reset to reference value");
  if (searches.inside == tSurfaceSearch::Invalid) report("Invalid T0 for inside wall happened. Reset to T0=293");
}

void AddEnergy(const TBuildingWall& wall, TBuildingModelstate& state) {
  const double area = wall.CellArea, light = wall.Rad_Sw_input_Sum_Wall, tAir = wall.WallMicroClimate.Tair;
  const double conducted = InnerHeatTransfer * (wall.Twallnodes.back() - state.Temp);
  const double transmitted = WallDB.Data[wall.LinkWallDBIndex].transmissionWall * light;
  TEnergyFlux& sums = state.Energyflux;
  sums.toIndoor += area * (IndoorShareOfLight * transmitted + conducted);
  sums.conduction += area * conducted;
  sums.SWtransmitted += area * transmitted;
  sums.SWfacadeIncoming += area * light;
  sums.SWfacadeAbsorbed += area * wall.Rad_sw_absorbed_Wall;
  sums.LWfacadeAbsorbed += area * wall.GetEmissivity() * wall.Rad_lw_input_Wall;
  sums.LWFacadeout += area * wall.Rad_lw_emitted_Wall;
  sums.Houtside += area * wall.GetHeatFromAir();
  state.Tair_at_facade += area * tAir;
}

void AddVapour(const TBuildingWall& wall, TVapourFlux& sums) {
  const double airInCell = AirDensity * wall.CellArea / wall.SurfaceFactor;  // kg
  sums.fromGreening += wall.Greening->GetLeafVapour() * airInCell;
  if (const auto& substrate = wall.Greening->GreeningSubstrate)
    sums.fromSubstrate += AirDensity * wall.CellArea * substrate->j_evapo;
}

void StepWalls(double dt) {
  const int elements = static_cast<int>(WallElements.size());
  std::vector<tWallSearches> searches(elements);
  ParallelFor(0, elements - 1, [&](int n) { searches[n] = WallElements[n].CalcWallSystem(dt); });

  for (int n = 0; n <= BuildingCount; ++n) ResetBuildingFluxes(n);
  for (int n = 0; n < elements; ++n) {
    const TBuildingWall& wall = WallElements[n];
    if (wall.IsSingleWall) continue;
    ReportProblems(wall, searches[n]);
    TBuildingModelstate& state = BuildingStates[wall.BuildingNr];
    if (!wall.FreeCellInDEM) AddEnergy(wall, state);
    if (wall.Greening) AddVapour(wall, state.VapourFlux);
  }
}

// The rooms follow the heat that reaches them.
void UpdateIndoorTemperature(double dt) {
  for (TBuildingModelstate& state : BuildingStates) {
    if (!state.ispresent) continue;
    // In a long step a small room reaches the temperature at which no more heat flows, and stays there.
    const double perHeat = std::min(dt / (CpAir * AirDensity * state.volume),  // K/W
                                    1 / (InnerHeatTransfer * state.Facadesurface));
    state.Temp += state.Energyflux.toIndoor * perHeat;
  }
  ParallelFor(2, NX - 1, [](int i) {
    for (int j = 2; j <= NY - 1; ++j)
      for (int k = 1; k <= std::min(BuildingTopLevel(i, j), NZ - 1); ++k)
        if (IsBuildingCell(i, j, k)) PotTemp(i, j, k) = BuildingStates[BuildingNrGrid(i, j, k)].Temp;
  });
}

// Calls visit(wall, its source in front) for the facades that count in the envelopes of buildings.
template <class Visit>
void ForEachFacadeSource(const Visit& visit) {
  for (const TBuildingWall& wall : WallElements) {
    const auto& [i, j, k] = wall.FreeCell;
    const tGridCell building = CellBehindWall(wall.FreeCell, wall.ViewDir);
    const bool inside = IsInnerColumn(building.i, building.j);
    if (wall.BuildingNr > 0 && inside && !wall.FreeCellInDEM) visit(wall, AirConHeatSource(i, j, k));
  }
}

// The air conditioning takes out the heat that reaches the rooms and blows a part of it into the cells in front of the
// facades. A cell in a corner lies in front of two of them and counts twice in the volume too.
void CalcAirConditioningHeat() {
  ForEachFacadeSource([](const TBuildingWall&, double& source) { source = 0; });
  ForEachFacadeSource([](const TBuildingWall& wall, double& source) {
    const TBuildingModelstate& state = BuildingStates[wall.BuildingNr];
    if (state.Energyflux.toIndoor <= 0 || state.surroundingAirVolume <= 0) return;
    source += WasteShare * state.Energyflux.toIndoor / (CpAir * AirDensity * state.surroundingAirVolume);
  });
}

}  // namespace

void UpdateBuildings() {
  const double dt = TakeTimeStep();
  StepWalls(dt);
  if (HasSingleWalls) CalcSingleWalls(dt);
  CalcMeanWallTemperature();
  if (!IndoorTempConst)
    UpdateIndoorTemperature(dt);
  else if (AirConHeat)
    CalcAirConditioningHeat();
}

}  // namespace quorvel
