#pragma once

#include "kernel/surfaces/plants/LeafTraits.h"

namespace quorvel {

struct tGreeningDataRec;
struct tMicroclimate;

// The leaves of a greening: one layer with one temperature. No water stays on them but dew.
class tGreeningPlant {
 public:
  explicit tGreeningPlant(const tGreeningDataRec& greening);

  // The resistances of the leaves in the climate among them. waterAccess: share of the wanted water that they get
  void UpdatePlantPhys(const tMicroclimate& canopy, double waterAccess);
  // Their temperature closes their energy balance.
  void CalcLeafState(const tMicroclimate& canopy);

  double Tleafs = 293;                          // K
  double ra = 0, rs = 0;                        // resistance of the air around the leaves and of their stomata, s/m
  double qLeafs = 0;                            // humidity at their surface, g/kg
  double HeatExchange = 0, VapourExchange = 0;  // with the air, per leaf area, m/s
  double LEflx = 0, Hflx = 0;                   // latent and sensible heat, W/m²
  double j_evapo = 0;                           // dew, per leaf area; negative, (g/kg) m/s
  double j_Trans = 0;                           // transpiration per leaf area, (g/kg) m/s

  LeafTraits Leaf;
  double Rad_lw_input_Leaf = 0;  // W/m²
  double Rad_Sw_input_Sum_Leaf = 0;
  double Rad_sw_absorbed_Leaf = 0;
  double Rad_sw_reflected_Leaf = 0;
  double Rad_lw_emitted_Leaf;  // of both sides

 private:
  double LeafAngleDistribution;  // projected leaf area per leaf area
};

}  // namespace quorvel
