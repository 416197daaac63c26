#include "kernel/numerics/transport/RowField.h"

#include <algorithm>
#include <utility>

#include "kernel/model/Prefetch.h"

namespace quorvel {

// All of it goes in squares of Lanes columns and levels. A column of a field is padded to whole cache lines, and so to
// whole vectors.

namespace {

using Doubles [[gnu::vector_size(Lanes * sizeof(double)), gnu::aligned(alignof(double))]] = double;

// In two halves, each of which fills a register in double precision.
Floats LoadLess(const double* levels, double minus) {
  using HalfDoubles [[gnu::vector_size(sizeof(Floats)), gnu::aligned(alignof(double))]] = double;
  using HalfFloats [[gnu::vector_size(sizeof(Floats) / 2)]] = float;
  const auto* halves = reinterpret_cast<const HalfDoubles*>(levels);
  const HalfFloats low = __builtin_convertvector(halves[0] - minus, HalfFloats);
  const HalfFloats high = __builtin_convertvector(halves[1] - minus, HalfFloats);
  return [&]<int... n>(std::integer_sequence<int, n...>) { return __builtin_shufflevector(low, high, n...); }
  (std::make_integer_sequence<int, Lanes>());
}

constexpr int ColumnsAhead = 16;  // that are fetched before they are needed

// take(levels, values) gets some levels of one of the columns first to last, and the values of the slice for them.
template <class Take>
void TurnToColumns(const float* slice, Field3<double>& field, int i, int first, int last, const Take& take) {
  const std::ptrdiff_t rowLength = RowLength(), toNext = field.Column(i, 1) - field.Column(i, 0);
  double* const columns = field.Column(i, 0);
  for (int j = first < FirstInner ? FirstInRow : FirstInner, top = NZ; j <= last; j += Lanes)
    for (int k = 0; k <= top; k += Lanes) {
      FloatSquare square;
      for (int n = 0; n < Lanes; ++n) square[n] = Load(slice + (k + n) * rowLength + j);
      Turn(square);
#pragma GCC unroll 8
      for (int n = 0; n < Lanes; ++n) {
        if (j + n < first || j + n > last) continue;
        double* levels = columns + (j + n) * toNext + k;
        Prefetch(levels + ColumnsAhead * toNext);
        take(levels, square[n]);
      }
    }
}

}  // namespace

void CopyToRows(const Field3<double>& field, int i, float* slice, double minus) {
  const std::ptrdiff_t rowLength = RowLength(), toNext = field.Column(i, 1) - field.Column(i, 0);
  const double* const columns = field.Column(i, 0);
  for (int j = FirstInRow, last = NY, top = NZ; j <= last; j += Lanes) {
    const bool isWithin = j >= 1 && j + Lanes - 1 <= last;  // otherwise the padding repeats the border
    for (int k = 0; k <= top; k += Lanes) {
      FloatSquare square;
#pragma GCC unroll 8
      for (int n = 0; n < Lanes; ++n) {
        const double* levels = columns + (isWithin ? j + n : std::clamp(j + n, 1, last)) * toNext + k;
        Prefetch(levels + ColumnsAhead * toNext);
        square[n] = LoadLess(levels, minus);
      }
      Turn(square);
      for (int n = 0; n < Lanes; ++n) Store(slice + (k + n) * rowLength + j, square[n]);
    }
  }
}

void CopyToColumns(const float* slice, Field3<double>& field, int i) {
  TurnToColumns(slice, field, i, 1, NY, [](double* levels, Floats values) {
    *reinterpret_cast<Doubles*>(levels) = __builtin_convertvector(values, Doubles);
  });
}

void AddToInnerColumns(const float* slice, Field3<double>& field, int i) {
  TurnToColumns(slice, field, i, 2, NY - 1, [](double* levels, Floats values) {
    const Doubles changes = __builtin_convertvector(values, Doubles);
    for (int n = 0; n < Lanes; ++n) levels[n] += changes[n];
  });
}

}  // namespace quorvel
