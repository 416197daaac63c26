#pragma once

namespace quorvel {

// Takes walls away that lie inside buildings.
void RemoveInternalWalls();

// Gives every face between a building and air a wall where the area input has none, and logs it.
void CheckWallLogic();

}  // namespace quorvel
