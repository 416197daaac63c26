#include "kernel/setup/Terrain.h"

namespace quorvel {

int HighestTerrain = 0;

// PENDING
void GetMaxTerrainHeight() {}
void CalcTerrainSlopeAndExposition() {}
void WriteDEMInformation() {}
void CalcSunIncidenceFlat(const tSunVector&) {}
void CalcSunIncidenceDEM(const tSunVector&) {}

}  // namespace quorvel
