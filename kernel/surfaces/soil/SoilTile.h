#pragma once

#include <array>
#include <bit>
#include <cstdint>

#include "kernel/surfaces/soil/SoilLayers.h"

namespace quorvel {

// The larger of two changes without sign. One that is not finite is larger than all others: read as whole numbers, the
// values have that order.
inline double LargerChange(double a, double b) {
  return std::bit_cast<std::int64_t>(a) > std::bit_cast<std::int64_t>(b) ? a : b;
}

// Eight soil columns side by side, so that one vector loop advances them together: an implicit step of diffusion with
// sources. The surface and the last layer are held.
class SoilTile {
 public:
  static constexpr int Columns = 8;

  // Conductivities, 1 / capacity for the conducted quantity (none: all 1), old values and sources (per s), by node.
  void SetColumn(int column, const double* conductivity, const double* perCapacity, const double* old,
                 const double* source, double dt);
  void Solve(double dt);
  // Puts the new values of the layers in the place of the old ones; returns their largest change, per s.
  double TakeOver(int column, double* values) const;

 private:
  using Row = std::array<double, Columns>;

  alignas(64) std::array<Row, SoilLayers + 1> conductivity_{}, perHeld_{}, old_{}, values_{};
  Row largestChange_{};
};

}  // namespace quorvel
