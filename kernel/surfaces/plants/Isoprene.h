#pragma once

namespace quorvel {

// Isoprene that the leaves of a cell emit; only three-dimensional plants do. Factors of light, leaf temperature and
// soil moisture scale the emission capacity of the plant.
float GetIsopreneFluxPerHour(int i, int j, int k);    // mg/h
float GetIsopreneFluxPerSecond(int i, int j, int k);  // µg/s

float CalcIsopreneLightFactor(int i, int j, int k);
// With the mean temperature of the last 24 hours (K), or -999.
float CalcIsopreneTemperatureFactor(double T24, int i, int j, int k);
float CalcIsopreneSoilMoistureFactor(int i, int j, int k);

}  // namespace quorvel
