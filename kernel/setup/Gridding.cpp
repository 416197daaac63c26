#include "kernel/setup/Gridding.h"

namespace quorvel {

// PENDING
void GridBuildings2D() {}
void GridBuildings3D() {}
void CalcCellFaceDistances() {}
void SetColumn2mLevel() {}

}  // namespace quorvel
