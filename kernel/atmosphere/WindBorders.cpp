#include "kernel/atmosphere/WindBorders.h"

namespace quorvel {

// PENDING
void SetLateralBoundaryU() {}
void SetLateralBoundaryV() {}
void SetLateralBoundaryW() {}
void SetNestedBoundaryUVW() {}
void SetOutflowBoundaryU() {}
void SetOutflowBoundaryV() {}
void SetOutflowBoundaryW() {}

}  // namespace quorvel
