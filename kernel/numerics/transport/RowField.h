#pragma once

#include <cassert>
#include <cstddef>

#include "common/system/Field.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/transport/Floats.h"

namespace quorvel {

// The work fields of the transport lie in rows: j runs fastest, then k, then i. Lines along x and along z then lie side
// by side, and a row is long enough for vector loops, which a column is not. All rows of one i are a slice.
//
// A row holds j = 1..NY and is padded at both ends, so that loops need no remainder: they go in whole vectors from
// FirstInner, and what they make of the padding has no meaning.
inline constexpr int FirstInner = 2;
inline constexpr int FirstInRow = FirstInner - Lanes;

inline int WholeVectors(int count) { return (count + Lanes - 1) / Lanes * Lanes; }
inline int EndOfInner() { return FirstInner + WholeVectors(NY - 2); }  // behind the vectors that cover j = 2..NY-1
inline int EndOfRow() { return FirstInner + WholeVectors(NY - 1); }    // and j = 2..NY

// From a cell to the next one along z, and along x; the same in all fields.
inline std::ptrdiff_t RowLength() { return EndOfRow() - FirstInRow; }
// One row more than needed: otherwise the rows of a level would compete for few places in the processor's caches.
inline std::ptrdiff_t SliceLength() { return RowLength() * (WholeVectors(NZ + 1) + 1); }

template <class T>
class RowFieldOf {
 public:
  // For the slices 0 to `last` of the grid as it is now; all 0 if that is another size than before.
  void Allocate(int last = NX) {
    if (memory_.SizeI() == last + 1 && sizeY_ == NY && sizeZ_ == NZ) return;
    sizeY_ = NY, sizeZ_ = NZ, rowLength_ = RowLength(), sliceLength_ = SliceLength();
    memory_ = Field3<T>(last + 1, 1, static_cast<int>(sliceLength_));
  }

  // To be indexed by j. Row(i, 0)[k·RowLength() + j] is the cell (i, j, k).
  T* Row(int i, int k) { return memory_.Column(0, 0) + Offset(i, k); }
  const T* Row(int i, int k) const { return memory_.Column(0, 0) + Offset(i, k); }

  T& operator()(int i, int j, int k) { return Row(i, k)[j]; }
  const T& operator()(int i, int j, int k) const { return Row(i, k)[j]; }

 private:
  std::ptrdiff_t Offset(int i, int k) const {
    assert(i >= 0 && i < memory_.SizeI() && k >= 0 && k * rowLength_ < sliceLength_);
    return i * sliceLength_ + k * rowLength_ - FirstInRow;
  }

  Field3<T> memory_;
  int sizeY_ = 0, sizeZ_ = 0;
  std::ptrdiff_t rowLength_ = 0, sliceLength_ = 0;
};
using RowField = RowFieldOf<float>;

// Asks for a place of a row that will be needed soon. The rows of a level lie too far apart for the processor to
// foresee them; a loop over other rows fetches them piece by piece, and computes while they come.
[[gnu::always_inline]] inline void FetchComing(const float* place) {
  __builtin_prefetch(place, 0, 2);
  asm volatile("");  // or the compiler drops a loop that does nothing else
}

// Between the columns of the slice i of a field and the rows of a slice, given by its Row(i, 0); levels 0 to NZ.
void CopyToRows(const Field3<double>& field, int i, float* slice, double minus = 0);
void CopyToColumns(const float* slice, Field3<double>& field, int i);
void AddToInnerColumns(const float* slice, Field3<double>& field, int i);  // j = 2..NY-1

}  // namespace quorvel
