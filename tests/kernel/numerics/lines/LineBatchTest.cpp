#include <gtest/gtest.h>

#include <random>

#include "kernel/numerics/lines/ColumnTile.h"

namespace quorvel {
namespace {

// Steady heat flow through a rod: the solution is the straight line between the end values, in every line of the batch.
TEST(LineBatch, EveryLineGetsItsOwnSolution) {
  constexpr int nodes = 21, lines = 5;
  std::vector<std::array<double, lines>> lower(nodes), diagonal(nodes), upper(nodes), rhs(nodes), x(nodes);
  for (int n = 0; n < nodes; ++n)
    for (int line = 0; line < lines; ++line) {
      const bool end = n == 0 || n == nodes - 1;
      lower[n][line] = upper[n][line] = end ? 0 : -1;
      diagonal[n][line] = end ? 1 : 2;
      rhs[n][line] = n == nodes - 1 ? 20.0 * line : 0;
    }
  LineBatch(nodes, lines)
      .Solve(
          0, nodes - 1, lines,
          [&](int n) {
            return NodeEquations{lower[n].data(), diagonal[n].data(), upper[n].data(), rhs[n].data()};
          },
          [&](int n) { return x[n].data(); });
  for (int n = 0; n < nodes; ++n)
    for (int line = 0; line < lines; ++line) EXPECT_NEAR(x[n][line], n * line, 1e-12);
}

// A column solved beside others has the same bits as the column solved alone.
TEST(ColumnTile, SameBitsAsOneColumnAlone) {
  constexpr int nodes = 35;
  std::mt19937 random(1);
  std::uniform_real_distribution<double> weight(0, 1);
  ColumnTile all(nodes), one(nodes);
  for (int column = 0; column < ColumnTile::Columns; ++column)
    for (int n = 0; n < nodes; ++n) {
      const double below = weight(random), above = weight(random), rhs = 293 * weight(random);
      const auto set = [&](const ColumnEquations& equations) {
        equations.lower[n] = -below, equations.upper[n] = -above;
        equations.diagonal[n] = 0.5 + below + above, equations.rhs[n] = rhs;
      };
      set(all.Equations(column));
      for (int copy = 0; column == 3 && copy < ColumnTile::Columns; ++copy) set(one.Equations(copy));
    }
  all.Solve(0, nodes - 1), one.Solve(0, nodes - 1);
  for (int n = 0; n < nodes; ++n) EXPECT_EQ(all.Solution(3)[n], one.Solution(0)[n]);
}

}  // namespace
}  // namespace quorvel
