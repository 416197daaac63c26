#include "kernel/atmosphere/LineSweep.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <sstream>

#include "kernel/atmosphere/GridAxes.h"
#include "kernel/atmosphere/GridLines.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Log.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/surfaces/Buildings.h"
#include "kernel/surfaces/GridCell.h"

namespace quorvel {

namespace {

constexpr const Field3<double>* Faces[] = {&UFace, &VFace, &WFace};
constexpr const Field3<std::uint8_t>* SingleWalls[] = {&SingleWallX, &SingleWallY, &SingleWallZ};
constexpr const std::vector<double>* Reciprocals[] = {&RDX, &RDY, &RDZ};

// Mixing through the lower faces of all cells, where PrepareMixing has been called. The flow keeps its weights there.
constexpr Field3<double>* PreparedMixing[] = {&AdiCoefSouth, &AdiCoefCentreY, &AdiCoefNorth};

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

// What the cells before and behind a cell bring into it, 1/s.
struct Inflow {
  double before, behind;

  double Change(double valueBefore, double value, double valueBehind) const {
    return before * (valueBefore - value) + behind * (valueBehind - value);
  }
};

// One axis of a column of cells: advection with the upwind value, and mixing, through the faces before and behind.
template <GridAxis Axis>
class ColumnAxis {
 public:
  ColumnAxis(const Transport& transport, int i, int j)
      : wind_(At(*Faces[Axis], i, j, Here)),
        windBehind_(At(*Faces[Axis], i, j, Along[Axis])),
        perSize_(ByLevel<Axis>(transport.exactSizes ? GridSizes[Axis].perSize : *Reciprocals[Axis], i, j)),
        factor_(transport.exchangeFactor) {
    if (transport.mixingPrepared) {
      mixing_ = At(*PreparedMixing[Axis], i, j, Here), mixingBehind_ = At(*PreparedMixing[Axis], i, j, Along[Axis]);
      return;
    }
    GridLines& lines = GridLines::OfThisThread();
    double *mixing = lines.WorkRow(3 + 2 * Axis), *behind = Axis == Z ? mixing + 1 : lines.WorkRow(4 + 2 * Axis);
    SetMixing<Axis>(transport, i, j, mixing);
    if (Axis != Z) SetMixing<Axis>(transport, i + Along[Axis].i, j + Along[Axis].j, behind);
    mixing_ = mixing, mixingBehind_ = behind;
  }

  Inflow operator()(int k) const {
    return {perSize_[k] * (std::max(wind_[k], 0.0) + factor_ * mixing_[k]),
            perSize_[k] * (factor_ * mixingBehind_[k] - std::min(windBehind_[k], 0.0))};
  }
  double Divergence(int k) const { return perSize_[k] * (windBehind_[k] - wind_[k]); }

 private:
  const double *wind_, *windBehind_;
  decltype(ByLevel<Axis>(RDX, 0, 0)) perSize_;
  double factor_;
  const double *mixing_, *mixingBehind_;
};

// Solid cells take part in nothing but their own sources.
const double* AirOfColumn(int i, int j) {
  double* air = GridLines::OfThisThread().WorkRow(2);
  std::copy_n(AirCell.Column(i, j), NZ, air);
  return air;
}

// All sweeps are solved for the change of the field, so that what is at rest stays at rest to the last digit.

// The first sweep: implicit along one axis, the two others and all sources with the old values.
template <GridAxis Implicit, GridAxis Other, GridAxis Third>
void FirstEquations(const Transport& transport, double perStep, int i, int j, const AddTerms& addTerms,
                    const ColumnEquations& equations) {
  GridLines& lines = GridLines::OfThisThread();
  const TransportTerms terms{lines.WorkRow(0), lines.WorkRow(1)};
  for (double* row : {terms.source, terms.rate}) std::fill_n(row, NZ, 0);
  addTerms(i, j, terms);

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

// The end of a horizontal line at the column `end`: the change to its new value, which AdiNew takes.
LineEnd ChangeAtEnd(const Transport& transport, bool isInflow, tGridCell2D end, tGridCell2D opposite,
                    tGridCell2D inner) {
  const LateralEnds& ends = transport.ends;
  const Field3<double>& field = transport.field;
  const double *old = field.Column(end.i, end.j), *now = old;
  if (isInflow && ends.cyclic)
    now = field.Column(opposite.i, opposite.j);
  else if (isInflow && ends.inflow)
    now = ends.inflow;
  const bool follows = now == old && ends.zeroGradient;
  if (follows) now = field.Column(inner.i, inner.j);
  double* change = AdiNew.Column(end.i, end.j);
  for (int k = 1; k < NZ; ++k) change[k] = now[k] - old[k];
  return {change, follows};
}

// Puts the new values of a finished column into the field; `largest` takes their changes.
void TakeColumn(const Transport& transport, int i, int j, const double* changes, const ClipColumn& clip,
                LargestChange& largest) {
  double* field = transport.field.Column(i, j);
  const std::uint8_t* air = AirCell.Column(i, j);
  const auto change = [=](int k) { return changes[k]; };
  if (transport.watchSolidCells)
    largest.TakeColumn(i, j, 1, NZ - 1, change);
  else if (largest.IsExceeded(1, NZ - 1, change))
    largest.TakeColumn(i, j, 1, NZ - 1, [=](int k) { return air[k] ? change(k) : 0; });
#pragma omp simd
  for (int k = 1; k < NZ; ++k) field[k] += changes[k];
  if (transport.bottom) field[0] = *transport.bottom;
  field[NZ] = transport.top;
  if (clip) clip(i, j);
}

Range Levels() { return {1, NZ - 1}; }

// The sweeps along each axis; those along y and z of one row i. equationsOf(i, j, equations) fills the inner levels of
// a column.
template <class EquationsOf>
void SweepAlongX(const Transport& transport, const EquationsOf& equationsOf) {
  const int inflow = transport.ends.inflowI;
  ParallelForRows({2, NY - 1}, [&](Range rows) {
    GridLines::OfThisThread().SolveRows(
        rows, {1, NX}, Levels(),
        [&](int j) {
          return LineEnds{ChangeAtEnd(transport, inflow == 1, {1, j}, {NX, j}, {2, j}),
                          ChangeAtEnd(transport, inflow == NX, {NX, j}, {1, j}, {NX - 1, j})};
        },
        [&](int j, int i, const ColumnEquations& equations) { equationsOf(i, j, equations); },
        [&](int j, int i) { return AdiNew.Column(i, j); });
  });
}

void SweepAlongY(const Transport& transport, int row, double perStep) {
  const int inflow = transport.ends.inflowJ;
  GridLines::OfThisThread().SolveRows(
      {row, row}, {1, NY}, Levels(),
      [&](int i) {
        return LineEnds{ChangeAtEnd(transport, inflow == 1, {i, 1}, {i, NY}, {i, 2}),
                        ChangeAtEnd(transport, inflow == NY, {i, NY}, {i, 1}, {i, NY - 1})};
      },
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
      SetMixing<X>(transport, i, j, PreparedMixing[X]->Column(i, j));
      SetMixing<Y>(transport, i, j, PreparedMixing[Y]->Column(i, j));
      SetMixing<Z>(transport, i, j, PreparedMixing[Z]->Column(i, j));
    }
  });
}

LargestChange AdvanceTransport(const Transport& transport, double dt, const AddTerms& addTerms,
                               const ClipColumn& clip) {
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
