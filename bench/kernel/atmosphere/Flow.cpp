#include "kernel/atmosphere/flow/Flow.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <limits>

#include "kernel/atmosphere/flow/Deformation.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Momentum.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/atmosphere/flow/PressureEquation.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/transport/Transport.h"
#include "tests/kernel/ModelWorld.h"

// The passes of the flow in nanoseconds per cell, with one thread and with eight. "copy" is what a plain copy of the
// memory takes that the pass has to read and write at least, measured in the same run: the nearer, the better.

namespace quorvel {
namespace {

constexpr double Cells = 250.0 * 250 * 35;

// A town of 250 x 250 x 35 cells with blocks of different heights in a settled wind.
void Town() {
  static bool ready = false;
  if (ready) return;
  ready = true;
  EmptyWorld(250, 250, 35, 2);
  for (int i = 20; i < NX - 20; i += 18)
    for (int j = 20; j < NY - 20; j += 18) AddBuilding({i, i + 9, j, j + 9}, 4 + (i + 2 * j) % 9);
  QuietMode = true;
  SetUniformWindProfile1D(3, 1);
  SetExchange(0.5);
  std::fill(TRefProfile.begin(), TRefProfile.end(), 293);
  CalcSORCoefficients();
  InitWindField3D();
  InitFlow3D();
}

using Clock = std::chrono::steady_clock;
double SecondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

double CopyTime(double fields) {
  double best = std::numeric_limits<double>::max();
  for (int n = 0; n < 20; ++n) {
    const auto start = Clock::now();
    ParallelFor(1, NX, [](int i) {
      std::copy(PotTempAtOutput.Column(i, 1), PotTempAtOutput.Column(i, NY + 1), MixingLength.Column(i, 1));
    });
    best = std::min(best, SecondsSince(start));
  }
  return best * fields / 2;
}

// `fields`: how many fields the pass reads and writes.
template <class Pass>
void Measure(benchmark::State& state, double fields, const Pass& pass) {
  CPUSettings.SetActiveCores(static_cast<int>(state.range(0)));
  Town();
  pass();
  const auto start = Clock::now();
  for (auto _ : state) pass();
  state.counters["ns/cell"] = SecondsSince(start) / double(state.iterations()) / Cells * 1e9;
  state.counters["copy"] = CopyTime(fields) / Cells * 1e9;
}

void TransportStep(benchmark::State& state) {
  Measure(state, 12, [] { AdvanceTransport(PotTemp, {.top = 293}, 0.1, [](int, int, double*) {}); });
}
void PredictU(benchmark::State& state) {
  Measure(state, 30, [] { ADI_U(0.1); });
}
void PressureSweep(benchmark::State& state) {
  static PressureEquation equation;
  Measure(state, 5, [] {
    if (!equation.pressure.Row(1, 0, 1)) equation.Prepare(false), equation.Start();
    equation.Sweep(1.1);
  });
}
void DeformationField(benchmark::State& state) { Measure(state, 9, CalcDeformation); }
void FlowStep(benchmark::State& state) {
  Measure(state, 0, [] { CalcFlowStep(0.1); });
  state.counters["sweeps"] = SorIterations;
}

BENCHMARK(TransportStep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PredictU)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PressureSweep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(DeformationField)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(FlowStep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace quorvel
