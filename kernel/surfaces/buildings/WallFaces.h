#pragma once

#include <algorithm>
#include <vector>

#include "common/system/Field.h"
#include "kernel/model/Prefetch.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/surfaces/buildings/BuildingWall.h"

namespace quorvel {

// The walls beside an air cell. A side of the cell is named by the direction in which a wall there looks into the cell:
// ViewEast is the west side.

bool HasWallAtSide(const tGridCell& cell, tViewDir side);     // a building or a single wall stands there
int WallElementAtSide(const tGridCell& cell, tViewDir side);  // its position in WallElements; -999 = none

// The element of a wall that stands on a face of this cell and looks to `viewDir`. A single wall between two free cells
// has one on each side; of any other wall it is the only one. -999 = none
int WallElementOnFace(const tGridCell& cell, int viewDir);

struct WallFace {
  int element;      // position in WallElements
  int k;            // level of the cell
  int axis;         // the wall lies across x (0), y (1) or z (2)
  double distance;  // from the centre of the cell, m
  double width;     // of the cell along the axis, m
};

// All wall elements beside the air cells of a column, from level 1 to NZ-1; at each cell to the west, east, south,
// north, below and above. Within the borders of the grid. Of a slab on the ground only the ground counts. Written by
// FindWallFaces.
extern Field2<std::vector<WallFace>> WallFacesOfColumn;

// Lists them once for the run. SetupWallInventory calls it when the elements stand.
void FindWallFaces();

// For who goes along j and reads a value of the walls, whose elements lie far apart.
inline void PrefetchWallsAhead(int i, int j, double TBuildingWall::*value) {
  for (const WallFace& face : WallFacesOfColumn(i, std::min(j + 8, NY))) Prefetch(&(WallElements[face.element].*value));
}

// Calls visit(k) for every air cell of a column that stands on terrain.
template <class Visit>
void ForEachCellOnTerrain(int i, int j, const Visit& visit) {
  const int last = std::min(TerrainLevel(i, j) + 1, NZ - 1);
  for (int k = 1; k <= last; ++k)
    if (AirCell(i, j, k) && IsTerrainCell(i, j, k - 1)) visit(k);
}

// The material of the single wall that stands on a face.
int GetFaceSingleWallMaterialIndex(const tGridCell& cell, int direction);

}  // namespace quorvel
