#include "kernel/surfaces/SoilTile.h"

namespace quorvel {

void SoilTile::SetColumn(int column, const double* diffusivity, const double* old, const double* source, double dt) {
  const double perStep = 1 / dt;
  for (int n = 0; n <= SoilLayers; ++n) {
    diffusivity_[n][column] = diffusivity[n];
    rhs_[n][column] = old[n] * perStep + source[n];
  }
  rhs_[0][column] = old[0];
  rhs_[SoilLayers][column] = old[SoilLayers];
}

// What a node exchanges with the next one, m/s: the diffusivity at the layers' common face over their distance.
SoilTile::Row SoilTile::ExchangeBelow(int node) const {
  const double here = SoilLayerThickness[node], next = SoilLayerThickness[node + 1], distance = (here + next) / 2;
  const double shareHere = next / (here + next) / distance, shareNext = here / (here + next) / distance;
  const Row &K = diffusivity_[node], &KNext = diffusivity_[node + 1];
  Row exchange;
#pragma omp simd
  for (int c = 0; c < Columns; ++c)
    exchange[c] = K[c] == NoExchange || KNext[c] == NoExchange ? 0 : shareHere * K[c] + shareNext * KNext[c];
  return exchange;
}

void SoilTile::Solve(double dt) {
  const double perStep = 1 / dt;
  Row above = ExchangeBelow(0), lower, diagonal, upper;
  const auto equationsOf = [&](int n) {
    if (n == 0 || n == SoilLayers) {
      lower.fill(0), diagonal.fill(1), upper.fill(0);
    } else {
      const Row below = ExchangeBelow(n);
      const double perThickness = 1 / SoilLayerThickness[n];
#pragma omp simd
      for (int c = 0; c < Columns; ++c) {
        lower[c] = -above[c] * perThickness;
        upper[c] = -below[c] * perThickness;
        diagonal[c] = perStep - lower[c] - upper[c];
      }
      above = below;
    }
    return NodeEquations{lower.data(), diagonal.data(), upper.data(), rhs_[n].data()};
  };
  batch_.Solve(0, SoilLayers, Columns, equationsOf, [this](int n) { return solution_[n].data(); });
}

}  // namespace quorvel
