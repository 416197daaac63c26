#pragma once

#include "common/system/DateTime.h"

namespace quorvel {

// Plants of the area input on the grid, in this order.
void LinkSimplePlants();            // finds the plant of every column in the database
void GridPlants();                  // leaves, roots and the list of plants
void ApplySeasonalLAD(DateTime t);  // leaf area of that day, from the area in full leaf
void FindVegetationTop();

// The plant that owns a cell with leaves.
int GetPlantDBIndexAtCell(int i, int j, int k);  // -1 = none
bool IsSimplePlantCell(int i, int j, int k);
bool Is3DPlantCell(int i, int j, int k);

}  // namespace quorvel
