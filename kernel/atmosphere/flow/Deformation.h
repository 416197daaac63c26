#pragma once

#include "kernel/model/fields/FlowFields.h"

namespace quorvel {

// Derives Deformation, StrainRate and RotationRate from the corrected wind of a flow step, for the inner cells of the
// grid.
void CalcDeformation();

}  // namespace quorvel
