#pragma once

#include <array>
#include <cstdint>
#include <deque>

#include "kernel/surfaces/SoilFields.h"

namespace quorvel {

enum tSoilKind { NaturalSoil, SealedSoil, WaterBody };  // tSoilDataRec::versiegelung

inline constexpr double Frozen = 273.12;  // K; below, the water of the soil counts as ice

struct tSoilDataRec;
const tSoilDataRec& SoilOfLayer(int i, int j, int layer);
tSoilKind SoilKindOfLayer(int i, int j, int layer);

// Plants can use the water between wilting point and field capacity: the water content (m³/m³) that holds a share of
// it, and the share that a water content holds, from the least to 1.
inline constexpr double LeastWaterAvail = 0.1;
double WaterContent(const tSoilDataRec& soil, double share);
double AvailableShare(const tSoilDataRec& soil, double water);

// Humidity of the air at the surface of a soil that is wet to a share, g/kg.
double HumidityOverSoil(double wetShare, double surfaceTemp, double airHumidity);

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
