#include "kernel/radiation/ViewSphere.h"

namespace quorvel {

// PENDING
tIdxViewSphere IdxViewSphereGrid(int, int, int) { return {}; }
void CalcIndexedViewSphere() {}

}  // namespace quorvel
