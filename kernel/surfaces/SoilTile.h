#pragma once

#include <array>

#include "kernel/atmosphere/LineBatch.h"
#include "kernel/surfaces/SoilLayers.h"

namespace quorvel {

inline constexpr double NoExchange = -1;  // diffusivity of a layer that exchanges nothing with its neighbours

// Eight soil columns side by side, so that one vector loop advances them together: an implicit step of diffusion with
// sources. The surface and the last layer are held.
class SoilTile {
 public:
  static constexpr int Columns = 8;

  // Diffusivities (m²/s), old values and sources (per s), by node.
  void SetColumn(int column, const double* diffusivity, const double* old, const double* source, double dt);
  void Solve(double dt);
  double Solution(int column, int node) const { return solution_[node][column]; }

 private:
  using Row = std::array<double, Columns>;
  Row ExchangeBelow(int node) const;

  std::array<Row, SoilLayers + 1> diffusivity_{}, rhs_{}, solution_{};
  LineBatch batch_{SoilLayers + 1, Columns};
};

}  // namespace quorvel
