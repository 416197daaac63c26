#include "kernel/runcontrol/MainLoopStart.h"

#include <string>

#include "common/text/Numbers.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/heat/Humidity.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/objects/SimulationObjects.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/pollutants/CO2Transport.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/radiation/RadiationUpdate.h"
#include "kernel/runcontrol/Panic.h"
#include "kernel/runcontrol/TurbulenceIteration.h"
#include "kernel/surfaces/plants/PlantModel.h"

namespace quorvel {

namespace {

constexpr int MaxAdjustmentPasses = 2001;
constexpr double AdjustedChange = 0.01;  // K and g/kg

std::string AdjustmentText(int pass) {
  return "dT: " + FixedText(MaxDeltaT, 5) + " dq:" + FixedText(MaxDeltaQ, 5) + " | Loop count: " + IntText(pass);
}

void InitSubmodels() {
  InitWindField3D();
  InitTemperature3D();
  InitLeafTemperature();
  CopyQ1DTo3D();
  InitTurbulence3D();
  CopyExchange1DTo3D();
  if (SourcesActive)
    for (int s = 1; s <= NrPollutants; ++s) InitPollutantBoundaryProfile(s);
  InitCO2Concentration();
  CalcReferenceTProfile();
}

bool InitTemperatureHumidity() {
  CalcWallExchange();
  PostLogLine("$$ 3D Initialisation: Completed Model");
  ShowHeader3("Initiating turbulence...");
  CalcNewTurbulence();
  if (!InitFlowAdjustment()) return false;
  CalcNewTurbulence();

  ShowHeader3("Initiating temperature and humidity...");
  int pass = 0;
  for (;; ++pass) {
    UpdateTemperature(CalcStableTimeStep());
    UpdateHumidity(CalcStableTimeStep());
    ShowHeader1(" Running Initial Main Adjustment: " + AdjustmentText(pass));
    if ((MaxDeltaT < AdjustedChange && MaxDeltaQ < AdjustedChange) || pass == MaxAdjustmentPasses - 1) break;
  }
  PostLogLine("$$ Initialisation of Temperature and Humidity completed:  " + AdjustmentText(pass));
  return true;
}

// The first state of all sub-models. False when the wind became unstable.
bool InitFields() {
  PostLogLineStamped("$$ Starting Quorvel Initialisation on " + WallClockText(), fNoSpecFontType, true);
  InitSubmodels();
  UpdateExchange3D();
  PanicWritten = false;
  PostLogLine(LowWindMode ? "$$ Quorvel mode: Low Wind (Thermal)" : "$$ Quorvel mode: Normal turbulence");
  PostLogLine("*");

  ShowHeader3("Setting up initial 3D wind field...");
  InitFlow3D();
  if (IsWindUnstable()) return false;
  if (OutputAtmosphere) WriteAtmosphereQDX(SimName + " First Flow Field", "", fsInitialisation);
  ShowHeader3("Setting up radiation...");
  ActRadiation(ModelDateTime);
  ShowHeader3("Setting up VAVAV Plant system...");
  InitPlantPhysiology();
  ShowHeader2("3D initialisation for all variables...");
  return InitTemperatureHumidity();
}

void StartClocks() {
  ModelTime = 0;
  FlowTimeTotal = AdjustmentTime;
  SaveTSnapshot();
  UpdatePlants(PlantInterval);
  if (ObjectsActive) GetObjectsManager().UpdateObjects();
}

}  // namespace

bool StartMainLoop() {
  TurbRelaxFactor = TurbRelaxFactorStart;
  if (!InitFields()) {
    DumpUnstableWind();
    return false;
  }
  StartClocks();
  return true;
}

}  // namespace quorvel
