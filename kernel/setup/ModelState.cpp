#include "kernel/setup/ModelState.h"

#include <algorithm>
#include <cstdio>
#include <initializer_list>
#include <new>
#include <string>

#include "common/system/FieldMemory.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/atmosphere/turbulence/TurbulenceBackup.h"
#include "kernel/model/Log.h"
#include "kernel/model/Memory.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SectorFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/lines/GridLines.h"
#include "kernel/numerics/transport/Transport.h"
#include "kernel/objects/SimulationObjects.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/buildings/WallFaces.h"

namespace quorvel {

namespace {

void AllocateEveryFolder() {
  AllocateGrid();
  AllocateAirFields();
  AllocateColumn1D();
  AllocFlowFields();
  AllocateLineWorkFields();
  AllocateTransport();
  AllocatePressureEquation();
  AllocateTurbulence();
  AllocateTurbulenceBackup();
  AllocRadiationFields();
  AllocViewFactorFields();
  AllocateSoilArrays();
  AllocatePlantArrays();
  AllocateFaceFields();
  AllocateBuildingArrays();
  AllocatePollutantArrays();
  AllocateWaterSprayArrays();
  AllocateCO2Arrays();
  AllocateSectorFields();
}

void ReportTooLarge(const char* atLeast, double needed, double available) {
  char text[200];
  std::snprintf(text, sizeof text,
                "!! The area of %d x %d x %d cells needs %s%.1f GB of memory, but only %.1f GB are available.", NX, NY,
                NZ, atLeast, needed / 1e9, available / 1e9);
  PostLogLine(text, fStError);
}

}  // namespace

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
  ResetLineWorkFields();
  ResetAirFields();
  WallFacesOfColumn.Fill({});
  ResetColumn1D();
  ResetViewFactorFields();
  ResetRadiationFields();
  ResetPlantArrays();
  ResetSoilArrays();
  ResetSourceFields();
  ResetWaterSprayFields();
  ResetCO2Arrays();
  GetObjectsManager().ClearObjectGrids();

  PotTemp.Fill(293);
  MeanRadTemp.Fill(293);
  SpecHumField.Fill(10);
}

}  // namespace quorvel
