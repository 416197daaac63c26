#pragma once

namespace quorvel {

// Implicit diffusion in a column of nodes: the one-dimensional columns of the air and the columns of the soil.

// What holds at the first or the last node of a column.
struct ColumnEnd {
  bool gradient = false;  // the gradient to the neighbour node is given; otherwise the rate of change of the node
  double value = 0;       // per m or per s; a rate of 0 holds the node
};
inline constexpr ColumnEnd HeldEnd{};

inline constexpr double InactiveNode = -1;  // exchange coefficient of a node without exchange with its neighbours

// Advances the nodes first to last by one implicit step of dt seconds and returns the largest rate of change of an
// inner node, per s. All arrays are indexed by node: thickness dz (m), exchange coefficient K (m²/s), the old values, a
// source (per s) and a sink (rate in 1/s times the new value; negative = destruction). `result` may be `old`.
double SolveDiffusion1D(int first, int last, const double* dz, const double* K, const double* old, double dt,
                        ColumnEnd atFirst, ColumnEnd atLast, double* result);
double SolveDiffusion1DSource(int first, int last, const double* dz, const double* K, const double* old,
                              const double* source, double dt, ColumnEnd atFirst, ColumnEnd atLast, double* result);
double SolveDiffusion1DSourceSink(int first, int last, const double* dz, const double* K, const double* old,
                                  const double* sink, const double* source, double dt, ColumnEnd atFirst,
                                  ColumnEnd atLast, double* result);

// Solves lower[n]·x[n-1] + diagonal[n]·x[n] + upper[n]·x[n+1] = rhs[n] for the nodes first to last. `result` may be
// `rhs`.
void SolveTridiagonal(const double* lower, const double* diagonal, const double* upper, const double* rhs, int first,
                      int last, double* result);

// The larger one in single precision; b when either is not a number.
inline float MaxOfTwo(float a, float b) { return a > b ? a : b; }

}  // namespace quorvel
