#pragma once

#include <string>

namespace quorvel {

// Writes the profiles of the one-dimensional column into a text table that ends with `suffix`.
void WriteInflowProfile(const std::string& suffix);

}  // namespace quorvel
