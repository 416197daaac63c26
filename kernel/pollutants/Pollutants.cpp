// PENDING: emission, deposition, transport and chemistry of pollutants
#include "kernel/pollutants/Pollutants.h"

namespace quorvel {

void ResetSourceFields() {}
void InitPollutants() {}
void LinkSourceIDsToDB() {}
void PlaceSourcesOnGrid() {}
void UpdateSourceEmissions(const std::string&) {}
void LogSourceMap() {}
void InitPollutantBoundaryProfile(int) {}
void UpdateAirFilterObjects() {}
void ResetReactionRates() {}
void CalcPhotochemistry() {}
void CalcDepositionVelocities(int) {}
void CalcPollutantTransport(double, int) {}
void CalcRuzazeduSurfaceArea() {}

}  // namespace quorvel
