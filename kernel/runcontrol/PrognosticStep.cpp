#include "kernel/runcontrol/PrognosticStep.h"

#include "kernel/atmosphere/column/WindColumn.h"
#include "kernel/atmosphere/heat/Humidity.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/pollutants/CO2Transport.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/WaterSpray.h"
#include "kernel/runcontrol/Panic.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/plants/LeafBalance.h"
#include "kernel/surfaces/plants/LeafTraits.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "kernel/surfaces/soil/SurfaceBalance.h"

namespace quorvel {

namespace {

// The column beside the model area, and what drives it from outside.
void UpdateInflow(double dt) {
  if (!ForceWind && !NestingActive) CalcWind1D(dt);

  if (ForceT) {
    if (Nudging) UpdateForcedTemperature();
    InterpolateForcedTemperatureProfile();
  }
  if (ForceQ) {
    if (Nudging) UpdateForcedHumidity();
    InterpolateForcedHumidityProfile();
  }
  if (NestingActive) UpdateNestingForcing();
}

}  // namespace

void PrognosticStep(double dt, bool withSurfaces) {
  UpdateInflow(dt);
  UpdateTurbulence(dt);
  UpdateExchange3D();
  CalcLeafTemperatures(PlantLeaves());  // held for longer, their fluxes would drive the air to and fro
  UpdateTemperature(dt);
  UpdateHumidity(dt);
  if (SprayActive) CalcWaterSpray(dt);
  if (SourcesActive && !UserPollutantIsCO2 && !SprayActive) UpdatePollutants(dt);
  CalcCO2Transport(dt);
  CalcSoil(dt);
  if (withSurfaces) {
    UpdateBuildings();
    for (const FailedSearch& search : CalcSurfaceTemperatures()) ReportAndResetSurface(search);
  }
}

}  // namespace quorvel
