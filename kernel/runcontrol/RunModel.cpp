#include "kernel/runcontrol/RunModel.h"

#include <array>
#include <chrono>
#include <cmath>
#include <string>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/DateTime.h"
#include "common/workspace/RunHistory.h"
#include "common/workspace/Workspace.h"
#include "kernel/atmosphere/column/ColumnInit.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/input/InputCheck.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/LostFiles.h"
#include "kernel/output/Output.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/OutputLock.h"
#include "kernel/output/netcdf/NetCDFOutput.h"
#include "kernel/output/series/InflowProfile.h"
#include "kernel/output/solaraccess/SolarAccessFiles.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/runcontrol/Boughway.h"
#include "kernel/runcontrol/MainLoop.h"
#include "kernel/runcontrol/ModelWorldSetup.h"
#include "kernel/runcontrol/Panic.h"
#include "kernel/runcontrol/ViewFactorUpdate.h"
#include "kernel/runcontrol/reports/Banner.h"
#include "kernel/runcontrol/reports/LogPage.h"

namespace quorvel {

namespace {

void RegisterRun() {
  RunID = MakeRunID();
  HistoryLogStart(RunID, "Quorvel", SimName, ConfigName, SimOutputFolder);
  CreateHtmlLog(RunID);
  PostLogLine("*");
  PostLogLine("Registering simulation as " + RunID);
  PostLogLine("*");
}

bool PrepareOutput(OutputLock& lock) {
  if (SetupOutputFolders()) {
    if (lock.Take(OutputRoot, OutputBaseName)) return true;
    PostLogLine("!! Error: Another run is writing \"" + OutputBaseName + "\" into " + OutputRoot +
                    ". The simulation will not start.",
                fStError);
    return false;
  }
  ShowHeader2("Setting up output files....Aborted");
  ShowHeader1("Error in NetCDF output writing. Check error message");
  ShowHeader3("Error: Initialisation failed");
  return false;
}

// The first view factors, and what all later ones will cost.
void CalcFirstViewFactors() {
  using namespace std::chrono;
  const auto start = steady_clock::now();
  RenewViewFactors();
  const auto cost = duration_cast<milliseconds>(steady_clock::now() - start);
  const auto wholeDays = floor<days>(SimEndDateTime - seconds(1) - SimStartDateTime);
  ViewFactorUpdateCost = cost.count() * std::lrint(double(wholeDays.count()) / ViewFactorUpdateDays);
}

struct ReferenceDay {
  DateTime date;
  std::string text;
};

// Hours of sun on the day of the simulation and at the turns of the seasons.
void RunSunHours() {
  const DateTime today = std::chrono::floor<std::chrono::days>(ModelDateTime);
  const std::array<ReferenceDay, 4> referenceDays{{{MakeDateTime(ClockYear, 12, 21), "21.12. "},
                                                   {MakeDateTime(ClockYear, 3, 21), "21.03. "},
                                                   {MakeDateTime(ClockYear, 6, 21), "21.06. "},
                                                   {MakeDateTime(ClockYear, 9, 23), "23.09. "}}};
  PostLogLine("Calculating sunhours for " + DateToModelYearStr(today) + " and reference dates...");
  ShowHeader2("Running SolarAccess");
  CalcSolarAccessDay(today);
  for (const ReferenceDay& day : referenceDays) {
    ShowHeader3("Calculating sunhours for " + day.text + "...");
    CalcSolarAccessDay(day.date);
  }
  ShowHeader3("Calculating sunhours facade for " + DateToModelYearStr(today) + "...");
  CalcSolarAccessFacadesDay(today);
  for (const ReferenceDay& day : referenceDays) {
    ShowHeader3("Calculating sunhours facade for " + day.text + "...");
    CalcSolarAccessFacadesDay(day.date);
  }
  ShowHeader3("Running point analysis ...");
  CalcSolarAccessReceptors();
}

// Writes the model world instead of simulating it.
void FinishCheckRun() {
  if (SourcesActive) {
    ShowHeader3("$$ Testing sources for 07:00:00... ");
    UpdateSourceEmissions("07:00:00");
  }
  ShowHeader3("Preparing files for test and check output...");
  WriteOutputFiles(SimName, "##CHECK##", fsCheck);
  ShowHeader1("$$ Finished check");
  ShowHeader3("Check done.");
}

// Balances the one-dimensional column that starts and feeds the fields.
void InitColumn() {
  const DateTime start = ModelDateTime;
  PostLogLine("*");
  PostLogLine("$$  Model Initialisation (Initial Guess on 1D BL)  ");
  if (ForcingActive) {
    ShowHeader2("Initiating the 1D model (Forced mode)...");
    Init1DForced();
    WriteInflowProfile("Init_forced");
  } else if (NestingActive) {
    ShowHeader2("Initiating the 1D model (nested mode)...");
    Init1DNested();
    WriteInflowProfile("Init_nested");
  } else {
    ShowHeader2("Initiating the 1D model (simple mode)...");
    Init1DSimple();
    WriteInflowProfile("Init");
  }
  LowWindMode = WindSpeed < 1;
  ModelDateTime = start;
}

bool Simulate() {
  CO2SourcesOn = SourcesActive && UserPollutantIsCO2;
  PostLogLine("Calculating SOR coefficients...");
  CalcSORCoefficients();
  bool reachedEnd = RunBoughwayAnalysis();
  if (reachedEnd) {
    CalcGeostrophicWind();
    InitColumn();
    reachedEnd = RunMainLoop();
  }
  ReleaseNetCDFWriter();
  HistoryLogFinish(RunID);
  PostLogLine("*");
  PostLogLine("Log simulation as finished: " + RunID);
  return reachedEnd;
}

bool SetUpAndRun() {
  if (!CheckRun) RegisterRun();
  ShowBanner();
  RunStartTime = UtcNow();
  OutputLock lock;
  if (!PrepareOutput(lock)) return false;
  CPUSettings.ShowSettings();
  if (!SetDatabaseFiles() || !BuildModelWorld()) return false;
  if (!CheckRun) {
    CalcFirstViewFactors();
    if (OutputSolarAccess) RunSunHours();
  }

  ShowHeader3("");
  ShowHeader2("Setting up output files....Please wait");
  WriteStaticOutputFiles();
  if (!CheckRun) return Simulate();
  FinishCheckRun();
  return !StopsInPanic();
}

}  // namespace

void CheckProjectFile(const tQvProject& project) {
  const std::string path = project.ProjectInfoFilename();
  if (TDataXStorage file; file.InitXFileReader(path) > 0) InputCheck(file, path).CheckEnd();
}

bool SetDatabaseFiles() {
  if (CurrentProject) CheckProjectFile(*CurrentProject);
  SystemDBFile = tQvWorkspace::Filename_SystemDB();
  UserDBFile = CurrentProject && CurrentProject->UseProjectDB() ? CurrentProject->DatabaseFilename()
                                                                : tQvWorkspace::Filename_UserDB();
  return InitDB(SystemDBFile, UserDBFile);
}

RunEnd RunModel() {
  ForgetLostFiles();
  NotFiniteResult.clear();
  const bool reachedEnd = SetUpAndRun();
  if (const std::string warnings = WarningsInLog(); reachedEnd && !warnings.empty()) PostLogLine(warnings, fStError);
  for (const std::string& line : LostFilesReport()) PostLogLine(line, fStError);
  if (!reachedEnd) return RunEnd::Stopped;
  return LostFileCount() == 0 ? RunEnd::Complete : RunEnd::FilesMissing;
}

}  // namespace quorvel
