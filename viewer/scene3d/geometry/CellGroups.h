#pragma once

#include "common/system/Field.h"
#include "viewer/scene3d/Viewport3D.h"

namespace quorvel {

// Gives every marked cell (not 0) of the box the number of its group: of the marked cells that hang together by their
// faces. Groups count from 1, in the order of their first cells.
void NumberCellGroups(Field3<int>& marks, const TViewport3D& box);

}  // namespace quorvel
