#pragma once

namespace quorvel {

struct tSunVector;

extern int HighestTerrain;  // largest terrain height, m

void GetMaxTerrainHeight();  // finds HighestTerrain
void CalcTerrainSlopeAndExposition();
void WriteDEMInformation();  // logs whether and how high there is a terrain

// Direct light on the ground per light along the beam: on a horizontal plane into DirectSWHorFactor, on the slope of
// the terrain into LambertFactor.
void CalcSunIncidenceFlat(const tSunVector& sun);
void CalcSunIncidenceDEM(const tSunVector& sun);
float LambertFactorOfColumn(int i, int j, const tSunVector& sun);

}  // namespace quorvel
