#pragma once

#include <array>
#include <string>
#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// Species run from 1 to 9; entry 0 is unused. 1 is the user's pollutant, then NO, NO2, ozone, coarse particles,
// PM2.5, isoprene, RO2 and HO2. Species, not cells, are the outer index: PollutantConc[s](i, j, k).
inline constexpr int MaxPollutants = 9;
template <class T>
using PerSpecies = std::array<T, MaxPollutants + 1>;

extern int NrPollutants;  // 1 or 9. Written by InitPollutants

// Properties of the species. Written by InitPollutants; the name of species 1 by the application of the description.
extern PerSpecies<std::string> PollutantName, PollutantShortName;
extern PerSpecies<double> SettlingVelocity;  // m/s, 0 for gases

// Fields, sized for the species in use and only when the run has sources (SourcesActive): ask the switch first.
extern PerSpecies<Field3<double>> PollutantConc;    // µg per kg of air; times AirDensity: µg/m³. By the transport
extern PerSpecies<Field3<double>> DepositionSpeed;  // m/s; level 0 is the ground. By CalcDepositionVelocities
extern PerSpecies<Field3<double>> MassDeposed;      // µg/m²; level 0 is the ground. By CalcPollutantSinks
extern PerSpecies<Field3<double>> EmissionRate;     // µg/(kg s). By UpdateSourceEmissions
extern PerSpecies<Field3<double>> SinkRate;         // µg/(kg s), a loss is negative. By CalcPollutantSinks
extern PerSpecies<Field3<double>> ReactionRate;     // µg/(kg s). By CalcPhotochemistry

// Background and inflow concentration by species and level, µg/kg. By the application of the description,
// InitPollutantBoundaryProfile, the forcing and the nesting.
extern PerSpecies<std::vector<double>> PollutantBoundaryProfile;

extern Field2<std::string> SourceIDGrid;  // source of a column in the area input, empty = none. By its loader
extern Field3<int> SourceCell;            // source record that emits into the cell, -999 = none. By PlaceSourcesOnGrid
extern Field2<int> SourceIndexGrid;       // source record of a column, -999 = none. By LinkSourceIDsToDB

extern double MaxDeltaPollutant;  // largest change of the last step, µg/kg

// Keeps the values of PollutantBoundaryProfile: the background is written before the second sizing.
void AllocatePollutantArrays();

}  // namespace quorvel
