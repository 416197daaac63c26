#include <algorithm>
#include <vector>

#include "kernel/atmosphere/AirBorders.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/transport/Transport.h"
#include "kernel/pollutants/Deposition.h"
#include "kernel/pollutants/Photochemistry.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/Ruzazedu.h"
#include "kernel/pollutants/Sinks.h"
#include "kernel/pollutants/SubSteps.h"

namespace quorvel {

namespace {

constexpr double LeastConcentration = 1e-20;  // µg/kg

// Removing surfaces take the same amount however little is left, so that the stable step goes towards 0 in front of
// them: no sub-step is shorter than this share of the main step.
constexpr double LeastShareOfStep = 0.01;

void AddField(const Field3<double>& field, int i, int j, double* source) {
  if (!field.IsSized()) return;
  const double* rate = field.Column(i, j);
  for (int k = 1; k < NZ; ++k) source[k] += rate[k];
}

// Nothing is negative. Far from its sources a species fades into numbers that computers handle only slowly: they count
// as nothing, too.
void ClipSpecies(Field3<double>& field, int i, int j) {
  double* column = field.Column(i, j);
  for (int k = 1; k < NZ; ++k) column[k] = column[k] < LeastConcentration ? 0 : column[k];
}

Transport TransportOf(int s) {
  const std::vector<double>& profile = PollutantBoundaryProfile[s];
  return {.order = SweepOrder::XYZ,
          .ends = {.inflow = profile.data(),
                   .inflowI = std::max(InflowI, 1),  // in a calm the first border counts as inflow
                   .inflowJ = std::max(InflowJ, 1)},
          .bottom = profile[0],
          .top = profile[NZ],
          .watchSolidCells = true};
}

// One step of wind, turbulence, sources and sinks.
void ADI_mass(double dt, int s) {
  const LargestChange largest = AdvanceTransport(
      PollutantConc[s], TransportOf(s), dt,
      [&](int i, int j, double* source) {
        CalcPollutantSinks(dt, s, i, j, source);
        if (s == SpIsoprene || SourceIndexGrid(i, j) >= 0) AddField(EmissionRate[s], i, j, source);
        AddField(ReactionRate[s], i, j, source);
      },
      [&](int i, int j) { ClipSpecies(PollutantConc[s], i, j); });
  MaxDeltaPollutant = std::max(MaxDeltaPollutant, largest.value);
  SetBordersByType(PollutantConc[s], ForcedBorders, PollutantBoundaryProfile[s]);
}

void CalcPollutantTransport(double dt, int s) {
  if (RuzazeduActive) CalcRuzazeduSinks(RuzazeduMaterial, s);
  AdvanceInSubSteps(
      dt, [=] { return std::max(CalcStablePollutantTimeStep(dt, s), LeastShareOfStep * dt); },
      [=](double step) { ADI_mass(step, s); });
}

}  // namespace

void InitPollutantBoundaryProfile(int s) {
  std::vector<double>& profile = PollutantBoundaryProfile[s];
  if (ForcePollutants) std::fill_n(profile.begin(), NZ + 1, CurrentForcingStep->fBckPollutantAr[s]);
  if (NestingActive && NestedSpecies[s]) UpdateNestingInflow();  // fills the profile
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) std::copy_n(profile.begin(), NZ + 1, PollutantConc[s].Column(i, j));
  for (auto* fields : {&MassDeposed, &DepositionSpeed, &ReactionRate, &RuzazeduSink}) (*fields)[s].Fill(0);
  PhotolysisRate.Fill(0);
}

void UpdatePollutants(double dt) {
  MaxDeltaPollutant = 0;
  CalcDepositionVelocities();
  CalcPhotochemistry(dt);
  for (int s = 1; s <= NrPollutants; ++s) CalcPollutantTransport(dt, s);
}

}  // namespace quorvel
