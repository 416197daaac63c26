#include <benchmark/benchmark.h>

#include <cstring>

#include "common/workspace/Location.h"
#include "kernel/radiation/RadiationFields.h"
#include "kernel/radiation/RadiationUpdate.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/radiation/ViewSphere.h"
#include "kernel/runcontrol/state/Clock.h"
#include "kernel/runcontrol/state/CpuSettings.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/Buildings.h"
#include "kernel/surfaces/GridLogic.h"
#include "kernel/surfaces/PlantFields.h"
#include "kernel/surfaces/SoilFields.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Blocks of houses 10 to 24 m high with streets of 12 m between them and a tree at every corner.
void City(int size, int levels) {
  EmptyWorld(size, size, levels, 2);
  AllocRadiationFields(), AllocViewFactorFields(), AllocateBuildingArrays(), AllocatePlantArrays(),
      AllocateSoilArrays();
  ResetPlantArrays(), ResetSoilArrays();
  for (int i = 4; i + 12 < size; i += 18)
    for (int j = 4; j + 12 < size; j += 18) {
      for (int a = 0; a < 12; ++a)
        for (int b = 0; b < 12; ++b)
          for (int k = 1; k <= 5 + (i + j) % 8; ++k) SetBuildingCell(i + a, j + b, k);
      for (int a = 0; a < 3; ++a)
        for (int b = 0; b < 3; ++b)
          for (int k = 3; k <= 6; ++k) LADField(i + 13 + a, j + 13 + b, k) = 1;
    }
}

void UseThreads(int threads) {
  CPUSettings.UseMultiCore = threads > 1;
  CPUSettings.SetActiveCores(threads);
}

void ViewFactorsOfCity(benchmark::State& state) {
  UseThreads(int(state.range(1)));
  City(int(state.range(0)), 30);
  for (auto _ : state) CalcViewFactors();
}
BENCHMARK(ViewFactorsOfCity)->Args({100, 1})->Args({100, 4})->Unit(benchmark::kMillisecond)->UseRealTime();

void RadiationUpdateOfCity(benchmark::State& state) {
  UseThreads(int(state.range(1)));
  City(int(state.range(0)), 30);
  CalcViewFactors();
  ModelLocation = {"", 50, 10, 15, 0, ""};
  for (auto _ : state) ActRadiation(ModelDateTime);
}
BENCHMARK(RadiationUpdateOfCity)->Args({100, 1})->Args({100, 4})->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace quorvel
