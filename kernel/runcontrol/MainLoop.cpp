#include "kernel/runcontrol/MainLoop.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <string>

#include "common/system/DateTime.h"
#include "common/text/Numbers.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/objects/SimulationObjects.h"
#include "kernel/output/Output.h"
#include "kernel/output/series/BuildingFiles.h"
#include "kernel/output/series/ObjectFiles.h"
#include "kernel/output/series/PlantFiles.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/radiation/RadiationUpdate.h"
#include "kernel/runcontrol/MainLoopStart.h"
#include "kernel/runcontrol/NewFlow.h"
#include "kernel/runcontrol/Panic.h"
#include "kernel/runcontrol/PrognosticStep.h"
#include "kernel/runcontrol/ViewFactorUpdate.h"
#include "kernel/runcontrol/reports/StartReport.h"
#include "kernel/runcontrol/reports/StatusLines.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/plants/PlantModel.h"
#include "kernel/surfaces/plants/Seasons.h"

namespace quorvel {

namespace {

using std::chrono::days;
using std::chrono::floor;

constexpr double StartUpTime = 1800;        // s; the first half hour takes the smallest steps
constexpr double EstimateTime = 3601;       // s; then the speed of the run is known
constexpr double ObjectsInterval = 600;     // s
constexpr double FixedPlantInterval = 300;  // s
constexpr double StepsPerSurfaceUpdate = 10;
constexpr double BlownShare = 0.1;  // of the time between two updates of a wind that only enters at the borders

// Seconds until each sub-model runs again.
struct Countdowns {
  double radiation, snapshot, receptor, output, sources, plant, surface, flow, objects;

  void Advance(double dt) {
    for (double* left : {&radiation, &snapshot, &receptor, &output, &sources, &plant, &surface, &flow, &objects})
      *left -= dt;
  }
};

// True when the time has run out; it then begins anew.
bool Expired(double& countdown, double interval) {
  if (countdown > 0) return false;
  countdown = interval;
  return true;
}

std::string OutputTitle() { return SimName + " " + ModelTimeStr() + " " + ModelDateStr(); }

void ShowLoopProgress() { ShowProgress(static_cast<int>(std::lrint(ModelTime))); }

// --- One pass --------------------------------------------------------------------------------------------------------

void SetTimeStep(double dt, const std::string& before, const std::string& behind) {
  if (dt == DtMain) return;
  DtMain = dt;
  PostLogLine(before + ShortestText(DtMain) + behind);
}

// A high sun heats the surfaces fast and needs small steps.
void ChooseTimeStep() {
  if (ModelTime < StartUpTime)
    return SetTimeStep(DtClass2, " Model start up phase. Main time step is set to class 2 (dt=", " sec)");
  const int timeClass = SunPosition.height < SunHeightLimit1 ? 0 : SunPosition.height < SunHeightLimit2 ? 1 : 2;
  const double dt[] = {DtClass0, DtClass1, DtClass2};
  SetTimeStep(dt[timeClass], "Dynamical time step adjustment. Set dt=", " sec. (Class " + IntText(timeClass) + ")");
}

// When the run will end, from the time that its first hour has taken. Later hours cost a little more.
void EstimateEnd(DateTime loopStart) {
  const double firstHour = static_cast<double>((UtcNow() - loopStart).count());  // ms
  const double rest = firstHour * (SimHours - 1) * 1.0325096853934919;
  const DateTime end = LocalNow() + std::chrono::milliseconds(std::llrint(rest) + ViewFactorUpdateCost);
  ShowEstimate(YearFirst(DateText(end), '.') + " " + TimeText(end).substr(0, 5) + "  ±" +
               IntText(std::lrint(rest / 3600000 * 0.2)) + " hrs");
}

void AdvanceClock() {
  const auto dayBefore = floor<days>(ModelDateTime);
  ModelTime += DtMain;
  ModelDateTime = AddSeconds(ModelDateTime, DtMain);
  if (floor<days>(ModelDateTime) == dayBefore) return;
  PostLogLine("Setting tree calender to new day...");
  ApplySeasonalLAD(ModelDateTime);
  AdjustLeavesToSeason();
}

void AdvanceForcing(double& flowCountdown) {
  if (!FullForcing || RunForcing.getForcingEndDateTime() <= ModelDateTime) return;
  if (ModelDateTime < GetNextForcingStep()->fDateTime) return;
  if (ForceWind && Nudging) {  // the old change holds until now, and an update follows at once
    UpdateForcedWind();
    flowCountdown = 0;
  }
  SetCurrentForcingStep(ModelDateTime);
  AdjustFlowUpdateInterval();
}

void UpdateRadiation() {
  if (ForceRad) InterpolateForcedRadiation();
  if (ForceClouds) InterpolateForcedClouds();
  ShowHeader1("Updating Radiation...");
  ActRadiation(ModelDateTime);
  ShowLoopProgress();
}

void UpdateForcedFlow() {
  if (!ForceWind) return;
  AdjustFlowUpdateInterval();
  InterpolateForcedWindProfile();
  if (Nudging) UpdateForcedWind();
}

void UpdateWind(double& countdown) {
  if (FlowInterval <= 0) {
    ShowLoopProgress();
    UpdateForcedFlow();
    UpdateFlow(DtMain);
  } else if (countdown <= 0) {
    UpdateForcedFlow();
    countdown = FlowInterval;
    ShowHeader1("Updating Wind Field...");
    // Its changes are small in a step and would count as at rest before they have reached the inside.
    if (NestingActive || (ForceWind && !Nudging)) UpdateFlow(BlownShare * FlowInterval);
    CalcNewFlow();
    ShowLoopProgress();
    if (TurbClosure == 0) UpdateExchange3D();
  }
}

void RunPlants() {
  ShowHeader1("Running Plant System...");
  UpdatePlants(PlantInterval);
  ShowLoopProgress();
}

void UpdateSources() {
  ShowHeader1("Updating Sources...");
  UpdateSourceEmissions(ModelTimeStr());
  if (ForcePollutants) InterpolateForcedBackgroundPollutants();
  if (VellomarActive) UpdateAirFilterObjects();
  ShowLoopProgress();
}

void WriteOutput() {
  ShowHeader1("Writing Files...");
  WriteOutputFiles(OutputTitle(), "", fsNormal);
  ShowOutputStatus();
  ShowLoopProgress();
}

void WriteReceptors() {
  if (ReceptorsActive) WriteReceptorTimeSeries(static_cast<float>(ModelTime / 60));
}

void WriteSeries() {
  WriteReceptors();
  UpdateBuildings();
  WriteBuildingTimeSeries(OutputBaseName);
  WritePlantTimeSeries(OutputBaseName);
  SaveObjects(OutputBaseName);
  ShowLoopProgress();
}

// --- End -------------------------------------------------------------------------------------------------------------

void Finish(DateTime initialised) {
  PostLogLineStamped("*", fNoSpecFontType, false);
  PostLogLine("Cleaning up memory....");
  FreeBuildingWalls();
  const DateTime end = UtcNow();
  PostLogLineStamped("*", fNoSpecFontType, false);
  PostLogLine("$$ I am finished !! ");
  PostLogLine("$$ Simulation summary: ");
  PostLogLine("   Finalized on " + WallClockText());
  PostLogLine("   Time needed for Init: " + DurationStr(RunStartTime, initialised));
  PostLogLine("   Time needed for Main: " + DurationStr(initialised, end));
  PostLogLine("      Total Time needed: " + DurationStr(RunStartTime, end));
  ShowHeader1("");
  PostLogLine("*");
  PostLogLine("Thank you for using Quorvel");
}

}  // namespace

bool RunMainLoop() {
  if (!StartMainLoop()) return false;
  const DateTime initialised = UtcNow();
  PostLogLineStamped("$$ Time needed for Initialisation: " + DurationStr(RunStartTime, initialised), fNoSpecFontType,
                     false);
  ReportStart();

  DateTime nextViewFactors = ModelDateTime + days(ViewFactorUpdateDays);
  DtMain = 1, ModelTime = 1;
  PrognosticStep(DtMain, true);
  const double snapshotInterval = std::min<double>(ReceptorInterval, OutputInterval);
  Countdowns left{.radiation = RadiationInterval,
                  .snapshot = snapshotInterval,
                  .receptor = double(ReceptorInterval),
                  .output = OutputInterval,
                  .sources = SourcesInterval,
                  .plant = PlantInterval,
                  .surface = SurfaceInterval,
                  .flow = double(FlowInterval),
                  .objects = ObjectsInterval};
  ShowHeader1("Writing initial files...");
  WriteOutputFiles(OutputTitle(), " (initialisation)", fsInitialisation);
  SetupProgress(SimHours * 3600);
  const DateTime loopStart = UtcNow();

  for (bool estimated = false;;) {
    ChooseTimeStep();
    if (!estimated && ModelTime > EstimateTime) {
      EstimateEnd(loopStart);
      estimated = true;
    }
    AdvanceClock();
    if (nextViewFactors < ModelDateTime) {
      PostLogLine("Update of view factors based on new tree calender...");
      RenewViewFactors();
      nextViewFactors = ModelDateTime + days(ViewFactorUpdateDays);
    }
    AdvanceForcing(left.flow);
    SurfaceInterval = StepsPerSurfaceUpdate * DtMain;
    PlantInterval = FixedPlantInterval;
    left.Advance(DtMain);

    if (NestingActive) UpdateNestingForcing();
    if (Expired(left.radiation, RadiationInterval)) UpdateRadiation();
    UpdateWind(left.flow);
    if (StopsInPanic()) return false;  // under an unstable wind the next step would never end
    const bool withSurfaces = Expired(left.surface, SurfaceInterval);
    PrognosticStep(DtMain, withSurfaces);
    if (withSurfaces) ShowLoopProgress();
    if (StopsInPanic()) return false;
    if (Expired(left.plant, PlantInterval)) RunPlants();
    if (SourcesActive && Expired(left.sources, SourcesInterval)) UpdateSources();
    if (Expired(left.output, OutputInterval)) WriteOutput();
    if (Expired(left.receptor, ReceptorInterval)) WriteSeries();
    if (TotalSimTime > ModelTime && Expired(left.snapshot, snapshotInterval)) SaveTSnapshot();
    if (ObjectsActive && left.objects < 0) {
      left.objects = ObjectsInterval;
      GetObjectsManager().UpdateObjects();
    }
    ShowStepStatus();

    if (ModelTime >= TotalSimTime) {
      WriteOutput();
      WriteReceptors();
      if (StopsInPanic()) return false;
      Finish(initialised);
      return true;
    }
  }
}

}  // namespace quorvel
