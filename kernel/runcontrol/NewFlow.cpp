#include "kernel/runcontrol/NewFlow.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <tuple>
#include <vector>

#include "common/system/Hypot.h"
#include "common/text/Numbers.h"
#include "kernel/atmosphere/flow/Flow.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

constexpr int MaxFlowSteps = 200;
constexpr double CalmWind = 0.1;  // m/s; a calm would never come to rest against a change of 0

// The largest change of a wind field at rest, m/s: a share of the wind at the model top.
double RestingChange() {
  const double share = WindSpeed >= 1 ? 0.01 : WindSpeed >= 0.5 ? 0.03 : 0.05;
  return share * std::max(CalmWind, Hypot2D(UGeostrophic, VGeostrophic));
}

std::string ChangeText(const char* name, double change, double resting) {
  return std::string(name) + FixedText(change, 5) + " (" + FixedText(change / resting, 2) + "%)";
}

void ReportNoRest() {
  PostLogLine("** Updating Flow: Cancelled after " + IntText(MaxFlowSteps) + " steps", fStError);
  PostLogLine("** Warning: Flow module failed to convert solution ! Increase border grids ! **", fStError);
  PostLogLine("** Please refer to Knowledge Base 10: Flow Problems in the Quorvel manual **", fStError);
}

void ReportFlow(int steps) {
  PostLogMessage("New flow: " + IntText(steps) + " Steps [" + IntText(SorIterations) +
                     " SOR Steps] du:" + FixedText(MaxChangeU, 3, 2) + " dv:" + FixedText(MaxChangeV, 3, 2) +
                     " dw:" + FixedText(MaxChangeW, 3, 2) + " after " + FixedText(FlowTimeTotal, 2) + " s total",
                 "dt");
}

struct Divergence {
  double value = 0;
  int i = 0, j = 0, k = 0;

  double Magnitude() const { return std::isfinite(value) ? std::abs(value) : std::numeric_limits<double>::infinity(); }

  // Larger, or as large and lower in the grid.
  bool Precedes(const Divergence& other) const {
    if (Magnitude() != other.Magnitude()) return Magnitude() > other.Magnitude();
    return std::tie(k, j, i) < std::tie(other.k, other.j, other.i);
  }
};

double DivergenceOfCell(int i, int j, int k) {
  return (UFace(i + 1, j, k) - UFace(i, j, k)) * RDX[i] + (VFace(i, j + 1, k) - VFace(i, j, k)) * RDY[j] +
         (WFace(i, j, k + 1) - WFace(i, j, k)) * RDZ[k];
}

Divergence LargestDivergence() {
  std::vector<Divergence> ofRow(NX + 1);
  ParallelFor(2, NX - 1, [&](int i) {
    ofRow[i] = {DivergenceOfCell(i, 2, 1), i, 2, 1};
    for (int j = 2; j <= NY - 1; ++j)
      for (int k = 1; k <= NZ - 1; ++k) {
        const Divergence here{DivergenceOfCell(i, j, k), i, j, k};
        if (here.Precedes(ofRow[i])) ofRow[i] = here;
      }
  });
  Divergence largest = ofRow[2];
  for (int i = 3; i <= NX - 1; ++i)
    if (ofRow[i].Precedes(largest)) largest = ofRow[i];
  return largest;
}

void ReportDivergence() {
  const Divergence d = LargestDivergence();
  PostLogLine("Maximum divergence in flow field= " + FixedText(d.value, 5) + " @ " + CellText(d.i, d.j, d.k) +
              " (absolute)/" + CellText(d.i - NestingGrids, d.j - NestingGrids, d.k) + " (without nesting grids)");
}

}  // namespace

void CalcNewFlow() {
  const double resting = RestingChange();
  int steps = 0;
  bool atRest = false;
  while (!atRest && steps <= MaxFlowSteps) {
    ++steps;
    const double dt = CalcStableTimeStep();
    AdvanceFlow(dt);
    FlowTimeTotal += dt;
    ShowHeader1(" Calculating new flow: " + ChangeText("du:", MaxChangeU, resting) +
                ChangeText(" dv:", MaxChangeV, resting) + ChangeText(" dw:", MaxChangeW, resting));
    if (IsWindUnstable()) return;
    atRest = MaxChangeU < resting && MaxChangeV < resting && MaxChangeW < resting;
  }
  if (!atRest) ReportNoRest();
  ReportFlow(steps);
  ReportDivergence();
}

}  // namespace quorvel
