#include "kernel/runcontrol/TurbulenceIteration.h"

#include <algorithm>
#include <array>
#include <string>

#include "common/text/Numbers.h"
#include "kernel/atmosphere/AirFields.h"
#include "kernel/atmosphere/Exchange.h"
#include "kernel/atmosphere/FlowFields.h"
#include "kernel/atmosphere/FlowSetup.h"
#include "kernel/atmosphere/Turbulence.h"
#include "kernel/output/Output.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Log.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/RunInfo.h"

namespace quorvel {

namespace {

constexpr double TurbulenceConvergence = 0.05;  // largest rate of change of a balanced turbulence
constexpr double LongestSubStep = 0.8;
constexpr int QuietIterationLimit = 2000;  // within a wind-sector analysis

std::array<Field3<float>, 3> TurbulenceBackup;  // E, its dissipation, and the vertical exchange
constexpr std::array<Field3<double>*, 3> BackedUpFields{&TKEField, &DissipationField, &KmVert};

template <class Copy>
void ForEachCellOfBackup(const Copy& copy) {
  for (std::size_t f = 0; f < BackedUpFields.size(); ++f)
    ParallelFor(1, NX, [&, f](int i) {
      for (int j = 1; j <= NY; ++j)
        for (int k = 1; k <= NZ; ++k) copy((*BackedUpFields[f])(i, j, k), TurbulenceBackup[f](i, j, k));
    });
}

void BackUpTurbulence() {
  ForEachCellOfBackup([](const double& value, float& backup) { backup = static_cast<float>(value); });
}

void RestoreTurbulence() {
  ForEachCellOfBackup([](double& value, const float& backup) { value = backup; });
}

bool IsUnstable() { return MaxDeltaE > 10000 || MaxDeltaEps > 1000; }

std::string ChangeAt(double change, int i, int j, int k) {
  return FixedText(change, 5) + " @ " + IntText(i) + "," + IntText(j) + "," + IntText(k) + " (incl. Nest-Grids)";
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

void AllocateTurbulenceBackup() {
  for (auto& field : TurbulenceBackup) field.Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
}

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
