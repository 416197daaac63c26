#include "kernel/surfaces/soil/SoilTile.h"

#include <cmath>

namespace quorvel {

namespace {

// What a node exchanges with the next one is the conductivity at the layers' common face over their distance: these are
// the shares of both nodes in it, 1/m.
struct Face {
  double here, next;
};
constexpr auto FaceBelow = [] {
  std::array<Face, SoilLayers> faces{};
  for (int n = 0; n < SoilLayers; ++n) {
    const double here = SoilLayerThickness[n], next = SoilLayerThickness[n + 1], distance = (here + next) / 2;
    faces[n] = {next / (here + next) / distance, here / (here + next) / distance};
  }
  return faces;
}();

double Exchange(const Face& face, double conductivity, double conductivityNext) {
  return conductivity == NoExchange || conductivityNext == NoExchange
             ? 0
             : face.here * conductivity + face.next * conductivityNext;
}

}  // namespace

void SoilTile::SetColumn(int column, const double* conductivity, const double* perCapacity, const double* old,
                         const double* source, double dt) {
  for (int n = 0; n <= SoilLayers; ++n) {
    conductivity_[n][column] = conductivity[n];
    perHeld_[n][column] = dt * PerThickness[n] * (perCapacity ? perCapacity[n] : 1);
    old_[n][column] = old[n];
    values_[n][column] = old[n] + source[n] * dt;
  }
  values_[0][column] = old[0];
  values_[SoilLayers][column] = old[SoilLayers];
}

// Elimination from the surface down, then substitution back. Dividing by the pivot of each node would make every node
// wait for the division of the one before it. So all is multiplied by the product p of the pivots so far, and the
// divisions stand beside the recurrence: without a difference in it, nothing is lost by rounding either.
void SoilTile::Solve(double dt) {
  std::array<Row, SoilLayers + 1> factors;  // of each node: what the value below adds to its own
  Row above, p, q, y;                       // q: p without the exchange with the node below
#pragma omp simd
  for (int c = 0; c < Columns; ++c) {
    above[c] = Exchange(FaceBelow[0], conductivity_[0][c], conductivity_[1][c]);
    p[c] = q[c] = 1, y[c] = values_[0][c];
  }
  for (int n = 1; n < SoilLayers; ++n) {
    const Face face = FaceBelow[n];
#pragma omp simd
    for (int c = 0; c < Columns; ++c) {
      const double below = Exchange(face, conductivity_[n][c], conductivity_[n + 1][c]);
      const double fromAbove = above[c] * perHeld_[n][c], fromBelow = below * perHeld_[n][c] * p[c];
      above[c] = below;
      y[c] = values_[n][c] * p[c] + fromAbove * y[c];
      q[c] = p[c] + fromAbove * q[c];
      p[c] = q[c] + fromBelow;
      const double reciprocal = 1 / p[c];
      values_[n][c] = y[c] * reciprocal, factors[n][c] = fromBelow * reciprocal;
    }
  }

  Row x{}, largest{};
  factors[SoilLayers].fill(0);
  for (int n = SoilLayers; n > 0; --n)
#pragma omp simd
    for (int c = 0; c < Columns; ++c) {
      x[c] = values_[n][c] + factors[n][c] * x[c];
      values_[n][c] = x[c];
      largest[c] = LargerChange(std::abs(x[c] - old_[n][c]), largest[c]);
    }
  for (int c = 0; c < Columns; ++c) largestChange_[c] = largest[c] / dt;
}

double SoilTile::TakeOver(int column, double* values) const {
  for (int k = 1; k < SoilLayers; ++k) values[k] = values_[k][column];
  return largestChange_[column];
}

}  // namespace quorvel
