#pragma once

#include <array>
#include <string>

#include "common/database/DataID.h"

namespace quorvel {

// Plants in front of a wall or on a roof: a vegetation layer, behind it up to three layers of substrate (outer,
// centre, inner), then an air gap.
struct tGreeningDataRec {
  static constexpr int Layers = 3;

  tQuorDataID ID;
  std::string Name;
  bool hasSubstrate = false;
  std::array<tQuorDataID, Layers> soilID;
  std::array<int, Layers> substrateIndex{};     // positions in the soil database (derived)
  std::array<float, Layers> sthicknessLayer{};  // m
  float thicknessSum = 0;                       // m (derived)
  float SubstrateEmis = 0, SubstrateAlbedo = 0;
  float WateringCoefficient = 0;  // water that the substrate offers to the plant, 0..1
  tQuorDataID SimplePlantID;
  int SimplePlantIndex = 0;        // position in the simple-plant database (derived)
  float SimplePlantThickness = 0;  // of the vegetation layer, m
  float LAI = 0;                   // m²/m²
  float LeafAngleDistribution = 0;
  float AirGap = 0;  // m
  std::string groupstring;
  int color = 0;
  float AddValue1 = 0, AddValue2 = 0;
};

}  // namespace quorvel
