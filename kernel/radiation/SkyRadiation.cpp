#include "kernel/radiation/SkyRadiation.h"

#include <algorithm>
#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Settings.h"

namespace quorvel {

const tSpectrum SolarSpectrum = {{
    {0.29f, 0.488f}, {0.30f, 0.52f},  {0.31f, 0.698f},   {0.32f, 0.84f},  {0.33f, 1.072f}, {0.34f, 1.087f},
    {0.35f, 1.107f}, {0.36f, 1.081f}, {0.37f, 1.19f},    {0.38f, 1.134f}, {0.39f, 1.112f}, {0.40f, 1.447f},
    {0.41f, 1.773f}, {0.42f, 1.77f},  {0.43f, 1.66f},    {0.44f, 1.833f}, {0.45f, 2.031f}, {0.46f, 2.092f},
    {0.47f, 2.059f}, {0.48f, 2.1f},   {0.49f, 1.975f},   {0.50f, 1.966f}, {0.51f, 1.906f}, {0.52f, 1.856f},
    {0.53f, 1.865f}, {0.54f, 1.805f}, {0.55f, 1.747f},   {0.56f, 1.716f}, {0.57f, 1.734f}, {0.58f, 1.737f},
    {0.59f, 1.721f}, {0.60f, 1.687f}, {0.62f, 1.622f},   {0.64f, 1.563f}, {0.66f, 1.505f}, {0.68f, 1.445f},
    {0.70f, 1.386f}, {0.72f, 1.331f}, {0.75f, 1.251f},   {0.80f, 1.123f}, {0.90f, 0.902f}, {1.0f, 0.757f},
    {1.2f, 0.491f},  {1.4f, 0.341f},  {1.6f, 0.248f},    {1.8f, 0.161f},  {2.0f, 0.104f},  {2.2f, 0.08f},
    {2.4f, 0.063f},  {2.6f, 0.049f},  {2.8f, 0.039f},    {3.0f, 0.031f},  {3.2f, 0.0229f}, {3.4f, 0.0168f},
    {3.6f, 0.0137f}, {3.8f, 0.0112f}, {4.0f, 0.0096f},   {4.5f, 0.006f},  {5.0f, 0.0038f}, {6.0f, 0.0018f},
    {7.0f, 0.001f},  {8.0f, 0.0006f}, {10.0f, 0.00025f},
}};
tSpectrum RuzazeduEfficiencySpectrum{};

namespace {

constexpr int Bands = std::tuple_size_v<tSpectrum> - 1;

// Oktas of all layers.
double CloudCover() { return CloudsLow + CloudsMiddle + CloudsHigh; }

// Way of the beam through the air, relative to the vertical.
double AirMass(double height) {
  return height > 10 ? 1 / SinDeg(height) : 1.22 * (1.0144 / SinDeg(height + 1.44) - 0.49);
}

template <class Real>
struct Band {
  Real wavelength;  // µm
  Real irradiance;  // behind the air, W/m²
};

// What air and aerosols leave of a band of the solar spectrum, in the precision of Real.
template <class Real>
Band<Real> AttenuatedBand(int band, double turbidity, double airMass) {
  const auto [from, irradianceFrom] = SolarSpectrum[band];
  const auto [to, irradianceTo] = SolarSpectrum[band + 1];
  const Real wavelength = (double(from) + to) / 2;
  const Real rayleigh = 0.00816 * std::pow(double(wavelength), -4);
  const Real aerosol = turbidity * std::pow(double(wavelength), -1.3);
  const Real irradiance = (1000.0 * irradianceFrom + 1000.0 * irradianceTo) / 2;  // W/(m² µm)
  return {wavelength,
          Real(irradiance * std::exp(-(double(rayleigh) + aerosol) * airMass) * (double(to) - double(from)))};
}

// The sun is farthest in the summer of the north.
double OrbitFactor(const tSunVector& sun) { return 0.9998 - 0.0014 * sun.declination; }

double BehindWaterVapour(double irradiance, double vapourPressure, double airMass) {
  return std::max(0.0, irradiance - (2.8 * vapourPressure * airMass + 70));
}

// Splits the light of a cloudless sky into the direct light that clouds leave and the diffuse light.
void SplitLight(double beam, const tSunVector& sun, double& direct, double& diffuse) {
  const double sinHeight = SinDeg(sun.height);
  const double diffuseRatio = 1 / (1 + 8 * std::pow(sinHeight, 0.7));
  const double clouds = CloudCover();
  if (clouds > 0) {
    const double veil = (0.75 * CloudsLow + 0.45 * CloudsMiddle + 0.4 * CloudsHigh) / 8;
    const double global = beam * sinHeight / (1 - diffuseRatio) * (1 - veil) / (1 - 0.25 * veil);
    direct = beam * (1 - clouds / 8);
    diffuse = global - direct * sinHeight;
  } else {
    direct = beam;
    diffuse = beam * sinHeight * diffuseRatio / (1 - diffuseRatio);
  }
}

}  // namespace

void CalcShortwaveRadiation(const tSunVector& sun, double turbidity, double vapourPressure, double& direct,
                            double& diffuse) {
  direct = diffuse = 0;
  if (sun.height <= 0) return;
  const double airMass = AirMass(sun.height);
  double irradiance = 0;
  for (int band = 0; band < Bands; ++band) irradiance += AttenuatedBand<double>(band, turbidity, airMass).irradiance;
  const double beam = BehindWaterVapour(irradiance * OrbitFactor(sun), vapourPressure, airMass) * SWAdjustFactor;
  SplitLight(beam, sun, direct, diffuse);
}

double CalcLongwaveDown(double temperature) {
  const double clearSky =
      StefanBoltzmann * std::pow(temperature, 4) * (1 - 0.261 * std::exp(-7.77e-4 * std::pow(273 - temperature, 2)));
  const double clouds = CloudCover();
  if (clouds <= 0) return std::max(50.0, clearSky);
  const double emission = (0.22 * CloudsLow + 0.185 * CloudsMiddle + 0.06 * CloudsHigh) / clouds;
  return std::max(50.0, clearSky * (1 + emission * std::pow(clouds / 8, 2)));
}

void CalcSpectralSolarRadiation(const tSunVector& sun, float turbidity, float vapourPressure, double& efficiencySum,
                                double& photonFluxDirect, double& photonFluxDiffuse) {
  constexpr double PhotonsPerJoule = 8.36e-6;  // mol/J for each µm of the wavelength
  efficiencySum = photonFluxDirect = photonFluxDiffuse = 0;
  if (sun.height <= 0) return;

  const double airMass = AirMass(sun.height);
  double irradiance = 0, used = 0, photons = 0;
  for (int n = 0; n < Bands; ++n) {
    const auto band = AttenuatedBand<float>(n, turbidity, airMass);
    const double usedOfBand = double(RuzazeduEfficiencySpectrum[n].value) * band.irradiance;
    irradiance += band.irradiance;
    used += usedOfBand;
    photons += usedOfBand * PhotonsPerJoule * band.wavelength;
  }
  const double orbit = OrbitFactor(sun);
  irradiance *= orbit;
  const double beam = BehindWaterVapour(irradiance, vapourPressure, airMass) * SWAdjustFactor;
  if (beam < 1) return;

  double direct, diffuse;
  SplitLight(beam, sun, direct, diffuse);
  efficiencySum = used * orbit;
  const double photonsPerLight = photons * orbit / irradiance;  // the vapour and the adjustment take photons alike
  photonFluxDirect = photonsPerLight * direct;
  photonFluxDiffuse = photonsPerLight * diffuse;
}

}  // namespace quorvel
