#pragma once

#include <array>
#include <cstdint>
#include <deque>

#include "kernel/model/fields/SoilFields.h"
#include "kernel/numerics/SoilMoisture.h"

namespace quorvel {

struct tSoilDataRec;
const tSoilDataRec& SoilOfLayer(int i, int j, int layer);
tSoilKind SoilKindOfLayer(int i, int j, int layer);

// One value for each node of a soil column.
using SoilNodes = std::array<double, SoilLayers + 1>;

inline constexpr SoilNodes PerThickness = [] {  // of the layers, 1/m; 0 at the surface
  SoilNodes perThickness{};
  for (int k = 1; k <= SoilLayers; ++k) perThickness[k] = 1 / SoilLayerThickness[k];
  return perThickness;
}();

inline constexpr double NoExchange = -1;  // conductivity of a layer that exchanges nothing with its neighbours

// What the formulas of heat and water take from the soils of a column, side by side for loops over the layers. The
// surface counts as a layer without pores.
class ColumnSoils {
 public:
  ColumnSoils(int i, int j);
  bool AreThoseOf(int i, int j) const;

  std::array<tSoilKind, SoilLayers + 1> kind{};
  SoilNodes natural{};              // 1 = natural soil, 0 = sealed or water
  SoilNodes driest{}, wettest{};    // limits of the water content, m³/m³
  SoilNodes watered{};              // its lower limit under irrigation
  SoilNodes perPores{};             // 1 / water content at saturation, 0 in other layers than natural soil
  SoilNodes exponent{};             // b of Clapp and Hornberger
  SoilNodes hydCond{}, hydDiff{};   // hydraulic conductivity (m/s) and diffusivity (m²/s) at saturation
  SoilNodes frozenFlow{};           // both of them in frost
  SoilNodes suction{};              // pF at saturation: the logarithm of the suction in cm
  SoilNodes heatCond{}, heatCap{};  // W/(m K), negative = follows from the water content; without water, J/(m³ K)
  SoilNodes lightTaken{};           // by water, of the light that enters it: K/s for each W/m²

 private:
  void SetLightTaken();

  std::array<std::uint16_t, SoilLayers + 1> types_{};
  int profile_;
};

// Finds the soils of a column among those that it has seen, which are few.
class KnownSoils {
 public:
  const ColumnSoils& Of(int i, int j);
  void Forget();  // before a step: the databases may have changed

 private:
  std::deque<ColumnSoils> known_;
  const ColumnSoils* last_ = nullptr;
};

}  // namespace quorvel
