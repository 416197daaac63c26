// Extracting one variable of 250 x 250 x 35 cells may take twenty times as long as reading its bytes from the cache.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "common/system/DateTime.h"
#include "common/text/Strings.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/viewer/document/support/FreshMap.h"
#include "tests/viewer/results/support/ResultPair.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/files/RecordFile.h"
#include "viewer/results/navigator/DataNavigator.h"

namespace quorvel {
namespace {

struct LargeResult {
  LargeResult() {
    ResultPair pair({"Air Temperature (K)"});
    pair.sizedx = pair.sizedy = std::vector<float>(250, 2);
    pair.sizedz.assign(35, 2);
    FreshMap();
    navigator.LoadResultFiles(pair.Write(folder.Path()));
    navigator.variables.data = 1;
  }
  TemporaryFolder folder;
  DataNavigator navigator;
};

void ReadBytes(benchmark::State& state) {
  const LargeResult result;
  const TQDXFile& header = result.navigator.Source().Header();
  std::vector<float> values(header.GetLayerSize());
  for (auto _ : state) benchmark::DoNotOptimize(RecordFile(header.DataFilename).Read(0, std::span(values)));
}

void ExtractCut(benchmark::State& state) {
  LargeResult result;
  for (auto _ : state) result.navigator.Create2D(false);
}

void ExtractVolume(benchmark::State& state) {
  LargeResult result;
  result.navigator.Create3D(false);  // makes the arrays
  for (auto _ : state) result.navigator.Create3D(false);
}

// The data files are gone, so none can be read.
void ScanThousandHeaders(benchmark::State& state) {
  const TemporaryFolder folder;
  for (int hour = 0; hour < 1000; ++hour) {
    const DateTime time = MakeDateTime(2025, 7, 1) + std::chrono::hours(hour);
    std::filesystem::remove(
        WithExtension(ResultPair().Write(folder.Path(), DateText(time), ColonToDot(TimeText(time))), ".QDT"));
  }
  TQDXFileSeries series;
  for (auto _ : state) series.ReadFolder(folder.Path(), "Park_AT_");
  state.counters["headers"] = series.QDXFiles.size();
}

BENCHMARK(ReadBytes)->Unit(benchmark::kMillisecond);
BENCHMARK(ExtractCut)->Unit(benchmark::kMillisecond);
BENCHMARK(ExtractVolume)->Unit(benchmark::kMillisecond);
BENCHMARK(ScanThousandHeaders)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace quorvel
