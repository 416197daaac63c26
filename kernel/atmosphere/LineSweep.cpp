#include "kernel/atmosphere/LineSweep.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <sstream>

#include "kernel/atmosphere/GridLines.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Log.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/surfaces/Buildings.h"

namespace quorvel {

namespace {

// Sizes along one axis, by cell. Mixing through the face before cell n goes with lower·K[n-1] + upper·K[n], the
// exchange coefficient at the face over the distance of the two centres.
struct AxisSizes {
  std::vector<double> reciprocal, lower, upper;

  void Set(const std::vector<double>& size, const std::vector<double>& reciprocalSize, double exchangeFactor) {
    reciprocal = reciprocalSize;
    lower.resize(size.size()), upper.resize(size.size());
    for (std::size_t n = 1; n < size.size(); ++n) {
      const double both = size[n - 1] + size[n], distance = both / 2;
      lower[n] = exchangeFactor * size[n] / (both * distance);
      upper[n] = exchangeFactor * size[n - 1] / (both * distance);
    }
  }
};

AxisSizes alongX, alongY, alongZ;
std::vector<std::uint8_t> noSingleWalls;  // a column without any

void PrepareSizes(double exchangeFactor) {
  alongX.Set(DX, RDX, exchangeFactor);
  alongY.Set(DY, RDY, exchangeFactor);
  alongZ.Set(DZ, RDZ, exchangeFactor);
  noSingleWalls.resize(NZAlloc + 1);
}

// A value that is the same for all levels of a column.
struct AtAllLevels {
  double value;
  double operator[](int) const { return value; }
};

// What the cell before, the cell itself and the cell behind it contribute to the change of the cell, 1/s.
struct Weights {
  double before, here, behind;

  double Of(double valueBefore, double value, double valueBehind) const {
    return before * valueBefore + here * value + behind * valueBehind;
  }
};

// One axis of a column of cells: advection with the upwind value and mixing, through the faces before and behind.
template <class ByLevel>
struct ColumnAxis {
  const double *wind, *windBehind;
  const double *exchangeBefore, *exchange, *exchangeBehind;
  const std::uint8_t *airBefore, *air, *airBehind;
  const std::uint8_t *wall, *wallBehind;
  ByLevel reciprocal, lower, upper, lowerBehind, upperBehind;

  Weights operator()(int k) const {
    const double open = airBefore[k] & (wall[k] ^ 1), openBehind = airBehind[k] & (wallBehind[k] ^ 1);
    const double mixing = open * (lower[k] * exchangeBefore[k] + upper[k] * exchange[k]);
    const double mixingBehind = openBehind * (lowerBehind[k] * exchange[k] + upperBehind[k] * exchangeBehind[k]);
    const double in = std::max(wind[k], 0.0), out = std::max(windBehind[k], 0.0);
    const double inBehind = std::min(windBehind[k], 0.0), outBefore = std::min(wind[k], 0.0);
    const double perSize = air[k] * reciprocal[k];
    return {perSize * (in + mixing), perSize * (outBefore - out - mixing - mixingBehind),
            perSize * (mixingBehind - inBehind)};
  }
  double Divergence(int k) const { return air[k] * reciprocal[k] * (windBehind[k] - wind[k]); }
};

const std::uint8_t* SingleWalls(const Transport& transport, const Field3<std::uint8_t>& walls, int i, int j) {
  return transport.singleWallsSeparate && HasSingleWalls ? walls.Column(i, j) : noSingleWalls.data();
}

struct AxisX {
  static ColumnAxis<AtAllLevels> Of(const Transport& t, int i, int j) {
    const AxisSizes& s = alongX;
    const Field3<double>& K = t.exchangeHor;
    return {UFace.Column(i, j),
            UFace.Column(i + 1, j),
            K.Column(i - 1, j),
            K.Column(i, j),
            K.Column(i + 1, j),
            AirCell.Column(i - 1, j),
            AirCell.Column(i, j),
            AirCell.Column(i + 1, j),
            SingleWalls(t, SingleWallX, i, j),
            SingleWalls(t, SingleWallX, i + 1, j),
            {s.reciprocal[i]},
            {s.lower[i]},
            {s.upper[i]},
            {s.lower[i + 1]},
            {s.upper[i + 1]}};
  }
  static const double* Before(const Field3<double>& field, int i, int j) { return field.Column(i - 1, j); }
  static const double* Behind(const Field3<double>& field, int i, int j) { return field.Column(i + 1, j); }
};

struct AxisY {
  static ColumnAxis<AtAllLevels> Of(const Transport& t, int i, int j) {
    const AxisSizes& s = alongY;
    const Field3<double>& K = t.exchangeHor;
    return {VFace.Column(i, j),
            VFace.Column(i, j + 1),
            K.Column(i, j - 1),
            K.Column(i, j),
            K.Column(i, j + 1),
            AirCell.Column(i, j - 1),
            AirCell.Column(i, j),
            AirCell.Column(i, j + 1),
            SingleWalls(t, SingleWallY, i, j),
            SingleWalls(t, SingleWallY, i, j + 1),
            {s.reciprocal[j]},
            {s.lower[j]},
            {s.upper[j]},
            {s.lower[j + 1]},
            {s.upper[j + 1]}};
  }
  static const double* Before(const Field3<double>& field, int i, int j) { return field.Column(i, j - 1); }
  static const double* Behind(const Field3<double>& field, int i, int j) { return field.Column(i, j + 1); }
};

struct AxisZ {
  static ColumnAxis<const double*> Of(const Transport& t, int i, int j) {
    const AxisSizes& s = alongZ;
    const double *wind = WFace.Column(i, j), *K = t.exchangeVert.Column(i, j);
    const std::uint8_t *air = AirCell.Column(i, j), *wall = SingleWalls(t, SingleWallZ, i, j);
    return {wind,
            wind + 1,
            K - 1,
            K,
            K + 1,
            air - 1,
            air,
            air + 1,
            wall,
            wall + 1,
            s.reciprocal.data(),
            s.lower.data(),
            s.upper.data(),
            s.lower.data() + 1,
            s.upper.data() + 1};
  }
  static const double* Before(const Field3<double>& field, int i, int j) { return field.Column(i, j) - 1; }
  static const double* Behind(const Field3<double>& field, int i, int j) { return field.Column(i, j) + 1; }
};

template <class... Axis>
struct Axes {};

// The first sweep: implicit along one axis, the two others and all sources with the old values.
template <class Implicit, class Other, class Third>
void FirstEquations(Axes<Implicit, Other, Third>, const Transport& transport, double perStep, int i, int j,
                    const AddTerms& addTerms, const ColumnEquations& equations) {
  GridLines& lines = GridLines::OfThisThread();
  const TransportTerms terms{lines.WorkRow(0), lines.WorkRow(1)};
  for (double* row : {terms.source, terms.rate}) std::fill_n(row, NZ, 0);
  addTerms(i, j, terms);

  const Field3<double>& field = transport.field;
  const auto implicit = Implicit::Of(transport, i, j);
  const auto other = Other::Of(transport, i, j);
  const auto third = Third::Of(transport, i, j);
  const double* value = field.Column(i, j);
  const double *otherBefore = Other::Before(field, i, j), *otherBehind = Other::Behind(field, i, j);
  const double *thirdBefore = Third::Before(field, i, j), *thirdBehind = Third::Behind(field, i, j);
  double* divergences = AdiRateA.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const Weights w = implicit(k);
    const double divergence = implicit.Divergence(k) + other.Divergence(k) + third.Divergence(k);
    divergences[k] = divergence;
    equations.lower[k] = -w.before;
    equations.diagonal[k] = perStep - w.here - divergence - terms.rate[k];
    equations.upper[k] = -w.behind;
    equations.rhs[k] = value[k] * perStep + other(k).Of(otherBefore[k], value[k], otherBehind[k]) +
                       third(k).Of(thirdBefore[k], value[k], thirdBehind[k]) + terms.source[k];
  }
}

// A later sweep corrects the result so far by the difference that the implicit treatment of its axis makes.
template <class Axis>
void CorrectionEquations(Axis, const Transport& transport, double perStep, int i, int j,
                         const ColumnEquations& equations) {
  const Field3<double>& field = transport.field;
  const auto axis = Axis::Of(transport, i, j);
  const double *value = field.Column(i, j), *before = Axis::Before(field, i, j), *behind = Axis::Behind(field, i, j);
  const double *soFar = AdiNew.Column(i, j), *divergence = AdiRateA.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const Weights w = axis(k);
    equations.lower[k] = -w.before;
    equations.diagonal[k] = perStep - w.here - divergence[k];
    equations.upper[k] = -w.behind;
    equations.rhs[k] = (perStep - divergence[k]) * soFar[k] - w.Of(before[k], value[k], behind[k]);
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

// Puts the values of a finished column into the field and returns their largest change.
LargestChange TakeColumn(const Transport& transport, int i, int j, const double* values, const ClipColumn& clip) {
  double* field = transport.field.Column(i, j);
  const std::uint8_t* air = AirCell.Column(i, j);
  const std::uint8_t all = transport.watchSolidCells;
  LargestChange largest;
  largest.TakeColumn(i, j, 1, NZ - 1, [=](int k) { return air[k] | all ? std::abs(field[k] - values[k]) : 0; });
  std::copy(values + 1, values + NZ, field + 1);
  if (transport.bottom) field[0] = *transport.bottom;
  field[NZ] = transport.top;
  if (clip) clip(i, j);
  return largest;
}

Range Levels() { return {1, NZ - 1}; }

// The sweeps of one row of lines. equationsOf(i, j, equations) fills the inner levels of a column.
template <class EquationsOf>
void SweepAlongX(const Transport& transport, int j, const EquationsOf& equationsOf) {
  const auto column = [&](int i) { return transport.field.Column(i, j); };
  GridLines::OfThisThread().SolveRow(
      {1, NX}, Levels(), EndsOfRow(transport.ends, transport.ends.inflowI, NX, column),
      [&](int i, const ColumnEquations& equations) { equationsOf(i, j, equations); },
      [&](int i) { return AdiNew.Column(i, j); });
}

template <class EquationsOf>
void SweepAlongY(const Transport& transport, int i, const EquationsOf& equationsOf) {
  const auto column = [&](int j) { return transport.field.Column(i, j); };
  GridLines::OfThisThread().SolveRow(
      {1, NY}, Levels(), EndsOfRow(transport.ends, transport.ends.inflowJ, NY, column),
      [&](int j, const ColumnEquations& equations) { equationsOf(i, j, equations); },
      [&](int j) { return AdiNew.Column(i, j); });
}

template <class EquationsOf, class Take>
void SweepAlongZ(const Transport& transport, int i, const EquationsOf& equationsOf, const Take& take) {
  GridLines::OfThisThread().SolveColumns(
      {2, NY - 1}, {0, NZ},
      [&](int j, const ColumnEquations& equations) {
        equationsOf(i, j, equations);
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

LargestChange AdvanceTransport(const Transport& transport, double dt, const AddTerms& addTerms,
                               const ClipColumn& clip) {
  PrepareSizes(transport.exchangeFactor);
  const double perStep = 1 / dt;
  const auto first = [&](auto axes) {
    return [&, axes](int i, int j, const ColumnEquations& equations) {
      FirstEquations(axes, transport, perStep, i, j, addTerms, equations);
    };
  };
  const auto correction = [&](auto axis) {
    return [&, axis](int i, int j, const ColumnEquations& equations) {
      CorrectionEquations(axis, transport, perStep, i, j, equations);
    };
  };

  if (transport.order == SweepOrder::ZXY) {
    ParallelFor(2, NX - 1, [&](int i) {
      SweepAlongZ(transport, i, first(Axes<AxisZ, AxisX, AxisY>{}),
                  [&](int j, const double* values) { std::copy(values + 1, values + NZ, AdiNew.Column(i, j) + 1); });
    });
    ParallelFor(2, NY - 1, [&](int j) { SweepAlongX(transport, j, correction(AxisX{})); });
    return FindLargestChange(2, NX - 1, [&](int i) {
      SweepAlongY(transport, i, correction(AxisY{}));
      LargestChange largest;
      for (int j = 2; j < NY; ++j) largest.Take(TakeColumn(transport, i, j, AdiNew.Column(i, j), clip));
      return largest;
    });
  }
  ParallelFor(2, NY - 1, [&](int j) { SweepAlongX(transport, j, first(Axes<AxisX, AxisY, AxisZ>{})); });
  ParallelFor(2, NX - 1, [&](int i) { SweepAlongY(transport, i, correction(AxisY{})); });
  return FindLargestChange(2, NX - 1, [&](int i) {
    LargestChange largest;
    SweepAlongZ(transport, i, correction(AxisZ{}),
                [&](int j, const double* values) { largest.Take(TakeColumn(transport, i, j, values, clip)); });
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
