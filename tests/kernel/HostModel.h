#pragma once

#include <functional>
#include <vector>

#include "kernel/boundary/nesting/Nesting.h"

namespace quorvel {

// Nesting data for tests.

struct HostPlace {
  int step;
  tInflowBorder border;
  int index, level;  // of the profile along its border, and in it
  float height;
};
using HostChange = std::function<void(const HostPlace& at, tInflowProfile& profile)>;

// A neutral wind from the west over columns x rows, as changed for each place. The steps lie some minutes after the
// model time.
tNSTGuest HostData(tDataOrigin origin, int columns, int rows, const std::vector<float>& heights,
                   const std::vector<int>& minutes, const HostChange& change = {});

// Makes them the nesting of an EmptyWorld, with these species. False when the set-up refuses them.
bool NestIn(const tNSTGuest& data, const std::vector<int>& species = {});

}  // namespace quorvel
