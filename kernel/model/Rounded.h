#pragma once

#include "common/text/Numbers.h"
#include "kernel/model/Constants.h"

namespace quorvel {

// Heights, spacings, densities and surface properties that the set-up derives are kept with six decimals.
inline double Rounded(double value) { return RoundToDigit(value, RoundDigits); }

}  // namespace quorvel
