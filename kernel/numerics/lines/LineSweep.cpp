#include "kernel/numerics/lines/LineSweep.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <sstream>

#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridCell.h"
#include "kernel/numerics/lines/TransportColumn.h"

namespace quorvel {

namespace {

constexpr const Field3<std::uint8_t>* SingleWalls[] = {&SingleWallX, &SingleWallY, &SingleWallZ};

// Mixing through the faces of a column towards the cells before (or, of the next cells, behind) it: the exchange
// coefficient there over the distance of the two centres. None with solid cells and through single walls.
template <GridAxis Axis>
void SetMixing(const Transport& transport, int i, int j, double* mixing) {
  const int last = Axis == Z ? NZ : NZ - 1;
  const std::uint8_t *air = At(AirCell, i, j, Here), *airBefore = At(AirCell, i, j, -Along[Axis]);
  for (int k = 1; k <= last; ++k) mixing[k] = air[k] & airBefore[k];
  if (transport.singleWallsSeparate && HasSingleWalls) {
    const std::uint8_t* wall = SingleWalls[Axis]->Column(i, j);
    for (int k = 1; k <= last; ++k)
      if (wall[k]) mixing[k] = 0;
  }

  const Field3<double>& K = Axis == Z ? transport.exchangeVert : transport.exchangeHor;
  const double *KBefore = At(K, i, j, -Along[Axis]), *KHere = At(K, i, j, Here);
  const auto lower = ByLevel<Axis>(GridSizes[Axis].lower, i, j), upper = ByLevel<Axis>(GridSizes[Axis].upper, i, j);
  const auto perDistance = ByLevel<Axis>(GridSizes[Axis].perCentres, i, j);
#pragma omp simd
  for (int k = 1; k <= last; ++k) mixing[k] *= perDistance[k] * (lower[k] * KBefore[k] + upper[k] * KHere[k]);
}

// All sweeps are solved for the change of the field, so that what is at rest stays at rest to the last digit.

// The first sweep: implicit along one axis, the two others and all sources with the old values.
template <GridAxis Implicit, GridAxis Other, GridAxis Third>
void FirstEquations(const Transport& transport, double perStep, int i, int j, const AddTerms& addTerms,
                    const ColumnEquations& equations) {
  const TransportTerms terms = TermsOf(addTerms, i, j);
  const Field3<double>& field = transport.field;
  const ColumnAxis<Implicit> implicit(transport, i, j);
  const ColumnAxis<Other> other(transport, i, j);
  const ColumnAxis<Third> third(transport, i, j);
  const double *value = At(field, i, j, Here), *air = AirOfColumn(i, j);
  const double *before = At(field, i, j, -Along[Implicit]), *behind = At(field, i, j, Along[Implicit]);
  const double *otherBefore = At(field, i, j, -Along[Other]), *otherBehind = At(field, i, j, Along[Other]);
  const double *thirdBefore = At(field, i, j, -Along[Third]), *thirdBehind = At(field, i, j, Along[Third]);
  double* divergences = AdiRateA.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const Inflow in = implicit(k);
    const double acrossDivergence = other.Divergence(k) + third.Divergence(k);
    const double change = in.Change(before[k], value[k], behind[k]) +
                          other(k).Change(otherBefore[k], value[k], otherBehind[k]) +
                          third(k).Change(thirdBefore[k], value[k], thirdBehind[k]);
    divergences[k] = air[k] * (implicit.Divergence(k) + acrossDivergence);
    equations.lower[k] = -air[k] * in.before;
    equations.diagonal[k] = perStep + air[k] * (in.before + in.behind - acrossDivergence) - terms.rate[k];
    equations.upper[k] = -air[k] * in.behind;
    equations.rhs[k] = air[k] * change + terms.rate[k] * value[k] + terms.source[k];
  }
}

// A later sweep replaces the explicit treatment of its axis by the implicit one in the change so far.
template <GridAxis Axis>
void CorrectionEquations(const Transport& transport, double perStep, int i, int j, const ColumnEquations& equations) {
  const ColumnAxis<Axis> axis(transport, i, j);
  const double *air = AirOfColumn(i, j), *change = AdiNew.Column(i, j), *divergence = AdiRateA.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const Inflow in = axis(k);
    equations.lower[k] = -air[k] * in.before;
    equations.diagonal[k] = perStep + air[k] * (in.before + in.behind + axis.Divergence(k)) - divergence[k];
    equations.upper[k] = -air[k] * in.behind;
    equations.rhs[k] = (perStep - divergence[k]) * change[k];
  }
}

LineEnds ChangesAtEnds(const Transport& transport, const std::array<LateralEnd, 2>& ends) {
  const auto end = [&](const LateralEnd& each) {
    const bool follows = SetChangeAtEnd(transport, each, AdiNew);
    return LineEnd{AdiNew.Column(each.here.i, each.here.j), follows};
  };
  return {end(ends[0]), end(ends[1])};
}

Range Levels() { return {1, NZ - 1}; }

// The sweeps along each axis; those along y and z of one row i. equationsOf(i, j, equations) fills the inner levels of
// a column.
template <class EquationsOf>
void SweepAlongX(const Transport& transport, const EquationsOf& equationsOf) {
  ParallelForRows({2, NY - 1}, [&](Range rows) {
    GridLines::OfThisThread().SolveRows(
        rows, {1, NX}, Levels(), [&](int j) { return ChangesAtEnds(transport, EndsAlongX(transport.ends, j)); },
        [&](int j, int i, const ColumnEquations& equations) { equationsOf(i, j, equations); },
        [&](int j, int i) { return AdiNew.Column(i, j); });
  });
}

void SweepAlongY(const Transport& transport, int row, double perStep) {
  GridLines::OfThisThread().SolveRows(
      {row, row}, {1, NY}, Levels(), [&](int i) { return ChangesAtEnds(transport, EndsAlongY(transport.ends, i)); },
      [&](int i, int j, const ColumnEquations& equations) {
        CorrectionEquations<Y>(transport, perStep, i, j, equations);
      },
      [&](int i, int j) { return AdiNew.Column(i, j); });
}

template <class EquationsOf, class Take>
void SweepAlongZ(const Transport& transport, int i, const EquationsOf& equationsOf, const Take& take) {
  GridLines::OfThisThread().SolveColumns(
      {2, NY - 1}, {0, NZ},
      [&](int j, const ColumnEquations& equations) {
        equationsOf(j, equations);
        const double* old = transport.field.Column(i, j);
        equations.SetEnd(0, transport.bottom.value_or(old[0]) - old[0]);
        equations.SetEnd(NZ, transport.top - old[NZ]);
      },
      take);
}

}  // namespace

LateralEnds EndsByType(int boundaryType, const std::vector<double>& column) {
  LateralEnds ends;
  if (boundaryType == 2) ends.inflow = column.data();
  ends.cyclic = boundaryType == 3;
  return ends;
}

void PrepareMixing(const Transport& transport) {
  SetGridSizes();
  ParallelFor(2, NX, [&](int i) {
    for (int j = 2; j <= NY; ++j) {
      SetMixing<X>(transport, i, j, MixingThroughFaces[X]->Column(i, j));
      SetMixing<Y>(transport, i, j, MixingThroughFaces[Y]->Column(i, j));
      SetMixing<Z>(transport, i, j, MixingThroughFaces[Z]->Column(i, j));
    }
  });
}

LargestChange AdvanceTransport(const Transport& transport, double dt, const AddTerms& addTerms,
                               const ClipColumn& clip) {
  if (!transport.mixingPrepared) PrepareMixing(transport);
  SetGridSizes();
  const double perStep = 1 / dt;
  if (transport.order == SweepOrder::ZXY) {
    ParallelFor(2, NX - 1, [&](int i) {
      SweepAlongZ(
          transport, i,
          [&](int j, const ColumnEquations& equations) {
            FirstEquations<Z, X, Y>(transport, perStep, i, j, addTerms, equations);
          },
          [&](int j, const double* values) { std::copy(values + 1, values + NZ, AdiNew.Column(i, j) + 1); });
    });
    SweepAlongX(transport, [&](int i, int j, const ColumnEquations& equations) {
      CorrectionEquations<X>(transport, perStep, i, j, equations);
    });
    return FindLargestChange(2, NX - 1, [&](int i) {
      SweepAlongY(transport, i, perStep);
      LargestChange largest;
      for (int j = 2; j < NY; ++j) TakeColumn(transport, i, j, AdiNew.Column(i, j), clip, largest);
      return largest;
    });
  }
  SweepAlongX(transport, [&](int i, int j, const ColumnEquations& equations) {
    FirstEquations<X, Y, Z>(transport, perStep, i, j, addTerms, equations);
  });
  return FindLargestChange(2, NX - 1, [&](int i) {
    SweepAlongY(transport, i, perStep);
    LargestChange largest;
    SweepAlongZ(
        transport, i,
        [&](int j, const ColumnEquations& equations) { CorrectionEquations<Z>(transport, perStep, i, j, equations); },
        [&](int j, const double* values) { TakeColumn(transport, i, j, values, clip, largest); });
    return largest;
  });
}

void WarnOfInstability(const std::string& rate, const LargestChange& largest) {
  if (largest.value <= 200) return;
  std::ostringstream text;
  text << "WARNING: " << rate << ">200. Instability. Max " << rate << " found at " << largest.i << "," << largest.j
       << "," << largest.k << " (incl. nesting grids)";
  PostLogLine(text.str(), fStWarning);
}

}  // namespace quorvel
