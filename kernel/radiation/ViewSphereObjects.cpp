#include "kernel/radiation/ViewSphere.h"

namespace quorvel {

// PENDING
int GetIVFObjectDBIndex(bool, const tIdxVF&) { return -999; }
double GetIVFSurfaceTemp(const tIdxVF&) { return 0; }
double GetIVFSWReflected(const tIdxVF&) { return 0; }
double GetIVFLWEmitted(const tIdxVF&) { return 0; }
double GetIVFVegSWReflected(const tIdxVF&) { return 0; }
double GetIVFVegLWEmitted(const tIdxVF&) { return 0; }

}  // namespace quorvel
