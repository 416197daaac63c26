#include "kernel/surfaces/greening/GreeningSubstrate.h"

#include <algorithm>
#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/numerics/BalanceSearch.h"
#include "kernel/numerics/Emission.h"
#include "kernel/numerics/LatentHeat.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

namespace {

constexpr double StartTemperature = 293;  // K

constexpr double SubstrateZ0 = 0.01;  // m
constexpr double GapTransfer = 7.7;   // heat transfer in the gap, W/(m² K)

bool IsSealed(const tSoilDataRec& soil) { return soil.versiegelung != NaturalSoil; }

// Water content that the watering keeps up, m³/m³
double CalcWater(const tSoilDataRec& soil, double watering) {
  return IsSealed(soil) ? 0 : WaterContent(soil, std::clamp(watering, 0.05, 0.99));
}

// Of a natural soil, W/(m K): by the suction that holds its water, as pF, the logarithm of centimetres.
double CalcConductivity(const tSoilDataRec& soil, double water) {
  if (soil.waerme_lf != 0) return soil.waerme_lf;
  const double suction = soil.matpot * std::pow(soil.ns / water, soil.b);  // m
  const double pF = std::log10(std::abs(100 * suction));
  return pF <= 5.1 ? 419 * std::exp(-(pF + 2.7)) : 0.172;
}

tHeatLayer CalcHeatLayer(const tSoilDataRec& soil, double thickness, double water) {
  if (IsSealed(soil)) return {thickness, soil.waerme_lf, soil.volumenw};
  const double held = std::max(std::min<double>(water, soil.ns), 0.001);
  return {thickness, CalcConductivity(soil, held), (1 - soil.ns) * soil.volumenw + held * CpWaterVol};
}

// Of the air at a surface, g/kg
double CalcSurfaceHumidity(double wetness, double temperature, const tMicroclimate& air) {
  return air.Tair < Frozen ? air.qAir : HumidityOverSoil(wetness, temperature, air.qAir);
}

// Vapour that a surface gives to the air, (g/kg) m/s
double CalcEvaporation(double wetness, double HC, double temperature, const tMicroclimate& air) {
  if (temperature <= ZeroCelsius) return 0;  // ice gives none
  return HC / RhoCp * (CalcSurfaceHumidity(wetness, temperature, air) - air.qAir);
}

// What the outer or the inner surface exchanges with the air and with the next node.
struct tSurface {
  double last, next;   // its last temperature and that of the node, K
  double absorbed;     // radiation, W/m²
  double HC;           // W/(m² K)
  double wetness;      // from dry (0) to wet (1)
  double conductance;  // to the node, W/(m² K)
};

double FindSubstrateTemperature(const tSurface& surface, double emissivity, const tMicroclimate& air) {
  const auto balance = [&](double T) {
    return surface.absorbed - CalcEmission(emissivity, T) - surface.HC * (T - air.Tair) -
           CalcLatentHeatFlux(T, CalcEvaporation(surface.wetness, surface.HC, T, air)) -
           surface.conductance * (T - surface.next);
  };
  return FindBalanceTemperature(surface.last, 0.25, CompareEpsilon, balance).temperature;
}

}  // namespace

tGreeningSubstrate::tGreeningSubstrate(const tGreeningDataRec& greening)
    : SubstrateAlbedo(greening.SubstrateAlbedo),
      SubstrateEmis(greening.SubstrateEmis),
      Rad_lw_emitted_Subst(CalcEmission(SubstrateEmis, StartTemperature)),
      touchesWall_(greening.AirGap < CompareEpsilon) {
  T_SubstrateNodes.fill(StartTemperature);
  tHeatLayers layers;
  double wetness[tGreeningDataRec::Layers], availability = 0;
  int naturalLayers = 0;
  for (int layer = 0; layer < tGreeningDataRec::Layers; ++layer) {
    const tSoilDataRec& soil = SoilDB.Data[greening.substrateIndex[layer]];
    const double water = CalcWater(soil, greening.WateringCoefficient);
    layers[layer] = CalcHeatLayer(soil, greening.sthicknessLayer[layer], water);
    wetness[layer] = IsSealed(soil) ? 0 : std::min(1.0, water / soil.nfc);
    if (!IsSealed(soil)) availability += AvailableShare(soil, water), ++naturalLayers;
  }
  conduction_ = tLayerConduction(layers);
  outerWetness_ = wetness[0], innerWetness_ = wetness[2];
  waterAvailability_ = naturalLayers > 0 ? availability / naturalLayers : LeastWaterAvail;
}

void tGreeningSubstrate::UpdateSubstrateState(const TBuildingWall& wall) {
  const tMicroclimate& air = SubstrateMicroclimate;
  wall.UpdateHeatTransfer(HC, air.WindSpeed, SubstrateZ0, air.Tair, T_SubstrateNodes[0]);
  Kh = HC * wall.deltaWall / RhoCp;
}

void tGreeningSubstrate::CalcTSubstrate(double dt, const TBuildingWall& wall) {
  const tMicroclimate& air = SubstrateMicroclimate;
  Rad_lw_input_Subst = air.Rad_LW_Input;
  Rad_Sw_input_Sum_Subst = air.Shortwave();
  Rad_sw_absorbed_Subst = (1 - SubstrateAlbedo) * Rad_Sw_input_Sum_Subst;
  Rad_sw_reflected_Subst = SubstrateAlbedo * Rad_Sw_input_Sum_Subst;

  const tLayerNodes& T = T_SubstrateNodes;
  const double outer = FindSubstrateTemperature({.last = T[0],
                                                 .next = T[1],
                                                 .absorbed = Rad_sw_absorbed_Subst + SubstrateEmis * air.Rad_LW_Input,
                                                 .HC = HC,
                                                 .wetness = outerWetness_,
                                                 .conductance = conduction_.OuterConductance()},
                                                SubstrateEmis, air);
  const double inner = touchesWall_ ? wall.Twallnodes[0]
                                    : FindSubstrateTemperature({.last = T[6],
                                                                .next = T[5],
                                                                .absorbed = SubstrateEmis * wall.Rad_lw_emitted_Wall,
                                                                .HC = GapTransfer,
                                                                .wetness = innerWetness_,
                                                                .conductance = conduction_.InnerConductance()},
                                                               SubstrateEmis, air);
  conduction_.Advance(T_SubstrateNodes, dt, outer, inner);

  q0_SubstrateSurface = CalcSurfaceHumidity(outerWetness_, outer, air);
  j_evapo = CalcEvaporation(outerWetness_, HC, outer, air);
  Hflx = HC * (outer - air.Tair), LEflx = CalcLatentHeatFlux(outer, j_evapo);
  Rad_lw_emitted_Subst = CalcEmission(SubstrateEmis, outer);
}

tMicroclimate tGreeningSubstrate::ModifyMicroclimate(const tMicroclimate& air) const {
  tMicroclimate behind = air;
  behind.Rad_Sw_Dir = behind.Rad_SW_Diff = behind.Rad_SW_Reflected_Input = 0;
  behind.Rad_LW_Input = CalcEmission(SubstrateEmis, T_SubstrateNodes.back());
  return behind;
}

}  // namespace quorvel
