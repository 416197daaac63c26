#include "kernel/numerics/transport/RowField.h"

#include <algorithm>

namespace quorvel {

// All of it goes in squares of Lanes columns and levels. A column of a field is padded to whole cache lines, and so to
// whole vectors.

namespace {

using Doubles [[gnu::vector_size(Lanes * sizeof(double)), gnu::aligned(alignof(double))]] = double;

// take(levels, values) gets some levels of one of the columns first to last, and the values of the slice for them.
template <class Take>
void TurnToColumns(const float* slice, Field3<double>& field, int i, int first, int last, const Take& take) {
  const std::ptrdiff_t rowLength = RowLength();
  for (int j = first < FirstInner ? FirstInRow : FirstInner; j <= last; j += Lanes)
    for (int k = 0; k <= NZ; k += Lanes) {
      FloatSquare square;
      for (int n = 0; n < Lanes; ++n) square[n] = Load(slice + (k + n) * rowLength + j);
      Turn(square);
      for (int n = 0; n < Lanes; ++n)
        if (j + n >= first && j + n <= last) take(reinterpret_cast<Doubles*>(field.Column(i, j + n) + k), square[n]);
    }
}

}  // namespace

void CopyToRows(const Field3<double>& field, int i, float* slice, double minus) {
  const std::ptrdiff_t rowLength = RowLength();
  for (int j = FirstInRow; j <= NY; j += Lanes) {
    const double* columns[Lanes];  // the padding repeats the border
    for (int n = 0; n < Lanes; ++n) columns[n] = field.Column(i, std::clamp(j + n, 1, NY));
    for (int k = 0; k <= NZ; k += Lanes) {
      FloatSquare square;
      for (int n = 0; n < Lanes; ++n)
        square[n] = __builtin_convertvector(*reinterpret_cast<const Doubles*>(columns[n] + k) - minus, Floats);
      Turn(square);
      for (int n = 0; n < Lanes; ++n) Store(slice + (k + n) * rowLength + j, square[n]);
    }
  }
}

void CopyToColumns(const float* slice, Field3<double>& field, int i) {
  TurnToColumns(slice, field, i, 1, NY,
                [](Doubles* levels, Floats values) { *levels = __builtin_convertvector(values, Doubles); });
}

void AddToInnerColumns(const float* slice, Field3<double>& field, int i) {
  TurnToColumns(slice, field, i, 2, NY - 1,
                [](Doubles* levels, Floats values) { *levels += __builtin_convertvector(values, Doubles); });
}

}  // namespace quorvel
