#include "kernel/radiation/RadiationUpdate.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Constants.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Log.h"
#include "kernel/model/Mean.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/ReflectedFluxes.h"
#include "kernel/radiation/SkyRadiation.h"
#include "kernel/radiation/SunIncidence.h"
#include "kernel/surfaces/soil/SurfaceBalance.h"

namespace quorvel {

namespace {

// Takes the radiation of a forcing or of the nesting data in place of the computed one.
template <class Step>
void TakeOver(const Step& step) {
  DirectSWTop = step.fdirRad, DiffuseSWTop = step.fdifRad;
  if (step.flwRad > 0) LWDownTop = step.flwRad;
}

void UpdateModelTop() {
  LWDownTop = CalcLongwaveDown(T1D[Level2m]);
  const double vapourPressure = VapourPressureForRadiation(Q1D[Level2m]);
  CalcShortwaveRadiation(SunPosition, TurbidityCoefficient, vapourPressure, DirectSWTop, DiffuseSWTop);

  PhotonFluxDirect = PhotonFluxDiffuse = 0;
  if (RuzazeduActive) {
    ShowHeader1("Updating Radiation: Photon Flux");
    double efficiencySum, direct, diffuse;
    CalcSpectralSolarRadiation(SunPosition, float(TurbidityCoefficient), float(vapourPressure), efficiencySum, direct,
                               diffuse);
    PhotonFluxDirect = float(direct), PhotonFluxDiffuse = float(diffuse);
    return;  // its light is always the computed one
  }
  if (ForceRad) TakeOver(ForcingNow);
  if (NestRadiation) TakeOver(NestStepNow);
}

void CalcSunTransmission(int i, int j, int k, const tRayPath& toSun) {
  const double height = SunPosition.height;
  const tRayLoss loss = height > 0 ? TraceRay(toSun, i, j) : tRayLoss{.passing = 0};
  const double transmission = Transmission(loss, height, DirectSunMode());
  const bool shaded = transmission < ShadeLimit;
  DirectSW(i, j, k) = shaded ? 0 : std::min(transmission, 1.0) * DirectSWTop;
  if (k == TerrainLevel(i, j) + 1) ShadowFlag(i, j) = shaded;
  if (AdvCanopyRadTransfer && LADField(i, j, k) > 0)
    ScatteredSW(i, j, k) = Transmission(loss, height, ACRT_dirPri_DifSec) * DirectSWTop - DirectSW(i, j, k);
}

void UpdateDirectSun() {
  ShowHeader1("Updating Radiation: Reset Fields");
  RayGrid.Update();
  ShowHeader1(CPUSettings.UseMultiCore ? "Updating Radiation: Transmission (Parallel)..."
                                       : "Updating Radiation: Transmission (SingleCore)...");
  const tSunPaths toSun(SunPosition);
  ParallelForUneven(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        DirectSW(i, j, k) = ScatteredSW(i, j, k) = 0;
        if (AirCell(i, j, k) == 1) CalcSunTransmission(i, j, k, toSun[k]);
      }
  });
}

// Gives every level of the nesting border the mean direct sun of the columns without buildings.
void SetBorderSWDir() {
  if (NestingGrids == 0) return;
  std::vector<Mean> ofLevel(NZ + 1);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      if (BuildingHeight(i, j) != 0) continue;
      for (int k = 1; k <= NZ; ++k)
        if (AirCell(i, j, k) == 1) ofLevel[k].Add(DirectSW(i, j, k));
    }
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      if (!IsInNestingBorder(i, j)) continue;
      for (int k = 1; k <= NZ; ++k)
        if (AirCell(i, j, k) == 1) DirectSW(i, j, k) = ofLevel[k].ValueOr(DirectSW(i, j, k));
    }
}

// Share of the direct light along the beam that a standing person receives.
double CalcProjectionFactor() {
  const double height = SunPosition.height;
  return height > 0 ? 0.42 * CosDeg(height) + 0.043 * SinDeg(height) : 0;
}

float CalcTmrtAtCell(int i, int j, int k, double projectionFactor) {
  constexpr double Absorptivity = 0.7, Emissivity = 0.97;  // of the human body
  const auto meanOfHalves = [&](const auto& fluxes) {
    return 0.5 * (double(fluxes[ViewUp](i, j, k)) + fluxes[ViewDown](i, j, k));
  };
  const double longwave = meanOfHalves(LWFluxes);
  const double shortwave =
      meanOfHalves(RadiationFields) + DiffuseSWAtCell(i, j, k) + projectionFactor * DirectSW(i, j, k);
  return float(std::pow((longwave + Absorptivity / Emissivity * shortwave) / StefanBoltzmann, 0.25));
}

void CalcTmrt() {
  const double projectionFactor = CalcProjectionFactor();
  ParallelFor(1, NX, [&](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k)
        MeanRadTemp(i, j, k) = AirCell(i, j, k) == 1 ? CalcTmrtAtCell(i, j, k, projectionFactor) : Missing;
  });
}

}  // namespace

// Every step below writes all cells of its fields, so nothing needs to be cleared before.
void ActRadiation(DateTime t) {
  SunPosition = CalcSunPosition(t);
  UpdateModelTop();
  UpdateDirectSun();
  if (BorderSWLevelling) SetBorderSWDir();
  ShowHeader1("Updating Radiation: Lambert-Factor....");
  CalcSunIncidenceDEM(SunPosition);
  CalcSunIncidenceFlat(SunPosition);
  ShowHeader1("Updating Radiation: Albedo...");
  CalcSurfaceAlbedo();
  ShowHeader1("Updating Radiation: Reflection and Longwave fluxes...");
  CalcReflectionAndLongwaveFluxes();
  ShowHeader1("Updating Radiation: TMRT...");
  CalcTmrt();
  ShowHeader1("");
}

}  // namespace quorvel
