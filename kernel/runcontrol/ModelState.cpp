#include "kernel/runcontrol/ModelState.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <initializer_list>
#include <limits>
#include <new>
#include <string>

#include "common/system/FieldMemory.h"
#include "kernel/atmosphere/AirFields.h"
#include "kernel/atmosphere/Column1D.h"
#include "kernel/atmosphere/FlowFields.h"
#include "kernel/databases/SimulationObjects.h"
#include "kernel/pollutants/CO2Fields.h"
#include "kernel/pollutants/PollutantFields.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/WaterSpray.h"
#include "kernel/radiation/RadiationFields.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/runcontrol/TurbulenceIteration.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Log.h"
#include "kernel/surfaces/Buildings.h"
#include "kernel/surfaces/PlantFields.h"
#include "kernel/surfaces/SoilFields.h"

namespace quorvel {

namespace {

void AllocateEveryFolder() {
  AllocateGrid();
  AllocateAirFields();
  AllocateColumn1D();
  AllocFlowFields();
  AllocateTurbulenceBackup();
  AllocRadiationFields();
  AllocViewFactorFields();
  AllocateSoilArrays();
  AllocatePlantArrays();
  AllocateBuildingArrays();
  AllocatePollutantArrays();
  AllocateWaterSprayArrays();
  AllocateCO2Arrays();
}

void ReportTooLarge(const char* atLeast, double needed, double available) {
  char text[200];
  std::snprintf(text, sizeof text,
                "!! The area of %d x %d x %d cells needs %s%.1f GB of memory, but only %.1f GB are available.", NX, NY,
                NZ, atLeast, needed / 1e9, available / 1e9);
  PostLogLine(text, fStError);
}

// The sum of some entries of a system file with a name and a number in each line.
double SumOfEntries(const char* file, std::initializer_list<std::string> names) {
  double sum = 0;
  std::ifstream entries(file);
  std::string name, unit;
  for (double value; entries >> name >> value; std::getline(entries, unit))
    if (std::find(names.begin(), names.end(), name) != names.end()) sum += value;
  return sum;
}

}  // namespace

double AvailableMemory() {
  double available = SumOfEntries("/proc/meminfo", {"MemAvailable:", "SwapFree:"}) * 1024;
  if (available == 0) available = std::numeric_limits<double>::max();  // unknown

  double limit;
  std::ifstream container("/sys/fs/cgroup/memory.max");
  if (!(container >> limit)) return available;
  return std::min(available, limit - SumOfEntries("/sys/fs/cgroup/memory.stat", {"anon"}));
}

bool AllocateModelArrays() {
  // Sizing a field takes no memory yet, so the sum is known before the computer runs out of it. A run sizes its fields
  // twice, the second time with those of the pollutants: all of them share what was free before the first.
  static const double available = AvailableMemory();
  try {
    AllocateEveryFolder();
  } catch (const std::bad_alloc&) {
    ReportTooLarge("more than ", std::max<double>(available, FieldMemoryInUse()), available);
    return false;
  }
  const double needed = FieldMemoryInUse();
  if (needed <= available) return true;
  ReportTooLarge("", needed, available);
  return false;
}

void ResetModelArrays() {
  ResetGrid();
  ResetFlowFields();
  ResetAirFields();
  ResetColumn1D();
  ResetViewFactorFields();
  ResetRadiationFields();
  ResetPlantArrays();
  ResetSoilArrays();
  ResetSourceFields();
  ResetWaterSprayFields();
  GetObjectsManager().ClearObjectGrids();

  PotTemp.Fill(293);
  MeanRadTemp.Fill(293);
  SpecHumField.Fill(10);
}

}  // namespace quorvel
