#include "kernel/setup/Plants.h"

#include <string>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"

namespace quorvel {

namespace {

int HighestLeavesOrRoof(int i, int j) {
  for (int k = NZ; k >= 1; --k) {
    if (IsPlantCell(i, j, k)) return k;
    if (IsBuildingCell(i, j, k)) return -1;
  }
  return 0;
}

}  // namespace

void LinkSimplePlants() {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      const std::string& id = SimplePlantID(i, j);
      SimplePlantIndex(i, j) = PlantDB.GetDBIndexbyID(id);
      if (!id.empty() && SimplePlantIndex(i, j) == Missing)
        PostLogLine("$$  >>Undefined simple plant (ID=" + id + ") on (" + ColumnText(i, j) + ")", fStError);
    }
}

void FindVegetationTop() {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) VegetationTop(i, j) = HighestLeavesOrRoof(i, j);
}

}  // namespace quorvel
