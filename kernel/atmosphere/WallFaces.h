#pragma once

#include "kernel/runcontrol/state/Grid.h"
#include "kernel/surfaces/BuildingWall.h"
#include "kernel/surfaces/Buildings.h"
#include "kernel/surfaces/GridLogic.h"

namespace quorvel {

// The walls beside an air cell. A side of the cell is named by the direction in which a wall there looks into the cell:
// ViewEast is the west side.

bool HasWallAtSide(const tGridCell& cell, tViewDir side);     // a building or a single wall stands there
int WallElementAtSide(const tGridCell& cell, tViewDir side);  // its position in WallElements; -999 = none
double DistanceToSide(const tGridCell& cell, tViewDir side);  // from the centre of the cell, m

struct WallFace {
  const TBuildingWall& wall;
  int k;            // level of the cell
  int axis;         // the wall lies across x (0), y (1) or z (2)
  double distance;  // from the centre of the cell, m
  double width;     // of the cell along the axis, m
};

// Calls visit(WallFace) for every wall element beside the air cells of a column, from level 1 to NZ-1; at each cell to
// the west, east, south, north, below and above. Cells amid air cost next to nothing.
template <class Visit>
void ForEachWallFace(int i, int j, const Visit& visit) {
  const auto* air = AirCell.Column(i, j);
  const auto *west = AirCell.Column(i - 1, j), *east = AirCell.Column(i + 1, j);
  const auto *south = AirCell.Column(i, j - 1), *north = AirCell.Column(i, j + 1);
  for (int k = 1; k < NZ; ++k) {
    const bool amidAir = west[k] & east[k] & south[k] & north[k] & air[k - 1] & air[k + 1];
    if (!air[k] || (amidAir && !HasSingleWalls)) continue;
    const std::uint8_t airAtSide[] = {west[k], north[k], east[k], south[k], air[k + 1], air[k - 1]};  // by tViewDir
    for (const tViewDir side : {ViewEast, ViewWest, ViewNorth, ViewSouth, ViewUp, ViewDown}) {
      if (airAtSide[side] && !HasSingleWalls) continue;
      const tGridCell cell{i, j, k};
      const int element = WallElementAtSide(cell, side), axis = FaceOfViewDir(side);
      if (element >= 0)
        visit(WallFace{WallElements[element], k, axis, DistanceToSide(cell, side), GetSizeAcrossFace(cell, axis)});
    }
  }
}

// Calls visit(k) for every air cell of a column that stands on terrain.
template <class Visit>
void ForEachCellOnTerrain(int i, int j, const Visit& visit) {
  const auto* air = AirCell.Column(i, j);
  for (int k = 1; k < NZ; ++k)
    if (air[k] && !air[k - 1] && IsTerrainCell(i, j, k - 1)) visit(k);
}

}  // namespace quorvel
