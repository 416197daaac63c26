#include "kernel/surfaces/soil/WaterHeating.h"

#include <cmath>
#include <numbers>

#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"

namespace quorvel {

namespace {

// Light that enters the water; the rest is absorbed by its surface.
double EnteringLight(int i, int j) {
  const int ground = TerrainLevel(i, j), air = ground + 1;
  const double sinHeight = std::sin(SunPosition.height * std::numbers::pi / 180);
  return 0.55 * (sinHeight * DirectSW(i, j, ground + 2) * (1 - SurfAlbedo(i, j)) + DiffuseSWAtCell(i, j, air) +
                 0.9 * RadiationFields[ViewUp](i, j, air));
}

}  // namespace

void AddWaterHeating(int i, int j, const ColumnSoils& soils, SoilNodes& source) {
  const double light = EnteringLight(i, j);
  for (int k = 1; k <= SoilLayers; ++k) source[k] += light * soils.lightTaken[k];
}

}  // namespace quorvel
