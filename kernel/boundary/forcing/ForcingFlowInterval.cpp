#include <algorithm>
#include <chrono>
#include <cmath>

#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Settings.h"

namespace quorvel {

namespace {

constexpr double TurnPerUpdate = 0.1;  // degrees by which the wind may turn between two updates of the wind field
constexpr int IntervalStep = 10;       // s

// Fastest turn of the forced wind at any level, degrees per second.
double FastestTurn() {
  const tImpulse &now = *CurrentForcingStep, &next = *GetNextForcingStep();
  double largest = 0;
  for (int k = 1; k < now.getHeightLevelCount(); ++k) {
    const double turn = std::abs(now.getWindDirValue(k) - next.getWindDirValue(k));
    largest = std::max(largest, std::min(turn, 360 - turn));
  }
  return largest / SecondsBetween(now.fDateTime, next.fDateTime);
}

void ChangeFlowInterval(int seconds) {
  FlowInterval = std::max({std::min(FlowInterval + seconds, MaxFlowInterval), MinFlowInterval, 1});
}

}  // namespace

void AdjustFlowUpdateInterval() {
  if (!ForceWind) return;
  if (FlowInterval < 1) {
    FlowInterval = 0;  // the wind is updated in every step
    return;
  }
  FlowInterval = std::max(FlowInterval, MinFlowInterval);
  const double turn = FastestTurn();
  const auto turnsTooFar = [turn](int interval) { return turn * interval > TurnPerUpdate; };
  if (turnsTooFar(FlowInterval))
    while (turnsTooFar(FlowInterval) && FlowInterval > std::max(MinFlowInterval, 1)) ChangeFlowInterval(-IntervalStep);
  else
    while (!turnsTooFar(FlowInterval + IntervalStep) && FlowInterval < MaxFlowInterval)
      ChangeFlowInterval(IntervalStep);
}

}  // namespace quorvel
