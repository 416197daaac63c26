#include "kernel/surfaces/greening/GreeningPlant.h"

#include <algorithm>
#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/numerics/BalanceSearch.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/surfaces/buildings/Microclimate.h"
#include "kernel/surfaces/plants/Photosynthesis.h"
#include "kernel/surfaces/plants/PlantModel.h"

namespace quorvel {

namespace {

constexpr double HottestLeaf = 318.15;  // K
constexpr double CalmestAir = 0.05;     // m/s
constexpr double DryLeaf = 0;           // wet share of the leaves

}  // namespace

tGreeningPlant::tGreeningPlant(const tGreeningDataRec& greening)
    : Leaf(TraitsOf(PlantDB.Data[greening.SimplePlantIndex])),
      Rad_lw_emitted_Leaf(2 * LeafEmittedLongwave(Tleafs)),
      LeafAngleDistribution(greening.LeafAngleDistribution) {}

void tGreeningPlant::UpdatePlantPhys(const tMicroclimate& canopy, double waterAccess) {
  ra = ResistanceInUnitWind(Leaf.geometry) / std::sqrt(std::max(canopy.WindSpeed, CalmestAir));
  const double light = canopy.Rad_Sw_Dir + canopy.Rad_SW_Diff + canopy.Rad_SW_Reflected_Input;
  const AgsLeaf leaf = CalcAgsLeaf({.co2Type = Leaf.co2Type,
                                    .waterStress = waterAccess,
                                    .airTemp = canopy.Tair,
                                    .leafTemp = Tleafs,
                                    .humidity = canopy.qAir,
                                    .co2 = canopy.CO2 * AirDensity / CO2ConversionFactor(canopy.Tair, canopy.qAir),
                                    .par = ParOfLight * light});
  rs = 1000 / leaf.conductance;
}

void tGreeningPlant::CalcLeafState(const tMicroclimate& canopy) {
  const double light = canopy.Rad_Sw_Dir * LeafAngleDistribution + canopy.Rad_SW_Diff + canopy.Rad_SW_Reflected_Input;
  const double absorbed = (1 - (Leaf.albedo + Leaf.transmittance)) * light;
  const auto latent = [&](double T) { return LeafLatentHeatFlux(CalcQSat(T), canopy.qAir, T, ra, rs, DryLeaf); };
  const auto sensible = [&](double T) { return LeafSensibleHeatFlux(T, canopy.Tair, ra); };
  const double T =
      FindBalanceTemperature(Tleafs, 0.5, CompareEpsilon, [&](double trial) {
        return absorbed + canopy.Rad_LW_Input - 2 * LeafEmittedLongwave(trial) - latent(trial) - sensible(trial);
      }).temperature;
  LEflx = latent(T), Hflx = sensible(T);

  qLeafs = CalcQSat(T);
  const bool isDew = qLeafs < canopy.qAir;
  VapourExchange = isDew ? 1 / ra : 1 / (ra + rs);
  const double vapour = VapourExchange * (qLeafs - canopy.qAir);
  j_evapo = isDew ? vapour : 0, j_Trans = isDew ? 0 : vapour;
  HeatExchange = LeafSensibleHeatFlux(1, 0, ra) / RhoCp;
  Tleafs = std::min(T, HottestLeaf);

  Rad_lw_input_Leaf = canopy.Rad_LW_Input;
  Rad_Sw_input_Sum_Leaf = light;
  Rad_sw_absorbed_Leaf = absorbed;
  Rad_sw_reflected_Leaf = Leaf.albedo * light;
  Rad_lw_emitted_Leaf = 2 * LeafEmittedLongwave(Tleafs);
}

}  // namespace quorvel
