#include "kernel/model/ParallelFor.h"

#include <benchmark/benchmark.h>

#include <vector>

#include "kernel/model/CpuSettings.h"

namespace quorvel {
namespace {

// The rows of an area of 40 x 40 x 30 cells: what a loop costs beside its work. Arguments: threads, passes over a row.
void RowsOfASmallArea(benchmark::State& state) {
  CPUSettings.SetActiveCores(static_cast<int>(state.range(0)));
  std::vector<std::vector<double>> rows(40, std::vector<double>(40 * 30, 1.0));
  for (auto _ : state)
    ParallelFor(0, 39, [&](int i) {
      for (int pass = 0; pass < state.range(1); ++pass)
        for (double& cell : rows[i]) cell = cell * 0.5 + 0.5;
    });
  benchmark::DoNotOptimize(rows);
}
BENCHMARK(RowsOfASmallArea)->ArgsProduct({{1, 2, 4, 8}, {0, 1, 20}})->UseRealTime();

}  // namespace
}  // namespace quorvel
