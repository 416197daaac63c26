#pragma once

#include "common/system/DateTime.h"

namespace quorvel {

// The leaf area of a day, from the area in full leaf.
void ApplySeasonalLAD(DateTime t);

}  // namespace quorvel
