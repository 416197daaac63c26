#pragma once

#include "kernel/surfaces/buildings/LayerConduction.h"
#include "kernel/surfaces/buildings/Microclimate.h"

namespace quorvel {

class TBuildingWall;
struct tGreeningDataRec;

// The soil in which a greening grows: three layers between its leaves and the wall, with or without an air gap behind.
// `wall` is the element behind. Its water stays what the watering makes it.
class tGreeningSubstrate {
 public:
  explicit tGreeningSubstrate(const tGreeningDataRec& greening);

  void UpdateSubstrateState(const TBuildingWall& wall);              // its exchange with the air
  void CalcTSubstrate(double dt, const TBuildingWall& wall);         // one surface step
  tMicroclimate ModifyMicroclimate(const tMicroclimate& air) const;  // what the wall behind gets

  double getWaterAvailibility() const { return waterAvailability_; }  // plant-available share of the water, 0.1 to 1
  bool TouchesWall() const { return touchesWall_; }                   // no air gap between them
  double InnerConductance() const { return conduction_.InnerConductance(); }  // to its inner surface, W/(m² K)

  tMicroclimate SubstrateMicroclimate;  // in front of it, behind the leaves. Written by the greening
  tLayerNodes T_SubstrateNodes;         // K

  double SubstrateAlbedo, SubstrateEmis;
  double HC = 0;                   // heat transfer coefficient of the outer surface, W/(m² K)
  double Kh = 0;                   // and its exchange coefficient, m²/s
  double LEflx = 0, Hflx = 0;      // latent and sensible heat from there, W/m²
  double q0_SubstrateSurface = 0;  // humidity of the air there, g/kg
  double j_evapo = 0;              // evaporation, (g/kg) m/s
  double Rad_lw_input_Subst = 0;   // radiation there, W/m²
  double Rad_Sw_input_Sum_Subst = 0;
  double Rad_sw_absorbed_Subst = 0;
  double Rad_sw_reflected_Subst = 0;
  double Rad_lw_emitted_Subst;

 private:
  tLayerConduction conduction_;
  bool touchesWall_;
  double outerWetness_, innerWetness_;  // of the surfaces, from dry (0) to wet (1)
  double waterAvailability_;
};

}  // namespace quorvel
