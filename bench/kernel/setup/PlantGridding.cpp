#include <benchmark/benchmark.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/setup/Plants.h"
#include "kernel/surfaces/plants/Seasons.h"
#include "tests/kernel/DatabaseFile.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Lawns and 10,000 trees on 500 x 500 x 50 cells.
void GridPark(benchmark::State& state) {
  EmptyWorld(500, 500, 50, 1);
  GetPlantsDB(ShippedDatabase(), "");
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) SimplePlantID(i, j) = i % 4 > 0 ? "MEADOW" : "000000";
  for (int i = 3; i <= NX; i += 5)
    for (int j = 3; j <= NY; j += 5)
      PlantPositions.push_back(
          {.rootcell_i = i, .rootcell_j = j, .plantID = i % 2 > 0 ? "MAPLE0" : "CHERRY", .name = "."});
  for (auto _ : state) {
    LinkSimplePlants();
    GridPlants();
    ApplySeasonalLAD(ModelDateTime);
    FindVegetationTop();
  }
}
BENCHMARK(GridPark)->Unit(benchmark::kSecond)->Iterations(1);

void NewDay(benchmark::State& state) {
  for (auto _ : state) ApplySeasonalLAD(ModelDateTime);
}
BENCHMARK(NewDay)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace quorvel
