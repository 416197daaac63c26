#pragma once

#include "kernel/boundary/forcing/ForcingStep.h"

namespace quorvel {

// Brings the profiles of all steps of RunForcing onto the levels of the column.
void RegridForcingProfiles(tInterpolMethod method);

}  // namespace quorvel
