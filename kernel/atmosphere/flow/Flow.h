#pragma once

namespace quorvel {

// One flow step of dt seconds: the new wind, its deformation and the largest changes.
void CalcFlowStep(double dt);
// The same with the inflow of its time: from the nesting, the forcing or a step of the column.
void AdvanceFlow(double dt);
// Advances the flow over a span of model time, s, in stable steps.
void UpdateFlow(double span);

// The wind, or its change in the last step, is beyond all that can be or not finite.
bool IsWindUnstable();

// Brings the obstacles into the undisturbed wind in three stages.
void InitFlow3D();
// Flow steps over AdjustmentTime before the main loop. False when the wind became unstable.
[[nodiscard]] bool InitFlowAdjustment();
// AdjustmentTime follows QuietMode.
void SetFlowAdjustmentTime();

}  // namespace quorvel
