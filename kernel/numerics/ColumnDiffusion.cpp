#include "kernel/numerics/ColumnDiffusion.h"

#include <algorithm>
#include <cassert>
#include <cmath>

#include "common/system/Field.h"
#include "kernel/model/Constants.h"
#include "kernel/numerics/LargestChange.h"
#include "kernel/numerics/lines/GridLines.h"

namespace quorvel {

namespace {

// Work memory by node; each thread has its own.
double* WorkRow(int row, int nodes) {
  thread_local Field2<double> rows;
  if (rows.SizeJ() < nodes) rows.Resize(6, nodes);
  return &rows(row, 0);
}

bool IsInactive(double K) { return std::abs(K - InactiveNode) <= CompareEpsilon; }

// Exchange between a node and the next one over their distance, m/s. The coefficient at their interface is held in
// single precision.
double ExchangeWithNext(const double* dz, const double* K, int n) {
  const float dzHere = dz[n], dzNext = dz[n + 1], KHere = K[n], KNext = K[n + 1];
  const double distances = double(dzHere) + dzNext;
  const float interface = (double(dzHere) * KNext + double(dzNext) * KHere) / distances;
  return IsInactive(K[n]) || IsInactive(K[n + 1]) ? 0 : interface / (0.5 * distances);
}

// Inner rows without sources: what the exchange with both neighbours takes off a node and gives to it.
void SetExchange(const ColumnEquations& rows, int first, int last, const double* dz, const double* K,
                 double reciprocalDt) {
  double* withNext = WorkRow(4, last + 1);
  for (int n = first; n < last; ++n) withNext[n] = ExchangeWithNext(dz, K, n);
  for (int n = first + 1; n < last; ++n) {
    const float toLower = withNext[n - 1] / dz[n], toUpper = withNext[n] / dz[n];
    rows.lower[n] = -toLower;
    rows.upper[n] = -toUpper;
    rows.diagonal[n] = double(toLower) + toUpper + reciprocalDt;
  }
}

void SetEnds(const ColumnEquations& rows, int first, int last, const double* dz, const double* old, double dt,
             ColumnEnd atFirst, ColumnEnd atLast) {
  rows.diagonal[first] = rows.diagonal[last] = 1;
  rows.upper[first] = atFirst.gradient ? -1 : 0;
  rows.rhs[first] =
      atFirst.gradient ? -atFirst.value * (dz[first] + dz[first + 1]) / 2 : old[first] + atFirst.value * dt;
  rows.lower[last] = atLast.gradient ? -1 : 0;
  rows.rhs[last] = atLast.gradient ? atLast.value * (dz[last - 1] + dz[last]) / 2 : old[last] + atLast.value * dt;
}

template <class SinkOf, class SourceOf>
double ImplicitStep(int first, int last, const double* dz, const double* K, const double* old, const SinkOf& sinkOf,
                    const SourceOf& sourceOf, double dt, ColumnEnd atFirst, ColumnEnd atLast, double* result) {
  assert(first >= 0 && first < last);
  const int nodes = last + 1;
  const ColumnEquations rows{WorkRow(0, nodes), WorkRow(1, nodes), WorkRow(2, nodes), WorkRow(3, nodes)};
  const double reciprocalDt = 1 / dt;
  SetExchange(rows, first, last, dz, K, reciprocalDt);
  for (int n = first + 1; n < last; ++n) {
    rows.diagonal[n] -= sinkOf(n);
    rows.rhs[n] = old[n] * reciprocalDt + sourceOf(n);
  }
  SetEnds(rows, first, last, dz, old, dt, atFirst, atLast);
  double* solution = rows.rhs;
  SolveTridiagonal(rows.lower, rows.diagonal, rows.upper, rows.rhs, first, last, solution);

  double largest = 0;
  for (int n = first + 1; n < last; ++n) largest = std::max(largest, SizeOfChange(solution[n] - old[n]));
  std::copy(solution + first, solution + last + 1, result + first);
  return largest / (dt + 1e-8);
}

double None(int) { return 0; }

}  // namespace

void SolveTridiagonal(const double* lower, const double* diagonal, const double* upper, const double* rhs, int first,
                      int last, double* result) {
  double* factor = WorkRow(5, last + 1);
  double reciprocal = 1 / diagonal[first];
  result[first] = rhs[first] * reciprocal;
  for (int n = first + 1; n <= last; ++n) {
    factor[n] = upper[n - 1] * reciprocal;
    reciprocal = 1 / (diagonal[n] - lower[n] * factor[n]);
    result[n] = (rhs[n] - lower[n] * result[n - 1]) * reciprocal;
  }
  for (int n = last - 1; n >= first; --n) result[n] -= factor[n + 1] * result[n + 1];
}

double SolveDiffusion1D(int first, int last, const double* dz, const double* K, const double* old, double dt,
                        ColumnEnd atFirst, ColumnEnd atLast, double* result) {
  return ImplicitStep(first, last, dz, K, old, None, None, dt, atFirst, atLast, result);
}

double SolveDiffusion1DSource(int first, int last, const double* dz, const double* K, const double* old,
                              const double* source, double dt, ColumnEnd atFirst, ColumnEnd atLast, double* result) {
  return ImplicitStep(
      first, last, dz, K, old, None, [=](int n) { return source[n]; }, dt, atFirst, atLast, result);
}

double SolveDiffusion1DSourceSink(int first, int last, const double* dz, const double* K, const double* old,
                                  const double* sink, const double* source, double dt, ColumnEnd atFirst,
                                  ColumnEnd atLast, double* result) {
  return ImplicitStep(
      first, last, dz, K, old, [=](int n) { return sink[n]; }, [=](int n) { return source[n]; }, dt, atFirst, atLast,
      result);
}

}  // namespace quorvel
