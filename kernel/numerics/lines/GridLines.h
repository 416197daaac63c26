#pragma once

#include <algorithm>
#include <array>
#include <vector>

#include "common/system/Field.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/numerics/lines/ColumnTile.h"

namespace quorvel {

// Work fields of the three momentum predictors; one of them runs at a time.
extern Field3<double> AdiNew;    // result of the last sweep
extern Field3<double> AdiRateA;  // divergence of the wind in each control volume, 1/s

// Weights of the neighbours and of the cell itself along y and z, where they are kept from one sweep to the next, 1/s.
extern Field3<double> AdiCoefSouth, AdiCoefCentreY, AdiCoefNorth;
extern Field3<double> AdiCoefBelow, AdiCoefCentreZ, AdiCoefAbove;

void AllocateLineWorkFields();  // from the allocation sizes
void ResetLineWorkFields();

struct Range {
  int first, last;
};

// An end of the lines along x or y: the values that it holds, by level, or those that it has more than the cell beside
// it. Null stands for zeros.
struct LineEnd {
  const double* values;
  bool followsNeighbour;
};
struct LineEnds {
  LineEnd first, last;
};

// Solves the tridiagonal systems along the lines of the grid, many lines at a time: those along x or y a whole row with
// its levels side by side, vertical ones in tiles of some columns. Every line gets the numbers that it would get
// alone. Each thread has its own solver, sized by the grid and kept for the run.
class GridLines {
 public:
  static GridLines& OfThisThread();

  static constexpr int WorkRows = 5;
  double* WorkRow(int n) { return &rows_(4 + n, 0); }  // by level, for those who set up equations

  // The lines of some rows along x or y, from node to node, one for each level. endsOf(row) gives their ends;
  // equationsOf(row, n, equations) fills the levels of an inner node; solutionOf(row, n) is the column that takes the
  // solution. Rows that lie side by side in memory are best solved together, up to RowsTogether of them.
  static constexpr int RowsTogether = 4;
  template <class EndsOf, class EquationsOf, class SolutionOf>
  void SolveRows(Range rows, Range nodes, Range levels, const EndsOf& endsOf, const EquationsOf& equationsOf,
                 const SolutionOf& solutionOf) {
    const int k = levels.first, lines = levels.last - k + 1;
    std::array<LineEnds, RowsTogether> ends;
    for (int row = rows.first; row <= rows.last; ++row) ends[row - rows.first] = endsOf(row);
    for (int n = nodes.first; n <= nodes.last; ++n)
      for (int row = rows.first; row <= rows.last; ++row) {
        if (n == nodes.first)
          SetEnd(ends[row - rows.first].first, levels, equations_.upper);
        else if (n == nodes.last)
          SetEnd(ends[row - rows.first].last, levels, equations_.lower);
        else
          equationsOf(row, n, equations_);
        const NodeEquations node{equations_.lower + k, equations_.diagonal + k, equations_.upper + k,
                                 equations_.rhs + k};
        batches_[row - rows.first].Eliminate(n - nodes.first, lines, node,
                                             n == nodes.first ? nullptr : solutionOf(row, n - 1) + k,
                                             solutionOf(row, n) + k);
      }
    for (int n = nodes.last - 1; n >= nodes.first; --n)
      for (int row = rows.first; row <= rows.last; ++row)
        batches_[row - rows.first].Substitute(n - nodes.first, lines, solutionOf(row, n + 1) + k,
                                              solutionOf(row, n) + k);
  }

  // The vertical lines of the columns first to last. equationsOf(column, equations) fills all levels, the ends too;
  // take(column, solution) gets the solution by level.
  template <class EquationsOf, class Take>
  void SolveColumns(Range columns, Range levels, const EquationsOf& equationsOf, const Take& take) {
    for (int first = columns.first; first <= columns.last; first += tile_.Columns) {
      const int count = std::min(tile_.Columns, columns.last - first + 1);
      for (int c = 0; c < count; ++c) equationsOf(first + c, tile_.Equations(c));
      tile_.Solve(levels.first, levels.last);
      for (int c = 0; c < count; ++c) take(first + c, tile_.Solution(c));
    }
  }

 private:
  GridLines(int longest, int levels);
  void SetEnd(const LineEnd& end, Range levels, double* inner) const;

  int longest_, levels_;
  Field2<double> rows_;
  ColumnEquations equations_;
  std::vector<LineBatch> batches_;
  ColumnTile tile_;
};

// Runs body(rows) for all rows from first to last, in blocks for GridLines::SolveRows that leave no thread idle.
template <class Body>
void ParallelForRows(Range rows, const Body& body) {
  const int count = rows.last - rows.first + 1;
  const int block = std::clamp(count / ActiveThreads(), 1, GridLines::RowsTogether);
  ParallelFor(0, (count - 1) / block, [&](int n) {
    const int first = rows.first + n * block;
    body(Range{first, std::min(first + block - 1, rows.last)});
  });
}

}  // namespace quorvel
