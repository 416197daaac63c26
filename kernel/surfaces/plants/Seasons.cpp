#include "kernel/surfaces/plants/Seasons.h"

#include <vector>

#include "common/workspace/Location.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

// Share of its leaves that every plant of the list carries on a date.
std::vector<float> SeasonFactors(DateTime t) {
  std::vector<float> factors(PlantList.size(), 1);
  if (!TreeCalendar) return factors;
  const bool southern = ModelLocation.latitude < 0;
  for (std::size_t n = 0; n < factors.size(); ++n) {
    const tPlantListItem& plant = PlantList[n];
    if (plant.PlantGeometry == SimplePlant) factors[n] = PlantDB.GetSeasonFactor(plant.DBIndex, t, southern);
    if (plant.PlantGeometry == Plant3D) factors[n] = Plant3DDB.GetSeasonFactor(plant.DBIndex, t, southern);
  }
  return factors;
}

}  // namespace

void ApplySeasonalLAD(DateTime t) {
  const std::vector<float> factors = SeasonFactors(t);
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        if (LADBase(i, j, k) > 0) LADField(i, j, k) = Rounded(LADBase(i, j, k) * factors[PlantOwner(i, j, k)]);
  });
  LeafRevision.Raise();
}

}  // namespace quorvel
