#pragma once

#include <string>
#include <vector>

#include "kernel/boundary/nesting/data/NSTGuest.h"

namespace quorvel {

int BorderColumnCount(tInflowBorder border);  // of the model grid

// The first thing that keeps nesting data from giving these quantities to every border column of the model grid, as a
// sentence for the log. Empty when there is none.
std::string FindNestingFault(const tNSTGuest& data, const std::vector<tNestedQuantity>& quantities);

}  // namespace quorvel
