#pragma once

#include <cmath>
#include <limits>

namespace quorvel {

// The larger one of the largest change so far and the size of another. One that is not a number counts as infinite, so
// that no unstable field passes for a calm one.
inline double LargerChange(double largest, double change) {
  const double size = std::abs(change);
  if (size <= largest) return largest;
  return std::isnan(size) ? std::numeric_limits<double>::infinity() : size;
}

}  // namespace quorvel
