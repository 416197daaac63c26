#pragma once

#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridCell.h"

namespace quorvel {

// The vocabulary for one cell of the grid: is it inside, what is it, what lies around it.

inline bool IsOutsideModelArea2D(int i, int j) { return i <= 0 || j <= 0 || i > NX || j > NY; }
inline bool IsOutsideModelArea(int i, int j, int k) { return IsOutsideModelArea2D(i, j) || k < 0 || k > NZ; }
inline bool IsInnerColumn(int i, int j) { return i > 1 && i < NX && j > 1 && j < NY; }  // not an outermost one
tGridCell2D ClampToModelArea2D(tGridCell2D column);

// The column of the grid that the area input counts as (i, j), from 1: the nesting border lies before it.
inline tGridCell2D ModelColumn(int areaI, int areaJ) { return {NestingGrids + areaI, NestingGrids + areaJ}; }
inline bool IsInNestingBorder(int i, int j) {
  return i <= NestingGrids || j <= NestingGrids || i > NX - NestingGrids || j > NY - NestingGrids;
}

// Level that holds a height; a height on a face belongs to the level below. 0 = on the ground or above the grid.
int GetKIndexOfHeight(double height);

inline bool IsTerrainCell(int i, int j, int k) { return AirCell(i, j, k) == 0 && CellKind(i, j, k) == 1; }
inline bool IsBuildingCell(int i, int j, int k) { return k > 0 && AirCell(i, j, k) == 0 && CellKind(i, j, k) == 2; }
inline bool IsPlantCell(int i, int j, int k) { return LADField(i, j, k) > 0; }

void SetTerrainCell(int i, int j, int k);
void SetBuildingCell(int i, int j, int k);
void CloseFaces(int i, int j, int k);  // of a solid cell: its own three, and those that its upper neighbours carry

// The solid level that plants, sources and receptors stand on: the roof of the column's building, or the ground.
int RoofOrGroundLevel(int i, int j);

// Where a wall looks to: the direction from the wall into the free cell in front of it. Fields and routines with six
// directions count them like this.
enum tViewDir { ViewEast, ViewSouth, ViewWest, ViewNorth, ViewDown, ViewUp };

inline constexpr tGridCell StepOfViewDir[] = {{1, 0, 0}, {0, -1, 0}, {-1, 0, 0}, {0, 1, 0}, {0, 0, -1}, {0, 0, 1}};

// The cell in front of a solid cell's wall, and the cell behind the wall that looks into a free one: for ViewEast the
// cell to the east, and the one to the west.
inline tGridCell CellInFront(const tGridCell& solid, int viewDir) {
  const tGridCell& step = StepOfViewDir[viewDir];
  return {solid.i + step.i, solid.j + step.j, solid.k + step.k};
}
inline tGridCell CellBehindWall(const tGridCell& free, int viewDir) {
  const tGridCell& step = StepOfViewDir[viewDir];
  return {free.i - step.i, free.j - step.j, free.k - step.k};
}
// That wall's place in the grid: the cell that carries the face between the two, always the one with the higher
// indices, and the direction of the face as below.
inline tGridCell CellOfWallFace(const tGridCell& free, int viewDir) {
  const bool carriedByFree = viewDir == ViewEast || viewDir == ViewNorth || viewDir == ViewUp;
  return carriedByFree ? free : CellBehindWall(free, viewDir);
}
inline int FaceOfViewDir(int viewDir) { return viewDir >= ViewDown ? 2 : viewDir % 2; }

// Where the two sides of a wall look to, by the direction of its face: into the cell that carries it, and away from it.
inline constexpr tViewDir TowardsCell[] = {ViewEast, ViewNorth, ViewUp};
inline constexpr tViewDir TowardsNeighbour[] = {ViewWest, ViewSouth, ViewDown};

// An air cell with a building behind its wall that looks in the direction `side`.
bool HasBuildingNeighbour(int i, int j, int k, int side);

// The faces of a cell by direction: 0 = x, 1 = y, 2 = z. They are its lower faces.
tGridCell GetFaceNeighbour(const tGridCell& cell, int direction);  // the cell across the face
int GetFaceWallDBIndex(const tGridCell& cell, int direction);
int GetFaceWallElementIndex(const tGridCell& cell, int direction);
double GetFaceArea(const tGridCell& cell, int direction);        // m²
double GetSizeAcrossFace(const tGridCell& cell, int direction);  // of the cell, m

}  // namespace quorvel
