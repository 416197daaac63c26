#include "kernel/runcontrol/PrognosticStep.h"

#include "kernel/atmosphere/Column1D.h"
#include "kernel/atmosphere/Exchange.h"
#include "kernel/atmosphere/Humidity.h"
#include "kernel/atmosphere/Temperature.h"
#include "kernel/atmosphere/Turbulence.h"
#include "kernel/boundary/Forcing.h"
#include "kernel/boundary/Nesting.h"
#include "kernel/pollutants/CO2Transport.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/WaterSpray.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/Buildings.h"
#include "kernel/surfaces/SoilModel.h"
#include "kernel/surfaces/SurfaceBalance.h"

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
  UpdateTemperature(dt);
  UpdateHumidity(dt);
  if (SprayActive) CalcWaterSpray(dt);
  if (SourcesActive && !UserPollutantIsCO2 && !SprayActive) UpdatePollutants(dt);
  CalcCO2Transport(dt);
  CalcSoil(dt);
  if (withSurfaces) {
    UpdateBuildings();
    CalcSurfaceTemperatures();
  }
}

}  // namespace quorvel
