#include "kernel/runcontrol/Boughway.h"

#include <algorithm>
#include <utility>

#include "common/text/Numbers.h"
#include "kernel/atmosphere/column/ColumnInit.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/SectorFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/partners/BoughwayFiles.h"
#include "kernel/runcontrol/Panic.h"
#include "kernel/runcontrol/TurbulenceIteration.h"
#include "kernel/surfaces/soil/SoilModel.h"

namespace quorvel {

namespace {

constexpr double NeutralTemperature = 293.15, NeutralHumidity = 7;  // K, g/kg

// While it lives, the flow is that of the analysis: short and quiet, and with the wind of its sector even in a run
// whose own wind comes from a forcing or from a larger model.
class AnalysisMode {
 public:
  AnalysisMode() { SetQuiet(true); }
  ~AnalysisMode() {
    SetQuiet(false);
    NestingActive = nesting_, ForcingActive = forcing_;
  }

 private:
  static void SetQuiet(bool quiet) {
    QuietMode = quiet;
    SetFlowAdjustmentTime();
  }

  const bool nesting_ = std::exchange(NestingActive, false), forcing_ = std::exchange(ForcingActive, false);
};

void InitBoughwayNeutral() {
  InitSoilTemperature();
  InitSoilMoisture();
  std::fill_n(T1D.begin(), NZ1D + 1, NeutralTemperature);
  std::fill_n(Q1D.begin(), NZ1D + 1, NeutralHumidity);
  std::fill_n(TRefProfile.begin() + 1, NZ, NeutralTemperature);
  TSurfRef = NeutralTemperature, QSurfMean = NeutralHumidity;
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        SpecHumField(i, j, k) = NeutralHumidity;
        PotTemp(i, j, k) = AirCell(i, j, k) == 1 ? NeutralTemperature : IndoorTemp;
      }
  });
}

// False when the wind has become unstable.
bool InitBoughwayRun(int sector) {
  CalcGeostrophicWindFromDir(SectorWindSpeed, SectorDirection(sector));
  Init1DNeutralWind();

  ShowHeader3("Init 3D Model");
  InitWindField3D();
  InitTurbulence3D();
  CopyExchange1DTo3D();
  TurbRelaxFactor = TurbRelaxFactorStart;
  UpdateExchange3D();
  ShowHeader3("Setting up initial 3D wind field...");
  InitFlow3D();

  ShowHeader2("Running 3D simulation...");
  CalcWallExchange();
  CalcNewTurbulence();
  return InitFlowAdjustment();
}

bool RunBoughwaySector(int sector) {
  if (!InitBoughwayRun(sector)) return false;
  ParallelFor(1, NX, [sector](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        float* wind = &BoughwaySectorGrid(i, j, k).localWindRel[3 * sector];
        for (const auto* component : {&UWind, &VWind, &WWind}) *wind++ = static_cast<float>((*component)(i, j, k));
      }
  });
  return true;
}

}  // namespace

bool RunBoughwayAnalysis() {
  if (!BoughwayActive) return true;
  const std::string hyphens = "$$  ------------------------------------------------------  ";
  PostLogLine(hyphens);
  PostLogLine("$$  Quorvel Boughway: Running Analysis...    ");
  const AnalysisMode mode;
  InitBoughwayNeutral();
  PostLogLine("$$  Number Wind Sectors: " + IntText(WindSectors) +
              "  Reference Wind Speed: " + FixedText(SectorWindSpeed, 2) + " m/s");
  for (int sector = 0; sector < WindSectors; ++sector) {
    PostLogLine("   Calculating Wind Sector " + IntText(sector + 1) + " of " + IntText(WindSectors), fStSmall);
    if (!RunBoughwaySector(sector)) {
      DumpUnstableWind();
      return false;
    }
  }
  PostLogLine("$$  Quorvel Boughway: Writing Files...    ");
  WriteBoughwayDefinition(OutputBaseName, SimName);
  PostLogLine(hyphens);
  return true;
}

}  // namespace quorvel
