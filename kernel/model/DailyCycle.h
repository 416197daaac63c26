#pragma once

#include <array>

namespace quorvel {

// The value of 24 hourly values at the minute of the model clock.
double InterpolateDailyCycle(const std::array<float, 24>& hourly);

// The value at a minute of an hour, from those of this hour and of the next.
inline double BetweenHours(double now, double next, int minute) {
  return (60 - minute) / 60.0 * now + minute / 60.0 * next;
}

}  // namespace quorvel
