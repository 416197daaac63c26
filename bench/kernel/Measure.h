#pragma once

#include <benchmark/benchmark.h>

#include <string>

#include "kernel/model/grid/Grid.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {

// Reports the nanoseconds that an iteration has taken for each of so many things: "ns/cell".
inline void CountTimePer(benchmark::State& state, const std::string& thing, double count) {
  state.counters["ns/" + thing] = benchmark::Counter(double(state.iterations()) * count / 1e9,
                                                     benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}

// 254 x 254 x 34 cells with rows of houses, in a wind that grows with the height.
inline void BuildWindyTown() {
  EmptyWorld(254, 254, 34, 2);
  for (int i = 8; i < NX - 10; i += 16)
    for (int j = 8; j < NY - 10; j += 16) AddBuilding({i, i + 7, j, j + 7}, 6);
  AddBrickWalls();
  SetWind([](double, double, double z) { return Wind{0.5 + 0.05 * z, 0.3 + 0.03 * z, 0}; });
}

}  // namespace quorvel
