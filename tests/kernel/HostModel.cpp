#include "tests/kernel/HostModel.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"

namespace quorvel {

namespace {

void SetNeutralAir(tInflowProfile& profile, int level, float height) {
  constexpr float FrictionVelocity = 0.2f, Roughness = 0.1f, Karman = float(KappaVK), LongestMixing = 15;
  const float above = std::max(height, 0.f) + Roughness, mixing = std::min(Karman * above, LongestMixing);
  profile.setHeightValue(level, height);
  profile.setTValue(level, 295), profile.setQspecValue(level, 8);
  profile.setWindUValue(level, FrictionVelocity / Karman * std::log(above / Roughness));
  profile.setTKEValue(level, FrictionVelocity * FrictionVelocity / 0.3f);
  profile.setEpsValue(level, std::pow(FrictionVelocity, 3.f) / mixing);
  profile.setKmValue(level, FrictionVelocity * mixing), profile.setKHValue(level, FrictionVelocity * mixing);
  profile.setKmLimitValue(level, 200), profile.setMixLengthValue(level, mixing);
}

}  // namespace

tNSTGuest HostData(tDataOrigin origin, int columns, int rows, const std::vector<float>& heights,
                   const std::vector<int>& minutes, const HostChange& change) {
  tNSTGuest data;
  data.fDataOrigin = origin, data.fGridsII = columns, data.fGridsJJ = rows;
  for (int t = 0; t < std::ssize(minutes); ++t) {
    tNestTimeStep& step = data.fNestTimeStepList.emplace_back();
    step.fDateTime = AddSeconds(ModelDateTime, 60 * minutes[t]);
    for (const tInflowBorder border : AllBorders)
      for (int n = 0; n < (RunsAlongI(border) ? columns : rows); ++n) {
        tInflowProfile& profile = step.Profiles(border).emplace_back(tInflowProfile::RowCount, int(heights.size()));
        (RunsAlongI(border) ? profile.fGridPositionI : profile.fGridPositionJ) = n;
        for (int level = 0; level < std::ssize(heights); ++level) {
          SetNeutralAir(profile, level, heights[level]);
          if (change) change({t, border, n, level, heights[level]}, profile);
        }
      }
  }
  return data;
}

bool NestIn(const tNSTGuest& data, const std::vector<int>& species) {
  BaseSpacingZ = DZ[1], UseSplitting = UseTelescoping = false;
  GetNSTGuest() = data;
  NestRadiation = data.fDataOrigin == fQuorvel, NestClouds = !NestRadiation;
  NestPollutants = !species.empty(), NestedSpecies = {};
  for (const int s : species) NestedSpecies[s] = true;
  return NestingActive = SetupNestingBoundary();
}

}  // namespace quorvel
