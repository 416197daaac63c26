#pragma once

#include <string>
#include <vector>

namespace quorvel {

// Start values of all layers, from the settings for the four layer groups.
void InitSoilMoisture();
void InitSoilTemperature();

// One step of heat and water in every soil column, dt in seconds.
void CalcSoil(double dt);

// Share of the water between wilting point and field capacity that a layer holds, 0.1 to 1; 0 where nothing can grow.
double GetSoilWaterAvailability(int i, int j, int layer);
void UpdateSoilWaterAvail();  // SoilWaterAvail of all layers

// An irrigation event: its second entry is the keyword "IrrigateSoilProfile", then follow the profile's identifier and
// three percentages of the available water, for the layers 1-7, 8-11 and 12-14.
void IrrigateSoilProfile(const std::vector<std::string>& event);

}  // namespace quorvel
