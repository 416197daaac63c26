#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridAxes.h"
#include "kernel/model/grid/GridCell.h"
#include "kernel/numerics/lines/GridLines.h"
#include "kernel/numerics/lines/LineSweep.h"

namespace quorvel {

// Parts of a transport step that the ways to solve it share, each for a column of cells.

inline constexpr const Field3<double>* Faces[] = {&UFace, &VFace, &WFace};
inline constexpr const std::vector<double>* Reciprocals[] = {&RDX, &RDY, &RDZ};

// Mixing through the lower faces of all cells, by PrepareMixing. The flow keeps its weights in the same memory.
inline constexpr Field3<double>* MixingThroughFaces[] = {&AdiCoefSouth, &AdiCoefCentreY, &AdiCoefNorth};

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
        factor_(transport.exchangeFactor),
        mixing_(At(*MixingThroughFaces[Axis], i, j, Here)),
        mixingBehind_(At(*MixingThroughFaces[Axis], i, j, Along[Axis])) {}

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
inline const double* AirOfColumn(int i, int j) {
  double* air = GridLines::OfThisThread().WorkRow(2);
  std::copy_n(AirCell.Column(i, j), NZ, air);
  return air;
}

// What the sources of a column add.
inline TransportTerms TermsOf(const AddTerms& addTerms, int i, int j) {
  GridLines& lines = GridLines::OfThisThread();
  const TransportTerms terms{lines.WorkRow(0), lines.WorkRow(1)};
  for (double* row : {terms.source, terms.rate}) std::fill_n(row, NZ, 0);
  addTerms(i, j, terms);
  return terms;
}

// An end of the horizontal lines: its column, that of the opposite end and the one beside it.
struct LateralEnd {
  tGridCell2D here, opposite, inner;
  bool isInflow;
};
inline std::array<LateralEnd, 2> EndsAlongX(const LateralEnds& ends, int j) {
  return {{{{1, j}, {NX, j}, {2, j}, ends.inflowI == 1}, {{NX, j}, {1, j}, {NX - 1, j}, ends.inflowI == NX}}};
}
inline std::array<LateralEnd, 2> EndsAlongY(const LateralEnds& ends, int i) {
  return {{{{i, 1}, {i, NY}, {i, 2}, ends.inflowJ == 1}, {{i, NY}, {i, 1}, {i, NY - 1}, ends.inflowJ == NY}}};
}

// Puts the change of the end to its new value into `changes`. Whether it follows the cell beside it instead: then the
// change is what it lacks to that cell.
template <class T>
bool SetChangeAtEnd(const Transport& transport, const LateralEnd& end, Field3<T>& changes) {
  const LateralEnds& ends = transport.ends;
  const auto valuesAt = [&](tGridCell2D cell) { return transport.field.Column(cell.i, cell.j); };
  const double *old = valuesAt(end.here), *now = old;
  if (end.isInflow && ends.cyclic)
    now = valuesAt(end.opposite);
  else if (end.isInflow && ends.inflow)
    now = ends.inflow;
  const bool follows = now == old && ends.zeroGradient;
  if (follows) now = valuesAt(end.inner);
  T* change = changes.Column(end.here.i, end.here.j);
  for (int k = 1; k < NZ; ++k) change[k] = static_cast<T>(now[k] - old[k]);
  return follows;
}

// Puts the new values of a finished column into the field; `largest` takes their changes.
template <class T>
void TakeColumn(const Transport& transport, int i, int j, const T* changes, const ClipColumn& clip,
                LargestChange& largest) {
  double* field = transport.field.Column(i, j);
  const auto take = [&](const auto& change) {
    const std::uint8_t* air = AirCell.Column(i, j);
    const int first = transport.heldLevels ? transport.heldLevels(i, j) + 1 : 1;
    if (transport.watchSolidCells)
      largest.TakeColumn(i, j, first, NZ - 1, change);
    else if (largest.IsExceeded(first, NZ - 1, change))
      largest.TakeColumn(i, j, first, NZ - 1, [=](int k) { return air[k] ? change(k) : 0; });
  };
  if (transport.ceiling) {
    const double* ceiling = transport.ceiling->Column(i, j);
    take([=](int k) { return field[k] + changes[k] >= ceiling[k] - DistanceFromCeiling ? 0.0 : changes[k]; });
  } else {
    take([=](int k) { return double(changes[k]); });
  }
#pragma omp simd
  for (int k = 1; k < NZ; ++k) field[k] += changes[k];
  if (transport.bottom) field[0] = *transport.bottom;
  field[NZ] = transport.top;
  if (clip) clip(i, j);
}

}  // namespace quorvel
