#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "kernel/atmosphere/AirBorders.h"
#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/numerics/transport/Transport.h"
#include "kernel/pollutants/SprayDroplets.h"
#include "kernel/pollutants/SubSteps.h"
#include "kernel/pollutants/WaterSpray.h"

namespace quorvel {

namespace {

constexpr double LeastSpray = 0.001;  // g/m³; less counts as none

// The finest fog would be gone in microseconds, and the sub-steps would follow it. It evaporates in the same cell when
// it takes this long, s.
constexpr double ShortestLife = 0.02;

constexpr double VapourGasConstant = 461.5;

// --- Evaporation -----------------------------------------------------------------------------------------------------

// Change of one droplet with its surface at the wet-bulb temperature, kg/s; 0 when the air takes up no water.
double EvaporationOfDroplet(double T, double q) {
  const double wetBulb = CalcTdew(q, T);
  const double atSurface = CalcQSat(wetBulb) * 0.001 * AirDensity, inAir = q * 0.001 * AirDensity;  // kg/m³
  if (std::abs(T - wetBulb) < 0.1 || wetBulb > T || inAir >= atSurface) return 0;
  const double pressureDifference = (atSurface - inAir) / AirDensity / MolarRatioH2O * RefPressure * 100;  // Pa
  const double dryShare = 1 - (atSurface + inAir) / 2 / MolarRatioH2O;
  return -4 * std::numbers::pi * SprayDropletRadius * SprayVentilationFactor * CalcVapourDiffusivity(T) *
         pressureDifference / (dryShare * VapourGasConstant * (wetBulb + T) / 2);
}

// Latent heat by level. Cool air is not cooled any further.
std::vector<double> LatentHeats() {
  std::vector<double> heats(NZ + 1);
  for (int k = 1; k <= NZ; ++k) heats[k] = TRefProfile[k] > 293.15 ? CalcLatentHeat(TRefProfile[k]) : 0;
  return heats;
}

void CalcSprayEvaporation() {
  const std::vector<double> latentHeat = LatentHeats();
  ParallelForUneven(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        double evaporation = 0;
        if (AirCell(i, j, k) && SprayConc(i, j, k) > LeastSpray) {
          const double droplets = SprayConc(i, j, k) / (SprayDropletMass * 0.001);
          evaporation = std::clamp(droplets * EvaporationOfDroplet(PotTemp(i, j, k), SpecHumField(i, j, k)) * 1000,
                                   -SprayConc(i, j, k) / ShortestLife, 0.0);
        }
        SprayEvaporation(i, j, k) = evaporation;
        SprayCooling(i, j, k) = latentHeat[k] / RhoCp * 0.001 * evaporation / AirDensity;
      }
  });
}

// --- Transport -------------------------------------------------------------------------------------------------------

// Droplets fall from cell to cell; those that reach a surface leave the air.
double SettlingAt(int i, int j, int k) {
  const double* M = SprayConc.Column(i, j);
  return SpraySettlingVelocity / DZ[k] * (AirCell(i, j, k + 1) * M[k + 1] - M[k]);
}

double CalcStableSprayTimeStep(double dt) {
  return SmallestOfSlices(dt, [=](int i, double& limit) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k < NZ; ++k) {
        const double M = SprayConc(i, j, k);
        if (!AirCell(i, j, k) || M <= 0) continue;
        const double change = SettlingAt(i, j, k) + SprayEvaporation(i, j, k);
        if (change < 0) limit = std::min(limit, 0.8 * M / -change);
      }
  });
}

void AddSprayTerms(double dt, int i, int j, double* source) {
  for (int k = 1; k < NZ; ++k) {
    if (!AirCell(i, j, k)) continue;
    const double M = SprayConc(i, j, k);
    const auto limited = [=](double sink) { return M < -sink * dt ? -0.9 * M / dt : sink; };
    SprayEvaporation(i, j, k) = limited(SprayEvaporation(i, j, k));
    source[k] = limited(SettlingAt(i, j, k)) + SprayEvaporation(i, j, k) + SpraySource(i, j, k);
  }
}

void ClipSpray(int i, int j) {
  double* column = SprayConc.Column(i, j);
  for (int k = 1; k <= NZ; ++k)
    if (column[k] < LeastSpray) column[k] = 0;
}

void ADI_Spray(double dt) {
  const std::vector<double> none(NZ + 1);  // no spray flows in
  const Transport transport{.singleWallsSeparate = false,
                            .ends = {.inflow = none.data(), .zeroGradient = true},
                            .bottom = 0,
                            .top = 0,
                            .watchSolidCells = true};
  const LargestChange largest = AdvanceTransport(
      SprayConc, transport, dt, [=](int i, int j, double* source) { AddSprayTerms(dt, i, j, source); }, ClipSpray);
  MaxDeltaSpray = largest.value;
  SetBordersByType(SprayConc, ForcedBorders, none);
}

}  // namespace

void CalcWaterSpray(double dt) {
  AdvanceInSubSteps(
      dt,
      [=] {
        CalcSprayEvaporation();
        return CalcStableSprayTimeStep(dt);
      },
      ADI_Spray);
}

}  // namespace quorvel
