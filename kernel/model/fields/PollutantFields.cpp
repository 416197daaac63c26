#include "kernel/model/fields/PollutantFields.h"

#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/OptionalField.h"

namespace quorvel {

int NrPollutants = 1;
bool SourcesDisabled = false;
PerSpecies<std::string> PollutantName{"", "PM2.5"}, PollutantShortName;
PerSpecies<double> SettlingVelocity{};
PerSpecies<Field3<double>> PollutantConc, DepositionSpeed, MassDeposed, EmissionRate, ReactionRate;
Field3<double> PhotolysisRate;
PerSpecies<std::vector<double>> PollutantBoundaryProfile;
Field2<std::string> SourceIDGrid;
Field3<int> SourceCell;
Field2<int> SourceIndexGrid;
Field3<float> RuzazeduArea;
PerSpecies<Field3<double>> RuzazeduSink;
Field3<std::uint8_t> DepositionPlaces;
double MaxDeltaPollutant = 0;

namespace {

// The source database has rates for the first six species; leaves emit isoprene.
bool IsEmitted(int species) { return species <= SpPM25 || (species == SpIsoprene && IsopreneActive); }

bool Reacts(int species) {
  return ChemistryActive && ((species >= SpNO && species <= SpO3) || (species >= SpIsoprene && IsopreneActive));
}

}  // namespace

void AllocatePollutantArrays() {
  for (auto& profile : PollutantBoundaryProfile) profile.resize(NZAlloc + 1);
  SourceIDGrid.Resize(NXAlloc + 1, NYAlloc + 1);
  SourceIndexGrid.Resize(NXAlloc + 1, NYAlloc + 1);
  SizeIf(SourcesActive, SourceCell);

  // CO2 has a transport of its own, and droplets take the place of all species.
  const bool transported = !UserPollutantIsCO2 && !SprayActive;
  for (int s = 1; s <= MaxPollutants; ++s) {
    const bool inUse = SourcesActive && (s == SpUser || MultiplePollutants);
    SizeIf(inUse, PollutantConc[s]);
    SizeIf(inUse && transported, DepositionSpeed[s]);
    SizeIf(inUse && transported, MassDeposed[s]);
    SizeIf(inUse && IsEmitted(s), EmissionRate[s]);
    SizeIf(inUse && transported && Reacts(s), ReactionRate[s]);
  }
  SizeIf(SourcesActive && transported, DepositionPlaces);
  SizeIf(SourcesActive && MultiplePollutants && transported && ChemistryActive, PhotolysisRate);

  SizeIf(RuzazeduActive, RuzazeduArea);
  for (const int s : {SpNO, SpNO2, SpO3}) SizeIf(RuzazeduActive, RuzazeduSink[s]);
}

void ResetSourceFields() {
  SourceIndexGrid.Fill(Missing);
  SourceCell.Fill(Missing);
  PhotolysisRate.Fill(0);
  for (auto* fields : {&PollutantConc, &DepositionSpeed, &MassDeposed, &EmissionRate, &ReactionRate})
    for (Field3<double>& field : *fields) field.Fill(0);
}

}  // namespace quorvel
