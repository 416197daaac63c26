#include "kernel/surfaces/buildings/SingleWalls.h"

#include <cmath>
#include <cstdint>
#include <optional>
#include <vector>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/Emission.h"
#include "kernel/surfaces/buildings/BuildingWall.h"

namespace quorvel {

namespace {

constexpr double ResetTemperature = 290;  // K
constexpr int MaxSteps = 150;

// Solves 2·emission(T) + g·T = c: both sides emit. Nothing when the search fails.
std::optional<double> CalcSingleWallTemperature(double start, double emissivity, double g, double c) {
  double T = start;
  for (int step = 1; step < MaxSteps; ++step) {
    T -= (2 * CalcEmission(emissivity, T) + g * T - c) / (8 * CalcEmission(emissivity, T) / T + g);
    if (std::abs(2 * CalcEmission(emissivity, T) + g * T - c) < 0.001) return T;
  }
  return {};
}

// Returns false when no temperature was found.
bool CalcSingleWallElement(TBuildingWall& wall, double dt) {
  const tGridCell cell = wall.WallCell, neighbour = GetFaceNeighbour(cell, wall.WallType);
  double light = 0, longwave = 0, transfer = 0, convected = 0;
  for (const tMicroclimate& air : {GetMicroclimateInFront(TowardsCell[wall.WallType], cell, cell),
                                   GetMicroclimateInFront(TowardsNeighbour[wall.WallType], neighbour, neighbour)}) {
    const double HC = 4 + 4 * air.WindSpeed;
    light += air.Shortwave();
    longwave += air.Rad_LW_Input;
    transfer += HC, convected += HC * air.Tair;
  }
  const tMaterialDataRec& material = wall.GetLayerMaterial(0);
  const double thickness = SingleWallDB.Data[wall.LinkWallDBIndex].Thickness;
  const double held = thickness * material.specificHeat * material.Density / dt;  // W/(m² K)
  wall.Rad_Sw_input_Sum_Wall = light;
  wall.Rad_sw_absorbed_Wall = material.absorption * light;
  wall.Rad_sw_reflected_Wall = 0.5 * material.reflection * light;  // of each side
  wall.Rad_lw_input_Wall = longwave;
  wall.HC = transfer / 2;

  const double last = wall.Twallnodes[0];
  const double gain = wall.Rad_sw_absorbed_Wall + material.emissivity * longwave + convected + held * last;
  const auto T = CalcSingleWallTemperature(last + 10, material.emissivity, transfer + held, gain);
  wall.Twallnodes.fill(T.value_or(ResetTemperature));
  wall.Rad_lw_emitted_Wall = CalcEmission(material.emissivity, wall.Twallnodes[0]);
  return T.has_value();
}

// The face of a single wall names one of its elements. The one on the other side, right before it, takes its state.
void CopyToOtherSide(int n) {
  if (n == 0) return;
  const TBuildingWall& wall = WallElements[n];
  TBuildingWall& other = WallElements[n - 1];
  if (other.WallCell != wall.WallCell || other.WallType != wall.WallType) return;
  other.Twallnodes = wall.Twallnodes;
  other.Rad_Sw_input_Sum_Wall = wall.Rad_Sw_input_Sum_Wall, other.Rad_lw_input_Wall = wall.Rad_lw_input_Wall;
  other.Rad_sw_absorbed_Wall = wall.Rad_sw_absorbed_Wall, other.Rad_sw_reflected_Wall = wall.Rad_sw_reflected_Wall;
  other.Rad_lw_emitted_Wall = wall.Rad_lw_emitted_Wall;
}

}  // namespace

void CalcSingleWalls(double dt) {
  std::vector<std::uint8_t> failed(WallElements.size());
  ParallelFor(0, static_cast<int>(WallElements.size()) - 1, [&](int n) {
    TBuildingWall& wall = WallElements[n];
    const bool inside = IsInnerColumn(wall.WallCell.i, wall.WallCell.j);
    if (!wall.IsSingleWall || !inside || GetFaceWallElementIndex(wall.WallCell, wall.WallType) != n) return;
    failed[n] = !CalcSingleWallElement(wall, dt);
    CopyToOtherSide(n);
  });
  for (const std::uint8_t hasFailed : failed)
    if (hasFailed) PostLogLine("!! Problem: Invalid T0 for single wall element happened. Reset to T0=290", fStError);
}

}  // namespace quorvel
