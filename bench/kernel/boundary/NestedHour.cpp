#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <string>
#include <vector>

#include "common/keyedfile/DataXStorage.h"
#include "kernel/atmosphere/column/ColumnInit.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/boundary/forcing/ForcingFile.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/runcontrol/DefaultConfig.h"
#include "kernel/runcontrol/MainLoop.h"
#include "kernel/runcontrol/ModelWorldSetup.h"
#include "kernel/runcontrol/ViewFactorUpdate.h"
#include "kernel/setup/description/ApplyDescription.h"
#include "kernel/setup/description/VOZOFile.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/AreaFile.h"
#include "tests/kernel/DatabaseFile.h"
#include "tests/kernel/HostModel.h"

// What nested borders cost: one model hour among houses in the same weather, given as a forcing, as the nesting data of
// a weather model and as those of this model. The three run side by side, each on one thread.
//
//   bench_NestedHour [SIZE]    cells along x and y, 50 unless given

namespace quorvel {
namespace {

constexpr int Border = 3, Levels = 30;

std::string WriteArea(int columns) {
  TArray2DInt tops(columns, columns), numbers(columns, columns);
  TArray2DString soils(columns, columns);
  soils.Fill("000000");
  for (int i = 0; i < columns - 4; ++i)
    for (int j = 0; j < columns - 4; ++j)
      if (i % 14 >= 6 && j % 14 >= 6) tops(i, j) = 12, numbers(i, j) = 1 + i / 14 * columns + j / 14;
  TDataXStorage file;
  const std::string path = BeginAreaFile(file, "bench_nested.INX", {columns, Levels, Border, "000000"});
  WriteColumns(file, tops, numbers, soils);
  file.FinalizeXDataFile();
  return path;
}

tNSTGuest Weather(tDataOrigin origin, int size) {
  ModelDateTime = MakeDateTime(ClockYear, 6, 21, 12);
  std::vector<float> heights{0};
  for (float height = 1; height < 3000; height *= 1.25f) heights.push_back(height);
  tNSTGuest data = HostData(origin, size, size, heights, {0, 60}, [](const HostPlace& at, tInflowProfile& profile) {
    profile.setTValue(at.level, float(295 + at.step));
  });
  for (tNestTimeStep& step : data.fNestTimeStepList) step.fdirRad = 850, step.fdifRad = 110, step.flwRad = 350;
  return data;
}

double CpuSeconds() { return double(std::clock()) / CLOCKS_PER_SEC; }

bool Simulate(const char* name, const tVOZOFile& description) {
  SetRunDisplay([](const tRunReport&) {});
  InitDefaultConfig();
  if (!InitDB(ShippedDatabase(), "") || !ApplyVOZOFile(description)) return false;
  const double applied = CpuSeconds();
  CPUSettings.SetActiveCores(1);
  if (!SetupOutputFolders() || !BuildModelWorld()) return false;
  RenewViewFactors();
  CalcSORCoefficients();
  SetFlowAdjustmentTime();
  CalcGeostrophicWind();
  NestingActive ? Init1DNested() : Init1DForced();
  const double start = CpuSeconds();
  if (!RunMainLoop()) return false;
  std::printf("%-28s files read in %6.2f s, the hour in %8.2f s of CPU time\n", name, applied, CpuSeconds() - start);
  return true;
}

// A run has the process to itself.
void Start(const char* name, tVOZOFile description, const std::string& outputFolder) {
  if (fork() != 0) return;
  description.fOutDir = outputFolder;
  if (!Simulate(name, description)) std::printf("%s: the run failed\n", name);
  std::fflush(stdout);
  _exit(0);
}

}  // namespace
}  // namespace quorvel

int main(int argc, char** argv) {
  using namespace quorvel;
  const int size = argc > 1 ? std::atoi(argv[1]) : 50;
  const TemporaryFolder folder;
  Weather(fQuorvel, size).SaveToFile(folder / "own.nst");
  Weather(fWRF, size).SaveToFile(folder / "weather.nst");
  tFOFile forcing;
  forcing.LoadFromNesting(Weather(fWRF, size));
  forcing.SaveToFile(folder / "weather.forcing");

  tVOZOFile forced;
  forced.fFileName = folder / "hour.vozo";
  forced.fINXFileName = WriteArea(size - 2 * Border);
  forced.fStartDate = "21.06.2018", forced.fStartTime = "12:00:00", forced.fSimDuration = 1;
  tVOZOFile nested = forced;
  tFullFoSection& section = forced.fFullFoSection.emplace();
  section.fFileName = "weather.forcing";
  section.fForceT = section.fForceQ = section.fForceWind = section.fForceRadClouds = true;

  Start("Forcing", forced, "forced");
  nested.fNestingSection.emplace().fFileName = "weather.nst";
  Start("Nested in a weather model", nested, "weather");
  nested.fNestingSection->fFileName = "own.nst";
  Start("Nested in this model", nested, "own");
  while (wait(nullptr) > 0) {
  }
  std::remove(forced.fINXFileName.c_str());
}
