#pragma once

#include <algorithm>

#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/surfaces/BuildingWall.h"
#include "kernel/surfaces/Buildings.h"
#include "kernel/surfaces/GridLogic.h"

namespace quorvel {

// The walls beside an air cell. A side of the cell is named by the direction in which a wall there looks into the cell:
// ViewEast is the west side.

// A building or a single wall stands there.
inline bool HasWallAtSide(const tGridCell& cell, tViewDir side) {
  const tGridCell behind = CellBehindWall(cell, side), face = CellOfWallFace(cell, side);
  return IsBuildingCell(behind.i, behind.j, behind.k) ||
         FaceFields[FaceOfViewDir(side)].SingleWall(face.i, face.j, face.k);
}

// Its position in WallElements; -999 = none
inline int WallElementAtSide(const tGridCell& cell, tViewDir side) {
  const tGridCell face = CellOfWallFace(cell, side);
  return HasWallAtSide(cell, side) ? FaceFields[FaceOfViewDir(side)].WallElementIndex(face.i, face.j, face.k) : Missing;
}

// From the centre of the cell, m
inline double DistanceToSide(const tGridCell& cell, tViewDir side) {
  constexpr const Field3<double>* distances[] = {&DistXMinus, &DistYPlus, &DistXPlus,
                                                 &DistYMinus, &DistZPlus, &DistZMinus};  // by tViewDir
  return (*distances[side])(cell.i, cell.j, cell.k);
}

struct WallFace {
  const TBuildingWall& wall;
  int k;            // level of the cell
  int axis;         // the wall lies across x (0), y (1) or z (2)
  double distance;  // from the centre of the cell, m
  double width;     // of the cell along the axis, m
};

// The first air cell of a column from level k on that is not amid air and may have walls; NZ = none.
int NextCellBesideSolid(int i, int j, int k);

template <tViewDir Side, class Visit>
void VisitWall(const tGridCell& cell, const Visit& visit) {
  const int element = WallElementAtSide(cell, Side), axis = FaceOfViewDir(Side);
  if (element < 0) return;
  visit(WallFace{WallElements[element], cell.k, axis, DistanceToSide(cell, Side), GetSizeAcrossFace(cell, axis)});
}

// Calls visit(WallFace) for every wall element beside the air cells of a column, from level 1 to NZ-1; at each cell to
// the west, east, south, north, below and above. Cells amid air cost next to nothing.
template <class Visit>
void ForEachWallFace(int i, int j, const Visit& visit) {
  for (int k = NextCellBesideSolid(i, j, 1); k < NZ; k = NextCellBesideSolid(i, j, k + 1)) {
    const tGridCell cell{i, j, k};
    VisitWall<ViewEast>(cell, visit), VisitWall<ViewWest>(cell, visit);
    VisitWall<ViewNorth>(cell, visit), VisitWall<ViewSouth>(cell, visit);
    VisitWall<ViewUp>(cell, visit), VisitWall<ViewDown>(cell, visit);
  }
}

// Calls visit(k) for every air cell of a column that stands on terrain.
template <class Visit>
void ForEachCellOnTerrain(int i, int j, const Visit& visit) {
  const int last = std::min(TerrainLevel(i, j) + 1, NZ - 1);
  for (int k = 1; k <= last; ++k)
    if (AirCell(i, j, k) && IsTerrainCell(i, j, k - 1)) visit(k);
}

}  // namespace quorvel
