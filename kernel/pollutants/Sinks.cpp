#include "kernel/pollutants/Sinks.h"

#include <algorithm>
#include <cstdint>

#include "kernel/model/Constants.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/lines/GridLines.h"
#include "kernel/pollutants/SubSteps.h"

namespace quorvel {

namespace {

constexpr double LargestShare = 0.9;  // of a cell that one step may take

// What gravity changes in a column, µg/(kg s): what falls in from the cell above less what falls out into the cell
// below. Nothing falls through solids and single walls; what lies on them is deposited.
void CalcSettling(int s, int i, int j, double* change) {
  const double *C = PollutantConc[s].Column(i, j), *height = DZ.data(), velocity = SettlingVelocity[s];
  const std::uint8_t *air = AirCell.Column(i, j), *wall = SingleWallZ.Column(i, j);
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const int above = air[k] & air[k + 1] & (wall[k + 1] ^ 1), below = air[k] & air[k - 1] & (wall[k] ^ 1);
    change[k] = velocity * (above * C[k + 1] - below * C[k]) / height[k];
  }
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
  const bool falls = SettlingVelocity[s] * dt > 0.5 * *std::min_element(DZ.begin() + 1, DZ.begin() + NZ);

  return SmallestOfSlices(dt, [=](int i, double& limit) {
    double* change = GridLines::OfThisThread().WorkRow(0);
    std::fill_n(change, NZ, 0);
    for (int j = 1; j <= NY; ++j) {
      const std::uint8_t* places = DepositionPlaces.Column(i, j);
      const double* C = PollutantConc[s].Column(i, j);
      if (SettlingVelocity[s] > 0) CalcSettling(s, i, j, change);
      for (int k = 1; k < NZ; ++k) {
        if (!places[k] && !falls) continue;
        const double loss = UptakeAt(s, i, j, k).Sum() - change[k];
        if (loss > 0) limit = std::min(limit, 0.5 * C[k] / loss);
      }
    }
  });
}

void CalcPollutantSinks(double dt, int s, int i, int j, double* sinkRate) {
  const std::uint8_t* places = DepositionPlaces.Column(i, j);
  const double* C = PollutantConc[s].Column(i, j);
  const double most = LargestShare / dt;
  if (SettlingVelocity[s] > 0) CalcSettling(s, i, j, sinkRate);
  for (int k = 1; k < NZ; ++k) {
    if (!places[k]) continue;
    const Uptake uptake = UptakeAt(s, i, j, k);
    const double loss = uptake.Sum() - sinkRate[k], share = loss > most * C[k] ? most * C[k] / loss : 1;
    BookDeposit(s, i, j, k, uptake, share * dt);
    sinkRate[k] = -share * loss;
  }
#pragma omp simd
  for (int k = 1; k < NZ; ++k) {
    const double least = -most * C[k];
    sinkRate[k] = sinkRate[k] < least ? least : sinkRate[k];
  }
}

}  // namespace quorvel
