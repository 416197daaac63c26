#pragma once

#include "databasemanager/editors/PanelDrawing.h"
#include "databasemanager/items/kinds/Greenings.h"
#include "databasemanager/items/kinds/Walls.h"

namespace quorvel {

// Sections from the open air on the left to the building on the right. Layers are as wide as their share of the whole,
// and at least as a line of text is high.
PanelDrawing DrawWall(PanelSize size, const tWall& wall);
PanelDrawing DrawSubstrate(PanelSize size, const tGreening& greening);
PanelDrawing DrawFacadePlant(PanelSize size, tGreening& greening);

}  // namespace quorvel
