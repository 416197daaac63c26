// PENDING: plant statistics and water access
#include "kernel/surfaces/PlantWaterAccess.h"

namespace quorvel {

void CalcPlantLeafStatistics() {}
void CalcPlantWaterAccess() {}

}  // namespace quorvel
