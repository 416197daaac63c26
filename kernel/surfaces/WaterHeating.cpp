#include "kernel/surfaces/WaterHeating.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/radiation/RadiationFields.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"

namespace quorvel {

namespace {

// Light that enters the water; the rest is absorbed by its surface.
double EnteringLight(int i, int j) {
  const int ground = TerrainLevel(i, j), air = ground + 1;
  const double sinHeight = std::sin(SunPosition.height * std::numbers::pi / 180);
  return 0.55 * (sinHeight * DirectSW(i, j, ground + 2) * (1 - SurfAlbedo(i, j)) + DiffuseSWAtCell(i, j, air) +
                 0.9 * RadiationFields[5](i, j, air));
}

// Share of the light that a metre of water takes, 1/m.
double Extinction(const tProfileDataRec& profile) {
  const double value = profile.AddValue2;
  return value > CompareEpsilon && value < 50 - CompareEpsilon ? value : 0.5;
}

}  // namespace

void AddWaterHeating(int i, int j, const ColumnSoils& soils, SoilNodes& source) {
  const double light = EnteringLight(i, j), extinction = Extinction(ProfileDB.Data[ProfileIndex(i, j)]);
  const auto lightAt = [=](double depth) { return light * std::exp(-extinction * depth); };
  for (int k = 1; k <= SoilLayers && soils.kind[k] == WaterBody; ++k) {
    const double half = SoilLayerThickness[k] / 2, depth = SoilLayerDepth[k];
    source[k] += (lightAt(depth - half) - lightAt(depth + half)) / SoilLayerThickness[k] / CpWaterVol;
  }
}

}  // namespace quorvel
