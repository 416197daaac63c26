#include <benchmark/benchmark.h>

#include "kernel/atmosphere/column/WindColumn.h"
#include "kernel/atmosphere/heat/Humidity.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/grid/Grid.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// The neutral spin-up of a run: 28,800 steps of the whole column.
void NeutralSpinUp(benchmark::State& state) {
  for (auto _ : state) {
    EmptyWorld(6, 6, 35, 2);
    for (int k = 1; k <= NZ1D; ++k) U1D[k] = 5, V1D[k] = 3;
    InitTProfile1D();
    InitQProfile1D();
    InitTurbulence1D();
    InitK1DNeutral();
    CalcKh1D(), CalcKE1D(), CalcKEps1D();
    for (int step = 0; step < 28800; ++step) {
      CalcWind1D(Dt1D), CalcT1D(Dt1D), CalcQ1D(Dt1D);
      CalcEps1D(Dt1D), CalcE1D(Dt1D), UpdateExchange1D();
    }
    benchmark::DoNotOptimize(T1D[1]);
  }
}
BENCHMARK(NeutralSpinUp)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace quorvel
