#include <algorithm>
#include <vector>

#include "kernel/atmosphere/heat/Humidity.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/DailyCycle.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/ColumnDiffusion.h"
#include "kernel/numerics/MoistAir.h"

namespace quorvel {

namespace {

std::vector<double> KQ1D;  // Kh1D, but a dry surface gives nothing

// The air at the top holds no more vapour than its temperature allows.
double HumidityAtTop() { return std::min<double>(SpecHum2500m, CalcQSat(T1D[NZ1D])); }

void SetQ2mFromDailyRH() { Q1D[Level2m] = CalcQSat(T1D[Level2m]) * InterpolateDailyCycle(SimpleForcingRelHum) / 100; }

}  // namespace

void InitQProfile1D() {
  double q2m = CalcQSat(T1D[Level2m]) * RelHum2m / 100;
  if (SimpleForcing) {
    SetQ2mFromDailyRH();
    q2m = Q1D[Level2m];
  }
  const double slope = (q2m - HumidityAtTop()) / (2 - ZLevel[NZ1D]);
  for (int k = 0; k <= NZ1D; ++k) Q1D[k] = q2m + (ZLevel[k] - 2) * slope;
  QSurfMean = Q1D[0];
}

double CalcQ1D(double dt) {
  if (ForceQ) return 0;  // the forcing keeps the column
  Q1D[0] = QSurfMean, Q1D[NZ1D] = HumidityAtTop();
  if (SimpleForcing) SetQ2mFromDailyRH();
  KQ1D = Kh1D;
  if (Q1D[0] == 0) KQ1D[0] = 0;
  const double change = SolveDiffusion1D(0, NZ1D, DZ.data(), KQ1D.data(), Q1D.data(), dt, HeldEnd, HeldEnd, Q1D.data());
  for (int k = 1; k < NZ1D; ++k) Q1D[k] = std::min(Q1D[k], CalcQSat(T1D[k]));
  return change;
}

void CopyQ1DTo3D() {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) std::copy_n(Q1D.begin(), NZ + 1, SpecHumField.Column(i, j));
}

}  // namespace quorvel
