#pragma once

#include <memory>

#include "viewer/document/ExtractConnection.h"
#include "viewer/document/VistrelMap.h"

namespace quorvel {

// A new GlobalMap, as at the program's start.
inline TVistrelMap& FreshMap() {
  GlobalMap.reset();
  MapGridsX = MapGridsY = MapGridsZ = 1;
  ExtractConnection = {};
  return *(GlobalMap = std::make_unique<TVistrelMap>());
}

// The same with an empty 2D grid.
inline TVistrelMap& FreshMap(int columns, int rows, float spacing = 1) {
  TVistrelMap& map = FreshMap();
  MapGridsX = columns, MapGridsY = rows;
  map.SetDefault2DMap(columns, rows, spacing, spacing);
  return map;
}

}  // namespace quorvel
