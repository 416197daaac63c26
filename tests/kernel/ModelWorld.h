#pragma once

namespace quorvel {

// Worlds for tests, built in a few lines.

// An open area of equal cells: everything is air but the ground. Puts every shared value back to its start.
void EmptyWorld(int nx, int ny, int nz, double cellSize);

}  // namespace quorvel
