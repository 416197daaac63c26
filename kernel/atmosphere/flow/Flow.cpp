#include "kernel/atmosphere/flow/Flow.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "common/system/Hypot.h"
#include "common/text/Numbers.h"
#include "kernel/atmosphere/column/WindColumn.h"
#include "kernel/atmosphere/flow/Deformation.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Momentum.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/LargestChange.h"

namespace quorvel {

namespace {

constexpr double SettledChange = 1e-4;     // of the wind in a step, m/s
constexpr double UnstableChange = 10000;   // m/s
constexpr double ImpossibleWind = 300;     // m/s
constexpr double LeastOnePercent = 0.001;  // m/s, stands in for one per cent of the geostrophic wind when it is calm

double LargestWindChange() { return std::max({MaxChangeU, MaxChangeV, MaxChangeW}); }

// The largest component in any cell, m/s.
double FastestWind() {
  const LargestChange fromCalm = FindLargestChange(1, NX, [](int i) {
    LargestChange largest;
    for (int j = 1; j <= NY; ++j)
      for (const auto* wind : {&UWind, &VWind, &WWind})
        largest.TakeColumn(i, j, 1, NZ - 1, [column = wind->Column(i, j)](int k) { return column[k]; });
    return largest;
  });
  return fromCalm.value;
}

void LogUnlessQuiet(const std::string& text, tFontType style = fNoSpecFontType) {
  if (!QuietMode) PostLogLine(text, style);
}

// One stage of the initialisation: closed faces let a share of the column's wind through.
void InitStage(double porosity, const std::string& percent) {
  SorTolerance = 1e-6;
  ShowHeader1("Init " + percent + "% porosity...");
  SetObstaclePorosity(porosity);
  const double dt = CalcStableTimeStep();
  CalcFlowStep(dt);
  const std::string label = std::string(8 - percent.size(), ' ') + percent + "% [";
  LogUnlessQuiet(label + IntText(SorIterations) + " st] remaining div: " + FixedText(MaxDivergence, 5) +
                 " dt=" + FixedText(dt, 2) + " " + (SorIterations < SorMaxIterations ? "(OK)" : "(Stopped)"));
}

// A change of a component in per cent of the geostrophic wind.
std::string ChangeText(const std::string& component, double change, double onePercent) {
  return " d" + component + ":" + FixedText(change, 5) + " (" + FixedText(change / onePercent, 2) + "%)";
}

void WarnOfUnsettledWind(double dt) {
  const auto change = [dt](const std::string& component, double value) {
    return "             d" + component + "/dt=" + FixedText(value / dt, 4) + " m/(s*s)";
  };
  for (const std::string& line : {
           std::string("!! Warning: Change in wind speed still above 1 % of geost. wind     !!"),
           std::string("            After 10 s of init, all changes (u,v,w) should be <1 %  "),
           std::string("            This can cause errors in the main program ! "),
           std::string("  Status of flow field: "),
           change("u", MaxChangeU),
           change("v", MaxChangeV),
           change("w", MaxChangeW),
           std::string(46, '-'),
           std::string("      Hint: Increase number of nesting grids to move lateral borders "),
           std::string("            away from buildings and/or increase number of z-grids !"),
           std::string("            Remember, It is not the total number of grids between  "),
           std::string("            the nearest building and the border, it is the distance in m "),
           std::string("            that counts !                                          "),
           std::string("            The minimum distance building - next border should be "),
           std::string("            at least equal to the building height ! "),
           std::string("            ---"),
           std::string("            See also Quorvel knowledge base #10 ! "),
       })
    PostLogLine(line, fStWarning);
}

void AdvanceColumn(double dt) {
  if (NestingActive)
    UpdateNestingForcing();
  else if (!ForceWind)
    CalcWind1D(dt);
}

void AdvanceWind(double dt) {
  ADI_U(dt);
  ADI_V(dt);
  ADI_W(dt);
  CalcPressureCorrection(dt);
}

}  // namespace

bool IsWindUnstable() { return LargestWindChange() > UnstableChange || FastestWind() > ImpossibleWind; }

void CalcFlowStep(double dt) {
  AdvanceWind(dt);
  CalcDeformation();
}

void AdvanceFlow(double dt) {
  AdvanceColumn(dt);
  CalcFlowStep(dt);
}

void UpdateFlow(double span) {
  for (double rest = span; rest > 0;) {
    const double step = CalcStableSubStep();  // anew each time: a nested wind may have grown a lot in the last one
    const double dt = std::min(step, rest);
    AdvanceColumn(dt);
    AdvanceWind(dt);
    rest -= dt;
    // At rest no further full step is worth while, and a wind out of control would need endless ones.
    if (LargestWindChange() < SettledChange || IsWindUnstable()) rest = std::fmod(rest, step);
  }
  CalcDeformation();  // no step of the flow reads it
}

void InitFlow3D() {
  LogUnlessQuiet(std::string(41, '-'));
  LogUnlessQuiet("$$ QUORVEL Flow model");
  LogUnlessQuiet(SORCompatibilityMode ? "$$ SOR Solver: Compatibility Mode" : "$$ SOR Solver: Updated/Parallel Mode");
  LogUnlessQuiet("$$ 3D Initialisation: Running Flow Diastrophy");
  InitStage(1, "100");
  InitStage(0.5, "50");
  InitStage(0, "0");
  LogUnlessQuiet("$$ 3D Initialisation: Flow Diastrophy finished");
}

bool InitFlowAdjustment() {
  const float onePercent = static_cast<float>(std::max(0.01 * Hypot2D(UGeostrophic, VGeostrophic), LeastOnePercent));
  LogUnlessQuiet("Initial Flow Adjustment. Total time to calculate: " + FixedText(AdjustmentTime, 3) + " sec");
  LogUnlessQuiet("                         Maximum allowed change: " + FixedText(onePercent, 4) + " m/s");
  ShowHeader3("Initiating wind field...");

  float dt, time = 0;
  bool unstable;
  do {
    dt = static_cast<float>(CalcStableTimeStep());
    time += dt;
    CalcFlowStep(dt);
    ShowHeader1("This step: (dt=" + FixedText(dt, 4) + ")" + ChangeText("u", MaxChangeU, onePercent) +
                ChangeText("v", MaxChangeV, onePercent) + ChangeText("w", MaxChangeW, onePercent) +
                " Time: " + FixedText(time, 3));
    unstable = IsWindUnstable();
  } while (time < AdjustmentTime && !unstable);

  if (!QuietMode) PostLogLineStamped("$$ Setting up wind field completed", fNoSpecFontType, true);
  if (!unstable && LargestWindChange() / onePercent > 1 && !QuietMode) WarnOfUnsettledWind(dt);
  ShowHeader1("");
  return !unstable;
}

void SetFlowAdjustmentTime() { AdjustmentTime = QuietMode ? 2 : 10; }

}  // namespace quorvel
