#include "kernel/surfaces/SoilColumn.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "kernel/atmosphere/AirFields.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/surfaces/GridLogic.h"
#include "kernel/surfaces/VectorMath.h"
#include "kernel/surfaces/WaterHeating.h"

namespace quorvel {

namespace {

constexpr double FrozenFlow = 273.15;  // K; below, the water of the soil doesn't sink

double Limited(double value, double low, double high) { return value < low ? low : value > high ? high : value; }

// Takes a solution over and keeps track of the largest change; one that is not finite counts as infinite.
void TakeOverLayer(double solution, double& value, double& largest) {
  const double change = std::abs(solution - value);
  if (!(change <= largest)) largest = std::isfinite(change) ? change : std::numeric_limits<double>::infinity();
  value = solution;
}

}  // namespace

void SoilColumn::SetEquations(int i, int j, double dt, double rain, SoilTile& heat, SoilTile& water, int place) {
  i_ = i, j_ = j;
  temp_ = SoilTemp.Column(i, j), water_ = SoilWater.Column(i, j);
  heatDiff_ = SoilHeatDiff.Column(i, j), hydCond_ = SoilHydCond.Column(i, j);
  soils_.Take(i, j);
  if (Irrigated(i, j)) Irrigate();
  CalcProperties();

  source_.fill(0);
  AddHeatOfNeighbours();
  if (soils_.kind[1] == WaterBody) AddWaterHeating(i, j, soils_, source_);
  temp_[0] = PotTemp(i, j, 0);
  heat.SetColumn(place, heatDiff_, temp_, source_.data(), dt);

  const double* uptake = RootWaterUptake.Column(i, j);
  for (int k = 1; k < SoilLayers; ++k) source_[k] = -uptake[k];
  AddDrainage(dt);
  AddInfiltration(rain);
  water.SetColumn(place, hydDiff_.data(), water_, source_.data(), dt);
}

void SoilColumn::TakeOver(const SoilTile& heat, const SoilTile& water, int place, double& largestHeat,
                          double& largestWater) {
  for (int k = 1; k < SoilLayers; ++k) {
    TakeOverLayer(heat.Solution(place, k), temp_[k], largestHeat);
    if (soils_.kind[k] == NaturalSoil) TakeOverLayer(water.Solution(place, k), water_[k], largestWater);
  }
}

void SoilColumn::Irrigate() {
  for (int k = 1; k <= SoilLayers; ++k) water_[k] = std::max(water_[k], soils_.watered[k]);
}

// After Clapp and Hornberger. The expensive functions stand in a loop without choices, so that the compiler computes
// them in vectors.
void SoilColumn::CalcProperties() {
  constexpr double log10OfE = 0.4342944819032518;
  const ColumnSoils& soil = soils_;
  SoilNodes pF, lambda;
#pragma omp simd
  for (int k = 1; k <= SoilLayers; ++k) {
    const double water = Limited(water_[k], soil.driest[k], soil.wettest[k]);
    const double content = Limited(water, 1e-4, 1) / soil.wettest[k], squared = content * content;
    const double logContent = VectorLog(content), power = VectorExp(soil.exponent[k] * logContent);
    water_[k] = water;
    hydCond_[k] = soil.hydCond[k] * squared * content * power * power;
    hydDiff_[k] = soil.hydDiff[k] * squared * power;
    pF[k] = soil.suction[k] - soil.exponent[k] * logContent * log10OfE;
    lambda[k] = 419 * VectorExp(-(pF[k] + 2.7));
  }
#pragma omp simd
  for (int k = 1; k <= SoilLayers; ++k) {
    const bool natural = soil.natural[k] != 0, thawed = temp_[k] >= FrozenFlow;
    hydCond_[k] = !natural ? NoExchange : thawed ? hydCond_[k] : 1e-6;
    hydDiff_[k] = !natural ? NoExchange : thawed ? hydDiff_[k] : 1e-6;
    const double moist = pF[k] <= 5.1 ? lambda[k] : 0.172;
    lambda[k] = soil.heatCond[k] == 0 && natural ? moist : soil.heatCond[k];
    const double waterCap = temp_[k] < Frozen ? CpIceVol : CpWaterVol;
    heatDiff_[k] = lambda[k] / (soil.heatCap[k] + soil.natural[k] * Limited(water_[k], 0.001, 1) * waterCap);
  }
  TopSoilConductivity(i_, j_) = lambda[1];
  heatDiff_[0] = heatDiff_[1];
  hydDiff_[0] = NoExchange;  // what passes the surface is the infiltration
}

void SoilColumn::AddHeatOfNeighbours() {
  if (i_ > 1) AddHeatFrom(i_ - 1, j_, DX[i_], DX[i_ - 1]);
  if (i_ < NX) AddHeatFrom(i_ + 1, j_, DX[i_], DX[i_ + 1]);
  if (j_ > 1) AddHeatFrom(i_, j_ - 1, DY[j_], DY[j_ - 1]);
  if (j_ < NY) AddHeatFrom(i_, j_ + 1, DY[j_], DY[j_ + 1]);
}

void SoilColumn::AddHeatFrom(int i, int j, double size, double sizeThere) {
  const double* temp = SoilTemp.Column(i, j);
  const double* heatDiff = SoilHeatDiff.Column(i, j);
  const double distance = (size + sizeThere) / 2, factor = 1 / (2 * distance * distance * size);
#pragma omp simd
  for (int k = 1; k <= SoilLayers; ++k)
    source_[k] += (sizeThere * heatDiff_[k] + size * heatDiff[k]) * factor * (temp[k] - temp_[k]);
}

// Water sinks through the faces between layers of unfrozen soil; no layer loses more than it holds.
void SoilColumn::AddDrainage(double dt) {
  if (soils_.kind[SoilLayers] == SealedSoil) return;
  double above = 0;  // flow through the upper face of the layer, m/s
  for (int k = 1; k < SoilLayers; ++k) {
    const bool sinks = soils_.natural[k] + soils_.natural[k + 1] == 2 && std::min(temp_[k], temp_[k + 1]) >= FrozenFlow;
    const double held = water_[k] * SoilLayerThickness[k] / dt;
    const double below = sinks ? std::min((hydCond_[k] + hydCond_[k + 1]) / 2, held) : 0;
    source_[k] += (above - below) / SoilLayerThickness[k];
    above = below;
  }
}

// Rain and drip less the evaporation go half into the first and half into the second layer.
void SoilColumn::AddInfiltration(double rain) {
  if (soils_.kind[1] != NaturalSoil || IsBuildingCell(i_, j_, TerrainLevel(i_, j_) + 1)) return;
  const double fallen = WaterInput(i_, j_) + (VegetationTop(i_, j_) == 0 ? rain : 0);
  const double depth = (fallen - WaterFlux(i_, j_)) / WaterDensity;  // m/s
  const double toSecond = soils_.kind[2] == NaturalSoil ? 0.5 : 0;
  source_[1] += (1 - toSecond) * depth / SoilLayerThickness[1];
  source_[2] += toSecond * depth / SoilLayerThickness[2];
}

}  // namespace quorvel
