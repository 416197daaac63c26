#include "kernel/pollutants/Sinks.h"

#include <algorithm>
#include <cstdint>

#include "kernel/pollutants/Deposition.h"
#include "kernel/pollutants/PollutantFields.h"
#include "kernel/pollutants/SubSteps.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/surfaces/Buildings.h"
#include "kernel/surfaces/PlantFields.h"

namespace quorvel {

namespace {

constexpr double LargestShare = 0.9;  // of a cell that one step may take

// Gravity, µg/(kg s): what falls in from the cell above less what falls out into the cell below. Nothing falls through
// solids and single walls; what lies on them is deposited.
double SettlingAt(int s, int i, int j, int k) {
  const double* C = PollutantConc[s].Column(i, j);
  const std::uint8_t *air = AirCell.Column(i, j), *wall = SingleWallZ.Column(i, j);
  const int openAbove = air[k + 1] & (wall[k + 1] ^ 1), openBelow = air[k - 1] & (wall[k] ^ 1);
  return SettlingVelocity[s] / DZ[k] * (openAbove * C[k + 1] - openBelow * C[k]);
}

// What the surfaces at a cell take, µg/(kg s).
struct Uptake {
  double surface = 0, leaves = 0, ruzazedu = 0;
  double Sum() const { return surface + leaves + ruzazedu; }
};

Uptake UptakeAt(int s, int i, int j, int k) {
  const int places = DepositionPlaces(i, j, k);
  const double C = PollutantConc[s](i, j, k);
  const double* speed = DepositionSpeed[s].Column(i, j);
  Uptake uptake;
  if (places & (OnTerrain | OnRoof)) uptake.surface = speed[places & OnTerrain ? 0 : k - 1] * C / DZ[k];
  if (places & OnLeaves) uptake.leaves = LADField(i, j, k) * speed[k] * C;
  if (places & OnRuzazeduSurface && RuzazeduSink[s].IsSized())
    uptake.ruzazedu = RuzazeduArea(i, j, k) / (DX[i] * DY[j] * DZ[k]) * RuzazeduSink[s](i, j, k) / AirDensity;
  return uptake;
}

// Adds what the surfaces at a cell have taken in dt seconds, each per its own area.
void BookDeposit(int s, int i, int j, int k, const Uptake& uptake, double dt) {
  const double mass = AirDensity * dt;  // µg/m³ per µg/(kg s)
  const double onSurface = uptake.surface * DZ[k] * mass;
  double deposit = onSurface;
  if (uptake.leaves != 0) deposit += uptake.leaves / LADField(i, j, k) * mass;
  if (uptake.ruzazedu != 0) deposit += uptake.ruzazedu * DX[i] * DY[j] * DZ[k] / RuzazeduArea(i, j, k) * mass;
  MassDeposed[s](i, j, k) += deposit;
  if (DepositionPlaces(i, j, k) & OnTerrain) MassDeposed[s](i, j, 0) += onSurface;
}

}  // namespace

double CalcStablePollutantTimeStep(double dt, int s) {
  // Gravity alone can't take half of a cell when the fall through the lowest one lasts long enough.
  const double lowest = *std::min_element(DZ.begin() + 1, DZ.begin() + NZ);
  const bool falls = SettlingVelocity[s] * dt > 0.5 * lowest;

  return SmallestOfSlices(dt, [=](int i, double& limit) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k < NZ; ++k) {
        if (!AirCell(i, j, k) || !(falls || DepositionPlaces(i, j, k))) continue;
        const double change = SettlingAt(s, i, j, k) - UptakeAt(s, i, j, k).Sum();
        if (change < 0) limit = std::min(limit, 0.5 * PollutantConc[s](i, j, k) / -change);
      }
  });
}

void CalcPollutantSinks(double dt, int s, int i, int j, double* sinkRate) {
  const bool falls = SettlingVelocity[s] > 0;
  const std::uint8_t *places = DepositionPlaces.Column(i, j), *air = AirCell.Column(i, j);
  for (int k = 1; k < NZ; ++k) {
    if (!air[k] || !(falls || places[k])) continue;
    const Uptake uptake = places[k] ? UptakeAt(s, i, j, k) : Uptake{};
    const double change = SettlingAt(s, i, j, k) - uptake.Sum();
    const double least = -LargestShare * PollutantConc[s](i, j, k) / dt;
    const double share = change < least ? least / change : 1;
    if (places[k]) BookDeposit(s, i, j, k, uptake, share * dt);
    sinkRate[k] += share * change;
  }
}

}  // namespace quorvel
