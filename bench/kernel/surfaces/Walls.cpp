#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/kernel/Measure.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// A town with a house in every block of 16 x 16 cells: 57,600 walls and roofs, with or without greenings.
void BuildTown(int cores, bool greened) {
  EmptyWorld(254, 254, 34, 2);
  DefineGround({Loam()});
  for (int i = 8; i < NX - 10; i += 16)
    for (int j = 8; j < NY - 10; j += 16) AddBuilding({i, i + 7, j, j + 7}, 6);
  AddBrickWalls();
  if (greened) {
    tGreeningDataRec& greening = GreeningDB.Data[0];
    greening.hasSubstrate = true, greening.sthicknessLayer.fill(0.05F), greening.AirGap = 0.05F;
    greening.SubstrateEmis = 0.95F, greening.SubstrateAlbedo = 0.3F, greening.WateringCoefficient = 0.8F;
    greening.SimplePlantThickness = 0.2F, greening.LAI = 2, greening.LeafAngleDistribution = 0.5F;
    PlantDB.Data[0].Albedo = 0.2F, PlantDB.Data[0].Transmittance = 0.1F;
    for (const TBuildingWall& wall : WallElements)
      FaceFields[wall.WallType].GreeningDBIndex(wall.WallCell.i, wall.WallCell.j, wall.WallCell.k) = 0;
    SetupWallInventory();
  }
  PotTemp.Fill(298), SpecHumField.Fill(10), CO2Field.Fill(568);
  DirectSW.Fill(500), DiffuseSWTop = 100, DiffuseSWFactor.Fill(0.5);
  for (auto& field : LWFluxes) field.Fill(400);
  SunPosition = {.height = 50, .azimuth = 200};
  SetWind(Wind{1, 0, 0});
  SurfTLowerLimit = 260;
  CPUSettings.SetActiveCores(cores);
}

void StepBuildings() { ModelTime += 20, UpdateBuildings(); }

template <class Pass>
void Run(benchmark::State& state, bool greened, const Pass& pass) {
  BuildTown(int(state.range(0)), greened);
  for (int step = 0; step < 20; ++step) StepBuildings();  // until the temperatures have settled
  for (auto _ : state) pass();
  CountTimePer(state, "wall", double(WallElements.size()));
}

void BuildingStep(benchmark::State& state) { Run(state, false, StepBuildings); }
void GreenedBuildingStep(benchmark::State& state) { Run(state, true, StepBuildings); }
void WallExchange(benchmark::State& state) { Run(state, false, CalcWallExchange); }

// The yardstick: the temperatures of all walls, read and written.
void WallMemory(benchmark::State& state) {
  Run(state, false, [] {
    for (TBuildingWall& wall : WallElements)
      std::transform(wall.Twallnodes.begin(), wall.Twallnodes.end(), wall.Twallnodes.begin(),
                     [](double T) { return T + 1e-9; });
  });
}

BENCHMARK(BuildingStep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(GreenedBuildingStep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(WallExchange)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(WallMemory)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace quorvel
