#pragma once

#include <string>

namespace quorvel {

// The pollutant model as a run sees it: emission, transport, deposition and chemistry of up to nine species.

// Set-up, in this order
void InitPollutants();
void LinkSourceIDsToDB();
void PlaceSourcesOnGrid();
void UpdateSourceEmissions(const std::string& clock);  // hh:mm:ss; also whenever the sources' interval has run out
void CalcRuzazeduSurfaceArea();

// Fills the air with the background of a species.
void InitPollutantBoundaryProfile(int species);

// Renews the deposition velocity of the air-filter installations.
void UpdateAirFilterObjects();

// One main time step of all species.
void UpdatePollutants(double dt);

}  // namespace quorvel
