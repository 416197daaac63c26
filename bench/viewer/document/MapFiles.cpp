// Saving and loading a 3D map of 250 x 250 x 35 cells with all layers, beside a plain copy of its file.

#include <benchmark/benchmark.h>

#include <QTemporaryDir>
#include <filesystem>

#include "viewer/document/files/MapFormat.h"

namespace quorvel {
namespace {

struct LargeMap {
  LargeMap() {
    MapGridsX = MapGridsY = 250, MapGridsZ = 35;
    map.SetDefault3Dmap(MapGridsX, MapGridsY, MapGridsZ, 2, 2, 2);
    ForEachCell(map.Maplayout3D.WholeGrid(), [&](int i, int j, int k) {
      for (int code = lcData3D; code <= lcIsoSurface; ++code) map.SetData(code, i, j, k, 0.1f * i + j - 0.01f * k);
    });
    SaveMap(map, file, {});
  }

  const QTemporaryDir folder;
  const std::string file = folder.filePath("large.VSMX").toStdString(), second = file + "2";
  TVistrelMap map;
};

void SaveAndLoad(benchmark::State& state) {
  LargeMap large;
  for (auto _ : state) {
    SaveMap(large.map, large.second, {});
    LoadMap(large.map, large.second, false);
    std::filesystem::remove(large.second);
  }
}

void PlainCopy(benchmark::State& state) {
  const LargeMap large;
  for (auto _ : state) {
    std::filesystem::copy_file(large.file, large.second);
    std::filesystem::remove(large.second);
  }
}

BENCHMARK(SaveAndLoad)->Unit(benchmark::kMillisecond);
BENCHMARK(PlainCopy)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace quorvel
