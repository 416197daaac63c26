#pragma once

#include "kernel/model/fields/FlowFields.h"

namespace quorvel {

inline constexpr int SorMaxIterations = 100;  // sweeps after which a solve ends

void AllocatePressureEquation();

// Prepares the pressure equation from the open faces; after the gridding, before the first flow step.
void CalcSORCoefficients();

// Turns the predicted wind into one that is nearly free of divergence, dt s after the last one, and sets its borders.
void CalcPressureCorrection(double dt);

}  // namespace quorvel
