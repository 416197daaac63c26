#include "kernel/atmosphere/Pressure.h"

namespace quorvel {

double SorTolerance = 1e-5;

// PENDING
void CalcSORCoefficients() {}
void CalcPressureCorrection(double) {}

}  // namespace quorvel
