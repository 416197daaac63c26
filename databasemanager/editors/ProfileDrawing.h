#pragma once

#include "databasemanager/editors/PanelDrawing.h"
#include "databasemanager/items/kinds/Soils.h"

namespace quorvel {

// A soil profile to scale: on the left its upper 2 m; on the right the thin top layers ten times as large, and below
// them a box for each of the five deepest. `dropTarget` is hatched, `underMouse` is named; -1 for no layer.
PanelDrawing DrawProfile(PanelSize size, const tProfile& profile, int dropTarget = -1, int underMouse = -1);

}  // namespace quorvel
