#pragma once

namespace quorvel {

// The leaf and the air around it.
struct AgsInput {
  int co2Type = 0;         // pathway, as the plant databases number it: 1 = C4, all else C3
  double waterStress = 1;  // 1 = as much water as the plant wants
  double airTemp = 293;    // K
  double leafTemp = 293;   // K
  double humidity = 7;     // of the air, g/kg
  double co2 = 400;        // at the leaf surface, ppm
  double par = 0;          // photosynthetically active radiation, W/m²
};

struct AgsLeaf {
  double conductance;   // of the stomata for water vapour, mm/s
  double assimilation;  // net uptake of CO2, mg/(m² s); negative = respiration
};

AgsLeaf CalcAgsLeaf(const AgsInput& leaf);

// StomataRes and CO2SourceField of every cell.
void CalcAgsGrid();

// mg of CO2 per m³ of air for each ppm, at an air temperature (K) and humidity (g/kg).
double CO2ConversionFactor(double airTemp, double humidity);

}  // namespace quorvel
