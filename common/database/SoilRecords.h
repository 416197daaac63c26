#pragma once

#include <array>
#include <string>

#include "common/database/DataID.h"

namespace quorvel {

// A soil or ground material. Units are those of the kernel; the database file holds hydro_lf in 10⁻⁶ m/s and
// volumenw in 10⁶ J/(m³ K).
struct tSoilDataRec {
  tQuorDataID code;
  int versiegelung = 0;  // 0 natural soil, 1 artificial material (sealed), 2 water body
  float ns = 0;          // volumetric water content at saturation, m³/m³
  float nfc = 0;         // at field capacity
  float nwilt = 0;       // at the wilting point
  float matpot = 0;      // matrix potential at saturation, m
  float hydro_lf = 0;    // hydraulic conductivity at saturation, m/s
  float volumenw = 0;    // volumetric heat capacity of the dry soil, J/(m³ K)
  float b = 0;           // Clapp and Hornberger constant
  float waerme_lf = 0;   // heat conductivity, W/(m K); 0 = follows from the water content
  std::string name;
  std::string groupstring;
  int color = 0;
  float AddValue1 = 0, AddValue2 = 0;
};

// What the model area assigns to a column of the ground: soils from the top down and the surface they make.
struct tProfileDataRec {
  static constexpr int Layers = 19;

  tQuorDataID Code;
  float z0_length = 0;                         // roughness length, m
  std::array<tQuorDataID, Layers> soilprofil;  // soil of each layer, the top one first
  float albedo = 0;
  float emissivitaet = 0;
  int ExtraID = 0;  // 33 = ruzazedualytic surface
  bool Isirrigated = false;
  std::string typeName;
  int color = 0;
  std::string groupstring;
  float AddValue1 = 0;  // water: extra diffusivity
  float AddValue2 = 0;  // water: extinction coefficient, 1/m
};

}  // namespace quorvel
