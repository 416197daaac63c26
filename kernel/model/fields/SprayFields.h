#pragma once

#include "common/system/Field.h"

namespace quorvel {

// Droplets of spray sources: carried by the wind, falling, evaporating. All are as large as the particles of species 1.
// The fields are sized only when the area has such a source (SprayActive): ask the switch first.
extern bool SprayActive;                 // by the placement of the sources
extern Field3<double> SprayConc;         // g/m³
extern Field3<double> SpraySource;       // g/(m³ s). By UpdateSourceEmissions
extern Field3<double> SprayEvaporation;  // g/(m³ s), never positive
extern Field3<double> SprayCooling;      // K/s, never positive
extern double MaxDeltaSpray;             // largest change of the last sub-step

// Sizes the fields when the run has a spray source, else frees them.
void AllocateWaterSprayArrays();

void ResetWaterSprayFields();

}  // namespace quorvel
