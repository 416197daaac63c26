#include "kernel/surfaces/buildings/SingleWalls.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/Emission.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/WallFaces.h"
#include "kernel/surfaces/greening/Greening.h"

namespace quorvel {

namespace {

constexpr double ResetTemperature = 290;  // K
constexpr int MaxSteps = 150;

// What all sides of a wall that are in the air bring together.
struct tSurroundings {
  int sides = 0;
  double light = 0, longwave = 0;   // on the wall, W/m²
  double HC = 0;                    // W/(m² K)
  double transfer = 0;              // between the wall and the air or the substrate that touches it, W/(m² K)
  double heat = 0;                  // the same times the temperature there, W/m²
  double sensible = 0, latent = 0;  // heat from the greening into the air, W/m²

  void Add(const TBuildingWall& side) {
    const tMicroclimate& air = side.WallMicroClimate;
    const double transferToAir = 4 + 4 * air.WindSpeed;
    ++sides, HC += transferToAir;
    light += air.Shortwave(), longwave += air.Rad_LW_Input;
    if (side.Greening) sensible += side.Greening->GetSensibleHeat(), latent += side.Greening->GetLatentHeat();
    if (side.TouchesSubstrate()) {
      const tGreeningSubstrate& substrate = *side.Greening->GreeningSubstrate;
      transfer += substrate.InnerConductance(), heat += substrate.InnerConductance() * substrate.T_SubstrateNodes[5];
    } else {
      transfer += transferToAir, heat += transferToAir * air.Tair;
    }
  }
};

// Solves sides·emission(T) + g·T = c. Nothing when the search fails.
std::optional<double> CalcSingleWallTemperature(double start, int sides, double emissivity, double g, double c) {
  double T = start;
  for (int step = 1; step < MaxSteps; ++step) {
    const double emission = sides * CalcEmission(emissivity, T);
    T -= (emission + g * T - c) / (4 * emission / T + g);
    if (std::abs(sides * CalcEmission(emissivity, T) + g * T - c) < 0.001) return T;
  }
  return {};
}

// Those on both sides of the wall, whose face names the last one.
std::span<TBuildingWall> ElementsOfWall(int last) {
  const TBuildingWall& wall = WallElements[last];
  const int first = std::min(WallElementOnFace(wall.WallCell, TowardsCell[wall.WallType]),
                             WallElementOnFace(wall.WallCell, TowardsNeighbour[wall.WallType]));
  return {&WallElements[first], &WallElements[last] + 1};
}

// One step of the wall with these elements. Returns false when no temperature was found.
bool StepSingleWall(std::span<TBuildingWall> elements, double dt) {
  tSurroundings around;
  for (const TBuildingWall& side : elements)
    if (!side.FreeCellInDEM) around.Add(side);
  if (around.sides == 0) return true;

  const TBuildingWall& wall = elements.back();
  const tMaterialDataRec& material = wall.GetLayerMaterial(0);
  const double thickness = SingleWallDB.Data[wall.LinkWallDBIndex].Thickness;
  const double held = thickness * material.specificHeat * material.Density / dt;  // W/(m² K)
  const double absorbed = material.absorption * around.light, last = wall.Twallnodes[0];
  const bool isCovered = wall.TouchesSubstrate();  // it meets no air and radiates nowhere
  const double emissivity = isCovered ? 0 : material.emissivity;
  const auto found = CalcSingleWallTemperature(last + 10, around.sides, emissivity, around.transfer + held,
                                               absorbed + emissivity * around.longwave + around.heat + held * last);
  const double T = found.value_or(ResetTemperature);

  for (TBuildingWall& side : elements) {
    side.SidesInAir = around.sides;
    side.Twallnodes.fill(T);
    side.Rad_Sw_input_Sum_Wall = around.light, side.Rad_lw_input_Wall = around.longwave;
    side.Rad_sw_absorbed_Wall = absorbed;
    side.H_Facade = around.sensible + (isCovered ? 0 : around.transfer * T - around.heat);
    side.LE_Facade = around.latent;
    // Of each side
    side.Rad_sw_reflected_Wall = material.reflection * around.light / around.sides;
    side.Rad_lw_emitted_Wall = CalcEmission(material.emissivity, T);
    side.HC = around.HC / around.sides;
    side.CalcExchangeWithAir();
  }
  return found.has_value();
}

}  // namespace

void CalcSingleWalls(double dt) {
  std::vector<std::uint8_t> failed(WallElements.size());
  ParallelFor(0, static_cast<int>(WallElements.size()) - 1, [&](int n) {
    const TBuildingWall& wall = WallElements[n];
    if (wall.IsSingleWall && GetFaceWallElementIndex(wall.WallCell, wall.WallType) == n)
      failed[n] = !StepSingleWall(ElementsOfWall(n), dt);
  });
  for (const std::uint8_t hasFailed : failed)
    if (hasFailed) PostLogLine("!! Problem: Invalid T0 for single wall element happened. Reset to T0=290", fStError);
}

}  // namespace quorvel
