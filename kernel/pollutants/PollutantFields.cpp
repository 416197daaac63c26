// PENDING: species and fields of the pollutant model
#include "kernel/pollutants/PollutantFields.h"

#include "kernel/runcontrol/state/Grid.h"

namespace quorvel {

int NrPollutants = 1;
PerSpecies<std::string> PollutantName, PollutantShortName;
PerSpecies<double> SettlingVelocity;
PerSpecies<Field3<double>> PollutantConc, DepositionSpeed, MassDeposed, EmissionRate, SinkRate, ReactionRate;
PerSpecies<std::vector<double>> PollutantBoundaryProfile;
Field2<std::string> SourceIDGrid;
Field3<int> SourceCell;
Field2<int> SourceIndexGrid;
double MaxDeltaPollutant = 0;

void AllocatePollutantArrays() {
  for (auto& profile : PollutantBoundaryProfile) profile.resize(NZAlloc + 1);
  SourceIDGrid.Resize(NXAlloc + 1, NYAlloc + 1);
  SourceIndexGrid.Resize(NXAlloc + 1, NYAlloc + 1);
}

}  // namespace quorvel
