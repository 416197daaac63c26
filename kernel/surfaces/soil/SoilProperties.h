#pragma once

#include <span>

#include "kernel/model/Constants.h"
#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

inline constexpr double FrozenFlow = ZeroCelsius;  // K; below, the water of the soil doesn't sink

// A column of soil within a step: its place in the fields, and what its water conducts.
struct SoilColumn {
  const ColumnSoils* soils;
  const double* temp;
  double *water, *hydCond;
  double* heatCond;    // W/(m K)
  double* perHeatCap;  // 1 / heat capacity, m³ K/J
  SoilNodes hydDiff;   // m²/s
};

// Brings the water of up to SoilTile::Columns columns within its limits and computes what conducts water and heat.
void CalcSoilProperties(std::span<SoilColumn> columns);

}  // namespace quorvel
