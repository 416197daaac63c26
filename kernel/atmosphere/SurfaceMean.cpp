#include "kernel/atmosphere/SurfaceMean.h"

#include <vector>

#include "kernel/atmosphere/FlowFields.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/Settings.h"

namespace quorvel {

namespace {

struct Mean {
  double sum = 0;
  int count = 0;

  void Add(double value) { sum += value, ++count; }
  void Add(const Mean& other) { sum += other.sum, count += other.count; }
};

}  // namespace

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
  const Mean& mean = AverageInflowOnly && inflow.count > 0 ? inflow : all;
  return mean.count > 0 ? mean.sum / mean.count : previous;
}

}  // namespace quorvel
