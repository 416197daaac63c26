#include <chrono>
#include <cstdint>
#include <utility>

#include "common/system/Field.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/model/Clock.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

DateTime LastWindNudgeTime, LastTNudgeTime, LastQNudgeTime;

namespace {

struct Cells {
  int i1, i2, j1, j2, k1, k2;
};

double SecondsSince(DateTime& last) { return SecondsBetween(std::exchange(last, ModelDateTime), ModelDateTime); }

// Adds the forcing's change over some seconds where the field is open to the air.
void Nudge(Field3<double>& field, const Field3<std::uint8_t>& open, const Cells& cells, tImpulse::ProfileRow row,
           double seconds) {
  const float* rate = &ForcingRates.fProfileData(row, 0);
  const double weight = seconds * NudgingFactor;
  ParallelFor(cells.i1, cells.i2, [&](int i) {
    for (int j = cells.j1; j <= cells.j2; ++j) {
      double* value = field.Column(i, j);
      const std::uint8_t* isOpen = open.Column(i, j);
      for (int k = cells.k1; k <= cells.k2; ++k) value[k] += isOpen[k] * rate[k] * weight;
    }
  });
}

void NudgeAir(Field3<double>& field, tImpulse::ProfileRow row, double seconds) {
  Nudge(field, AirCell, {2, NX - 1, 2, NY - 1, 1, NZ - 1}, row, seconds);
}

}  // namespace

void UpdateForcedWind() {
  const double seconds = SecondsSince(LastWindNudgeTime);
  Nudge(UFace, FaceOpenX, {1, NX + 1, 1, NY, 0, NZ}, tImpulse::WindU, seconds);
  Nudge(VFace, FaceOpenY, {1, NX, 1, NY + 1, 0, NZ}, tImpulse::WindV, seconds);
}

void UpdateForcedTemperature() { NudgeAir(PotTemp, tImpulse::PotentialT, SecondsSince(LastTNudgeTime)); }
void UpdateForcedHumidity() { NudgeAir(SpecHumField, tImpulse::SpecHumidity, SecondsSince(LastQNudgeTime)); }

}  // namespace quorvel
