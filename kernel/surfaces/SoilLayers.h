#pragma once

#include <array>
#include <cstdint>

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

// What the formulas of heat and water take from the soils of a column, side by side for loops over the layers.
class ColumnSoils {
 public:
  // Takes the soils of a column. Costs next to nothing when they are those of the column before.
  void Take(int i, int j);
  void Forget() { profile_ = -1; }  // before a step: the databases may have changed

  std::array<tSoilKind, SoilLayers + 1> kind{};
  SoilNodes natural;            // 1 = natural soil, 0 = sealed or water
  SoilNodes driest, wettest;    // limits of the water content, m³/m³
  SoilNodes watered;            // its lower limit under irrigation
  SoilNodes exponent;           // b of Clapp and Hornberger
  SoilNodes hydCond, hydDiff;   // hydraulic conductivity (m/s) and diffusivity (m²/s) at saturation
  SoilNodes suction;            // pF at saturation: the logarithm of the suction in cm
  SoilNodes heatCond, heatCap;  // W/(m K), 0 = follows from the water content; without water, J/(m³ K)

 private:
  std::array<std::uint16_t, SoilLayers + 1> types_{};
  int profile_ = -1;
};

}  // namespace quorvel
