#pragma once

#include <array>

#include "common/database/GreeningRecord.h"
#include "common/database/WallRecords.h"

namespace quorvel {

class TBuildingWall;

// A house for worlds in tests: four columns of three levels in the middle of a small area, with building number 7.

tMaterialDataRec Brick();
tMaterialDataRec Insulation();
tMaterialDataRec Concrete();
tMaterialDataRec Glass();
struct Layer {
  tMaterialDataRec material;
  float thickness;  // m
};
// All walls and roofs have these layers, the outer one first.
void BuildHouse(const std::array<Layer, 3>& layers, double cellSize = 2);

// Leaves in front of a wall, on moist substrate if `layer` gives it a thickness (m).
tGreeningDataRec Greening(float leafArea, float layer = 0, float airGap = 0);
// Greens the facade of the first column to the west and the roof of that column. The others stay bare.
void GreenHouse(const tGreeningDataRec& greening);

// On the third level: the west facade of the greened column and of its neighbour; their roofs.
TBuildingWall& WestWall(bool greened = false);
TBuildingWall& Roof(bool greened = false);

struct HouseWeather {
  double T = 293, q = 8;               // of the air, K and g/kg
  double wind = 1;                     // m/s
  double sun = 0;                      // along the beam, W/m²; from the west, 45 degrees high
  double diffuse = 0, longwave = 400;  // W/m²
};
void SetWeather(const HouseWeather& weather);

// Steps of dt seconds, with the exchange of the air before each.
void StepHouse(int steps, double dt);

}  // namespace quorvel
