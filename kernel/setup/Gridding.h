#pragma once

namespace quorvel {

// Put terrain and buildings on the grid: solid cells, closed faces, terrain and roof levels, walls and greenings of the
// faces. The second one is for areas designed in three dimensions, whose cells and walls come from the area input.
void GridBuildings2D();
void GridBuildings3D();

void ClearSolidCells();  // makes every cell air

// Distance of every air cell to its neighbours.
void CalcCellFaceDistances();

// Pedestrian level of every column.
void SetColumn2mLevel();

}  // namespace quorvel
