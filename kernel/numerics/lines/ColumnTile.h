#pragma once

#include <cstddef>
#include <vector>

#include "kernel/numerics/lines/LineBatch.h"

namespace quorvel {

// lower·x[n-1] + diagonal·x[n] + upper·x[n+1] = rhs along a line, for a column of cells by level.
struct ColumnEquations {
  double *lower, *diagonal, *upper, *rhs;

  // The end of a vertical line holds a value.
  void SetEnd(int k, double value) const { lower[k] = upper[k] = 0, diagonal[k] = 1, rhs[k] = value; }
};

// Some columns of the grid whose vertical lines are solved together: LineBatch wants the columns side by side, although
// a column's levels lie one after another in memory. Small enough to stay in the cache.
class ColumnTile {
 public:
  static constexpr int Columns = 16;

  explicit ColumnTile(int nodes);

  // Where the equations of a column are to be put, by level.
  ColumnEquations Equations(int column) {
    double* place = columns_.data() + std::size_t(column) * length_;
    return {place, place + Size(), place + 2 * Size(), place + 3 * Size()};
  }
  void Solve(int first, int last);
  const double* Solution(int column) const { return columns_.data() + std::size_t(column) * length_; }

 private:
  std::size_t Size() const { return std::size_t(Columns) * length_; }

  int length_;                           // of a column
  std::vector<double> columns_, nodes_;  // four values for each node and column: column by column, node by node
  LineBatch batch_;
};

}  // namespace quorvel
