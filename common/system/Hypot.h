#pragma once

#include <cmath>

namespace quorvel {

// Length of a vector.
inline double Hypot2D(double a, double b) { return std::sqrt(a * a + b * b); }
inline double Hypot3D(double a, double b, double c) { return std::sqrt(a * a + b * b + c * c); }

}  // namespace quorvel
