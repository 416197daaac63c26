#include "kernel/boundary/nesting/data/NestTimeStep.h"

#include <cmath>

#include "common/system/Hypot.h"
#include "kernel/boundary/forcing/ForcingStep.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Mean.h"

namespace quorvel {

namespace {

constexpr std::array BorderLists{&tNestTimeStep::fInflowFront, &tNestTimeStep::fInflowRear, &tNestTimeStep::fInflowLeft,
                                 &tNestTimeStep::fInflowRight};

// The last level up to 10 m. The ground has no wind: without another level down there the lowest one above will do.
int LevelNear10m(const tInflowProfile& profile) {
  int found = -1;
  for (int level = 0; level < profile.getHeightLevelCount(); ++level) {
    const float height = profile.getHeight(level);
    if (height > 0 && (height <= 10 || found < 0)) found = level;
  }
  return found < 0 ? profile.getHeightLevelCount() - 1 : found;
}

}  // namespace

tNestTimeStep::Border& tNestTimeStep::Profiles(tInflowBorder border) { return this->*BorderLists[border]; }
const tNestTimeStep::Border& tNestTimeStep::Profiles(tInflowBorder border) const { return this->*BorderLists[border]; }

tInflowBorder tNestTimeStep::getInflowBorder(float windDirection, float modelrotation) {
  float inGrid = std::fmod(windDirection - modelrotation, 360.f);
  if (inGrid < 0) inGrid += 360;
  if (inGrid >= 315 || inGrid < 45) return fRear;
  return inGrid < 135 ? fRight : inGrid < 225 ? fFront : fLeft;
}

float tNestTimeStep::getMeanProfileValue(tInflowBorder inflowBorder, tNestingProfileType profileType,
                                         int heightLevel) const {
  if (inflowBorder > fRight) return -1;
  const Border& profiles = Profiles(inflowBorder);
  if (profiles.empty()) return Missing;
  const tNestedQuantity* quantity = FindNestedQuantity(profileType);
  if (!quantity || quantity->kind == tNestedQuantity::Pollutant) return 0;
  float sum = 0;
  for (const tInflowProfile& profile : profiles) sum += profile.fProfileData(quantity->row, heightLevel);
  return sum / float(profiles.size());
}

float tNestTimeStep::MeanOfAllBorders(int row, int level) const {
  Mean mean;
  for (const tInflowBorder border : AllBorders)
    for (const tInflowProfile& profile : Profiles(border))
      if (const float value = profile.ValueOrMissing(row, level); !IsMissing(value)) mean.Add(value);
  return float(mean.ValueOr(Missing));
}

float tNestTimeStep::getWind10m(tInflowBorder) const {
  const int level = LevelNear10m(fInflowFront.front());
  const double u = getMeanProfileValue(fFront, fWindU, level), v = getMeanProfileValue(fFront, fWindV, level);
  return float(Hypot2D(u, v));
}

}  // namespace quorvel
