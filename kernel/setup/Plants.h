#pragma once

namespace quorvel {

// Plants of the area input on the grid, in this order.
void LinkSimplePlants();   // finds the plant of every column in the database
void GridPlants();         // leaves, roots and the list of plants
void FindVegetationTop();  // after ApplySeasonalLAD

}  // namespace quorvel
