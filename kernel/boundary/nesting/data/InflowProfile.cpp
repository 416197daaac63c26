#include "kernel/boundary/nesting/data/InflowProfile.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "common/text/Numbers.h"
#include "kernel/boundary/forcing/ForcingStep.h"
#include "kernel/model/Constants.h"
#include "kernel/model/fields/PollutantFields.h"

namespace quorvel {

namespace {

constexpr int FarthestHostCell = 100;

}  // namespace

float tInflowProfile::ValueOrMissing(int row, int level) const {
  return row < fProfileData.SizeI() && level < fProfileData.SizeJ() ? fProfileData(row, level) : Missing;
}

float tInflowProfile::getPollutantValue(int level, int species) const {
  return species >= 1 && species <= MaxPollutants ? fProfileData(RowOfSpecies(species), level) : 0;
}

bool tInflowProfile::fillInterpolList(int kLevel, float hostdx, float hostdy, const t3DArraySingle& obj_Ar,
                                      const t3DArraySingle& height_Ar) {
  const int k = std::max(kLevel - 1, 0);
  const auto addIfUsable = [&](int i, int j) {
    if (i < 0 || j < 0 || i >= obj_Ar.SizeI() || j >= obj_Ar.SizeJ()) return false;
    if (obj_Ar(i, j, k) == 1 || (kLevel != 0 && IsMissing(height_Ar(i, j, k)))) return false;
    const double dx = fHostPositionX - (i + 0.5) * hostdx, dy = fHostPositionY - (j + 0.5) * hostdy;
    fInterpolList.push_back({i, j, kLevel, float(1 / std::sqrt(dx * dx + dy * dy + 1e-8))});
    return true;
  };

  const int i = int(std::floor(fHostPositionX / hostdx)), j = int(std::floor(fHostPositionY / hostdy));
  addIfUsable(i, j);
  for (const auto& [di, dj] : {std::pair{1, 0}, {0, 1}, {-1, 0}, {0, -1}})
    for (int steps = 1; steps <= FarthestHostCell; ++steps)
      if (addIfUsable(i + steps * di, j + steps * dj)) break;
  return !fInterpolList.empty();
}

bool tInflowProfile::calcWeights(int kLevel) {
  float inverseDistances = 0, weights = 0;
  for (const tInterpolCell& cell : fInterpolList)
    if (cell.K_Host == kLevel) inverseDistances += cell.inv_Dist;
  for (tInterpolCell& cell : fInterpolList) {
    if (cell.K_Host != kLevel) continue;
    cell.weight = cell.inv_Dist / inverseDistances;
    weights += cell.weight;
  }
  return RoundToWhole(weights) == 1;
}

const tNestedQuantity* FindNestedQuantity(tNestingProfileType type) {
  const auto* found = std::ranges::find(NestedQuantities, type, &tNestedQuantity::type);
  return found == std::end(NestedQuantities) ? nullptr : found;
}

float GetProfileValueAtHeight(const tInflowProfile& profile, tNestingProfileType type, float height) {
  const tNestedQuantity* quantity = FindNestedQuantity(type);
  if (!quantity) return -1;
  const bool isPollutant = quantity->kind == tNestedQuantity::Pollutant;

  int lower = -1, upper = -1;
  bool reached = false;
  for (int level = 0; level < profile.getHeightLevelCount() && !reached; ++level) {
    if (IsMissing(profile.getHeight(level)) || IsMissing(profile.ValueOrMissing(quantity->row, level))) continue;
    lower = std::exchange(upper, level);
    reached = profile.getHeight(level) > height - CompareEpsilon;
  }
  if (upper < 0) return isPollutant ? 0 : Missing;

  const double upperValue = profile.fProfileData(quantity->row, upper);
  if (lower < 0 || (isPollutant && !reached)) return float(upperValue);
  const double lowerHeight = profile.getHeight(lower), distance = profile.getHeight(upper) - lowerHeight;
  if (distance < CompareEpsilon) return float(upperValue);  // two levels of one height have no slope
  const double share = (height - lowerHeight) / (distance + MinValue);
  return float(profile.fProfileData(quantity->row, lower) * (1 - share) + upperValue * share);
}

}  // namespace quorvel
