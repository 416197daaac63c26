#include <benchmark/benchmark.h>

#include "common/workspace/Location.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/radiation/RadiationUpdate.h"
#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/radiation/viewsphere/ViewSphere.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Blocks of houses 10 to 24 m high with streets of 12 m between them and a tree at every corner.
void City(int size, int levels) {
  EmptyWorld(size, size, levels, 2);
  ModelLocation = {"", 50, 10, 15, 0, ""};
  for (int i = 4; i + 12 < size; i += 18)
    for (int j = 4; j + 12 < size; j += 18) {
      AddBuilding({i, i + 11, j, j + 11}, 5 + (i + j) % 8);
      AddTree({i + 13, i + 15, j + 13, j + 15}, 3, 6, 1);
    }
}

// Arguments of the benchmarks: columns along each side, threads.
void Prepare(const benchmark::State& state) {
  CPUSettings.SetActiveCores(int(state.range(1)));
  City(int(state.range(0)), 30);
}

void ViewFactorsOfCity(benchmark::State& state) {
  Prepare(state);
  for (auto _ : state) CalcViewFactors();
}
BENCHMARK(ViewFactorsOfCity)->Args({100, 1})->Args({100, 8})->Unit(benchmark::kMillisecond)->UseRealTime();

void RadiationUpdateOfCity(benchmark::State& state) {
  Prepare(state);
  CalcViewFactors();
  for (auto _ : state) ActRadiation(ModelDateTime);
}
BENCHMARK(RadiationUpdateOfCity)->Args({100, 1})->Args({100, 8})->Unit(benchmark::kMillisecond)->UseRealTime();

void ViewSphereOfCity(benchmark::State& state) {
  Prepare(state);
  IVSResolution = {30, 30, 45, 45};
  for (auto _ : state) CalcIndexedViewSphere();
}
BENCHMARK(ViewSphereOfCity)->Args({100, 1})->Args({100, 8})->Unit(benchmark::kMillisecond)->UseRealTime();

void RadiationUpdateWithViewSphere(benchmark::State& state) {
  Prepare(state);
  IVSResolution = {30, 30, 45, 45};
  CalcIndexedViewSphere();
  for (auto _ : state) ActRadiation(ModelDateTime);
}
BENCHMARK(RadiationUpdateWithViewSphere)->Args({100, 1})->Args({100, 8})->Unit(benchmark::kMillisecond)->UseRealTime();

// The ways to the sun from all levels: what an analysis of a year makes anew for each of its steps.
void PathsToTheSun(benchmark::State& state) {
  City(100, 30);
  RayGrid.Update();
  for (auto _ : state) benchmark::DoNotOptimize(tSunPaths({25, 130, 0}));
}
BENCHMARK(PathsToTheSun)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace quorvel
