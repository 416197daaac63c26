#include "kernel/numerics/lines/ColumnTile.h"

#include <cstring>

namespace quorvel {

namespace {

constexpr int Block = 4;  // rows and columns that are turned at once, within registers

using Four [[gnu::vector_size(Block * sizeof(double))]] = double;

void TurnBlock(const double* from, std::size_t fromRow, double* to, std::size_t toRow) {
  const auto load = [&](int row, Four& values) { std::memcpy(&values, from + row * fromRow, sizeof values); };
  const auto store = [&](int row, const Four& values) { std::memcpy(to + row * toRow, &values, sizeof values); };
  Four a, b, c, d;
  load(0, a), load(1, b), load(2, c), load(3, d);
  const Four ab02 = __builtin_shufflevector(a, b, 0, 4, 2, 6), ab13 = __builtin_shufflevector(a, b, 1, 5, 3, 7);
  const Four cd02 = __builtin_shufflevector(c, d, 0, 4, 2, 6), cd13 = __builtin_shufflevector(c, d, 1, 5, 3, 7);
  store(0, __builtin_shufflevector(ab02, cd02, 0, 1, 4, 5));
  store(1, __builtin_shufflevector(ab13, cd13, 0, 1, 4, 5));
  store(2, __builtin_shufflevector(ab02, cd02, 2, 3, 6, 7));
  store(3, __builtin_shufflevector(ab13, cd13, 2, 3, 6, 7));
}

// Rows become columns. Both numbers are multiples of Block.
void Turn(const double* from, std::size_t rows, std::size_t columns, double* to) {
  for (std::size_t row = 0; row < rows; row += Block)
    for (std::size_t column = 0; column < columns; column += Block)
      TurnBlock(from + row * columns + column, columns, to + column * rows + row, rows);
}

}  // namespace

ColumnTile::ColumnTile(int nodes)
    : length_((nodes + Block - 1) / Block * Block),
      columns_(4 * Size()),
      nodes_(4 * Size()),
      batch_(length_, Columns) {}

void ColumnTile::Solve(int first, int last) {
  for (int n = 0; n < 4; ++n) Turn(columns_.data() + n * Size(), Columns, length_, nodes_.data() + n * Size());
  double* rhs = nodes_.data() + 3 * Size();
  const auto equationsOf = [&](int node) {
    const double* lower = nodes_.data() + std::size_t(node) * Columns;
    return NodeEquations{lower, lower + Size(), lower + 2 * Size(), lower + 3 * Size()};
  };
  batch_.Solve(first, last, Columns, equationsOf, [=](int node) { return rhs + std::size_t(node) * Columns; });
  Turn(rhs, length_, Columns, columns_.data());
}

}  // namespace quorvel
