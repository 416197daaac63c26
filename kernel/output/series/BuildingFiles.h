#pragma once

#include <array>
#include <string>

namespace quorvel {

// Text tables of the buildings; `base` begins their file names.

// Once, when the model world is built
void WriteBuildingList(const std::string& base);
void WriteBuildingStatistics(const std::string& base);
void WriteBuildingFileHeaders(const std::string& base);  // begins the series

// One row for every building; nothing while the output of buildings is off.
void WriteBuildingTimeSeries(const std::string& base);

// Faces with a wall that look in one direction from their building.
struct tFacadeStat {
  int ElementCount = 0, GreenElementCount = 0;
  float ElementSurface = 0, GreenSurface = 0;  // m²
};
enum tFacadeDirection { NorthFacades, EastFacades, SouthFacades, WestFacades, Roofs, Overhangs };
std::array<tFacadeStat, 6> CalcFacadeStatistics();  // by tFacadeDirection

}  // namespace quorvel
