#pragma once

#include <vector>

#include "kernel/boundary/forcing/ForcingStep.h"

namespace quorvel {

// Series with a step for every half hour.

void SortByTime(std::vector<tPreImpulse>& steps);

// The index of the first step that is not half an hour after the one before it; -1 when there is none.
int FirstBreak(const std::vector<tPreImpulse>& steps);

// Where a closed year keeps the earliest of the steps that it was made from.
enum class EarliestStep { OpensTheYear, EndsTheYear };

// The steps in order, with new ones for every half hour between them and on to the first one's time in the next year.
// Precipitation is shared out; next to a missing value the new ones are missing, too.
std::vector<tPreImpulse> RefineToClosedYear(std::vector<tPreImpulse> steps, EarliestStep earliest);

}  // namespace quorvel
