#include "kernel/atmosphere/heat/LongwaveHeating.h"

#include <cmath>
#include <numbers>
#include <vector>

#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/VectorMath.h"
#include "kernel/numerics/transport/RowField.h"

namespace quorvel {

namespace {

// Emissivity of a path through water vapour (g/cm²) with the decimal logarithm L. That counts to six decimals, which
// single precision holds. Without branches and calls, for vector loops.
float WaterVapourEmissivity(float path, float L) {
  constexpr float rounding = 5e-7F;
  float slope = 0.136F, offset = 0.542F;
  if (L <= 0 + rounding) slope = 0.161F;
  if (L <= -1 + rounding) slope = 0.146F, offset = 0.527F;
  if (L <= -1.5F + rounding) slope = 0.121F, offset = 0.491F;
  if (L <= -3 + rounding) slope = 0.104F, offset = 0.44F;
  const float x = 12.6F * path;
  const float log10OfOnePlusX =
      x * (1 - x * (1.F / 2 - x * (1.F / 3))) * std::numbers::log10e_v<float>;  // of a small x
  return L <= -4 + rounding ? 0.133F * log10OfOnePlusX : slope * L + offset;
}

double VapourPath(double q, int level) { return 1e-4 * AirDensity * q * DZ[level]; }

double FourthPower(double T) { return T * T * T * T; }

// Heats one column after the other.
class ColumnHeating {
 public:
  explicit ColumnHeating(int levels)
      : vapour(levels + 1),
        levels_(levels),
        paths_(WholeVectors(2 * levels + 2)),
        logs_(paths_.size()),
        perFlux_(levels + 1) {
    for (int k = 1; k <= levels; ++k) perFlux_[k] = StefanBoltzmann / (DZ[k] * RhoCp);
  }

  std::vector<float> vapour;  // of each level, g/cm²; to be filled

  // The heating of all levels, K/s, from their temperatures.
  void Calc(const double* T, double vapourAboveColumn, double* heating) {
    SetEmissivities(vapourAboveColumn);
    const double surface = FourthPower(T[0]), top = FourthPower(T1D[NZ1D]);
    const float *below = Below(), *above = Above();
    const double* perFlux = perFlux_.data();
#pragma omp simd
    for (int k = 1; k <= levels_; ++k) {
      const double here = FourthPower(T[k]);
      const double toSurface = (below[k] - below[k - 1]) * (here - surface);
      const double fromTop = (above[k] - above[k + 1]) * (top - here);
      heating[k] = perFlux[k] * (fromTop - toSurface);
    }
  }

 private:
  // Of the air from the ground to the levels 0..levels, and from the levels 1..levels + 1 to the top.
  float* Below() { return paths_.data(); }
  float* Above() { return paths_.data() + levels_; }

  void SetEmissivities(double vapourAboveColumn) {
    float *below = Below(), *above = Above();
    float up = 0, down = above[levels_ + 1] = static_cast<float>(vapourAboveColumn);
    for (int k = 1, fromTop = levels_; k <= levels_; ++k, --fromTop)
      below[k] = up += vapour[k], above[fromTop] = down += vapour[fromTop];
    ToEmissivities();
    below[0] = 0;
  }

  // In short loops, of which the processor overlaps many rounds.
  void ToEmissivities() {
    const int count = static_cast<int>(paths_.size());
    float *paths = paths_.data(), *logs = logs_.data();
#pragma omp simd
    for (int n = 0; n < count; ++n) {
      paths[n] = paths[n] > 0 ? paths[n] : float(MinValue);
      logs[n] = VectorLog(paths[n]) * std::numbers::log10e_v<float>;
    }
#pragma omp simd
    for (int n = 0; n < count; ++n) paths[n] = WaterVapourEmissivity(paths[n], logs[n]);
  }

  int levels_;
  std::vector<float> paths_;  // of vapour, then their emissivities; in whole vectors
  std::vector<float> logs_;
  std::vector<double> perFlux_;  // heating of a level by what it keeps of T⁴
};

}  // namespace

void CalcLwCooling1D() {
  ColumnHeating column(NZ1D);
  for (int k = 1; k <= NZ1D; ++k)
    column.vapour[k] = VapourPath(Q1D[k], k) * std::exp(-ZLevel[k] * 1.25e-4 * 0.85);  // the pressure falls with height
  column.Calc(T1D.data(), 0, LwCooling1D.data());
  LwCooling1D[NZ1D] = 0;
}

void CalcLwCooling() {
  double aboveGrid = 0;
  for (int k = NZ + 1; k <= NZ1D; ++k) aboveGrid += VapourPath(Q1D[k], k);
  ParallelFor(1, NX, [aboveGrid](int i) {
    ColumnHeating column(NZ);
    for (int j = 1; j <= NY; ++j) {
      const double* q = SpecHumField.Column(i, j);
      const int ground = TerrainLevel(i, j);  // holds no vapour
      for (int k = 1; k <= NZ; ++k) column.vapour[k] = k > ground ? VapourPath(q[k], k) : 0;
      double* heating = LwDivHeating.Column(i, j);
      column.Calc(PotTemp.Column(i, j), aboveGrid, heating);
      const auto* air = AirCell.Column(i, j);
      for (int k = 1; k <= NZ; ++k) heating[k] = air[k] ? heating[k] : 0;
    }
  });
}

}  // namespace quorvel
