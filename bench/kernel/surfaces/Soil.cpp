#include <benchmark/benchmark.h>

#include <algorithm>

#include "kernel/model/CpuSettings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "kernel/surfaces/soil/SurfaceBalance.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// A district with streets between its gardens.
void LayDistrict(int size, int cores) {
  EmptyWorld(size, size, 3, 2.0);
  DefineGround({Loam(), Asphalt()});
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) LayGround(i % 20 < 6 || j % 30 < 6, i, j);
  InitSoilMoisture();
  InitSoilTemperature();
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) PotTemp(i, j, 0) = 300;
  CPUSettings.SetActiveCores(cores);
}

void CountColumns(benchmark::State& state) {
  state.counters["columns/s"] = benchmark::Counter(double(NX) * NY, benchmark::Counter::kIsIterationInvariantRate);
}

void SizesAndCores(benchmark::internal::Benchmark* benchmark) {
  benchmark->ArgNames({"size", "cores"})->ArgsProduct({{60, 150}, {1, 8}});
  benchmark->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
}

void SoilStep(benchmark::State& state) {
  LayDistrict(int(state.range(0)), int(state.range(1)));
  for (auto _ : state) CalcSoil(2);
  CountColumns(state);
}
BENCHMARK(SoilStep)->Apply(SizesAndCores);

void SurfaceStep(benchmark::State& state) {
  LayDistrict(int(state.range(0)), int(state.range(1)));
  KhVert.Fill(0.02), LWFluxes[5].Fill(350), SunPosition.height = 40;
  SurfTLowerLimit = 260;
  for (auto _ : state) {
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j) PotTemp(i, j, 0) = 300;
    CalcSurfaceTemperatures();
  }
  CountColumns(state);
}
BENCHMARK(SurfaceStep)->Apply(SizesAndCores);

// The fields of the soil only written once over: what the memory alone takes.
void SoilMemory(benchmark::State& state) {
  LayDistrict(150, 1);
  for (auto _ : state)
    for (auto* field : {&SoilTemp, &SoilWater, &SoilHeatDiff, &SoilHydCond, &RootWaterUptake})
      for (int i = 1; i <= NX; ++i) {
        double* row = field->Column(i, 1);
        std::transform(row, field->Column(i, NY), row, [](double value) { return value + 1; });
      }
  CountColumns(state);
}
BENCHMARK(SoilMemory)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace quorvel
