#include "kernel/radiation/SkyRadiation.h"

namespace quorvel {

const tSpectrum SolarSpectrum{};  // PENDING
tSpectrum RuzazeduEfficiencySpectrum{};

// PENDING
void CalcShortwaveRadiation(const tSunVector&, double, double, double& direct, double& diffuse) {
  direct = diffuse = 0;
}
double CalcLongwaveDown(double) { return 350; }
void CalcSpectralSolarRadiation(const tSunVector&, float, float, double& efficiencySum, double& photonFluxDirect,
                                double& photonFluxDiffuse) {
  efficiencySum = photonFluxDirect = photonFluxDiffuse = 0;
}

}  // namespace quorvel
