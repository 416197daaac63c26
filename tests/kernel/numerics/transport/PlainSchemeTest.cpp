#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/transport/Transport.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// The scheme as a textbook has it, for the values themselves: line by line, in double precision. The solver must give
// the same on every grid, however its rows fall into vectors and strips.

using Cell = std::array<int, 3>;

template <class Field>
auto& At(Field& field, const Cell& cell) {
  return field(cell[0], cell[1], cell[2]);
}
Cell Moved(Cell cell, int axis, int to) {
  cell[axis] = to;
  return cell;
}

double SourceAt(const Cell& cell) { return std::cos(cell[0] + 2 * cell[1] + 3 * cell[2]); }

class PlainScheme {
 public:
  PlainScheme(const Transport& transport, double dt) : transport_(transport), dt_(dt) {}

  Field3<double> Advanced() const {
    Field3<double> result(NX + 1, NY + 1, NZ + 1);
    const Cell order = transport_.order == SweepOrder::ZXY ? Cell{2, 0, 1} : Cell{0, 1, 2};
    for (const int axis : order)
      for (int i = 2; i < NX; ++i)
        for (int j = 2; j < NY; ++j)
          for (int k = 1; k < NZ; ++k)
            if (Cell{i, j, k}[axis] == Last(axis) - 1) SolveLine({i, j, k}, axis, axis == order[0], result);
    return result;
  }

 private:
  struct Face {
    double wind = 0, mixing = 0;
  };
  struct Weights {
    double before, here, behind, divergence;
  };
  struct Equation {
    double lower, diagonal, upper, rhs;
  };

  static int Last(int axis) { return Cell{NX, NY, NZ}[axis]; }

  Face LowerFace(const Cell& cell, int axis) const {
    const int n = cell[axis];
    const Cell before = Moved(cell, axis, n - 1);
    if (!At(AirCell, cell) || !At(AirCell, before)) return {};
    const std::vector<double>& size = *std::array{&DX, &DY, &DZ}[axis];
    const double both = size[n - 1] + size[n],
                 Km = (size[n] * At(KmVert, before) + size[n - 1] * At(KmVert, cell)) / both;
    const bool wall =
        transport_.singleWallsSeparate && At(*std::array{&SingleWallX, &SingleWallY, &SingleWallZ}[axis], cell);
    return {At(*std::array{&UFace, &VFace, &WFace}[axis], cell),
            wall ? 0 : transport_.exchangeFactor * Km / (both / 2)};
  }

  Weights WeightsOf(const Cell& cell, int axis) const {
    const Face a = LowerFace(cell, axis), b = LowerFace(Moved(cell, axis, cell[axis] + 1), axis);
    const double perSize = (*std::array{&RDX, &RDY, &RDZ}[axis])[cell[axis]];
    return {perSize * (std::max(a.wind, 0.0) + a.mixing),
            -perSize * (std::max(b.wind, 0.0) - std::min(a.wind, 0.0) + a.mixing + b.mixing),
            perSize * (b.mixing - std::min(b.wind, 0.0)), perSize * (b.wind - a.wind)};
  }

  double Explicit(const Cell& cell, int axis) const {
    const Weights w = WeightsOf(cell, axis);
    const auto old = [&](int shift) { return At(PotTemp, Moved(cell, axis, cell[axis] + shift)); };
    return w.before * old(-1) + w.here * old(0) + w.behind * old(1);
  }

  Equation InnerEquation(const Cell& cell, int axis, bool isFirst, double soFar) const {
    const Weights w = WeightsOf(cell, axis);
    const double own =
        1 / dt_ - WeightsOf(cell, 0).divergence - WeightsOf(cell, 1).divergence - WeightsOf(cell, 2).divergence;
    const double rhs = isFirst ? At(PotTemp, cell) / dt_ + Explicit(cell, (axis + 1) % 3) +
                                     Explicit(cell, (axis + 2) % 3) + SourceAt(cell)
                               : own * soFar - Explicit(cell, axis);
    return {-w.before, own - w.here, -w.behind, rhs};
  }

  Equation EndEquation(const Cell& cell, int axis) const {
    if (axis == 2) return {0, 1, 0, transport_.top};
    const LateralEnds& ends = transport_.ends;
    const bool isInflow = cell[axis] == (axis == 0 ? ends.inflowI : ends.inflowJ);
    if (isInflow && ends.inflow) return {0, 1, 0, ends.inflow[cell[2]]};
    if (ends.zeroGradient) return cell[axis] == 1 ? Equation{0, 1, -1, 0} : Equation{-1, 1, 0, 0};
    return {0, 1, 0, At(PotTemp, cell)};
  }

  void SolveLine(const Cell& through, int axis, bool isFirst, Field3<double>& result) const {
    const int first = axis == 2 ? 0 : 1, last = Last(axis);
    std::vector<double> x(last + 2), factor(last + 2);  // of the node n at n + 1
    for (int n = first; n <= last; ++n) {
      const Cell cell = Moved(through, axis, n);
      const Equation e =
          n == first || n == last ? EndEquation(cell, axis) : InnerEquation(cell, axis, isFirst, At(result, cell));
      const double pivot = e.diagonal - e.lower * factor[n];
      x[n + 1] = (e.rhs - e.lower * x[n]) / pivot, factor[n + 1] = e.upper / pivot;
    }
    for (int n = last - 1; n > first; --n) At(result, Moved(through, axis, n)) = x[n + 1] -= factor[n + 1] * x[n + 2];
  }

  const Transport& transport_;
  double dt_;
};

// Nothing in it is regular: sizes, wind, exchange, solid cells, single walls and the field itself.
void RaggedWorld(const Cell& size) {
  EmptyWorld(size[0], size[1], size[2], 2);
  for (const auto& [sizes, reciprocals] : {std::pair{&DX, &RDX}, {&DY, &RDY}, {&DZ, &RDZ}})
    for (std::size_t n = 1; n < sizes->size(); ++n)
      (*sizes)[n] = 1.5 + n * n % 5 / 2.0, (*reciprocals)[n] = 1 / (*sizes)[n];
  HasSingleWalls = true;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        UFace(i, j, k) = std::sin(i * 7 + j * 3 + k), VFace(i, j, k) = std::sin(i + j * 5 + k * 2);
        WFace(i, j, k) = std::sin(i * 2 + j + k * 3) / 2, KmVert(i, j, k) = 2 + 2 * std::sin(i * 3 + j * j + k);
        PotTemp(i, j, k) = 293 + std::sin(i * j + k);
        const int lot = (i * 31 + j * 17 + k * 7) % 23;
        AirCell(i, j, k) = lot != 0;
        SingleWallX(i, j, k) = lot == 3, SingleWallY(i, j, k) = lot == 5, SingleWallZ(i, j, k) = lot == 8;
      }
  for (int i = 1; i <= NX; ++i) PotTemp(i, NY, NZ) = 400;  // the top of a border has no part in the step
}

void ExpectPlainResult(const Transport& transport) {
  constexpr double dt = 0.4;
  const Field3<double> expected = PlainScheme(transport, dt).Advanced();
  LargestChange expectedChange;
  for (int i = 2; i < NX; ++i)
    for (int j = 2; j < NY; ++j)
      for (int k = 1; k < NZ; ++k)
        if (AirCell(i, j, k)) expectedChange.Take(expected(i, j, k) - PotTemp(i, j, k), i, j, k);

  const LargestChange change = AdvanceTransport(PotTemp, transport, dt, [](int i, int j, double* source) {
    for (int k = 1; k < NZ; ++k) source[k] = SourceAt({i, j, k});
  });
  for (int i = 2; i < NX; ++i)
    for (int j = 2; j < NY; ++j)
      for (int k = 1; k < NZ; ++k) ASSERT_NEAR(PotTemp(i, j, k), expected(i, j, k), 2e-6) << i << "," << j << "," << k;
  EXPECT_NEAR(change.value, expectedChange.value, 2e-6);
  EXPECT_EQ((Cell{change.i, change.j, change.k}), (Cell{expectedChange.i, expectedChange.j, expectedChange.k}));
}

TEST(Transport, FollowsThePlainScheme) {
  std::vector<double> column(20);
  for (std::size_t k = 0; k < column.size(); ++k) column[k] = 292 + 0.1 * k;
  for (const Cell& size : {Cell{3, 3, 2}, {4, 9, 7}, {10, 10, 8}, {11, 11, 3}, {34, 18, 4}, {45, 21, 9}})
    for (const SweepOrder order : {SweepOrder::ZXY, SweepOrder::XYZ}) {
      RaggedWorld(size);
      const LateralEnds allEnds[] = {{.inflow = column.data(), .inflowI = 1, .inflowJ = NY},
                                     {.inflow = column.data(), .zeroGradient = true, .inflowI = NX, .inflowJ = 1},
                                     {.zeroGradient = true, .inflowI = 0, .inflowJ = 0}};
      for (const LateralEnds& ends : allEnds) {
        SCOPED_TRACE(testing::Message() << NX << " x " << NY << " x " << NZ << ", ends " << &ends - allEnds);
        ExpectPlainResult({.exchangeFactor = 1.3,
                           .singleWallsSeparate = ends.inflowI != 0,
                           .order = order,
                           .ends = ends,
                           .top = 293.5});
      }
    }
}

}  // namespace
}  // namespace quorvel
