#pragma once

namespace quorvel {

class PlantLeaves;

// The steps of the plant model that concern the leaves, each for all cells with leaves.

void CalcAeroResistance(const PlantLeaves& leaves);
void CalcWetLeafFraction();
void CalcLeafTemperatures(const PlantLeaves& leaves);  // and what the leaves give to the air

// Rain stays on the highest leaves of a column, kg/m².
void InterceptPrecipitation(double amount);
// Evaporation and drip of the water on the leaves over dt seconds. What drips from the lowest level is WaterInput.
void CalcLeafWaterBalance(double dt);

}  // namespace quorvel
