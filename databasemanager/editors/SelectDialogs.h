#pragma once

#include "databasemanager/editors/LayerSession.h"
#include "databasemanager/items/Database.h"

namespace quorvel {

// Each lets the user pick one item from a tree, and accepts the session when he does.
void EditSingleWallMaterial(TQvDatabase& database, LayerSession& singleWall);  // takes the material's colour, too
void EditSimplePlant(TQvDatabase& database, LayerSession& greening);
void EditSoil(TQvDatabase& database, LayerSession& greening);  // for all three layers; or no substrate at all

}  // namespace quorvel
