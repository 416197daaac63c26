#pragma once

#include <vector>

namespace quorvel {

// The surface temperature and humidity of the ground close its energy balance. They are level 0 of PotTemp and
// SpecHumField.

void CalcSurfaceAlbedo();

// A column whose search for its temperature went wrong. With an impossible one it keeps its old surface.
struct FailedSearch {
  int i, j;
  bool impossible, givenUp;
};
std::vector<FailedSearch> CalcSurfaceTemperatures();  // those that failed, in the order of the grid
void ResetSurface(int i, int j);                      // to the temperature of the column beside the area

// Mean surface temperature of the open ground, K.
double GetMeanSurfaceTemperature();

}  // namespace quorvel
