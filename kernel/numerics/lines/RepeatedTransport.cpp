#include "kernel/numerics/lines/RepeatedTransport.h"

#include <algorithm>

#include "kernel/model/ParallelFor.h"
#include "kernel/numerics/lines/TransportColumn.h"

namespace quorvel {

void RepeatedTransport::Allocate() {
  const auto resize = [](Field3<float>& field) { field.Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1); };
  for (const int axis : {X, Y, Z}) resize(inflowBefore_[axis]), resize(inflowBehind_[axis]);
  for (Sweep* sweep : {&alongX_, &alongY_}) resize(sweep->ofChange), resize(sweep->ofBefore), resize(sweep->ofBehind);
  resize(diagonal_), resize(change_);
}

// Sets the equations of all three sweeps: what the neighbours bring, the diagonals (in ofBehind for the time being),
// and the factor of the change so far.
void RepeatedTransport::SetEquations(const Transport& transport, int i, int j) {
  const ColumnAxis<X> x(transport, i, j);
  const ColumnAxis<Y> y(transport, i, j);
  const ColumnAxis<Z> z(transport, i, j);
  const double *air = AirOfColumn(i, j), perStep = 1 / dt_;
  const auto column = [=](Field3<float>& field) { return field.Column(i, j); };
  const auto set = [=](const auto& axis, int k, double factor, float* before, float* behind, float* diagonal) {
    const Inflow in = axis(k);
    before[k] = static_cast<float>(air[k] * in.before), behind[k] = static_cast<float>(air[k] * in.behind);
    diagonal[k] = static_cast<float>(factor + air[k] * (in.before + in.behind + axis.Divergence(k)));
  };
  float *xBefore = column(inflowBefore_[X]), *xBehind = column(inflowBehind_[X]), *xDiagonal = column(alongX_.ofBehind);
  float *yBefore = column(inflowBefore_[Y]), *yBehind = column(inflowBehind_[Y]), *yDiagonal = column(alongY_.ofBehind);
  float *zBefore = column(inflowBefore_[Z]), *zBehind = column(inflowBehind_[Z]), *zDiagonal = column(diagonal_);
  float* factors = column(change_);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const double factor = perStep - air[k] * (x.Divergence(k) + y.Divergence(k) + z.Divergence(k));
    factors[k] = static_cast<float>(factor);
    set(x, k, factor, xBefore, xBehind, xDiagonal);
    set(y, k, factor, yBefore, yBehind, yDiagonal);
    set(z, k, factor, zBefore, zBehind, zDiagonal);
  }
}

// Solves the equations of a column for its own change; the column before it has been through this, or is the border,
// whose shares stay 0.
void RepeatedTransport::Eliminate(Sweep& sweep, int axis, int i, int j) {
  const float *before = inflowBefore_[axis].Column(i, j), *behind = inflowBehind_[axis].Column(i, j);
  const float *factor = change_.Column(i, j), *fromHere = At(sweep.ofBehind, i, j, -Along[axis]);
  float *ofChange = sweep.ofChange.Column(i, j), *ofBefore = sweep.ofBefore.Column(i, j);
  float* ofBehind = sweep.ofBehind.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const float reciprocal = 1 / (ofBehind[k] - before[k] * fromHere[k]);
    ofChange[k] = factor[k] * reciprocal;
    ofBefore[k] = before[k] * reciprocal;
    ofBehind[k] = behind[k] * reciprocal;
  }
}

void RepeatedTransport::Prepare(const Transport& transport, double dt) {
  dt_ = dt;
  SetGridSizes();
  ParallelFor(2, NX - 1, [&](int i) {
    for (int j = 2; j < NY; ++j) SetEquations(transport, i, j), Eliminate(alongY_, Y, i, j);
  });
  ParallelForRows({2, NY - 1}, [&](Range rows) {
    for (int i = 2; i < NX; ++i)
      for (int j = rows.first; j <= rows.last; ++j) Eliminate(alongX_, X, i, j);
  });
}

void RepeatedTransport::SweepAlongZ(const Transport& transport, int i, const AddTerms& addTerms) {
  const auto equationsOf = [&](int j, const ColumnEquationsOf<float>& equations) {
    const TransportTerms terms = TermsOf(addTerms, i, j);
    const Field3<double>& field = transport.field;
    const double *value = At(field, i, j, Here), *below = At(field, i, j, -Along[Z]),
                 *above = At(field, i, j, Along[Z]);
    const double *west = At(field, i, j, -Along[X]), *east = At(field, i, j, Along[X]);
    const double *south = At(field, i, j, -Along[Y]), *north = At(field, i, j, Along[Y]);
    const float *fromWest = inflowBefore_[X].Column(i, j), *fromEast = inflowBehind_[X].Column(i, j);
    const float *fromSouth = inflowBefore_[Y].Column(i, j), *fromNorth = inflowBehind_[Y].Column(i, j);
    const float *fromBelow = inflowBefore_[Z].Column(i, j), *fromAbove = inflowBehind_[Z].Column(i, j);
    const float* diagonal = diagonal_.Column(i, j);
#pragma omp simd
    for (int k = 1; k < NZ; ++k) {
      const double here = value[k];
      const double change = fromWest[k] * (west[k] - here) + fromEast[k] * (east[k] - here) +
                            fromSouth[k] * (south[k] - here) + fromNorth[k] * (north[k] - here) +
                            fromBelow[k] * (below[k] - here) + fromAbove[k] * (above[k] - here);
      equations.lower[k] = -fromBelow[k];
      equations.diagonal[k] = static_cast<float>(diagonal[k] - terms.rate[k]);
      equations.upper[k] = -fromAbove[k];
      equations.rhs[k] = static_cast<float>(change + terms.rate[k] * here + terms.source[k]);
    }
    equations.SetEnd(0, static_cast<float>(transport.bottom.value_or(value[0]) - value[0]));
    equations.SetEnd(NZ, static_cast<float>(transport.top - value[NZ]));
  };
  GridLines::OfThisThread().SolveColumns<float>({2, NY - 1}, {0, NZ}, equationsOf, [&](int j, const float* solution) {
    std::copy(solution + 1, solution + NZ, change_.Column(i, j) + 1);
  });
}

// Runs along `nodes` places of `values` cells each, from the column (i, j) on.
void RepeatedTransport::Apply(const Sweep& sweep, int i, int j, std::ptrdiff_t toNextNode, int nodes,
                              std::ptrdiff_t values) {
  float* change = change_.Column(i, j);
  const float *ofChange = sweep.ofChange.Column(i, j), *ofBefore = sweep.ofBefore.Column(i, j);
  for (int n = 0; n < nodes; ++n) {
    const float* before = change - toNextNode;
#pragma omp simd
    for (std::ptrdiff_t m = 0; m < values; ++m) change[m] = ofChange[m] * change[m] + ofBefore[m] * before[m];
    change += toNextNode, ofChange += toNextNode, ofBefore += toNextNode;
  }
  const float* ofBehind = sweep.ofBehind.Column(i, j) + nodes * toNextNode;
  for (int n = 0; n < nodes; ++n) {
    const float* behind = change;
    change -= toNextNode, ofBehind -= toNextNode;
#pragma omp simd
    for (std::ptrdiff_t m = 0; m < values; ++m) change[m] += ofBehind[m] * behind[m];
  }
}

LargestChange RepeatedTransport::Advance(const Transport& transport, const AddTerms& addTerms, const ClipColumn& clip) {
  const std::ptrdiff_t toNextJ = change_.Column(0, 1) - change_.Column(0, 0);
  const std::ptrdiff_t toNextI = change_.Column(1, 0) - change_.Column(0, 0);
  ParallelFor(2, NX - 1, [&](int i) { SweepAlongZ(transport, i, addTerms); });
  ParallelForRows({2, NY - 1}, [&](Range rows) {
    for (int j = rows.first; j <= rows.last; ++j)
      for (const LateralEnd& end : EndsAlongX(transport.ends, j)) SetChangeAtEnd(transport, end, change_);
    Apply(alongX_, 2, rows.first, toNextI, NX - 2, (rows.last - rows.first + 1) * toNextJ);
  });
  return FindLargestChange(2, NX - 1, [&](int i) {
    for (const LateralEnd& end : EndsAlongY(transport.ends, i)) SetChangeAtEnd(transport, end, change_);
    Apply(alongY_, i, 2, toNextJ, NY - 2, toNextJ);
    LargestChange largest;
    for (int j = 2; j < NY; ++j) TakeColumn(transport, i, j, change_.Column(i, j), clip, largest);
    return largest;
  });
}

}  // namespace quorvel
