#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

namespace quorvel {

// Trigonometry in degrees. The inverse functions take a rounding error beyond ±1 for ±1.
inline double Radians(double degrees) { return degrees * (std::numbers::pi / 180); }
inline double SinDeg(double degrees) { return std::sin(Radians(degrees)); }
inline double CosDeg(double degrees) { return std::cos(Radians(degrees)); }
inline double ArcTanDeg(double x) { return std::atan(x) * (180 / std::numbers::pi); }
inline double ArcSinDeg(double x) { return std::asin(std::clamp(x, -1.0, 1.0)) * (180 / std::numbers::pi); }
inline double ArcCosDeg(double x) { return std::acos(std::clamp(x, -1.0, 1.0)) * (180 / std::numbers::pi); }

// A negative direction, one turn further. One above 360 stays: result files hold it so for grids turned backwards.
inline double LiftedDirection(double degrees) { return degrees < 0 ? degrees + 360 : degrees; }

}  // namespace quorvel
