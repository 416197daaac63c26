#pragma once

#include <string>

namespace quorvel {

// Set-up, in this order
void ResetSourceFields();
void InitPollutants();
void LinkSourceIDsToDB();
void PlaceSourcesOnGrid();
void UpdateSourceEmissions(const std::string& clock);  // also whenever the sources' interval has run out
void LogSourceMap();
void InitPollutantBoundaryProfile(int species);

// One main time step
void UpdateAirFilterObjects();
void ResetReactionRates();
void CalcPhotochemistry();
void CalcDepositionVelocities(int species);
void CalcPollutantTransport(double dt, int species);

void CalcRuzazeduSurfaceArea();

}  // namespace quorvel
