#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/database/SoilRecords.h"
#include "kernel/surfaces/SoilFields.h"

namespace quorvel {

enum tSoilKind { NaturalSoil, SealedSoil, WaterBody };  // tSoilDataRec::versiegelung

inline constexpr double FrozenSoil = 273.12;  // K; below, the water in the soil counts as ice

// One value for each node of a soil column.
using SoilNodes = std::array<double, SoilLayers + 1>;

// What depends on the soil alone, worked out once for all layers that hold it.
struct SoilConstants {
  explicit SoilConstants(const tSoilDataRec& soil);

  tSoilKind kind;
  double ns;        // water content at saturation, m³/m³
  double b;         // exponent of Clapp and Hornberger
  double hydCond;   // hydraulic conductivity at saturation, m/s
  double hydDiff;   // hydraulic diffusivity at saturation, times the water content, m²/s
  double pF;        // logarithm of the suction at saturation in cm
  double heatCond;  // W/(m K); 0 = follows from the water content
  double heatCap;   // without water, J/(m³ K)
};

// The constants of a column's layers, side by side for loops over the layers.
class ColumnSoils {
 public:
  // Takes the soils of a column. Costs little when they are those of the column before.
  void Take(int i, int j, const std::vector<SoilConstants>& soils);

  bool IsNatural(int k) const { return natural[k] != 0; }

  SoilNodes natural;  // 1 = natural soil, 0 = sealed or water
  SoilNodes watered;
  SoilNodes ns, b, hydCond, hydDiff, pF, heatCond, heatCap;
  tSoilKind kind[SoilLayers + 1];

 private:
  std::array<std::uint16_t, SoilLayers + 1> types_{};
  int profile_ = -1;
};

}  // namespace quorvel
