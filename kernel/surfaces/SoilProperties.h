#pragma once

#include <span>

#include "kernel/surfaces/SoilLayers.h"

namespace quorvel {

inline constexpr double FrozenFlow = 273.15;  // K; below, the water of the soil doesn't sink

// A column of soil within a step: its place in the fields, and what its water conducts.
struct SoilColumn {
  const ColumnSoils* soils;
  const double* temp;
  double *water, *hydCond;
  double* heatDiff;        // the new thermal diffusivities, m²/s
  SoilNodes hydDiff;       // m²/s
  double topConductivity;  // heat conductivity of layer 1, W/(m K)
};

// Brings the water of up to SoilTile::Columns columns within its limits and computes what conducts water and heat.
void CalcSoilProperties(std::span<SoilColumn> columns);

}  // namespace quorvel
