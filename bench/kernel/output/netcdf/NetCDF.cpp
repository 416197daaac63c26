#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>
#include <random>

#include "kernel/model/CpuSettings.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/netcdf/NetCDFOutput.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Real fields hardly compress, and that is where the time goes.
template <class... Fields>
void AddNoise(Fields&... fields) {
  std::mt19937 random;
  std::uniform_real_distribution noise(0.1, 1.0);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) ((fields(i, j, k) += noise(random)), ...);
}

// A town of 150 x 150 x 30 cells with a house in every block of 16 x 16 cells, and its NetCDF file.
const std::string& TownFile() {
  static const TemporaryFolder folder;
  static const std::string path = [] {
    EmptyWorld(150, 150, 30, 2);
    for (int i = 8; i < NX - 10; i += 16)
      for (int j = 8; j < NY - 10; j += 16) AddBuilding({i, i + 7, j, j + 7}, 6);
    AddBrickWalls();
    AddNoise(UWind, VWind, WWind, PotTemp, SpecHumField, TKEField, DissipationField, KmVert, KmHor, MeanRadTemp);
    SimOutputFolder = folder.Path(), OutputBaseName = "Run";
    SetupOutputFolders();
    WriteNetCDFAllData("Town", "");
    return NetCDFFolder + "/Town.nc";
  }();
  return path;
}

void UseThreads(const benchmark::State& state) {
  TownFile();
  CPUSettings.UseMultiCore = state.range(0) > 1;
  CPUSettings.SetActiveCores(int(state.range(0)));
}

void NetCDF(benchmark::State& state) {
  UseThreads(state);
  for (auto _ : state) WriteNetCDFAllData("Town", "");
  state.counters["MB"] = double(std::filesystem::file_size(TownFile())) / 1e6;
}

void PairsOfTheSameTime(benchmark::State& state) {
  UseThreads(state);
  for (auto _ : state)
    for (const auto write :
         {WriteAtmosphereQDX, WriteSurfaceQDX, WriteSoilQDX, WriteRadiationQDX, WriteVegetationQDX, WriteBuildingQDX})
      write("Pair", "", fsNormal);
}

// The yardstick: the library's own tool compresses the same values. An output may take twice as long.
void Nccopy(benchmark::State& state) {
  const std::string command = "nccopy -d1 '" + TownFile() + "' '" + TownFile() + ".copy'";
  for (auto _ : state)
    if (std::system(command.c_str()) != 0) state.SkipWithError("nccopy failed");
}

BENCHMARK(NetCDF)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PairsOfTheSameTime)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Nccopy)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace quorvel
