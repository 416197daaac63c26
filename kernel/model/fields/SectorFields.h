#pragma once

#include <array>

#include "common/system/Field.h"

namespace quorvel {

// The wind-sector analysis: the neutral wind around the obstacles for each of 16 inflow directions.
inline constexpr int WindSectors = 16;
inline constexpr float SectorWindSpeed = 1.5f;  // at 10 m, m/s

// Where the wind of sector 0 to 15 comes from, degrees.
inline constexpr float SectorDirection(int sector) { return (sector + 1) * 22.5f; }

struct tWindRelSectors {
  std::array<float, 3 * WindSectors> localWindRel{};  // u, v and w of each sector in turn, m/s
};
extern Field3<tWindRelSectors> BoughwaySectorGrid;  // written by the analysis

// Sizes the grid for a run with the analysis, and frees it for any other.
void AllocateSectorFields();

}  // namespace quorvel
