#include <functional>

#include "kernel/model/Constants.h"
#include "kernel/output/Quantities.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/greening/Greening.h"

namespace quorvel {

namespace {

using Plant = tGreeningPlant;
using Substrate = tGreeningSubstrate;

const tGreening* GreeningOf(const tFace& face) {
  const TBuildingWall* wall = face.Element();
  return wall ? wall->Greening.get() : nullptr;
}

// A member of the greening, of its plants or of its substrate, or what a function makes of it.
template <class Value>
tFaceValue OfGreening(const Value& value) {
  return [=](const tFace& face) -> double {
    const tGreening* greening = GreeningOf(face);
    return greening ? std::invoke(value, *greening) : Missing;
  };
}
template <class Value>
tFaceValue OfPlant(const Value& value) {
  return OfGreening([=](const tGreening& greening) { return std::invoke(value, greening.GreeningPlant); });
}
template <class Value>
tFaceValue OfSubstrate(const Value& value) {
  return OfGreening([=](const tGreening& greening) -> double {
    return greening.GreeningSubstrate ? std::invoke(value, *greening.GreeningSubstrate) : Missing;
  });
}

tFaceValue SubstrateNode(int node) {
  return OfSubstrate([=](const Substrate& substrate) { return substrate.T_SubstrateNodes[node] - ZeroCelsius; });
}

// Vapour that the substrate gives to the cell in front of it, g/(m³ s).
double SubstrateVapour(const tFace& face) {
  const tGreening* greening = GreeningOf(face);
  if (!greening || !greening->GreeningSubstrate) return Missing;
  return face.Element()->SurfaceFactor * greening->GreeningSubstrate->j_evapo * AirDensity;
}

}  // namespace

std::vector<tFaceQuantity> GreeningQuantities() {
  return {
      {"Greening: Temperature Leaves (°C)", OfPlant([](const Plant& plant) { return plant.Tleafs - ZeroCelsius; })},
      {"Greening: Air Temperature Canopy (°C)",
       OfGreening([](const tGreening& greening) { return greening.InCanopyClimate.Tair - ZeroCelsius; })},
      {"Greening: Air Humidity Canopy (g/kg)",
       OfGreening([](const tGreening& greening) { return greening.InCanopyClimate.qAir; })},
      {"Greening: Longwave radiation emitted (two-side) (W/m2)", OfPlant(&Plant::Rad_lw_emitted_Leaf)},
      {"Greening: Wind Speed in front of greening (m/s)",
       OfGreening([](const tGreening& greening) { return greening.GreeningMicroClimate.WindSpeed; })},
      {"Greening: Air Temperature in front of greening (°C)",
       OfGreening([](const tGreening& greening) { return greening.GreeningMicroClimate.Tair - ZeroCelsius; })},
      {"Greening: Shortwave radiation received at greening (W/m2)", OfPlant(&Plant::Rad_Sw_input_Sum_Leaf)},
      {"Greening: Incoming longwave radiation (two-side) (W/m2)", OfPlant(&Plant::Rad_lw_input_Leaf)},
      {"Greening: Reflected shortwave radiation (W/m2)", OfPlant(&Plant::Rad_sw_reflected_Leaf)},
      {"Greening: Transpiration Flux (g/s*m3)", OfGreening([](const tGreening& greening) {
         return greening.LADweighted * greening.GreeningPlant.j_Trans * AirDensity;
       })},
      {"Greening: Stomata Resistance (s/m)", OfPlant(&Plant::rs)},
      {"Greening: Water access factor ()", OfGreening(&tGreening::GetWaterAccess)},
      {"Substrate: Temperature Node 1/ outside (°C)", SubstrateNode(0)},
      {"Substrate: Temperature Node 2 (°C)", SubstrateNode(1)},
      {"Substrate: Temperature Node 3 (°C)", SubstrateNode(2)},
      {"Substrate: Temperature Node 4 (°C)", SubstrateNode(3)},
      {"Substrate: Temperature Node 5 (°C)", SubstrateNode(4)},
      {"Substrate: Temperature Node 6 (°C)", SubstrateNode(5)},
      {"Substrate: Temperature Node 7/ inside (°C)", SubstrateNode(6)},
      {"Substrate: Surface humidity (g/kg)", OfSubstrate(&Substrate::q0_SubstrateSurface)},
      {"Substrate: Humidity Flux at substrate (g/s*m3)", SubstrateVapour},
      {"Substrate: Longwave radiation emitted by substrate (W/m2)", OfSubstrate(&Substrate::Rad_lw_emitted_Subst)},
      {"Substrate: Wind Speed in front of substrate (m/s)",
       OfSubstrate([](const Substrate& substrate) { return substrate.SubstrateMicroclimate.WindSpeed; })},
      {"Substrate: Air Temperature in front of substrate (°C)",
       OfSubstrate([](const Substrate& substrate) { return substrate.SubstrateMicroclimate.Tair - ZeroCelsius; })},
      {"Substrate: Shortwave radiation received at substrate (W/m2)", OfSubstrate(&Substrate::Rad_Sw_input_Sum_Subst)},
      {"Substrate: Absorbed direct shortwave radiation (W/m2)", OfSubstrate(&Substrate::Rad_sw_absorbed_Subst)},
      {"Substrate: Incoming longwave radiation (W/m2)", OfSubstrate(&Substrate::Rad_lw_input_Subst)},
      {"Substrate: Reflected shortwave radiation substrate (W/m2)", OfSubstrate(&Substrate::Rad_sw_reflected_Subst)},
  };
}

}  // namespace quorvel
