#include "kernel/numerics/SoilMoisture.h"

#include <algorithm>

#include "common/database/SoilRecords.h"
#include "kernel/numerics/MoistAir.h"

namespace quorvel {

double WaterContent(const tSoilDataRec& soil, double share) {
  return share * (double(soil.nfc) - soil.nwilt) + soil.nwilt;
}

double StartWaterContent(const tSoilDataRec& soil, double percent) {
  return WaterContent(soil, std::min(percent, 99.0) / 100);
}

double AvailableShare(const tSoilDataRec& soil, double water) {
  if (soil.nfc <= soil.nwilt) return water >= soil.nfc ? 1 : LeastWaterAvail;
  return std::clamp((water - soil.nwilt) / (double(soil.nfc) - soil.nwilt), LeastWaterAvail, 1.0);
}

double HumidityOverSoil(double wetShare, double surfaceTemp, double airHumidity) {
  if (!(wetShare > 1e-4)) return airHumidity;
  return wetShare * CalcQSat(surfaceTemp) + (1 - wetShare) * airHumidity;
}

double HumidityOverGround(tSoilKind kind, bool irrigated, double T, double water, double fieldCapacity,
                          double airHumidity) {
  if (kind == NaturalSoil)
    return T < Frozen ? airHumidity : HumidityOverSoil(std::min(water / fieldCapacity, 1.0), T, airHumidity);
  if (kind == SealedSoil) return irrigated ? 0.8 * CalcQSat(T) : airHumidity;
  return CalcQSat(T);
}

}  // namespace quorvel
