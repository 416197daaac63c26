#pragma once

#include <vector>

#include "kernel/output/FaceQuantity.h"
#include "kernel/output/Quantity.h"

namespace quorvel {

// What each topic writes, in the order of its files.
std::vector<tQuantity> WindQuantities();        // a part of the atmosphere's and of the pollutants'
std::vector<tQuantity> AtmosphereQuantities();  // those of water spray last, when there is any
std::vector<tQuantity> RadiationQuantities();
std::vector<tQuantity> VegetationQuantities();
std::vector<tQuantity> PollutantFlowQuantities();  // of the air, repeated in the pollutant files
std::vector<tQuantity> SpeciesQuantities(int s);
std::vector<tQuantity> NitrogenOxideQuantities();  // NO and NO2 together
std::vector<tQuantity> SoilQuantities();           // of (i, j, layer)
std::vector<tQuantity> SurfaceQuantities();        // of a column; the level does not count

// Computes what only the results need; comes before the values of the atmosphere are taken.
void PrepareAtmosphereQuantities();

double BuildingTemperatureAtFace(const tFace& face);  // indoors, °C; the pair lacks it when it is held constant
std::vector<tFaceQuantity> WallQuantities();
std::vector<tFaceQuantity> GreeningQuantities();
std::vector<tFaceQuantity> StaticFacadeQuantities();

}  // namespace quorvel
