#include "kernel/atmosphere/column/WindColumn.h"

#include <algorithm>
#include <vector>

#include "kernel/model/fields/Column1D.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/ColumnDiffusion.h"
#include "kernel/numerics/SurfaceLayer.h"

namespace quorvel {

double CalcWind1D(double dt) {
  const auto step = [dt](std::vector<double>& wind) {
    return SolveDiffusion1D(0, NZ1D, DZ.data(), Km1D.data(), wind.data(), dt, HeldEnd, HeldEnd, wind.data());
  };
  const double changeU = step(U1D), changeV = step(V1D);
  return std::max(changeU, changeV);
}

double ShearSquared1D(int k) {
  const auto gradient = [k](const std::vector<double>& wind) {
    if (k > 1) return ((wind[k + 1] + wind[k]) / 2 - (wind[k] + wind[k - 1]) / 2) / DZ[k];
    return CalcLogLawGradient(DZ[1] / 2, wind[1], ColumnZ0);
  };
  const double dudz = gradient(U1D), dvdz = gradient(V1D);
  return dudz * dudz + dvdz * dvdz;
}

}  // namespace quorvel
