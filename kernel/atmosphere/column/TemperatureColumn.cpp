#include <algorithm>
#include <numeric>

#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/model/DailyCycle.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/ColumnDiffusion.h"

namespace quorvel {

namespace {

void SetT2mFromDailyCycle() { T1D[Level2m] = InterpolateDailyCycle(SimpleForcingT); }

}  // namespace

double GetMeanForcedT() { return std::accumulate(SimpleForcingT.begin(), SimpleForcingT.end(), 0.0) / 24; }

void InitTProfile1D() {
  std::fill(T1D.begin() + 1, T1D.begin() + NZ1D + 1, Temp2500m);
  T1D[0] = TSurfRef = SoilTempUpper;
  if (SimpleForcing) SetT2mFromDailyCycle();
}

double CalcT1D(double dt) {
  T1D[0] = TSurfRef;
  if (SimpleForcing) SetT2mFromDailyCycle();
  return SolveDiffusion1DSource(0, NZ1D, DZ.data(), Kh1D.data(), T1D.data(), LwCooling1D.data(), dt, HeldEnd, HeldEnd,
                                T1D.data());
}

}  // namespace quorvel
