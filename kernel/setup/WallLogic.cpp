#include "kernel/setup/WallLogic.h"

namespace quorvel {

// PENDING
void RemoveInternalWalls() {}
void CheckWallLogic() {}

}  // namespace quorvel
