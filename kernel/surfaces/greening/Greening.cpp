#include "kernel/surfaces/greening/Greening.h"

#include <algorithm>
#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/plants/PlantModel.h"

namespace quorvel {

namespace {

constexpr double LowestSun = 89;     // degrees from the normal of the wall; beyond, no beam reaches the leaves
constexpr double CalmestAir = 0.1;   // at the wall, m/s
constexpr double StillCanopy = 0.5;  // m/s; among the leaves the air keeps their heat and vapour
constexpr double MixedCanopy = 1.5;  // m/s; from here on it is the air in front of them

// What remains of the wind behind the leaves, by the logarithmic wind law.
double CalcWindBehindLeaves(double thickness, double distance) {
  const double z0 = 0.131 * std::pow(thickness, 0.997), displacement = 0.701 * std::pow(distance, 0.979);
  const double profile = std::log((distance + displacement) / z0);
  return std::min(1.0, KappaVK / std::abs(profile));
}

}  // namespace

tGreening::tGreening(int greeningDBIndex, const TBuildingWall& wall) : GreeningPlant(GreeningDB.Data[greeningDBIndex]) {
  const tGreeningDataRec& greening = GreeningDB.Data[greeningDBIndex];
  if (greening.hasSubstrate) GreeningSubstrate.emplace(greening);
  LeafArea = greening.LAI;
  LeafAngleDistribution = greening.LeafAngleDistribution;
  fracCoverWind = std::min(1.0, LeafArea / 7);
  sqrt_cDrag = CalcWindBehindLeaves(greening.SimplePlantThickness, wall.deltaWall);
  GreeningWeight = std::min(1.0, 0.7 * LeafArea);
  LADweighted = LeafArea * wall.SurfaceFactor;
}

double tGreening::GetWaterAccess() const { return GreeningSubstrate ? GreeningSubstrate->getWaterAvailibility() : 1; }

double tGreening::GetLeafVapour() const { return LADweighted * (GreeningPlant.j_evapo + GreeningPlant.j_Trans); }

double tGreening::GetSensibleHeat() const {
  return GreeningPlant.Hflx + (GreeningSubstrate ? GreeningSubstrate->Hflx : 0);
}

double tGreening::GetLatentHeat() const {
  return GreeningPlant.LEflx + (GreeningSubstrate ? GreeningSubstrate->LEflx : 0);
}

double tGreening::ReduceWindSpeed(double speed) const {
  return (1 - fracCoverWind) * speed + fracCoverWind * speed * sqrt_cDrag;
}

tGreening::tLight tGreening::PassLeaves() const {
  const tMicroclimate& air = GreeningMicroClimate;
  const LeafTraits& leaf = GreeningPlant.Leaf;
  const double covered = LeafAngleDistribution * LeafArea, extinction = covered * (1 - leaf.transmittance);
  tLight light;
  const double diffuse = air.Rad_SW_Diff + air.Rad_SW_Reflected_Input;
  light.reflected = diffuse * (1 - std::exp(-covered)) * leaf.albedo;
  light.passing = std::exp(-extinction);
  light.diffuse = (diffuse - light.reflected) * light.passing;
  light.beam = light.direct = 0;
  if (air.SolarAngle <= LowestSun) {
    const double path = 1 / air.lambert;  // through the leaves, against that of light from straight ahead
    light.beam = air.Rad_Sw_Dir;
    const double reflected = light.beam * (1 - std::exp(-covered * path)) * leaf.albedo;
    light.direct = (light.beam - reflected) * std::exp(-extinction * path);
    light.reflected += reflected * air.lambert;
  }
  light.onSurface = light.direct * air.lambert + light.diffuse;
  return light;
}

void tGreening::CalculateInCanopyClimate(double dt, const TBuildingWall& wall) {
  const tMicroclimate& air = GreeningMicroClimate;
  const tGreeningPlant& leaves = GreeningPlant;
  tMicroclimate& canopy = InCanopyClimate;
  canopy = air;

  canopy.WindSpeed = (air.WindSpeed + ReduceWindSpeed(air.WindSpeed)) / 2;
  const double mixed = std::clamp((canopy.WindSpeed - StillCanopy) / (MixedCanopy - StillCanopy), 0.0, 1.0);
  // The more the air exchanges with the leaves, the closer it comes to their own state.
  const double kept = (1 - mixed) * GreeningWeight * dt * LADweighted;  // s/m
  const auto mix = [kept](double inFront, double atLeaves, double exchange) {
    return (inFront + kept * exchange * atLeaves) / (1 + kept * exchange);
  };
  canopy.Tair = mix(air.Tair, leaves.Tleafs, leaves.HeatExchange);
  canopy.qAir = mix(air.qAir, leaves.qLeafs, leaves.VapourExchange);

  light_ = PassLeaves();
  const double fromWall = light_.onSurface * wall.GetAlbedo();
  canopy.Rad_Sw_Dir = (light_.beam + light_.direct) / 2;
  canopy.Rad_SW_Diff =
      (air.Rad_SW_Diff + air.Rad_SW_Reflected_Input + fromWall * light_.passing + light_.diffuse + fromWall) / 2;
  canopy.Rad_SW_Reflected_Input = 0;
  const double fromBehind = GreeningSubstrate ? GreeningSubstrate->Rad_lw_emitted_Subst : wall.Rad_lw_emitted_Wall;
  canopy.Rad_LW_Input = 2 * 0.33 * (air.Rad_LW_Input + LeafEmittedLongwave(leaves.Tleafs) + fromBehind);
}

tMicroclimate tGreening::ModifyMicroclimate(const TBuildingWall& wall) {
  const tMicroclimate& air = GreeningMicroClimate;
  const double albedoBehind = GreeningSubstrate ? GreeningSubstrate->SubstrateAlbedo : wall.GetAlbedo();
  q_sw_reflectedGreening = light_.reflected + light_.onSurface * albedoBehind * light_.passing;

  const double covered = 1 - std::exp(-LeafAngleDistribution * LeafArea);
  tMicroclimate behind = air;
  behind.Rad_Sw_Dir = light_.direct, behind.Rad_SW_Diff = light_.diffuse, behind.Rad_SW_Reflected_Input = 0;
  behind.Rad_LW_Input = (1 - covered) * air.Rad_LW_Input + covered * LeafEmittedLongwave(GreeningPlant.Tleafs);
  behind.WindSpeed = std::max(CalmestAir, ReduceWindSpeed(air.WindSpeed));
  behind.Tair = InCanopyClimate.Tair, behind.qAir = InCanopyClimate.qAir;
  if (!GreeningSubstrate) return behind;
  GreeningSubstrate->SubstrateMicroclimate = behind;
  return GreeningSubstrate->ModifyMicroclimate(behind);
}

void tGreening::CalcGreeningState(double dt, const TBuildingWall& wall) {
  if (GreeningSubstrate) GreeningSubstrate->UpdateSubstrateState(wall);
  GreeningPlant.UpdatePlantPhys(InCanopyClimate, GetWaterAccess());
  GreeningPlant.CalcLeafState(InCanopyClimate);
  if (GreeningSubstrate) GreeningSubstrate->CalcTSubstrate(dt, wall);
}

}  // namespace quorvel
