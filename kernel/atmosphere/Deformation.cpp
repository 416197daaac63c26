#include "kernel/atmosphere/Deformation.h"

namespace quorvel {

Field3<double> Deformation, StrainRate, RotationRate;

// PENDING
void CalcDeformation() {}

}  // namespace quorvel
