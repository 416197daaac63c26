#include "kernel/output/ObjectCode.h"

#include <algorithm>

#include "kernel/pollutants/PollutantFields.h"
#include "kernel/pollutants/WaterSpray.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/surfaces/PlantFields.h"

namespace quorvel {

int FacadeFileObjectCode(int i, int j, int k) {
  if (SprayActive && SpraySource(i, j, k) != 0) return 3;
  if (EmissionRate[1].IsSized() && EmissionRate[1](i, j, k) != 0) return 4;
  if (const double leaves = LADField(i, j, k); leaves > 0) return 11 + std::min(int(leaves * 2), 4);
  if (AirCell(i, j, k) == 1) return 0;
  return CellKind(i, j, k) == 2 ? 1 : 2;
}

}  // namespace quorvel
