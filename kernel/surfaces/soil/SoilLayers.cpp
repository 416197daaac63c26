#include "kernel/surfaces/soil/SoilLayers.h"

#include <algorithm>
#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/numerics/MoistAir.h"

namespace quorvel {

namespace {

// Share of the plant-available water that an irrigated layer holds at least.
double IrrigatedShare(int layer) { return layer <= 7 ? 0.8 : layer <= 13 ? 0.5 : 0; }

// The water of a pond or a river moves: its profile may add to the molecular diffusivity of heat.
double MixingOfWater(const tProfileDataRec& profile) {
  const double extra = profile.AddValue1;
  return extra > CompareEpsilon && extra < 2 - CompareEpsilon ? extra : 0;
}

// Share of the light that a metre of water takes, 1/m.
double Extinction(const tProfileDataRec& profile) {
  const double value = profile.AddValue2;
  return value > CompareEpsilon && value < 50 - CompareEpsilon ? value : 0.5;
}

}  // namespace

const tSoilDataRec& SoilOfLayer(int i, int j, int layer) { return SoilDB.Data[SoilType(i, j, layer)]; }

tSoilKind SoilKindOfLayer(int i, int j, int layer) {
  return static_cast<tSoilKind>(SoilOfLayer(i, j, layer).versiegelung);
}

ColumnSoils::ColumnSoils(int i, int j) : profile_(ProfileIndex(i, j)) {
  std::copy_n(SoilType.Column(i, j), types_.size(), types_.begin());
  wettest.fill(1);
  hydCond.fill(NoExchange), hydDiff.fill(NoExchange), frozenFlow.fill(NoExchange);
  heatCap[0] = 1;
  for (int k = 1; k <= SoilLayers; ++k) {
    const tSoilDataRec& soil = SoilDB.Data[types_[k]];
    kind[k] = static_cast<tSoilKind>(soil.versiegelung);
    natural[k] = kind[k] == NaturalSoil;
    heatCond[k] = soil.waerme_lf, heatCap[k] = soil.volumenw;
    if (kind[k] == NaturalSoil) {
      const double ns = soil.ns > 0 ? soil.ns : 0.01;
      driest[k] = 1e-4, wettest[k] = ns, perPores[k] = 1 / ns;
      if (const double share = IrrigatedShare(k); share > 0) watered[k] = WaterContent(soil, share);
      exponent[k] = std::min(soil.b, 75.0f);  // more would leave the range of VectorExp in dry soil
      hydCond[k] = soil.hydro_lf;
      hydDiff[k] = -double(soil.b) * soil.hydro_lf * soil.matpot / ns;
      frozenFlow[k] = 1e-6;
      suction[k] = std::log10(std::abs(100.0 * soil.matpot));
      if (soil.waerme_lf == 0) heatCond[k] = -1;
      heatCap[k] = (1 - ns) * soil.volumenw;
    } else if (kind[k] == WaterBody) {
      driest[k] = 1;
      heatCond[k] = LambdaWater + MixingOfWater(ProfileDB.Data[profile_]) * CpWaterVol;
      heatCap[k] = CpWaterVol;
    }
  }
  SetLightTaken();
}

void ColumnSoils::SetLightTaken() {
  const double extinction = Extinction(ProfileDB.Data[profile_]);
  for (int k = 1; k <= SoilLayers && kind[k] == WaterBody; ++k) {
    const double half = SoilLayerThickness[k] / 2, depth = SoilLayerDepth[k];
    const double share = std::exp(-extinction * (depth - half)) - std::exp(-extinction * (depth + half));
    lightTaken[k] = share / SoilLayerThickness[k] / CpWaterVol;
  }
}

bool ColumnSoils::AreThoseOf(int i, int j) const {
  return profile_ == ProfileIndex(i, j) && std::equal(types_.begin(), types_.end(), SoilType.Column(i, j));
}

const ColumnSoils& KnownSoils::Of(int i, int j) {
  if (last_ && last_->AreThoseOf(i, j)) return *last_;
  const auto known =
      std::find_if(known_.begin(), known_.end(), [=](const auto& soils) { return soils.AreThoseOf(i, j); });
  last_ = known == known_.end() ? &known_.emplace_back(i, j) : &*known;
  return *last_;
}

void KnownSoils::Forget() {
  known_.clear();
  last_ = nullptr;
}

}  // namespace quorvel
