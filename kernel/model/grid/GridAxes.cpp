#include "kernel/model/grid/GridAxes.h"

#include "kernel/model/grid/Grid.h"

namespace quorvel {

AxisSizes GridSizes[3];

void SetGridSizes() { GridSizes[X].Set(DX), GridSizes[Y].Set(DY), GridSizes[Z].Set(DZ); }

void AxisSizes::Set(const std::vector<double>& sizes) {
  size = sizes;
  for (auto* values : {&perSize, &lower, &upper, &perCentres}) values->assign(sizes.size(), 0);
  for (std::size_t n = 1; n < sizes.size(); ++n) {
    const double both = size[n - 1] + size[n];
    perSize[n] = 1 / size[n], perCentres[n] = 2 / both, lower[n] = size[n] / both, upper[n] = size[n - 1] / both;
  }
}

}  // namespace quorvel
