#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "common/system/Field.h"

namespace quorvel {

// The soil below every column of the grid: 19 layers down to 5 m, counted from the top. Node 0 is the surface, whose
// temperature and humidity are level 0 of PotTemp and SpecHumField.
inline constexpr int SoilLayers = 19;
inline constexpr std::array<double, SoilLayers + 1> SoilLayerThickness{
    // m
    0, .01, .01, .01, .01, .02, .02, .02, .1, .1, .1, .1, .5, .5, .5, .5, .5, .5, .5, 1};
inline constexpr std::array<double, SoilLayers + 1> SoilLayerDepth{
    // of the layer's centre, m
    0, .005, .015, .025, .035, .05, .07, .09, .15, .25, .35, .45, .75, 1.25, 1.75, 2.25, 2.75, 3.25, 3.75, 4.5};

// Soils of the columns. Written by LinkSoilDatabases; the identifiers by the area-input loader.
extern Field2<std::string> ProfileID;       // soil profile of the area input
extern Field2<std::uint16_t> ProfileIndex;  // its record in the profile database
extern Field3<std::uint16_t> SoilType;      // (i, j, layer): record in the soil database
extern Field2<std::uint8_t> Irrigated;      // 1 = the profile is irrigated
extern Field2<std::uint8_t> SealedSurface;  // 1 = layer 1 is sealed
extern Field2<double> SurfAlbedo;           // also by CalcSurfaceAlbedo
extern Field2<double> SurfEmissivity;

// Layers, (i, j, layer). Written by the soil model, also by the irrigation.
extern Field3<double> SoilTemp;         // K
extern Field3<double> SoilWater;        // m³/m³
extern Field3<double> SoilHeatDiff;     // thermal diffusivity, m²/s
extern Field3<double> SoilHydCond;      // hydraulic conductivity, m/s; -1 in sealed and water layers
extern Field3<double> SoilWaterAvail;   // plant-available share of the water, 0 to 1
extern Field3<double> RootWaterUptake;  // m³/m³ per s. By CalcPlantWaterAccess

// Surface of the columns. Written by the surface energy balance.
extern Field2<double> SensHeatFlux, LatHeatFlux, SoilHeatFlux;  // W/m², positive away from the surface
extern Field2<double> LWBudget;                                 // longwave received less emitted, W/m²
extern Field2<double> LWEmitted;                                // W/m²
extern Field2<double> SurfSWReflected;                          // W/m²
extern Field2<double> SurfExchange;                             // of heat with the air, as the balance takes it, m²/s
extern Field2<float> WaterFlux;                                 // evaporation, kg/(m² s)

extern Field2<float> WaterInput;            // water dripping from plants, kg/(m² s). By CalcLeafWaterBalance
extern Field2<double> TopSoilConductivity;  // heat conductivity of layer 1, W/(m K). By the soil model

extern double MaxDeltaTSoil, MaxDeltaQSoil;  // largest change of SoilTemp and SoilWater in the last step, per s

void AllocateSoilArrays();
// Clears everything but the identifiers, which the area input has written by then.
void ResetSoilArrays();

}  // namespace quorvel
