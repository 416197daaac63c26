// PENDING: the water-spray model
#include "kernel/pollutants/WaterSpray.h"

namespace quorvel {

bool SprayActive = false;
Field3<double> SprayConc, SpraySource, SprayEvaporation, SprayCooling;
double MaxDeltaSpray = 0;

void AllocateWaterSprayArrays() {}
void ResetWaterSprayFields() {}
void InitWaterSprayModel() {}
void CalcWaterSpray(double) {}

}  // namespace quorvel
