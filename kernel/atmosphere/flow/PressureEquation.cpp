#include "kernel/atmosphere/flow/PressureEquation.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/ParallelFor.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/LargestChange.h"

namespace quorvel {

namespace {

enum Faces : std::uint8_t { West = 1, East = 2, South = 4, North = 8, Below = 16, Above = 32 };

double WeightBefore(const std::vector<double>& size, int n) { return 1 / (size[n] * 0.5 * (size[n - 1] + size[n])); }
double WeightBehind(const std::vector<double>& size, int n) { return 1 / (size[n] * 0.5 * (size[n] + size[n + 1])); }

// The last n of the inner columns j = 2·n + parity; the first is 1 for both parities.
int LastInner(int parity) { return (NY - 1 - parity) / 2; }

// The faces of an inner cell that have air behind them, and those of them that are open.
int FacesToAir(int i, int j, int k) {
  return West * AirCell(i - 1, j, k) | East * AirCell(i + 1, j, k) | South * AirCell(i, j - 1, k) |
         North * AirCell(i, j + 1, k) | Below * AirCell(i, j, k - 1) | Above * AirCell(i, j, k + 1);
}
int OpenFaces(int i, int j, int k) {
  return FacesToAir(i, j, k) &
         (West * FaceOpenX(i, j, k) | East * FaceOpenX(i + 1, j, k) | South * FaceOpenY(i, j, k) |
          North * FaceOpenY(i, j + 1, k) | Below * FaceOpenZ(i, j, k) | Above * FaceOpenZ(i, j, k + 1));
}

// The solution of a row of lines, by level.
std::vector<double>& SolutionOfThisThread(std::size_t size) {
  thread_local std::vector<double> solution;
  if (solution.size() < size) solution.resize(size);
  return solution;
}

}  // namespace

void PressureEquation::Allocate() {
  for (auto* field : {&pressure, &rightSide, &pivot_}) field->Resize(NX + 2, NY + 2, NZ + 1);
  open_.Resize(NX + 2, NY + 2, NZ + 1);
}

void PressureEquation::Prepare(bool compatible) {
  Allocate();
  compatible_ = compatible;
  for (auto* rise : {&riseWest, &riseEast}) rise->Resize(NY + 1, NZ + 1), rise->Fill(0);
  for (auto* rise : {&riseSouth, &riseNorth}) rise->Resize(NX + 1, NZ + 1), rise->Fill(0);
  ofRow_.assign(NX + 1, 0);
  thinWalls_.Resize(NX + 1, NZ + 1), thinWalls_.Fill(0);

  west_.assign(NX + 1, 0), east_.assign(NX + 1, 0), below_.assign(NZ + 1, 0), above_.assign(NZ + 1, 0);
  for (int i = 1; i <= NX; ++i) west_[i] = WeightBefore(DX, i), east_[i] = WeightBehind(DX, i);
  for (int k = 1; k <= NZ; ++k) below_[k] = WeightBefore(DZ, k), above_[k] = WeightBehind(DZ, k);
  for (const int parity : {0, 1}) south_[parity].assign(NY / 2 + 2, 0), north_[parity].assign(NY / 2 + 2, 0);
  for (int j = 1; j <= NY; ++j) {
    south_[j % 2][j / 2] = WeightBefore(DY, j);
    north_[j % 2][j / 2] = WeightBehind(DY, j);
  }
  ParallelFor(2, NX - 1, [this](int i) { PrepareRow(i); });
}

void PressureEquation::PrepareRow(int i) {
  for (int j = 2; j < NY; ++j) {
    double factor = 0;  // what is left of the pressure above in the line below
    for (int k = 1; k < NZ; ++k) {
      const int open = open_(i, j, k) = OpenFaces(i, j, k);
      if (AirCell(i, j, k) && open != FacesToAir(i, j, k)) thinWalls_(i, k) = 1;
      const double lower = open & Below ? below_[k] : 0, upper = open & Above ? above_[k] : 0;
      const double diagonal =
          -((open & West ? west_[i] : 0) + (open & East ? east_[i] : 0) + (open & South ? south_[j % 2][j / 2] : 0) +
            (open & North ? north_[j % 2][j / 2] : 0) + lower + upper);
      const double pivot = diagonal - lower * factor;
      // A cell without an open face, and the last one of an enclosed shaft, have no equation of their own: pressure 0.
      const bool enclosed = compatible_ ? pivot == 0 : std::abs(pivot) <= 1e-12 * (std::abs(diagonal) + lower);
      const double reciprocal = enclosed ? (compatible_ ? 1 : 0) : 1 / pivot;
      pivot_(i, j, k) = AirCell(i, j, k) ? reciprocal : 0;
      factor = upper * pivot_(i, j, k);
    }
  }
}

void PressureEquation::Start() {
  ParallelFor(1, NX, [this](int i) {
    for (const int parity : {0, 1})
      for (int k = 0; k <= NZ; ++k) std::fill_n(pressure.Row(i, parity, k), NY / 2 + 1, 0.0);
  });
  ParallelFor(2, NX - 1, [this](int i) { SetBorders(i); });
}

double PressureEquation::Sweep(double relaxation) {
  if (compatible_) return SweepInOrder(relaxation);
  ParallelFor(2, NX - 1, [&](int i) { ofRow_[i] = SweepRow(i, (i + 1) % 2, relaxation); });
  ParallelFor(2, NX - 1, [&](int i) {
    ofRow_[i] = std::max(ofRow_[i], SweepRow(i, i % 2, relaxation));
    SetBorders(i);
  });
  return *std::max_element(ofRow_.begin() + 2, ofRow_.begin() + NX);
}

// The forward step of the lines of a row at level k. The pressure of solid cells is 0, so that closed faces need no
// attention unless a thin wall stands between two cells of air.
template <bool ThinWalls>
void PressureEquation::Eliminate(int i, int parity, int k, const double* before, double* __restrict x) const {
  const int last = LastInner(parity), toSouth = parity - 1, toNorth = parity;  // in the columns of the other parity
  const double *pWest = pressure.Row(i - 1, parity, k), *pEast = pressure.Row(i + 1, parity, k);
  const double *pBeside = pressure.Row(i, 1 - parity, k), *right = rightSide.Row(i, parity, k);
  const double *south = south_[parity].data(), *north = north_[parity].data(), *pivot = pivot_.Row(i, parity, k);
  const double west = west_[i], east = east_[i], below = below_[k];
  const std::uint8_t* open = open_.Row(i, parity, k);
  const auto through = [=](int n, int face, double value) { return !ThinWalls || open[n] & face ? value : 0; };
#pragma omp simd
  for (int n = 1; n <= last; ++n) {
    const double neighbours = through(n, West, west * pWest[n]) + through(n, East, east * pEast[n]) +
                              through(n, South, south[n] * pBeside[n + toSouth]) +
                              through(n, North, north[n] * pBeside[n + toNorth]) + through(n, Below, below * before[n]);
    x[n] = (right[n] - neighbours) * pivot[n];
  }
}

// The backward step, which ends with the solution x, and the relaxation. Returns the largest change of the pressure.
template <bool ThinWalls>
double PressureEquation::Substitute(int i, int parity, int k, double relaxation, const double* behind,
                                    double* __restrict x) {
  const int last = LastInner(parity);
  const double above = above_[k], *pivot = pivot_.Row(i, parity, k);
  const std::uint8_t* open = open_.Row(i, parity, k);
  double* __restrict p = pressure.Row(i, parity, k);
  double largest = 0;
#pragma omp simd reduction(max : largest)
  for (int n = 1; n <= last; ++n) {
    if (!ThinWalls || open[n] & Above) x[n] -= above * pivot[n] * behind[n];
    const double relaxed = relaxation * x[n] + (1 - relaxation) * p[n];
    largest = std::max(largest, SizeOfChange(relaxed - p[n]));
    p[n] = relaxed;
  }
  return largest;
}

double PressureEquation::SweepRow(int i, int parity, double relaxation) {
  const int width = LastInner(parity) + 1;
  double* const solution = SolutionOfThisThread(std::size_t(NZ + 1) * width).data();
  std::fill_n(solution, width, 0.0);
  for (int k = 1; k < NZ; ++k) {
    double* x = solution + k * width;
    if (thinWalls_(i, k))
      Eliminate<true>(i, parity, k, x - width, x);
    else
      Eliminate<false>(i, parity, k, x - width, x);
  }
  double largest = 0;
  std::copy_n(pressure.Row(i, parity, NZ), width, solution + NZ * width);
  for (int k = NZ - 1; k >= 1; --k) {
    double* x = solution + k * width;
    largest = std::max(largest, thinWalls_(i, k) ? Substitute<true>(i, parity, k, relaxation, x + width, x)
                                                 : Substitute<false>(i, parity, k, relaxation, x + width, x));
  }
  return largest;
}

// Line (i, j) reads the new values of the lines (i - 1, j) and (i, j - 1). Blocks of lines on a diagonal don't touch
// one another, so that they can be swept at the same time.
double PressureEquation::SweepInOrder(double relaxation) {
  constexpr int BlockSize = 16;
  const int blocksI = (NX - 3) / BlockSize, blocksJ = (NY - 3) / BlockSize;
  double largest = 0;
  for (int diagonal = 0; diagonal <= blocksI + blocksJ; ++diagonal) {
    const int first = std::max(0, diagonal - blocksJ), last = std::min(diagonal, blocksI);
    ParallelForUneven(first, last, [&](int block) {
      const int i1 = 2 + block * BlockSize, j1 = 2 + (diagonal - block) * BlockSize;
      double& ofBlock = ofRow_[block] = 0;
      for (int j = j1; j < std::min(j1 + BlockSize, NY); ++j)
        for (int i = i1; i < std::min(i1 + BlockSize, NX); ++i)
          ofBlock = std::max(ofBlock, SweepLine(i, j, relaxation));
    });
    largest = std::max(largest, *std::max_element(ofRow_.begin() + first, ofRow_.begin() + last + 1));
  }
  for (int i = 2; i < NX; ++i) SetBorders(i);
  return largest;
}

double PressureEquation::SweepLine(int i, int j, double relaxation) {
  std::vector<double>& x = SolutionOfThisThread(NZ + 1);
  const double south = south_[j % 2][j / 2], north = north_[j % 2][j / 2];
  x[0] = 0, x[NZ] = pressure(i, j, NZ);
  for (int k = 1; k < NZ; ++k) {
    const int open = open_(i, j, k);
    double neighbours = open & Below ? below_[k] * x[k - 1] : 0;
    if (open & West) neighbours += west_[i] * pressure(i - 1, j, k);
    if (open & East) neighbours += east_[i] * pressure(i + 1, j, k);
    if (open & South) neighbours += south * pressure(i, j - 1, k);
    if (open & North) neighbours += north * pressure(i, j + 1, k);
    x[k] = (rightSide(i, j, k) - neighbours) * pivot_(i, j, k);
  }
  double largest = 0;
  for (int k = NZ - 1; k >= 1; --k) {
    if (open_(i, j, k) & Above) x[k] -= above_[k] * pivot_(i, j, k) * x[k + 1];
    double& p = pressure(i, j, k);
    const double relaxed = relaxation * x[k] + (1 - relaxation) * p;
    largest = std::max(largest, SizeOfChange(relaxed - p));
    p = relaxed;
  }
  return largest;
}

// In vectors: all threads wait for the two that do this.
void PressureEquation::SetBorderRow(int border, int inner, int face, const Field2<double>& rise) {
  const std::ptrdiff_t toNextRise = 2 * rise.SizeJ();
  for (const int parity : {0, 1})
    for (int k = 1; k < NZ; ++k) {
      const int last = LastInner(parity);
      const double *beside = pressure.Row(inner, parity, k), *rises = &rise(parity, k);
      const std::uint8_t* open = open_.Row(inner, parity, k);
      double* p = pressure.Row(border, parity, k);
#pragma omp simd
      for (int n = 1; n <= last; ++n) {
        const double follows = beside[n] + rises[n * toNextRise];
        p[n] = open[n] & face ? follows : 0;
      }
    }
}

// Of row i, and of the border rows with the rows beside them. Behind a closed face the pressure stays 0.
void PressureEquation::SetBorders(int i) {
  const auto follow = [this](int borderI, int borderJ, int i, int j, int k, int face, double rise) {
    if (open_(i, j, k) & face) pressure(borderI, borderJ, k) = pressure(i, j, k) + rise;
  };
  for (int k = 1; k < NZ; ++k) {
    follow(i, 1, i, 2, k, South, riseSouth(i, k));
    follow(i, NY, i, NY - 1, k, North, riseNorth(i, k));
  }
  if (i == 2) SetBorderRow(1, i, West, riseWest);
  if (i == NX - 1) SetBorderRow(NX, i, East, riseEast);
  if (compatible_)
    for (const int parity : {0, 1})
      std::copy_n(pressure.Row(i, parity, NZ - 1), LastInner(parity) + 1, pressure.Row(i, parity, NZ));
}

bool PressureEquation::IsSolved(double limit) {
  // One row that is still off answers the question, and the worst one of the last search most often is.
  if (LargestResidual(std::min(worstRow_, NX - 1)) >= limit) return false;
  ParallelFor(2, NX - 1, [this](int i) { ofRow_[i] = LargestResidual(i); });
  const auto worst = std::max_element(ofRow_.begin() + 2, ofRow_.begin() + NX);
  worstRow_ = static_cast<int>(worst - ofRow_.begin());
  return *worst < limit;
}

double PressureEquation::LargestResidual(int i) const {
  double largest = 0;
  for (const int parity : {0, 1}) {
    const int last = LastInner(parity), toSouth = parity - 1, toNorth = parity;
    const double *south = south_[parity].data(), *north = north_[parity].data();
    for (int k = 1; k < NZ; ++k) {
      const double *p = pressure.Row(i, parity, k), *right = rightSide.Row(i, parity, k);
      const double *pWest = pressure.Row(i - 1, parity, k), *pEast = pressure.Row(i + 1, parity, k);
      const double* pBeside = pressure.Row(i, 1 - parity, k);
      const double *pBelow = pressure.Row(i, parity, k - 1), *pAbove = pressure.Row(i, parity, k + 1);
      const std::uint8_t* open = open_.Row(i, parity, k);
      const double west = west_[i], east = east_[i], below = below_[k], above = above_[k];
#pragma omp simd reduction(max : largest)
      for (int n = 1; n <= last; ++n) {
        const double sum =
            (open[n] & West ? west * (pWest[n] - p[n]) : 0) + (open[n] & East ? east * (pEast[n] - p[n]) : 0) +
            (open[n] & South ? south[n] * (pBeside[n + toSouth] - p[n]) : 0) +
            (open[n] & North ? north[n] * (pBeside[n + toNorth] - p[n]) : 0) +
            (open[n] & Below ? below * (pBelow[n] - p[n]) : 0) + (open[n] & Above ? above * (pAbove[n] - p[n]) : 0);
        largest = std::max(largest, std::abs(right[n] - sum));
      }
    }
  }
  return largest;
}

}  // namespace quorvel
