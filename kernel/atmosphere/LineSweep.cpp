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

// What the cell before, the cell itself and the cell behind it contribute to the change of the cell, 1/s.
struct Weights {
  double before, here, behind;

  double Of(double valueBefore, double value, double valueBehind) const {
    return before * valueBefore + here * value + behind * valueBehind;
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

  Weights operator()(int k) const {
    const double mixing = factor_ * mixing_[k], mixingBehind = factor_ * mixingBehind_[k];
    const double in = std::max(wind_[k], 0.0) + mixing, out = std::min(wind_[k], 0.0) - mixing;
    const double inBehind = mixingBehind - std::min(windBehind_[k], 0.0);
    const double outBehind = std::max(windBehind_[k], 0.0) + mixingBehind;
    return {perSize_[k] * in, perSize_[k] * (out - outBehind), perSize_[k] * inBehind};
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
  const double *otherBefore = At(field, i, j, -Along[Other]), *otherBehind = At(field, i, j, Along[Other]);
  const double *thirdBefore = At(field, i, j, -Along[Third]), *thirdBehind = At(field, i, j, Along[Third]);
  double* divergences = AdiRateA.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const Weights w = implicit(k);
    const double divergence = air[k] * (implicit.Divergence(k) + other.Divergence(k) + third.Divergence(k));
    const double explicitChange =
        other(k).Of(otherBefore[k], value[k], otherBehind[k]) + third(k).Of(thirdBefore[k], value[k], thirdBehind[k]);
    divergences[k] = divergence;
    equations.lower[k] = -air[k] * w.before;
    equations.diagonal[k] = perStep - air[k] * w.here - divergence - terms.rate[k];
    equations.upper[k] = -air[k] * w.behind;
    equations.rhs[k] = value[k] * perStep + air[k] * explicitChange + terms.source[k];
  }
}

// A later sweep corrects the result so far by the difference that the implicit treatment of its axis makes.
template <GridAxis Axis>
void CorrectionEquations(const Transport& transport, double perStep, int i, int j, const ColumnEquations& equations) {
  const Field3<double>& field = transport.field;
  const ColumnAxis<Axis> axis(transport, i, j);
  const double *value = At(field, i, j, Here), *air = AirOfColumn(i, j);
  const double *before = At(field, i, j, -Along[Axis]), *behind = At(field, i, j, Along[Axis]);
  const double *soFar = AdiNew.Column(i, j), *divergence = AdiRateA.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const Weights w = axis(k);
    equations.lower[k] = -air[k] * w.before;
    equations.diagonal[k] = perStep - air[k] * w.here - divergence[k];
    equations.upper[k] = -air[k] * w.behind;
    equations.rhs[k] = (perStep - divergence[k]) * soFar[k] - air[k] * w.Of(before[k], value[k], behind[k]);
  }
}

// Ends of the lines of one row: `column` gives the column of the field at a node of the line.
template <class Column>
LineEnds EndsOfRow(const LateralEnds& ends, int inflow, int last, const Column& column) {
  const auto valuesAt = [&](int n) -> const double* {
    if (n == inflow && ends.cyclic) return column(n == 1 ? last : 1);
    if (n == inflow && ends.inflow) return ends.inflow;
    return ends.zeroGradient ? nullptr : column(n);
  };
  return {valuesAt(1), valuesAt(last)};
}

// Puts the values of a finished column into the field; `largest` takes their changes.
void TakeColumn(const Transport& transport, int i, int j, const double* values, const ClipColumn& clip,
                LargestChange& largest) {
  double* field = transport.field.Column(i, j);
  const std::uint8_t* air = AirCell.Column(i, j);
  const auto change = [=](int k) { return field[k] - values[k]; };
  if (transport.watchSolidCells)
    largest.TakeColumn(i, j, 1, NZ - 1, change);
  else if (largest.IsExceeded(1, NZ - 1, change))
    largest.TakeColumn(i, j, 1, NZ - 1, [=](int k) { return air[k] ? change(k) : 0; });
  std::copy(values + 1, values + NZ, field + 1);
  if (transport.bottom) field[0] = *transport.bottom;
  field[NZ] = transport.top;
  if (clip) clip(i, j);
}

Range Levels() { return {1, NZ - 1}; }

// The sweeps along each axis; those along y and z of one row i. equationsOf(i, j, equations) fills the inner levels of
// a column.
template <class EquationsOf>
void SweepAlongX(const Transport& transport, const EquationsOf& equationsOf) {
  ParallelForRows({2, NY - 1}, [&](Range rows) {
    GridLines::OfThisThread().SolveRows(
        rows, {1, NX}, Levels(),
        [&](int j) {
          return EndsOfRow(transport.ends, transport.ends.inflowI, NX,
                           [&](int i) { return transport.field.Column(i, j); });
        },
        [&](int j, int i, const ColumnEquations& equations) { equationsOf(i, j, equations); },
        [&](int j, int i) { return AdiNew.Column(i, j); });
  });
}

void SweepAlongY(const Transport& transport, int row, double perStep) {
  GridLines::OfThisThread().SolveRows(
      {row, row}, {1, NY}, Levels(),
      [&](int i) {
        return EndsOfRow(transport.ends, transport.ends.inflowJ, NY,
                         [&](int j) { return transport.field.Column(i, j); });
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
        equations.SetEnd(0, transport.bottom.value_or(transport.field(i, j, 0)));
        equations.SetEnd(NZ, transport.top);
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
