#include <benchmark/benchmark.h>

#include "bench/kernel/Measure.h"
#include "kernel/atmosphere/flow/Deformation.h"
#include "kernel/atmosphere/heat/Humidity.h"
#include "kernel/atmosphere/heat/LongwaveHeating.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/atmosphere/turbulence/TurbulenceSources.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {
namespace {

// A town of 254 x 254 x 34 cells with a house in every block of 16 x 16 cells, and a steady wind.
void Town() {
  static bool ready = false;
  if (ready) return;
  ready = true;
  BuildWindyTown();
  for (int k = 0; k <= NZ1D; ++k) U1D[k] = 2, V1D[k] = 1.2, T1D[k] = 293, Q1D[k] = 7;
  InitTurbulence1D(), InitK1DNeutral(), CalcKh1D(), CalcKE1D(), CalcKEps1D();
  InitTemperature3D(), CopyQ1DTo3D(), CalcReferenceTProfile();
  InitTurbulence3D(), CopyExchange1DTo3D();
  CalcDeformation();
}

template <class Pass>
void Run(benchmark::State& state, const Pass& pass) {
  CPUSettings.SetActiveCores(static_cast<int>(state.range(0)));  // one thread or eight
  Town();
  for (auto _ : state) pass();
  CountTimePer(state, "cell", double(NX) * NY * NZ);
}

// The yardstick: as many bytes as one field, read and written.
void PlainCopy(benchmark::State& state) {
  Run(state, [] {
    ParallelFor(1, NX, [](int i) { std::copy_n(PotTemp.Column(i, 1), NY * (NZ + 6), PotTempAtOutput.Column(i, 1)); });
  });
}
void TurbulenceStep(benchmark::State& state) {
  Run(state, [] { CalcTurbulence3D(0.1); });
}
void TurbulencePreparation(benchmark::State& state) { Run(state, PrepareTurbulenceSources); }
void TurbulenceOfAMainStep(benchmark::State& state) {
  Run(state, [] { UpdateTurbulence(2); });
}
void ExchangeUpdate(benchmark::State& state) { Run(state, UpdateExchange3D); }
void LongwaveHeating(benchmark::State& state) { Run(state, CalcLwCooling); }
void TemperatureStep(benchmark::State& state) {
  Run(state, [] { UpdateTemperature(2); });
}
void HumidityStep(benchmark::State& state) {
  Run(state, [] { UpdateHumidity(2); });
}

BENCHMARK(PlainCopy)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(TurbulencePreparation)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(TurbulenceStep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(TurbulenceOfAMainStep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(ExchangeUpdate)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(LongwaveHeating)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(TemperatureStep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(HumidityStep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace quorvel
