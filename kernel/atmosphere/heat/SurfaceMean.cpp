#include "kernel/atmosphere/heat/SurfaceMean.h"

#include <vector>

#include "kernel/model/Mean.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"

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
