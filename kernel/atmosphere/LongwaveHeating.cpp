#include "kernel/atmosphere/LongwaveHeating.h"

#include <cmath>
#include <numbers>

#include "kernel/atmosphere/AirFields.h"
#include "kernel/atmosphere/Column1D.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/Rounded.h"

namespace quorvel {

namespace {

// Emissivity of a path through water vapour (g/cm²).
double WaterVapourEmissivity(double path) {
  if (!(path > 0)) path = MinValue;
  const double L = Rounded(std::log(path) / std::numbers::ln10);  // much faster than log10
  if (L <= -4) return 0.133 * std::log10(1 + 12.6 * path);
  if (L <= -3) return 0.104 * L + 0.44;
  if (L <= -1.5) return 0.121 * L + 0.491;
  if (L <= -1) return 0.146 * L + 0.527;
  if (L <= 0) return 0.161 * L + 0.542;
  return 0.136 * L + 0.542;
}

double VapourPath(double q, int level) { return 1e-4 * AirDensity * q * DZ[level]; }

double FourthPower(double T) { return T * T * T * T; }

// Heating of a layer, K/s, whose vapour adds to the emissivity of the air below and of the air above it.
double HeatingOfLayer(double addedBelow, double addedAbove, double T, double tSurface, double tTop, double dz) {
  const double T4 = FourthPower(T);
  const double toSurface = addedBelow * (T4 - FourthPower(tSurface));
  const double fromTop = addedAbove * (FourthPower(tTop) - T4);
  return StefanBoltzmann * (fromTop - toSurface) / dz / RhoCp;
}

// The sums of vapour run through the column once downwards and once upwards. toTop takes the emissivity of the air from
// each level to the top.
void HeatingOfColumn(int i, int j, double vapourAboveGrid, std::vector<double>& toTop) {
  const double *q = SpecHumField.Column(i, j), *T = PotTemp.Column(i, j);
  double vapour = vapourAboveGrid;
  toTop[NZ + 1] = WaterVapourEmissivity(vapour);
  for (int k = NZ; k >= 1; --k) toTop[k] = WaterVapourEmissivity(vapour += VapourPath(q[k], k));

  vapour = 0;
  double below = 0;  // emissivity from the ground to the level below
  for (int k = 1; k <= NZ; ++k) {
    const double here = WaterVapourEmissivity(vapour += VapourPath(q[k], k));
    LwDivHeating(i, j, k) =
        AirCell(i, j, k) ? HeatingOfLayer(here - below, toTop[k] - toTop[k + 1], T[k], T[0], T1D[NZ1D], DZ[k]) : 0;
    below = here;
  }
}

}  // namespace

void CalcLwCooling1D() {
  static std::vector<double> path, toTop;  // vapour of each level; emissivity from each level to the top
  path.resize(NZ1D + 1), toTop.resize(NZ1D + 1);
  double vapour = 0;
  for (int k = NZ1D; k >= 1; --k) {
    path[k] = VapourPath(Q1D[k], k) * std::exp(-ZLevel[k] * 1.25e-4 * 0.85);  // the pressure falls with height
    toTop[k] = WaterVapourEmissivity(vapour += path[k]);
  }
  vapour = 0;
  double below = 0;  // emissivity from the ground to the level below
  for (int k = 1; k < NZ1D; ++k) {
    const double here = WaterVapourEmissivity(vapour += path[k]);
    LwCooling1D[k] = HeatingOfLayer(here - below, toTop[k] - toTop[k + 1], T1D[k], T1D[0], T1D[NZ1D], DZ[k]);
    below = here;
  }
  LwCooling1D[NZ1D] = 0;
}

void CalcLwCooling() {
  double aboveGrid = 0;
  for (int k = NZ + 1; k <= NZ1D; ++k) aboveGrid += VapourPath(Q1D[k], k);
  ParallelFor(1, NX, [aboveGrid](int i) {
    std::vector<double> toTop(NZ + 2);
    for (int j = 1; j <= NY; ++j) HeatingOfColumn(i, j, aboveGrid, toTop);
  });
}

}  // namespace quorvel
