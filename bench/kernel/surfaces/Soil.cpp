#include <benchmark/benchmark.h>

#include "kernel/atmosphere/AirFields.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/runcontrol/state/CpuSettings.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/surfaces/SoilFields.h"
#include "kernel/surfaces/SoilModel.h"
#include "tests/kernel/ModelWorld.h"

using namespace quorvel;

static void SoilStep(benchmark::State& state) {
  EmptyWorld(int(state.range(1)), int(state.range(1)), 3, 2.0);
  AllocateSoilArrays(), ResetSoilArrays();
  tSoilDataRec loam;
  loam.ns = .451f, loam.nfc = .24f, loam.nwilt = .155f, loam.matpot = -.478f, loam.hydro_lf = 7e-6f, loam.volumenw = 1.212e6f, loam.b = 5.39f;
  SoilDB.Data[0] = loam;
  SoilTemp.Fill(293), SoilWater.Fill(0.2);
  PotTemp.Fill(300);
  CPUSettings.SetActiveCores(int(state.range(0)));
  for (auto _ : state) CalcSoil(2);
  state.counters["ns/column"] = benchmark::Counter(double(NX) * NY * 1e-6, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(SoilStep)->Args({1,250})->Args({1,60})->Args({1,24})->Args({8,250})->Unit(benchmark::kMillisecond);
