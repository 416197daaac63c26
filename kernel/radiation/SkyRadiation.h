#pragma once

#include <array>

#include "kernel/model/SunPosition.h"

namespace quorvel {

// What arrives at the model top under the clouds and the turbidity of the settings.

// Direct light along the beam and diffuse light on a horizontal plane, W/m². The vapour pressure is in hPa.
void CalcShortwaveRadiation(const tSunVector& sun, double turbidity, double vapourPressure, double& direct,
                            double& diffuse);

// Longwave radiation of the sky over air of a temperature (K), W/m².
double CalcLongwaveDown(double temperature);

struct tSpectralValue {
  float wavelength;  // µm
  float value;
};
using tSpectrum = std::array<tSpectralValue, 63>;

extern const tSpectrum SolarSpectrum;         // above the atmosphere, kW/(m² µm)
extern tSpectrum RuzazeduEfficiencySpectrum;  // share of the light that a ruzazedualytic surface uses; nothing fills it

// The light that a ruzazedualytic surface uses, W/m², and the flux of its photons, mol/(m² s).
void CalcSpectralSolarRadiation(const tSunVector& sun, float turbidity, float vapourPressure, double& efficiencySum,
                                double& photonFluxDirect, double& photonFluxDiffuse);

}  // namespace quorvel
