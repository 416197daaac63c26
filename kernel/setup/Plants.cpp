#include "kernel/setup/Plants.h"

#include <string>
#include <vector>

#include "common/workspace/Location.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/radiation/SunPosition.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Log.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/Rounded.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/GridLogic.h"
#include "kernel/surfaces/PlantFields.h"

namespace quorvel {

namespace {

// The plant whose leaves fill a cell; null when there is none.
const tPlantListItem* PlantAtCell(int i, int j, int k) {
  if (!IsPlantCell(i, j, k)) return nullptr;
  const int owner = PlantOwner(i, j, k);
  return owner >= 0 && owner < static_cast<int>(PlantList.size()) ? &PlantList[owner] : nullptr;
}

bool HasGeometry(const tPlantListItem* plant, int geometry) { return plant && plant->PlantGeometry == geometry; }

// Share of its leaves that every plant of the list carries on a date.
std::vector<float> SeasonFactors(DateTime t) {
  std::vector<float> factors(PlantList.size(), 1);
  if (!TreeCalendar) return factors;
  const bool southern = ModelLocation.latitude < 0;
  for (std::size_t n = 0; n < factors.size(); ++n) {
    const tPlantListItem& plant = PlantList[n];
    if (plant.PlantGeometry == 1) factors[n] = PlantDB.GetSeasonFactor(plant.DBIndex, t, southern);
    if (plant.PlantGeometry == 3) factors[n] = Plant3DDB.GetSeasonFactor(plant.DBIndex, t, southern);
  }
  return factors;
}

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
        PostLogLine(
            "$$  >>Undefined simple plant (ID=" + id + ") on (" + std::to_string(i) + "," + std::to_string(j) + ")",
            fStError);
    }
}

void ApplySeasonalLAD(DateTime t) {
  const std::vector<float> factors = SeasonFactors(t);
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        if (LADBase(i, j, k) > 0) LADField(i, j, k) = Rounded(LADBase(i, j, k) * factors[PlantOwner(i, j, k)]);
  });
}

void FindVegetationTop() {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) VegetationTop(i, j) = HighestLeavesOrRoof(i, j);
}

int GetPlantDBIndexAtCell(int i, int j, int k) {
  const tPlantListItem* plant = PlantAtCell(i, j, k);
  return plant ? plant->DBIndex : -1;
}

bool IsSimplePlantCell(int i, int j, int k) { return HasGeometry(PlantAtCell(i, j, k), 1); }
bool Is3DPlantCell(int i, int j, int k) { return HasGeometry(PlantAtCell(i, j, k), 3); }

}  // namespace quorvel
