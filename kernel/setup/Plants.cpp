// PENDING: plants on the grid
#include "kernel/setup/Plants.h"

namespace quorvel {

void LinkSimplePlants() {}
void GridPlants() {}
void ApplySeasonalLAD(DateTime) {}
void FindVegetationTop() {}
int GetPlantDBIndexAtCell(int, int, int) { return -1; }
bool IsSimplePlantCell(int, int, int) { return false; }
bool Is3DPlantCell(int, int, int) { return false; }

}  // namespace quorvel
