#include "kernel/runcontrol/TurbulenceIteration.h"

#include <algorithm>
#include <string>

#include "common/text/Numbers.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/atmosphere/turbulence/TurbulenceBackup.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/output/Output.h"

namespace quorvel {

namespace {

constexpr double TurbulenceConvergence = 0.05;  // largest rate of change of a balanced turbulence
constexpr double LongestSubStep = 0.8;
constexpr int QuietIterationLimit = 2000;  // within a wind-sector analysis

bool IsUnstable() { return MaxDeltaE > 10000 || MaxDeltaEps > 1000; }

std::string ChangeAt(double change, int i, int j, int k) {
  return FixedText(change, 5) + " @ " + CellText(i, j, k) + " (incl. Nest-Grids)";
}

void ReportInstability() {
  PostLogLine("** Error: Turbulence Updating got unstable **");
  PostLogLine("          Max Change of E   :" + ChangeAt(MaxDeltaE, MaxDeltaEI, MaxDeltaEJ, MaxDeltaEK));
  PostLogLine("          Max Change of eps :" + ChangeAt(MaxDeltaEps, MaxDeltaEpsI, MaxDeltaEpsJ, MaxDeltaEpsK));
}

void StartAgainWithLowerFactor() {
  const double old = TurbRelaxFactor;
  TurbRelaxFactor -= 0.1;
  PostLogLine("** I try to decrease the relax factor from " + FixedText(old, 2) + " to " +
              FixedText(TurbRelaxFactor, 2) + " !!");
  PostLogLine("** Restoring old E-eps field... ");
  RestoreTurbulence();
  UpdateExchange3D();
  PostLogLine("** Trying again... ");
}

void GiveUp() {
  PostLogLine("** The relax factor is 0.1, no sense in going lower !!**");
  PostLogLine("** There is nothing I can do from here :( ");
  PostLogLine("** You will nedd to increase the model domain or the grid spacing !!");
  PostLogLine("** Quorvel will continue form here, but will probably fail soon !!");
  PostLogLine("** PANIC DUMP TURB was written for your information. Maybe you can fix the problem.");
  WriteOutputFiles(SimName, "PANIC DUMP TURB", fsPanicDump);
}

void ShowChanges(int steps, double dt) {
  ShowHeader1("Max change: [" + IntText(steps) + "] dE/dt:" + FixedText(MaxDeltaE / dt, 5) +
              " deps/dt:" + FixedText(MaxDeltaEps / dt, 5) + " dK/dt:" + FixedText(MaxDeltaKm / dt, 5));
}

double SubStep() { return std::min(CalcStableSubStep(), LongestSubStep); }

}  // namespace

void CalcNewTurbulence() {
  ShowHeader3("Calculating new turbulence ...");
  const int limit = QuietMode ? QuietIterationLimit : TurbulenceIterationLimit;
  BackUpTurbulence();

  bool dumped = false;
  double dt = SubStep();
  for (int steps = 1;; ++steps) {
    CalcTurbulence3D(dt);
    // The exchange follows only a turbulence that has calmed down.
    if (MaxDeltaE / dt < 1 && MaxDeltaEps / dt < 1)
      UpdateExchange3D();
    else
      MaxDeltaKm = 0;
    ShowChanges(steps, dt);

    if (!dumped && IsUnstable()) {
      ReportInstability();
      if (TurbRelaxFactor > 0.2) {
        StartAgainWithLowerFactor();
        dt = SubStep();
        continue;
      }
      GiveUp();
      dumped = true;
    }
    if (std::max({MaxDeltaE, MaxDeltaEps, MaxDeltaKm}) / dt < TurbulenceConvergence || steps > limit) break;
  }
  ShowHeader1("");
}

}  // namespace quorvel
