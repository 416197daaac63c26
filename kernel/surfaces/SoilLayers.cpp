#include "kernel/surfaces/SoilLayers.h"

#include <algorithm>
#include <cmath>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/runcontrol/state/Constants.h"

namespace quorvel {

SoilConstants::SoilConstants(const tSoilDataRec& soil)
    : kind(static_cast<tSoilKind>(soil.versiegelung)),
      ns(soil.ns > 0 ? soil.ns : 0.01),
      b(soil.b),
      hydCond(soil.hydro_lf),
      hydDiff(-double(soil.b) * soil.hydro_lf * soil.matpot),
      pF(std::log10(std::abs(100.0 * soil.matpot))),
      heatCond(soil.waerme_lf),
      heatCap((1 - ns) * soil.volumenw) {
  if (kind == SealedSoil) heatCap = soil.volumenw;
  if (kind == WaterBody) heatCond = LambdaWater, heatCap = CpWaterVol;
}

void ColumnSoils::Take(int i, int j, const std::vector<SoilConstants>& soils) {
  const std::uint16_t* types = SoilType.Column(i, j);
  if (profile_ == ProfileIndex(i, j) && std::equal(types_.begin(), types_.end(), types)) return;
  std::copy_n(types, types_.size(), types_.begin());
  profile_ = ProfileIndex(i, j);

  // Water moves: its profile may add to the molecular diffusivity.
  const double extra = ProfileDB.Data[profile_].AddValue1;
  const double mixing = extra > CompareEpsilon && extra < 2 - CompareEpsilon ? extra * CpWaterVol : 0;
  for (int k = 1; k <= SoilLayers; ++k) {
    const SoilConstants& soil = soils[types[k]];
    kind[k] = soil.kind;
    natural[k] = soil.kind == NaturalSoil;
    ns[k] = soil.ns, b[k] = soil.b, hydCond[k] = soil.hydCond, hydDiff[k] = soil.hydDiff, pF[k] = soil.pF;
    heatCond[k] = soil.heatCond + (soil.kind == WaterBody ? mixing : 0);
    heatCap[k] = soil.heatCap;
  }
}

}  // namespace quorvel
