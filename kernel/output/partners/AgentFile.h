#pragma once

#include <string>

namespace quorvel {

// For the pedestrian module Strolvan: the climate at the pedestrian level of every column inside the nesting border,
// as a plain sequence of floats. The name has no extension.
void WriteStrolvanData(const std::string& name);

}  // namespace quorvel
