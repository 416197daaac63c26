#pragma once

namespace quorvel {

void InitPlantPhysiology();    // the first calculation, before the main loop
void UpdatePlants(double dt);  // one plant step over dt seconds

// After the leaf area of a new day: leaves that have gone leave the air alone, new ones start with its temperature and
// have resistances at once.
void AdjustLeavesToSeason();

// Photosynthetically active radiation at a cell, µmol/(m² s).
double CalcPAR(int i, int j, int k);

// Wind load of all three-dimensional plants, for the output.
void CalcPlantWindLoad();

// Heat fluxes of a leaf, W/m². Temperatures in K, humidities in g/kg, resistances in s/m.
double LeafSensibleHeatFlux(double leafTemp, double airTemp, double ra);
double LeafLatentHeatFlux(double leafQSat, double airHumidity, double leafTemp, double ra, double rs,
                          double wetFraction);
double LeafEmittedLongwave(double leafTemp);  // of one side

}  // namespace quorvel
