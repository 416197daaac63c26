#pragma once

namespace quorvel {

class TDataXStorage;

// Reads what an area designed in three dimensions adds to the open area input: terrain and building cells, and the
// walls, single walls and greenings of their faces. 0, or -2 when its size is not that of the model.
int LoadModelINX3D(TDataXStorage& file);

}  // namespace quorvel
