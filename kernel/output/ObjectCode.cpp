#include "kernel/output/ObjectCode.h"

#include <algorithm>

#include "kernel/model/RunInfo.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/objects/AirFilters.h"

namespace quorvel {

namespace {

bool HoldsSpray(int i, int j, int k) { return SprayActive && SpraySource(i, j, k) != 0; }

}  // namespace

int VegetationFileObjectCode(int i, int j, int k) {
  if (const double leaves = LADField(i, j, k); leaves > 0) return 11 + static_cast<int>(std::min(leaves * 2, 4.0));
  if (AirCell(i, j, k) == 1) return 0;
  return CellKind(i, j, k) == 2 ? 1 : 2;
}

int PollutantFileObjectCode(int i, int j, int k) {
  return SourceCell.IsSized() && SourceCell(i, j, k) >= 0 ? 4 : VegetationFileObjectCode(i, j, k);
}

int RadiationFileObjectCode(int i, int j, int k) { return HoldsSpray(i, j, k) ? 3 : PollutantFileObjectCode(i, j, k); }

int AtmosphereFileObjectCode(int i, int j, int k) {
  const tQuorObject* object = ObjectsActive ? ObjectGrid(i, j, k) : nullptr;
  if (!object) return RadiationFileObjectCode(i, j, k);
  return dynamic_cast<const tVLRObject*>(object) ? 101 : 102;
}

int FacadeFileObjectCode(int i, int j, int k) { return HoldsSpray(i, j, k) ? 3 : RuzazeduFileObjectCode(i, j, k); }

int RuzazeduFileObjectCode(int i, int j, int k) {
  if (EmissionRate[1].IsSized() && EmissionRate[1](i, j, k) != 0) return 4;
  return VegetationFileObjectCode(i, j, k);
}

}  // namespace quorvel
