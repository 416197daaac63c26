#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// Species run from 1 to 9; entry 0 is unused. 1 is the user's pollutant, the others are those of PollutantSpecies.
// Species, not cells, are the outer index: PollutantConc[s](i, j, k).
inline constexpr int MaxPollutants = 9;
template <class T>
using PerSpecies = std::array<T, MaxPollutants + 1>;

enum PollutantSpecies { SpUser = 1, SpNO, SpNO2, SpO3, SpPMCoarse, SpPM25, SpIsoprene, SpRO2, SpHO2 };

extern int NrPollutants;  // 1 or 9. Written by InitPollutants

// A species or the spray cannot be computed: nothing is emitted in this run. Written by InitPollutants and
// PlaceSourcesOnGrid.
extern bool SourcesDisabled;

// Written by InitPollutants; the name of species 1 by the application of the description.
extern PerSpecies<std::string> PollutantName, PollutantShortName;
extern PerSpecies<double> SettlingVelocity;  // m/s, 0 for gases

// Fields, sized for the species that the run computes and only when it has sources (SourcesActive): a reader takes
// ValueIfSized, or asks the switch first.
extern PerSpecies<Field3<double>> PollutantConc;    // µg per kg of air; times AirDensity: µg/m³. By the transport
extern PerSpecies<Field3<double>> DepositionSpeed;  // m/s: in cells with leaves theirs, in solid cells that of the
                                                    // roof, at level 0 that of the ground. By CalcDepositionVelocities
extern PerSpecies<Field3<double>> MassDeposed;   // µg/m², in the air cell; level 0: on the ground. By the transport
extern PerSpecies<Field3<double>> EmissionRate;  // µg/(kg s). By UpdateSourceEmissions
extern PerSpecies<Field3<double>> ReactionRate;  // µg/(kg s). By CalcPhotochemistry
extern Field3<double> PhotolysisRate;            // of NO2, 1/s. By CalcPhotochemistry

// Background and inflow concentration by species and level, µg/kg. By the application of the description,
// InitPollutantBoundaryProfile, the forcing and the nesting.
extern PerSpecies<std::vector<double>> PollutantBoundaryProfile;

extern Field2<std::string> SourceIDGrid;  // source of a column in the area input, empty = none. By its loader
extern Field3<int> SourceCell;            // source record that emits into the cell, -999 = none. By PlaceSourcesOnGrid
extern Field2<int> SourceIndexGrid;       // source record of a column, -999 = none. By LinkSourceIDsToDB

// Surfaces that remove nitrogen oxides and ozone; sized when RuzazeduActive is set.
extern Field3<float> RuzazeduArea;               // such surface around an air cell, m². By CalcRuzazeduSurfaceArea
extern PerSpecies<Field3<double>> RuzazeduSink;  // removal per such surface, µg/(m² s): NO, NO2 and ozone; on the
                                                 // ground also at its level. By CalcRuzazeduSinks

// Where pollutants settle: surfaces that an air cell stands on, touches or holds. A cell may have several.
enum DepositionPlace : std::uint8_t { OnTerrain = 1, OnRoof = 2, OnLeaves = 4, OnRuzazeduSurface = 8 };
extern Field3<std::uint8_t> DepositionPlaces;  // sum of them by cell. Written by CalcDepositionVelocities

extern double MaxDeltaPollutant;  // largest change of a species in the last main time step, µg/kg

// Sizes what the run uses and frees the rest. Called when the area input is loaded, where the second time the sources
// are known, and when they have been placed. Contents stay, above all the background, which is written in between.
void AllocatePollutantArrays();

// Clears all but the identifiers and the background, for a new run.
void ResetSourceFields();

}  // namespace quorvel
