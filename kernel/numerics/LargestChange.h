#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <string>
#include <tuple>
#include <vector>

#include "kernel/model/ParallelFor.h"

namespace quorvel {

inline constexpr double Infinite = std::numeric_limits<double>::infinity();

// The size of a change. One that is not a number counts as infinite, so that a field that has broken down never looks
// settled.
inline double SizeOfChange(double change) {
  const double size = std::abs(change);
  return size < Infinite ? size : Infinite;
}

// The largest change of a field in one step and the first cell, in the order i, j, k, that reached it.
struct LargestChange {
  double value = 0;
  int i = -1, j = -1, k = -1;  // -1 = nothing changed

  void Take(double change, int atI, int atJ, int atK) {
    const double size = SizeOfChange(change);
    if (size > value || (size == value && std::tie(atI, atJ, atK) < std::tie(i, j, k)))
      value = size, i = atI, j = atJ, k = atK;
  }
  // The changes of a column: changeAt(k) from level first to last.
  template <class ChangeAt>
  void TakeColumn(int atI, int atJ, int first, int last, const ChangeAt& changeAt) {
    if (!IsExceeded(first, last, changeAt)) return;  // by most columns; the cell is sought in the others only
    for (int k = first; k <= last; ++k) Take(changeAt(k), atI, atJ, k);
  }
  template <class ChangeAt>
  bool IsExceeded(int first, int last, const ChangeAt& changeAt) const {
    std::int64_t exceeded = 0;  // as wide as the changes, for the vector loop
#pragma omp simd reduction(| : exceeded)
    for (int k = first; k <= last; ++k) exceeded |= SizeOfChange(changeAt(k)) > value;
    return exceeded;
  }
  void Take(const LargestChange& other) { Take(other.value, other.i, other.j, other.k); }
};

// Searches the slices or levels first..last on all threads: search(n) gives the largest change of one.
template <class Search>
LargestChange FindLargestChange(int first, int last, const Search& search) {
  std::vector<LargestChange> ofSlice(last - first + 1);
  ParallelFor(first, last, [&](int i) { ofSlice[i - first] = search(i); });
  LargestChange largest;
  for (const LargestChange& slice : ofSlice) largest.Take(slice);
  return largest;
}

// Logs a warning when a quantity changed by more than 200 in one step. `rate` names it: "dT/dt".
void WarnOfInstability(const std::string& rate, const LargestChange& largest);

}  // namespace quorvel
