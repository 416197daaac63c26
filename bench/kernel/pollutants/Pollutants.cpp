#include "kernel/pollutants/Pollutants.h"

#include <benchmark/benchmark.h>

#include "bench/kernel/Measure.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/pollutants/Deposition.h"
#include "kernel/pollutants/Photochemistry.h"
#include "kernel/pollutants/WaterSpray.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/PollutantWorld.h"

namespace quorvel {
namespace {

// A town of 200 x 200 x 30 cells with a house and a tree in every block of 16 x 16 cells and a road between them.
void Town(const benchmark::State& state, bool severalSpecies, int special) {
  CPUSettings.SetActiveCores(int(state.range(0)));
  EmptyWorld(200, 200, 30, 2);
  for (int i = 8; i < NX - 10; i += 16)
    for (int j = 8; j < NY - 10; j += 16)
      AddBuilding({i, i + 7, j, j + 7}, 6), AddTree({i + 9, i + 11, j, j + 2}, 2, 4, 1);
  DefineGround({Loam()});
  AddBrickWalls();
  tSourceDataRec road = SteadySource("0000S1", 2, 0.5, 50);
  road.SpecialID = special;
  AddSource(road, 5, 2);
  for (int j = 2; j < NY; ++j) SourceIDGrid(5, j) = "0000S1";
  MultiplePollutants = ChemistryActive = severalSpecies;
  UserPollutantType = special ? "SPRAY" : "PM";
  StartPollutants();
  for (auto* field : {&KmHor, &KmVert, &KhVert}) field->Fill(0.5);
  AeroResistance.Fill(20), StomataRes.Fill(200), PotTemp.Fill(298), DirectSW.Fill(500);
  SetWind([](double, double, double z) { return Wind{0.5 + 0.05 * z, 0.3 + 0.03 * z, 0}; });
  SetInflowOutflowBorders(1, 1);
}

template <class Pass>
void Run(benchmark::State& state, const Pass& pass) {
  for (auto _ : state) pass();
  CountTimePer(state, "cell", double(NX) * NY * NZ);
}

// The yardstick: as many bytes as one field, read and written.
void PlainCopy(benchmark::State& state) {
  Town(state, true, 0);
  Run(state, [] {
    ParallelFor(
        1, NX, [](int i) { std::copy_n(PollutantConc[2].Column(i, 1), NY * (NZ + 6), PollutantConc[3].Column(i, 1)); });
  });
}
void OneSpecies(benchmark::State& state) {
  Town(state, false, 0);
  Run(state, [] { UpdatePollutants(2); });
}
void NineSpecies(benchmark::State& state) {
  Town(state, true, 0);
  Run(state, [] { UpdatePollutants(2); });
}
void DepositionOfNine(benchmark::State& state) {
  Town(state, true, 0);
  Run(state, CalcDepositionVelocities);
}
void Chemistry(benchmark::State& state) {
  Town(state, true, 0);
  Run(state, [] { CalcPhotochemistry(2); });
}
void Spray(benchmark::State& state) {
  Town(state, false, 1);
  Run(state, [] { CalcWaterSpray(2); });
}

BENCHMARK(PlainCopy)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(OneSpecies)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(NineSpecies)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(DepositionOfNine)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Chemistry)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Spray)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace quorvel
