#include <benchmark/benchmark.h>

#include <filesystem>

#include "bench/kernel/Measure.h"
#include "common/system/Files.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

// A town of 254 x 254 x 34 cells with a house in every block of 16 x 16 cells. The argument is the number of threads.
const TemporaryFolder& Town() {
  static const TemporaryFolder folder;
  if (!SimOutputFolder.starts_with(folder.Path())) {
    BuildWindyTown();
    SimOutputFolder = folder.Path(), OutputBaseName = "Run";
    SetupOutputFolders();
  }
  return folder;
}

template <class Body>
void Run(benchmark::State& state, const std::string& dataFile, const Body& body) {
  Town();
  CPUSettings.UseMultiCore = state.range(0) > 1;
  CPUSettings.SetActiveCores(int(state.range(0)));
  for (auto _ : state) body();
  const auto values = double(std::filesystem::file_size(dataFile)) / sizeof(float);
  CountTimePer(state, "value", values);
}

// The yardstick: the same bytes from memory to the disk.
void PlainWrite(benchmark::State& state) {
  const std::string path = Town() / "plain";
  const std::string bytes(std::size_t(37) * NX * NY * NZ * sizeof(float), 'x');
  Run(state, (WriteFileBytes(path, bytes), path), [&] { WriteFileBytes(path, bytes); });
}

void Atmosphere(benchmark::State& state) {
  Town(), WriteAtmosphereQDX("Pair", "", fsNormal);
  Run(state, AtmosphereFolder + "/Pair.QDT", [] { WriteAtmosphereQDX("Pair", "", fsNormal); });
}
void Facades(benchmark::State& state) {
  Town(), WriteBuildingQDX("Pair", "", fsNormal);
  Run(state, BuildingsDynamicFolder + "/Pair.QDT", [] { WriteBuildingQDX("Pair", "", fsNormal); });
}

BENCHMARK(PlainWrite)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Atmosphere)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Facades)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace quorvel
