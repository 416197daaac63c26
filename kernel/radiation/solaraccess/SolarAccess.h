#pragma once

#include <array>
#include <vector>

#include "common/system/Field.h"
#include "kernel/radiation/solaraccess/SolarAccessPeriod.h"

namespace quorvel {

// Where the sun reaches in the steps of a period.

struct tGroundSun {
  Field2<int> ground, pedestrian;  // steps with sun, by column
  int daylight = 0;                // steps with the sun above the horizon
};
tGroundSun CalcGroundShading(const tSunPeriod& period);
int GroundLevel(int i, int j);  // the levels that the two stand for
int PedestrianLevel(int i, int j);

struct tFacadeSun {
  std::array<Field3<int>, 3> sunny;  // steps with sun, by direction and cell of the faces with a wall
  int daylight = 0;
};
tFacadeSun CalcFacadeShading(const tSunPeriod& period, int border);  // leaves out that many columns on each side

// The direct sun of a year by day and step: percent of the beam on the surface, or one of the marks.
using tSunSeries = std::vector<float>;
inline constexpr float PointShaded = -997, SunDown = -994;
std::vector<tSunSeries> CalcSolarPointAnalysis();  // by receptor

}  // namespace quorvel
