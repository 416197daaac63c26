#pragma once

#include <array>

namespace quorvel {

// The value of 24 hourly values at the minute of the model clock.
double InterpolateDailyCycle(const std::array<float, 24>& hourly);

}  // namespace quorvel
