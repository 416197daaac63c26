#include "kernel/surfaces/soil/SoilProperties.h"

#include <algorithm>
#include <array>

#include "kernel/model/Constants.h"
#include "kernel/numerics/VectorMath.h"
#include "kernel/surfaces/soil/SoilTile.h"

namespace quorvel {

namespace {

// After Clapp and Hornberger, all properties follow from the share of the pores that is filled with water.
struct Pores {
  SoilNodes filled, logPower;  // the share; the logarithm of its power b
};

// The loops work on several layers at once. For that, the compiler wants no branches and no pointers in structures.

void CalcPores(const SoilColumn& column, Pores& pores) {
  const ColumnSoils& soils = *column.soils;
  double* water = column.water;
#pragma omp simd
  for (int k = 0; k <= SoilLayers; ++k) {
    water[k] = std::min(std::max(water[k], soils.driest[k]), soils.wettest[k]);
    pores.filled[k] = water[k] * soils.perPores[k] + (1 - soils.natural[k]);
    pores.logPower[k] = soils.exponent[k] * VectorLog(pores.filled[k]);
  }
}

void CalcHydraulics(const Pores& pores, SoilColumn& column) {
  const ColumnSoils& soils = *column.soils;
  const double* temp = column.temp;
  double* hydCond = column.hydCond;
#pragma omp simd
  for (int k = 0; k <= SoilLayers; ++k) {
    const double filled = pores.filled[k], power = VectorExp(pores.logPower[k]), factor = filled * filled * power;
    const double cond = soils.hydCond[k] * factor * filled * power, diff = soils.hydDiff[k] * factor;
    hydCond[k] = temp[k] >= FrozenFlow ? cond : soils.frozenFlow[k];
    column.hydDiff[k] = temp[k] >= FrozenFlow ? diff : soils.frozenFlow[k];
  }
}

void CalcThermal(const Pores& pores, SoilColumn& column) {
  constexpr double log10OfE = 0.4342944819032518;
  const ColumnSoils& soils = *column.soils;
  const double *temp = column.temp, *water = column.water;
  double *heatCond = column.heatCond, *perHeatCap = column.perHeatCap;
  SoilNodes pF, moist;
#pragma omp simd
  for (int k = 0; k <= SoilLayers; ++k) {
    pF[k] = soils.suction[k] - pores.logPower[k] * log10OfE;
    moist[k] = 419 * VectorExp(-(pF[k] + 2.7));
  }
#pragma omp simd
  for (int k = 0; k <= SoilLayers; ++k) {
    const double ofWater = pF[k] <= 5.1 ? moist[k] : 0.172;
    heatCond[k] = soils.heatCond[k] < 0 ? ofWater : soils.heatCond[k];
    const double held = water[k] > 0.001 ? water[k] : 0.001, perVolume = temp[k] < Frozen ? CpIceVol : CpWaterVol;
    perHeatCap[k] = 1 / (soils.heatCap[k] + soils.natural[k] * held * perVolume);
  }
  heatCond[0] = heatCond[1], perHeatCap[0] = perHeatCap[1];
}

}  // namespace

// Each formula for all columns before the next one: what depends on one another lies so far apart that the processor
// doesn't wait for it.
void CalcSoilProperties(std::span<SoilColumn> columns) {
  std::array<Pores, SoilTile::Columns> pores;
  for (std::size_t n = 0; n < columns.size(); ++n) CalcPores(columns[n], pores[n]);
  for (std::size_t n = 0; n < columns.size(); ++n) CalcHydraulics(pores[n], columns[n]);
  for (std::size_t n = 0; n < columns.size(); ++n) CalcThermal(pores[n], columns[n]);
}

}  // namespace quorvel
