#include "kernel/atmosphere/SurfaceMean.h"

#include <vector>

#include "kernel/atmosphere/FlowFields.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/Settings.h"

namespace quorvel {

double MeanSurfaceValue(const Field3<double>& field, double previous) {
  struct Row {
    Mean all, inflow;
  };
  std::vector<Row> rows(NX + 1);
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j) {
      if (!AirCell(i, j, TerrainLevel(i, j) + 1)) continue;
      rows[i].all.Add(field(i, j, 0));
      if (i == InflowI || j == InflowJ) rows[i].inflow.Add(field(i, j, 0));
    }
  });
  Mean all, inflow;
  for (const Row& row : rows) all.Add(row.all), inflow.Add(row.inflow);
  return (AverageInflowOnly && inflow.count > 0 ? inflow : all).ValueOr(previous);
}

}  // namespace quorvel
