// The surface step of a wall element: conduction through the wall, its exchange with the room, the air and its
// greening.

#include <numeric>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/BalanceSearch.h"
#include "kernel/numerics/Emission.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/greening/Greening.h"

namespace quorvel {

namespace {

constexpr double Bracket = 0.25;  // K, where the search for a temperature starts

// The balance falls with the temperature; `last` is where it closed in the step before.
template <class Balance>
double FindSurfaceTemperature(double last, tSurfaceSearch& search, const Balance& balance) {
  const BalanceRoot root = FindBalanceTemperature(last, Bracket, CompareEpsilon, balance);
  const double T = root.temperature;
  search = root.steps > FalsePositionMaxSteps            ? tSurfaceSearch::NotFound
           : T >= SurfTLowerLimit && T <= HottestSurface ? tSurfaceSearch::Found
                                                         : tSurfaceSearch::Invalid;
  return search == tSurfaceSearch::Found ? T : SurfTResetValue;
}

}  // namespace

void TBuildingWall::InitPhysandPDEConst() {
  tHeatLayers layers;
  for (int layer = 0; layer < static_cast<int>(layers.size()); ++layer) {
    const tMaterialDataRec& material = GetLayerMaterial(layer);
    layers[layer] = {GetLayerThickness(layer), material.heattransmission,
                     double(material.specificHeat) * material.Density};
  }
  conduction_ = tLayerConduction(layers);
}

void TBuildingWall::UpdateCoefficients() {
  const double speed = WindSpeedAtCell(FreeCell.i, FreeCell.j, FreeCell.k);
  const double tAir = GetTAtCell(FreeCell), z0 = GetZ0Length();
  Km = ViewDir == ViewUp ? CalcKmStab(deltaWall, speed, z0, tAir, T_WallSystem) : CalcKmNeutral(deltaWall, speed, z0);
  UpdateHeatTransfer(HC, speed, z0, tAir, Twallnodes[0]);
}

void TBuildingWall::UpdateHeatTransfer(double& HC, double speed, double z0, double tAir, double tSurface) const {
  if (!AltFacadeMode)
    HC = 4 + 4 * speed;
  else if (ViewDir == ViewUp)
    FollowExchange(HC, CalcKhStab(deltaWall, speed, z0, tAir, tSurface) * RhoCp / deltaWall);
  else
    HC = CalcKhNeutral(deltaWall, speed, z0) * RhoCp / deltaWall;
}

bool TBuildingWall::TouchesSubstrate() const {
  return Greening && Greening->GreeningSubstrate && Greening->GreeningSubstrate->TouchesWall();
}

double TBuildingWall::GetHeatFromAir() const {
  return TouchesSubstrate() ? 0 : HC * (WallMicroClimate.Tair - Twallnodes.front());
}

tWallSearches TBuildingWall::CalcWallSystem(double dt) {
  WallMicroClimate = GetMicroclimateAtElement();
  if (Greening) {
    Greening->GreeningMicroClimate = WallMicroClimate;
    Greening->CalculateInCanopyClimate(dt, *this);
    WallMicroClimate = Greening->ModifyMicroclimate(*this);
  }
  tWallSearches searches;
  if (!IsSingleWall) {
    if (FreeCellInDEM)
      TakeSoilTemperature();
    else
      searches = CalcTWall(dt);
  }
  if (Greening) Greening->CalcGreeningState(dt, *this);
  CalcExchangeWithAir();
  return searches;
}

void TBuildingWall::TakeSoilTemperature() {
  const double* soil = SoilTemp.Column(FreeCell.i, FreeCell.j);
  Twallnodes.fill(WallType == 2 ? soil[1] : std::accumulate(soil + 1, soil + SoilLayers + 1, 0.0) / SoilLayers);
}

tWallSearches TBuildingWall::CalcTWall(double dt) {
  const tMaterialDataRec& surface = GetLayerMaterial(0);
  const tMicroclimate& air = WallMicroClimate;
  Rad_lw_input_Wall = air.Rad_LW_Input;
  Rad_Sw_input_Sum_Wall = air.Shortwave();
  Rad_sw_absorbed_Wall = surface.absorption * Rad_Sw_input_Sum_Wall;
  Rad_sw_reflected_Wall = surface.reflection * Rad_Sw_input_Sum_Wall;

  tWallSearches searches;
  const double outer = FindOuterTemperature(searches.outside), inner = FindInnerTemperature(searches.inside);
  conduction_.Advance(Twallnodes, dt, outer, inner);
  Rad_lw_emitted_Wall = CalcEmission(surface.emissivity, outer);

  H_Facade = -GetHeatFromAir(), LE_Facade = 0;
  if (Greening) H_Facade += Greening->GetSensibleHeat(), LE_Facade += Greening->GetLatentHeat();
  return searches;
}

double TBuildingWall::FindOuterTemperature(tSurfaceSearch& search) const {
  const double toWall = conduction_.OuterConductance();
  if (TouchesSubstrate()) {
    // As much heat comes from the substrate as goes into the wall.
    const tGreeningSubstrate& substrate = *Greening->GreeningSubstrate;
    const double toSubstrate = substrate.InnerConductance();
    return (toWall * Twallnodes[1] + toSubstrate * substrate.T_SubstrateNodes[5]) / (toWall + toSubstrate);
  }
  const double emissivity = GetEmissivity();
  return FindSurfaceTemperature(Twallnodes[0], search, [&](double T) {
    return Rad_sw_absorbed_Wall + emissivity * Rad_lw_input_Wall - CalcEmission(emissivity, T) -
           HC * (T - WallMicroClimate.Tair) - toWall * (T - Twallnodes[1]);
  });
}

double TBuildingWall::FindInnerTemperature(tSurfaceSearch& search) const {
  const double room = BuildingStates[BuildingNr].Temp;
  return FindSurfaceTemperature(Twallnodes[6], search, [&](double T) {
    return InnerHeatTransfer * (room - T) + conduction_.InnerConductance() * (Twallnodes[5] - T);
  });
}

void TBuildingWall::CalcExchangeWithAir() {
  const double bare = HC * deltaWall / RhoCp;
  if (!Greening) {
    T_WallSystem = Twallnodes[0], Kh_WallSystem = bare, q_FluxWall = 0;
    return;
  }
  const tGreeningPlant& leaves = Greening->GreeningPlant;
  const auto& substrate = Greening->GreeningSubstrate;
  const double weight = Greening->GreeningWeight;
  T_WallSystem = weight * leaves.Tleafs + (1 - weight) * (substrate ? substrate->T_SubstrateNodes[0] : Twallnodes[0]);
  Kh_WallSystem = weight * deltaWall / leaves.ra + (1 - weight) * (substrate ? substrate->Kh : bare);
  q_FluxWall = Greening->GetLeafVapour() + (substrate ? SurfaceFactor * substrate->j_evapo : 0);
}

}  // namespace quorvel
