#include "kernel/atmosphere/heat/LongwaveHeating.h"

#include <cmath>
#include <numbers>
#include <vector>

#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

// Emissivity of a path through water vapour (g/cm²) with the natural logarithm `log`. Without branches and calls, for
// vector loops.
double WaterVapourEmissivity(double path, double log) {
  const double L = Rounded(log * std::numbers::log10e);
  double slope = 0.136, offset = 0.542;
  if (L <= 0) slope = 0.161;
  if (L <= -1) slope = 0.146, offset = 0.527;
  if (L <= -1.5) slope = 0.121, offset = 0.491;
  if (L <= -3) slope = 0.104, offset = 0.44;
  const double x = 12.6 * path;
  const double log10OfOnePlusX = x * (1 - x * (1. / 2 - x * (1. / 3 - x / 4))) * std::numbers::log10e;  // of a small x
  return L <= -4 ? 0.133 * log10OfOnePlusX : slope * L + offset;
}

double VapourPath(double q, int level) { return 1e-4 * AirDensity * q * DZ[level]; }

double FourthPower(double T) { return T * T * T * T; }

// Heats one column after the other.
class ColumnHeating {
 public:
  explicit ColumnHeating(int levels)
      : vapour(levels + 1), levels_(levels), below_(levels + 1), above_(levels + 2), logs_(levels + 2) {}

  std::vector<double> vapour;  // of each level, g/cm²; to be filled

  // The heating of all levels, K/s, from their temperatures.
  void Calc(const double* T, double vapourAboveColumn, double* heating) {
    SetEmissivities(vapourAboveColumn);
    const double surface = FourthPower(T[0]), top = FourthPower(T1D[NZ1D]);
    const double *below = below_.data(), *above = above_.data(), *dz = DZ.data();
#pragma omp simd
    for (int k = 1; k <= levels_; ++k) {
      const double here = FourthPower(T[k]);
      const double toSurface = (below[k] - below[k - 1]) * (here - surface);
      const double fromTop = (above[k] - above[k + 1]) * (top - here);
      heating[k] = StefanBoltzmann * (fromTop - toSurface) / (dz[k] * RhoCp);
    }
  }

 private:
  void SetEmissivities(double vapourAboveColumn) {
    double path = above_[levels_ + 1] = vapourAboveColumn;
    for (int k = levels_; k >= 1; --k) above_[k] = path += vapour[k];
    path = 0;
    for (int k = 1; k <= levels_; ++k) below_[k] = path += vapour[k];
    ToEmissivities(below_), ToEmissivities(above_);
    below_[0] = 0;
  }

  void ToEmissivities(std::vector<double>& paths) {
    const int count = static_cast<int>(paths.size());
    for (int n = 0; n < count; ++n) {
      if (!(paths[n] > 0)) paths[n] = MinValue;
      logs_[n] = std::log(paths[n]);
    }
#pragma omp simd
    for (int n = 0; n < count; ++n) paths[n] = WaterVapourEmissivity(paths[n], logs_[n]);
  }

  int levels_;
  // Emissivities of the air from the ground to each level, and from there to the top.
  std::vector<double> below_, above_;
  std::vector<double> logs_;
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
      for (int k = 1; k <= NZ; ++k) column.vapour[k] = VapourPath(q[k], k);
      double* heating = LwDivHeating.Column(i, j);
      column.Calc(PotTemp.Column(i, j), aboveGrid, heating);
      const auto* air = AirCell.Column(i, j);
      for (int k = 1; k <= NZ; ++k)
        if (!air[k]) heating[k] = 0;
    }
  });
}

}  // namespace quorvel
