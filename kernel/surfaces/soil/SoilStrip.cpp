#include "kernel/surfaces/soil/SoilStrip.h"

#include <algorithm>
#include <array>
#include <span>

#include "kernel/model/Constants.h"
#include "kernel/model/Prefetch.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/soil/SoilProperties.h"
#include "kernel/surfaces/soil/WaterHeating.h"

namespace quorvel {

namespace {

void Irrigate(const SoilColumn& column) {
  for (int k = 1; k <= SoilLayers; ++k) column.water[k] = std::max(column.water[k], column.soils->watered[k]);
}

// Water sinks through the faces between layers of unfrozen soil; no layer loses more than it holds. Roots take theirs.
SoilNodes WaterSources(const SoilColumn& column, const double* uptake, double dt) {
  const SoilNodes& natural = column.soils->natural;
  const double *temp = column.temp, *water = column.water, *hydCond = column.hydCond;
  const double sinks = column.soils->kind[SoilLayers] != SealedSoil, perStep = 1 / dt;
  const auto flowBelow = [=, &natural](int k) {  // m/s
    const double flow = (hydCond[k] + hydCond[k + 1]) / 2, held = water[k] * SoilLayerThickness[k] * perStep;
    const double coldest = temp[k] < temp[k + 1] ? temp[k] : temp[k + 1];
    const double passes = coldest >= FrozenFlow ? sinks : 0;
    return natural[k] * natural[k + 1] * passes * (flow < held ? flow : held);
  };
  SoilNodes source;
  source[0] = source[SoilLayers] = 0;
#pragma omp simd
  for (int k = 1; k < SoilLayers; ++k)
    source[k] = (flowBelow(k - 1) - flowBelow(k)) * PerThickness[k] - natural[k] * uptake[k];
  return source;
}

// Rain and drip less the evaporation go half into the first and half into the second layer.
void AddInfiltration(int i, int j, const ColumnSoils& soils, double rain, SoilNodes& source) {
  if (soils.kind[1] != NaturalSoil || IsBuildingCell(i, j, TerrainLevel(i, j) + 1)) return;
  const double fallen = WaterInput(i, j) + (VegetationTop(i, j) == 0 ? rain : 0);
  const double depth = (fallen - WaterFlux(i, j)) / WaterDensity;  // m/s
  const double toSecond = soils.kind[2] == NaturalSoil ? 0.5 : 0;
  source[1] += (1 - toSecond) * depth / SoilLayerThickness[1];
  source[2] += toSecond * depth / SoilLayerThickness[2];
}

// Heat from the neighbour column (i, j), whose size along the way to it is `sizeThere`. None of the four neighbours
// gives more than a quarter of the difference in a step: water that mixes strongly would overshoot further at every
// step.
void AddHeatFrom(int i, int j, double size, double sizeThere, double dt, const double* temp, const double* heatDiff,
                 SoilNodes& source) {
  const double *tempThere = SoilTemp.Column(i, j), *heatDiffThere = SoilHeatDiff.Column(i, j);
  const double distance = (size + sizeThere) / 2, factor = 1 / (2 * distance * distance * size);
  const double here = sizeThere * factor, there = size * factor, most = 0.25 / dt;
#pragma omp simd
  for (int k = 0; k <= SoilLayers; ++k) {
    const double exchange = here * heatDiff[k] + there * heatDiffThere[k];
    source[k] += (exchange > most ? most : exchange) * (tempThere[k] - temp[k]);
  }
}

}  // namespace

void SoilStrip::StartStep(double dt, double rain) {
  dt_ = dt, rain_ = rain;
  LargestHeatChange = LargestWaterChange = 0;
  soils_.Forget();
  for (auto* field : {&heatCond_, &perHeatCap_}) field->Resize(Rows, NY + 1, SoilLayers + 1);
}

void SoilStrip::AdvanceWater(int firstRow) {
  firstRow_ = firstRow;
  for (int i = firstRow; i < firstRow + Rows && i <= NX; ++i)
    for (int j = 1; j <= NY; j += SoilTile::Columns) AdvanceWater(i, j, std::min(SoilTile::Columns, NY + 1 - j));
}

void SoilStrip::AdvanceWater(int i, int firstColumn, int columns) {
  std::array<SoilColumn, SoilTile::Columns> tileColumns;
  const std::span used(tileColumns.data(), columns);
  for (int n = 0; n < columns; ++n) {
    const int j = firstColumn + n;
    SoilColumn& column = used[n];
    column.soils = &soils_.Of(i, j);
    column.temp = SoilTemp.Column(i, j), column.water = SoilWater.Column(i, j);
    column.hydCond = SoilHydCond.Column(i, j);
    column.heatCond = heatCond_.Column(i - firstRow_, j), column.perHeatCap = perHeatCap_.Column(i - firstRow_, j);
    if (Irrigated(i, j)) Irrigate(column);
  }
  CalcSoilProperties(used);
  for (int n = 0; n < columns; ++n) {
    const int j = firstColumn + n;
    const SoilColumn& column = used[n];
    TopSoilConductivity(i, j) = column.heatCond[1];
    SoilNodes source = WaterSources(column, RootWaterUptake.Column(i, j), dt_);
    AddInfiltration(i, j, *column.soils, rain_, source);
    tile_.SetColumn(n, column.hydDiff.data(), nullptr, column.water, source.data(), dt_);
  }
  tile_.Solve(dt_);
  for (int n = 0; n < columns; ++n)
    LargestWaterChange = LargerChange(tile_.TakeOver(n, used[n].water), LargestWaterChange);
}

void SoilStrip::SetHeatEquations(int row, int j) {
  const int i = firstRow_ + row;
  for (int near = row == 0 ? i - 1 : i + 1; near <= i + 1; ++near)  // what no row of the strip has read yet
    for (const auto* field : {&SoilTemp, &SoilHeatDiff})
      Prefetch(field->Column(near, std::min(j + 2, NY)), SoilLayers + 1);
  double *temp = SoilTemp.Column(i, j), *heatDiff = SoilHeatDiff.Column(i, j);
  const double *heatCond = heatCond_.Column(row, j), *perHeatCap = perHeatCap_.Column(row, j);
#pragma omp simd
  for (int k = 0; k <= SoilLayers; ++k) heatDiff[k] = heatCond[k] * perHeatCap[k];
  temp[0] = PotTemp(i, j, 0);
  SoilNodes source{};
  if (i > 1) AddHeatFrom(i - 1, j, DX[i], DX[i - 1], dt_, temp, heatDiff, source);
  if (i < NX) AddHeatFrom(i + 1, j, DX[i], DX[i + 1], dt_, temp, heatDiff, source);
  if (j > 1) AddHeatFrom(i, j - 1, DY[j], DY[j - 1], dt_, temp, heatDiff, source);
  if (j < NY) AddHeatFrom(i, j + 1, DY[j], DY[j + 1], dt_, temp, heatDiff, source);
  if (SoilKindOfLayer(i, j, 1) == WaterBody) AddWaterHeating(i, j, soils_.Of(i, j), source);
  tile_.SetColumn(row, heatCond, perHeatCap, temp, source.data(), dt_);
}

void SoilStrip::AdvanceHeat(int diagonal) {
  const int first = std::max(0, diagonal - NY), last = std::min({Rows - 1, diagonal - 1, NX - firstRow_});
  for (int row = first; row <= last; ++row) SetHeatEquations(row, diagonal - row);
  tile_.Solve(dt_);
  for (int row = first; row <= last; ++row) {
    double* temp = SoilTemp.Column(firstRow_ + row, diagonal - row);
    LargestHeatChange = LargerChange(tile_.TakeOver(row, temp), LargestHeatChange);
  }
}

}  // namespace quorvel
