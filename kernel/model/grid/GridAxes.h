#pragma once

#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// What lets one text serve all three axes of the grid.
enum GridAxis { X, Y, Z };

struct Shift {
  int i = 0, j = 0, k = 0;
  constexpr Shift operator+(Shift o) const { return {i + o.i, j + o.j, k + o.k}; }
  constexpr Shift operator-() const { return {-i, -j, -k}; }
};
inline constexpr Shift Here{}, Along[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};

// The values beside the column (i, j), by the levels of that column.
template <class T>
const T* At(const Field3<T>& field, int i, int j, Shift shift) {
  return field.Column(i + shift.i, j + shift.j) + shift.k;
}

// Cell sizes along an axis. A value at face n lies between the cells n - 1 and n: lower·value[n-1] + upper·value[n].
struct AxisSizes {
  std::vector<double> size, perSize, lower, upper;
  std::vector<double> perCentres;  // reciprocal distance between the centres of the cells n - 1 and n

  void Set(const std::vector<double>& sizes);
};

extern AxisSizes GridSizes[3];  // by axis
void SetGridSizes();            // from DX, DY and DZ; every solver does it at its start

// Values along an axis as the levels of the column (i, j) see them: the same for all levels, but along z.
struct AtAllLevels {
  double value;
  double operator[](int) const { return value; }
};
template <GridAxis Axis>
auto ByLevel(const std::vector<double>& values, int i, int j, int shift = 0) {
  if constexpr (Axis == Z)
    return values.data() + shift;
  else
    return AtAllLevels{values[(Axis == X ? i : j) + shift]};
}

}  // namespace quorvel
