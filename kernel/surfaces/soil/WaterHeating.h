#pragma once

#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

// Adds what the water layers of a column take from the light that enters the water, K/s.
void AddWaterHeating(int i, int j, const ColumnSoils& soils, SoilNodes& source);

}  // namespace quorvel
