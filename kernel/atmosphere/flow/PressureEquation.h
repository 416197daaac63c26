#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// Values of the grid in the order of a red-black sweep: in each row i the columns with even j lie side by side, and
// behind them those with odd j, level after level.
template <class T>
class RedBlackField {
 public:
  void Resize(int ni, int nj, int nk) { levels_ = nk, field_.Resize(ni, 2 * nk, nj / 2 + 1); }

  // Level k of the columns j = 2·n + parity of row i, by n.
  T* Row(int i, int parity, int k) { return field_.Column(i, parity * levels_ + k); }
  const T* Row(int i, int parity, int k) const { return field_.Column(i, parity * levels_ + k); }
  T& operator()(int i, int j, int k) { return Row(i, j % 2, k)[j / 2]; }
  T operator()(int i, int j, int k) const { return Row(i, j % 2, k)[j / 2]; }

 private:
  int levels_ = 0;
  Field3<T> field_;
};

// The equation of the pressure in an area with obstacles: over the six neighbours of a cell, the sum of
// weight·(pressure there - pressure here) is the right-hand side. It is solved by relaxation of vertical lines, which
// are eliminated once for the area. The vector loops run across the columns of one colour: they don't depend on one
// another.
class PressureEquation {
 public:
  RedBlackField<double> pressure, rightSide;

  // What the pressure rises from the cells beside a border to those on it, by row and level, Pa.
  Field2<double> riseWest, riseEast, riseSouth, riseNorth;

  // Sizes the fields by the grid. Prepare does it too.
  void Allocate();

  // Takes the weights from the masks. The compatible form lets the pressure follow at the top, where it is 0 otherwise.
  void Prepare(bool compatible);
  bool IsCompatible() const { return compatible_; }

  // Pressure 0 in the area, and on the borders by the rises.
  void Start();

  // Solves every line once and moves the pressure by `relaxation` times the difference: first the lines with odd i + j,
  // then the others; in the compatible form one by one. Then sets the borders. Returns the largest change, infinite
  // when a value is not finite.
  double Sweep(double relaxation);

  // Whether no cell is off the right-hand side by `limit` or more.
  bool IsSolved(double limit);

 private:
  void PrepareRow(int i);
  template <bool ThinWalls>
  void Eliminate(int i, int parity, int k, const double* before, double* x) const;
  template <bool ThinWalls>
  double Substitute(int i, int parity, int k, double relaxation, const double* behind, double* x);
  double SweepRow(int i, int parity, double relaxation);
  double SweepLine(int i, int j, double relaxation);
  double SweepInOrder(double relaxation);
  void SetBorders(int i);
  void SetBorderRow(int border, int inner, int face, const Field2<double>& rise);
  double LargestResidual(int i) const;

  bool compatible_ = false;
  RedBlackField<std::uint8_t> open_;  // faces to air that no wall closes, a bit for each
  Field2<std::uint8_t> thinWalls_;    // 1 = in this row and level a wall separates two cells of air
  RedBlackField<double> pivot_;       // reciprocal, of the eliminated lines

  // Weights of the neighbours where the face is open, 1/m².
  std::vector<double> west_, east_, below_, above_;
  std::array<std::vector<double>, 2> south_, north_;  // as the columns of a row

  std::vector<double> ofRow_;
  int worstRow_ = 2;
};

}  // namespace quorvel
