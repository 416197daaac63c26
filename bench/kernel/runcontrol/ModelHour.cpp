#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <functional>
#include <limits>
#include <stdexcept>
#include <string>
#include <vector>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/FieldMemory.h"
#include "kernel/atmosphere/column/ColumnInit.h"
#include "kernel/atmosphere/column/WindColumn.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/atmosphere/heat/Humidity.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/pollutants/CO2Transport.h"
#include "kernel/radiation/RadiationUpdate.h"
#include "kernel/runcontrol/DefaultConfig.h"
#include "kernel/runcontrol/MainLoopStart.h"
#include "kernel/runcontrol/ModelWorldSetup.h"
#include "kernel/runcontrol/NewFlow.h"
#include "kernel/runcontrol/ViewFactorUpdate.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/plants/LeafBalance.h"
#include "kernel/surfaces/plants/LeafTraits.h"
#include "kernel/surfaces/plants/PlantModel.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "kernel/surfaces/soil/SurfaceBalance.h"
#include "tests/kernel/AreaFile.h"
#include "tests/kernel/DatabaseFile.h"

// What a model hour costs in a town of 150 x 150 x 30 cells with houses, courtyards, trees and streets at noon in
// June, and which sub-models take the time:
//
//   bench_ModelHour [SECONDS [SIZE [THREADS...]]]
//
// The sub-models take turns as in the main loop. A run of fewer model seconds than an hour is scaled up: each sub-model
// counts as often as it is called in an hour. SIZE is another number of cells along x and y, for a quick look; THREADS
// are 1, 2 and 8 unless given. The turbulence is held in each of its two states: busy, when it takes all its sub-steps,
// and settled, when it stops after the first, as it does for most of a long run.
// Where others use the machine too, trust the processor time of one thread.

namespace quorvel {
namespace {

constexpr int NestingColumns = 3, Levels = 30;
int Size = 150 - 2 * NestingColumns;  // without the nesting columns
constexpr int BlockSize = 24;         // from street to street, in cells of 2 m
constexpr double Hour = 3600;

// Where a column lies in its block: streets around a house around a courtyard.
enum class Ground { Street, House, Courtyard };
Ground GroundAt(int i, int j) {
  const auto within = [&](int margin) {
    const auto inside = [&](int n) { return n % BlockSize >= margin && n % BlockSize < BlockSize - margin; };
    return inside(i) && inside(j);
  };
  return within(9) ? Ground::Courtyard : within(4) ? Ground::House : Ground::Street;
}

void WriteGround(TDataXStorage& file) {
  TArray2DInt top(Size, Size), number(Size, Size);
  TArray2DString soils(Size, Size), plants(Size, Size);
  for (int i = 0; i < Size; ++i)
    for (int j = 0; j < Size; ++j) {
      const int block = i / BlockSize * 10 + j / BlockSize;
      const Ground ground = GroundAt(i, j);
      if (ground == Ground::House) top(i, j) = 8 + block * 7 % 5 * 3, number(i, j) = 1 + block;
      soils(i, j) = ground == Ground::Street ? "ASPHAL" : "000000";
      if (ground == Ground::Courtyard) plants(i, j) = "000000";
    }
  WriteColumns(file, top, number, soils);
  file.InitNewElement("simpleplants2D");
  file.AddTagAsStringMatrix("ID_plants1D", Size, Size, 1, plants);
  file.FinalizeElement();
}

void WriteTree(TDataXStorage& file, int i, int j) {
  file.InitNewElement("3Dplants");
  file.AddTagAsInt("rootcell_i", i), file.AddTagAsInt("rootcell_j", j), file.AddTagAsInt("rootcell_k", 0);
  file.AddTagAsString("plantID", "MAPLE0");
  file.FinalizeElement();
}

std::string WriteTown() {
  TDataXStorage file;
  const std::string path = BeginAreaFile(file, "bench_town.INX", {Size, Levels, NestingColumns, "000000"});
  WriteGround(file);
  for (int i = 0; i < Size; i += BlockSize)
    for (int j = 0; j < Size; j += BlockSize)
      for (const int along : {6, 12, 18}) WriteTree(file, i + 2, j + along), WriteTree(file, i + 12, j + 12);
  file.FinalizeXDataFile();
  return path;
}

// Time on the wall and of all processors, s.
struct Times {
  double wall = 0, cpu = 0;

  static Times Now() {
    const std::chrono::duration<double> wall = std::chrono::steady_clock::now().time_since_epoch();
    return {wall.count(), double(std::clock()) / CLOCKS_PER_SEC};
  }
  Times operator-(const Times& other) const { return {wall - other.wall, cpu - other.cpu}; }
  Times operator*(double factor) const { return {wall * factor, cpu * factor}; }
  void operator+=(const Times& other) { wall += other.wall, cpu += other.cpu; }
};

void StartRun() {
  InitDefaultConfig();
  SimStartDateTime = ModelDateTime = MakeDateTime(ClockYear, 6, 21, 12);
  SimEndDateTime = AddSeconds(SimStartDateTime, Hour);
  ModelYear = ClockYear;
  OutputAtmosphere = false;
  InputFile = WriteTown();
  const bool ready = InitDB(ShippedDatabase(), "") && BuildModelWorld();
  std::filesystem::remove(InputFile);
  if (!ready) throw std::runtime_error("The town could not be built");
  RenewViewFactors();
  CalcSORCoefficients();
  SetFlowAdjustmentTime();
  CalcGeostrophicWind();
  Init1DSimple();
  QuietMode = true;  // a turbulence that is nearly settled will do
  if (!StartMainLoop()) throw std::runtime_error("The wind in the town is unstable");
  QuietMode = false;
}

struct SubModel {
  const char* name;
  double interval;  // s
  std::function<void()> run;
  Times times = {};
  int calls = 0;

  Times OfHour() const { return times * (Hour / interval / calls); }
};

struct TurbulenceState {
  const char* name;
  SettledTurbulence limits;
};
constexpr double Any = std::numeric_limits<double>::max();
constexpr TurbulenceState States[] = {{"busy", {0, 0}}, {"settled", {Any, Any}}};

// In the order of the main loop.
std::vector<SubModel> SubModels(double dt, const TurbulenceState& state) {
  const double surfaceInterval = 10 * dt, plantInterval = 300;
  return {{"Radiation", RadiationInterval, [] { ActRadiation(ModelDateTime); }},
          {"Flow", double(FlowInterval), CalcNewFlow},
          {"Inflow column", dt, [=] { CalcWind1D(dt); }},
          {"Turbulence", dt, [=] { UpdateTurbulence(dt, state.limits); }},
          {"Exchange", dt, UpdateExchange3D},
          {"Leaves", dt, [] { CalcLeafTemperatures(PlantLeaves()); }},
          {"Temperature", dt, [=] { UpdateTemperature(dt); }},
          {"Humidity", dt, [=] { UpdateHumidity(dt); }},
          {"CO2", dt, [=] { CalcCO2Transport(dt); }},
          {"Soil", dt, [=] { CalcSoil(dt); }},
          {"Buildings", surfaceInterval, UpdateBuildings},
          {"Surfaces", surfaceInterval, CalcSurfaceTemperatures},
          {"Plants", plantInterval, [=] { UpdatePlants(plantInterval); }}};
}

void Run(std::vector<SubModel>& subModels, double dt, double seconds) {
  const DateTime start = ModelDateTime;
  for (ModelTime = 0; ModelTime < seconds; ModelTime += dt, ModelDateTime = AddSeconds(start, ModelTime))
    for (SubModel& subModel : subModels) {
      if (ModelTime < subModel.calls * subModel.interval) continue;
      const Times begin = Times::Now();
      subModel.run();
      subModel.times += Times::Now() - begin;
      ++subModel.calls;
    }
}

// With a flow interval of 0 the wind advances in every step as all other sub-models do.
Times FlowInEveryStep(double dt) {
  constexpr int Steps = 2;
  const Times begin = Times::Now();
  for (int step = 0; step < Steps; ++step) UpdateFlow(dt);
  return (Times::Now() - begin) * (Hour / dt / Steps);
}

// The yardstick: the time on the wall for a plain copy of one field, s. Several take turns, as they do in a step.
double PlainCopy() {
  constexpr int Rounds = 5;
  const auto fields = {&PotTemp, &SpecHumField, &TKEField, &DissipationField, &KmVert, &UFace, &VFace, &WFace};
  const Times begin = Times::Now();
  for (int round = 0; round < Rounds; ++round)
    for (const Field3<double>* field : fields)
      ParallelFor(1, NX, [=](int i) {
        for (int j = 1; j <= NY; ++j) std::copy_n(field->Column(i, j), NZ + 1, MixingLength.Column(i, j));
      });
  return (Times::Now() - begin).wall / double(Rounds * fields.size());
}

void PrintTable(const std::vector<SubModel>& subModels, const TurbulenceState& state, double dt) {
  Times total;
  for (const SubModel& subModel : subModels) total += subModel.OfHour();
  std::printf("\nA model hour, %s, threads: %d\n", state.name, CPUSettings.NrCoresActive);
  std::printf("%-14s %7s %12s %12s %7s\n", "Sub-model", "Calls", "Wall time, s", "CPU time, s", "Share");
  for (const SubModel& subModel : subModels) {
    const Times times = subModel.OfHour();
    std::printf("%-14s %7.0f %12.2f %12.2f %6.1f%%\n", subModel.name, Hour / subModel.interval, times.wall, times.cpu,
                100 * times.cpu / total.cpu);
  }
  std::printf("%-14s %7s %12.2f %12.2f\n", "Together", "", total.wall, total.cpu);
  std::printf("Model time over wall time: %.2f\n", Hour / total.wall);
  const double step = total.wall * dt / Hour, copy = PlainCopy();
  std::printf("A step takes %.2f ms, as long as %.0f plain copies of a field (%.3f ms)\n", step * 1e3, step / copy,
              copy * 1e3);
}

}  // namespace
}  // namespace quorvel

int main(int argc, char** argv) {
  using namespace quorvel;
  const double seconds = argc > 1 ? std::atof(argv[1]) : Hour;
  if (argc > 2) Size = std::atoi(argv[2]) - 2 * NestingColumns;
  const Times start = Times::Now();
  StartRun();
  const Times ofStart = Times::Now() - start;
  std::printf("\nStart of the run: %.1f s, CPU time %.1f s\n", ofStart.wall, ofStart.cpu);
  std::printf("Fields: %.0f bytes for a cell\n", double(FieldMemoryInUse()) / NX / NY / NZ);
  std::vector<int> threadCounts{1, 2, 8};
  if (argc > 3) threadCounts.clear();
  for (int n = 3; n < argc; ++n) threadCounts.push_back(std::atoi(argv[n]));
  for (const int threads : threadCounts) {
    CPUSettings.SetActiveCores(threads);
    const double dt = DtClass2;
    for (const TurbulenceState& state : States) {
      std::vector<SubModel> subModels = SubModels(dt, state);
      Run(subModels, dt, seconds);
      PrintTable(subModels, state, dt);
    }
    const Times flow = FlowInEveryStep(dt);
    std::printf("With the flow in every step it takes %.2f s, CPU time %.2f s\n", flow.wall, flow.cpu);
  }
}
