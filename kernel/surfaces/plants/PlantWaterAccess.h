#pragma once

namespace quorvel {

// Leaf and root totals of every plant, once after the plants are gridded.
void CalcPlantLeafStatistics();

// Transpiration and leaf statistics of every plant, and the water that its roots take from each soil layer.
void CalcPlantWaterAccess();

}  // namespace quorvel
