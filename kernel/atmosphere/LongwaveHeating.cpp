#include "kernel/atmosphere/LongwaveHeating.h"

#include <cmath>

#include "kernel/atmosphere/AirFields.h"
#include "kernel/atmosphere/Column1D.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/ParallelFor.h"

namespace quorvel {

namespace {

// Emissivity of a path through water vapour (g/cm²).
double WaterVapourEmissivity(double path) {
  if (!(path > 0)) path = MinValue;
  const double L = std::nearbyint(std::log10(path) * 1e6) / 1e6;
  if (L <= -4) return 0.133 * std::log10(1 + 12.6 * path);
  if (L <= -3) return 0.104 * L + 0.44;
  if (L <= -1.5) return 0.121 * L + 0.491;
  if (L <= -1) return 0.146 * L + 0.527;
  if (L <= 0) return 0.161 * L + 0.542;
  return 0.136 * L + 0.542;
}

double VapourPath(double q, int level) { return 1e-4 * AirDensity * q * DZ[level]; }

double FourthPower(double T) { return T * T * T * T; }

}  // namespace

void CalcLwCooling1D() {
  static std::vector<double> path, fromTop;  // of each level; emissivity from each level to the top
  path.resize(NZ1D + 1), fromTop.resize(NZ1D + 1);
  double sum = 0;
  for (int k = NZ1D; k >= 1; --k) {
    path[k] = VapourPath(Q1D[k], k) * std::exp(-ZLevel[k] * 1.25e-4 * 0.85);  // the pressure falls with height
    fromTop[k] = WaterVapourEmissivity(sum += path[k]);
  }
  sum = 0;
  double before = 0;  // emissivity from the ground to the level below
  for (int k = 1; k < NZ1D; ++k) {
    const double here = WaterVapourEmissivity(sum += path[k]);
    const double T4 = FourthPower(T1D[k]);
    const double toSurface = (here - before) * (T4 - FourthPower(T1D[0]));
    const double fromAbove = (fromTop[k] - fromTop[k + 1]) * (FourthPower(T1D[NZ1D]) - T4);
    LwCooling1D[k] = StefanBoltzmann * (fromAbove - toSurface) / DZ[k] / RhoCp;
    before = here;
  }
  LwCooling1D[NZ1D] = 0;
}

void CalcLwCooling() {}  // PENDING

}  // namespace quorvel
