#pragma once

namespace quorvel {

// Put terrain and buildings on the grid: solid cells, closed faces, terrain and roof levels, walls and greenings of the
// faces. The second one is for areas designed in three dimensions, whose cells and walls come from the area input.
void GridBuildings2D();
void GridBuildings3D();

void ClearSolidCells();  // makes every cell air

// The highest level belongs to the inflow, so terrain and buildings have to end below the one under it. Logs where they
// don't; false when that is the terrain.
bool CheckSpaceAbove();

// Distance of every air cell to its neighbours.
void CalcCellFaceDistances();

// Pedestrian level of every column.
void SetColumn2mLevel();

}  // namespace quorvel
