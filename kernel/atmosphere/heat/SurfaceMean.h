#pragma once

#include "common/system/Field.h"

namespace quorvel {

// Mean surface value (level 0) of the columns whose ground lies open; with AverageInflowOnly of those at the borders
// where the wind comes in, if there are any. Without open ground `previous` stays.
double MeanSurfaceValue(const Field3<double>& field, double previous);

}  // namespace quorvel
