#pragma once

namespace quorvel {

extern int HighestTerrain;  // largest terrain height, m

void GetMaxTerrainHeight();  // finds HighestTerrain
void CalcTerrainSlopeAndExposition();
void WriteDEMInformation();  // logs whether and how high there is a terrain

}  // namespace quorvel
