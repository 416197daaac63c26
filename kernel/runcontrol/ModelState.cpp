#include "kernel/runcontrol/ModelState.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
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

}  // namespace

double AvailableMemory() {
  double available = 0;
  std::ifstream system("/proc/meminfo");
  std::string name, unit;
  for (double kilobytes; system >> name >> kilobytes; std::getline(system, unit))
    if (name == "MemAvailable:" || name == "SwapFree:") available += kilobytes * 1024;
  if (available == 0) available = std::numeric_limits<double>::max();  // unknown

  double limit;
  std::ifstream container("/sys/fs/cgroup/memory.max");
  return container >> limit ? std::min(available, limit) : available;
}

bool AllocateModelArrays() {
  // Sizing a field takes no memory yet, so the sum is known before the computer runs out of it.
  const double before = FieldMemoryInUse(), available = AvailableMemory();
  try {
    AllocateEveryFolder();
  } catch (const std::bad_alloc&) {
    ReportTooLarge("more than ", std::max(available, FieldMemoryInUse() - before), available);
    return false;
  }
  const double needed = FieldMemoryInUse() - before;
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
