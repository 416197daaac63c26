#include "kernel/atmosphere/Exchange.h"

namespace quorvel {

void CopyExchange1DTo3D() {}  // PENDING
void UpdateExchange3D() {}    // PENDING
void CalcWallExchange() {}    // PENDING
void CalcMixingLength3D() {}  // PENDING

}  // namespace quorvel
