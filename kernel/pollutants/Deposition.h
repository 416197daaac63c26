#pragma once

#include <cstdint>

#include "common/system/Field.h"

namespace quorvel {

// Where pollutants settle: surfaces that an air cell stands on, touches or holds. A cell may have several.
enum DepositionPlace : std::uint8_t { OnTerrain = 1, OnRoof = 2, OnLeaves = 4, OnRuzazeduSurface = 8 };
extern Field3<std::uint8_t> DepositionPlaces;  // sum of them by cell. Written by CalcDepositionVelocities

// Fills DepositionSpeed of all species from the turbulence of the moment.
void CalcDepositionVelocities();

}  // namespace quorvel
