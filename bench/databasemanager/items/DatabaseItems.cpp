#include <benchmark/benchmark.h>

#include "common/text/Numbers.h"
#include "databasemanager/items/Database.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

// A file of so many items, half of them soils and half profiles.
struct FilledDatabase {
  explicit FilledDatabase(long items) {
    for (long n = 0; n < items; ++n)
      database.GetDataCollection(n % 2 ? qvSoils : qvProfiles)->AdditionalItems().BearItem().SetID(IntText(n));
    database.SaveData(qvExtraNode, AllKinds(), file);
  }

  TemporaryFolder folder;
  const std::string file = folder / "items.qdb";
  tQvWorkspace workspace;
  TQvDatabase database{workspace};
};

void Load(benchmark::State& state) {
  FilledDatabase filled(state.range(0));
  for (auto _ : state) filled.database.LoadData(qvExtraNode, AllKinds(), false, filled.file);
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(Load)->Arg(1000)->Arg(10000)->Arg(100000)->Unit(benchmark::kMillisecond);

// Includes putting the effective view together.
void SavePackage(benchmark::State& state) {
  FilledDatabase filled(state.range(0));
  for (auto _ : state) filled.database.SaveAsPackage(AllKinds(), filled.file);
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(SavePackage)->Arg(1000)->Arg(10000)->Arg(100000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace quorvel
