#include <benchmark/benchmark.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/pollutants/CO2Transport.h"
#include "kernel/surfaces/plants/PlantModel.h"
#include "kernel/surfaces/plants/PlantWaterAccess.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// A park: 400 trees on 250 x 250 columns.
void PlantPark(int cores) {
  EmptyWorld(250, 250, 30, 2.0);
  DefineGround({Loam()});
  Plant3DDB.Data[0].width = Plant3DDB.Data[0].rootdiameter = 10;
  for (int i = 5; i < 245; i += 12)
    for (int j = 5; j < 245; j += 12) AddTree({i, i + 4, j, j + 4}, 2, 6, 1);
  InitSoilMoisture(), InitSoilTemperature();
  PotTemp.Fill(298), SpecHumField.Fill(10), CO2Field.Fill(568), KhVert.Fill(0.5);
  DirectSW.Fill(500);
  LWFluxes[4].Fill(430), LWFluxes[5].Fill(380);
  SetWind(Wind{1, 0, 0});
  InitLeafTemperature();
  CalcPlantLeafStatistics();
  CPUSettings.SetActiveCores(cores);
}

void PlantStep(benchmark::State& state) {
  PlantPark(int(state.range(0)));
  for (auto _ : state) UpdatePlants(300);
}
BENCHMARK(PlantStep)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();

void CO2Step(benchmark::State& state) {
  PlantPark(int(state.range(0)));
  InitCO2Concentration();
  for (auto _ : state) CalcCO2Transport(2);
}
BENCHMARK(CO2Step)->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace quorvel
