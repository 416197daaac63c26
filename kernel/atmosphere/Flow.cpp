#include "kernel/atmosphere/Flow.h"

namespace quorvel {

// PENDING
void CalcFlowStep(double) {}
void UpdateFlow(double) {}
void InitFlow3D() {}
void InitFlowAdjustment() {}
void SetFlowAdjustmentTime() {}

}  // namespace quorvel
