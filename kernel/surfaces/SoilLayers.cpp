#include "kernel/surfaces/SoilLayers.h"

#include <algorithm>
#include <cmath>

#include "kernel/atmosphere/MoistAir.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/runcontrol/state/Constants.h"

namespace quorvel {

namespace {

// Share of the plant-available water that an irrigated layer holds at least.
double IrrigatedShare(int layer) { return layer <= 7 ? 0.8 : layer <= 13 ? 0.5 : 0; }

// The water of a pond or a river moves: its profile may add to the molecular diffusivity of heat.
double MixingOfWater(const tProfileDataRec& profile) {
  const double extra = profile.AddValue1;
  return extra > CompareEpsilon && extra < 2 - CompareEpsilon ? extra : 0;
}

}  // namespace

const tSoilDataRec& SoilOfLayer(int i, int j, int layer) { return SoilDB.Data[SoilType(i, j, layer)]; }

tSoilKind SoilKindOfLayer(int i, int j, int layer) {
  return static_cast<tSoilKind>(SoilOfLayer(i, j, layer).versiegelung);
}

double WaterContent(const tSoilDataRec& soil, double share) {
  return share * (double(soil.nfc) - soil.nwilt) + soil.nwilt;
}

double AvailableShare(const tSoilDataRec& soil, double water) {
  if (soil.nfc <= soil.nwilt) return water >= soil.nfc ? 1 : LeastWaterAvail;
  return std::clamp((water - soil.nwilt) / (double(soil.nfc) - soil.nwilt), LeastWaterAvail, 1.0);
}

double HumidityOverSoil(double wetShare, double surfaceTemp, double airHumidity) {
  if (!(wetShare > 1e-4)) return airHumidity;
  return wetShare * CalcQSat(surfaceTemp) + (1 - wetShare) * airHumidity;
}

void ColumnSoils::Take(int i, int j) {
  const std::uint16_t* types = SoilType.Column(i, j);
  if (profile_ == ProfileIndex(i, j) && std::equal(types_.begin(), types_.end(), types)) return;
  profile_ = ProfileIndex(i, j);
  std::copy_n(types, types_.size(), types_.begin());

  for (int k = 1; k <= SoilLayers; ++k) {
    const tSoilDataRec& soil = SoilDB.Data[types[k]];
    kind[k] = static_cast<tSoilKind>(soil.versiegelung);
    natural[k] = kind[k] == NaturalSoil;
    driest[k] = 0, wettest[k] = 1;
    watered[k] = 0;
    exponent[k] = soil.b;
    hydCond[k] = hydDiff[k] = suction[k] = 0;
    heatCond[k] = soil.waerme_lf, heatCap[k] = soil.volumenw;
    if (kind[k] == NaturalSoil) {
      const double ns = soil.ns > 0 ? soil.ns : 0.01;
      driest[k] = 1e-4, wettest[k] = ns;
      if (const double share = IrrigatedShare(k); share > 0) watered[k] = WaterContent(soil, share);
      hydCond[k] = soil.hydro_lf;
      hydDiff[k] = -double(soil.b) * soil.hydro_lf * soil.matpot / ns;
      suction[k] = std::log10(std::abs(100.0 * soil.matpot));
      heatCap[k] = (1 - ns) * soil.volumenw;
    } else if (kind[k] == WaterBody) {
      driest[k] = 1;
      heatCond[k] = LambdaWater + MixingOfWater(ProfileDB.Data[profile_]) * CpWaterVol;
      heatCap[k] = CpWaterVol;
    }
  }
}

}  // namespace quorvel
