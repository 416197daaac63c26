#include <benchmark/benchmark.h>

#include "tests/viewer/document/support/FreshMap.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/shell/scripts/MapScriptHost.h"

namespace quorvel {
namespace {

struct SilentTerminal : ScriptTerminal {
  void WriteLine(const std::string&) override {}
  void Clear() override {}
  float QueryValue(const std::string&, const std::string&, float proposal) override { return proposal; }
  bool StopRequested() override { return false; }
};

void ChangeEveryCell(benchmark::State& state) {
  FreshMap(500, 500, 2);
  SilentTerminal terminal;
  for (auto _ : state)
    RunMapScript(R"(var i, j: integer;
                    begin
                      for i := 0 to map_xgrids - 1 do
                        for j := 0 to map_ygrids - 1 do
                          if not hasmask(i, j) then mapdata('Data2D', i, j) := mapdata('Data2D', i, j) / 2 + Sqrt(i)
                    end.)",
                 terminal);
  state.SetItemsProcessed(state.iterations() * MapGridsX * MapGridsY);
}
BENCHMARK(ChangeEveryCell)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace quorvel
