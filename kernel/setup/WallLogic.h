#pragma once

namespace quorvel {

// Takes walls away that lie inside buildings.
void RemoveInternalWalls();

// Gives every face between a building and air a wall where the area input has none, and logs it.
void CheckWallLogic();

// Names the materials that the sun falls on and whose shares of its light don't sum to 1. They stay as they are.
void CheckMaterialShares();

// Looks for air cells between four solid neighbours and logs them; true when there are any.
bool CheckCapturedPoints();

}  // namespace quorvel
