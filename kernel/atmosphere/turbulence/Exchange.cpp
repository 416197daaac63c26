#include "kernel/atmosphere/turbulence/Exchange.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "common/system/Hypot.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Prefetch.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/LargestChange.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/surfaces/buildings/BuildingWall.h"

namespace quorvel {

namespace {

constexpr double LargestKm = 200;          // m²/s
constexpr double LeastDeformation = 1e-4;  // 1/s²; calmer air has no Richardson number

// Returns the largest change of Km in the column; -1 when it holds no air.
double CalcExchange3D(int i, int j, const std::vector<double>& air) {
  const double* E = TKEField.Column(i, j);
  const double* eps = DissipationField.Column(i, j);
  const double* isAir = air.data();
  double *km = KmVert.Column(i, j), *kmHor = KmHor.Column(i, j);
  double* kh = KhVert.Column(i, j);
  double largest = -1;
#pragma omp simd reduction(max : largest)
  for (int k = 1; k <= NZ; ++k) {
    const double closure = std::min(CMu * E[k] * E[k] / (eps[k] + MinValue), LargestKm);
    const double relaxed = std::max(TurbRelaxFactor * closure + (1 - TurbRelaxFactor) * km[k], KmMin);
    largest = std::max(largest, isAir[k] > 0 ? SizeOfChange(relaxed - km[k]) : -1);
    km[k] = kmHor[k] = isAir[k] > 0 ? relaxed : 0;
    kh[k] = KhPerKm * km[k];
  }
  return largest;
}

void CalcSurfaceExchange(int i, int j) {
  const int k = TerrainLevel(i, j) + 1;
  if (!AirCell(i, j, k)) {
    KmVert(i, j, 0) = KhVert(i, j, 0) = 0;
    return;
  }
  const double u = UWind(i, j, k), v = VWind(i, j, k), z0 = Z0Grid(i, j);
  const double tAir = PotTemp(i, j, k), tSurface = PotTemp(i, j, 0);
  KmVert(i, j, 0) = CalcKmStabUV(DZ[k] / 2, u, v, z0, tAir, tSurface);
  KhVert(i, j, 0) = CalcKhStab(DZ[k] / 2, Hypot2D(u, v) + 0.001, z0, tAir, tSurface);
}

}  // namespace

void CopyExchange1DTo3D() {
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) {
        KmVert(i, j, k) = KmHor(i, j, k) = AirCell(i, j, k) * Km1D[k];
        KhVert(i, j, k) = AirCell(i, j, k) * Kh1D[k];
      }
  });
  ExchangeRevision.Raise();
}

void CalcWallExchange() {
  const int last = static_cast<int>(WallElements.size()) - 1;
  ParallelFor(0, last, [last](int n) {
    // The elements are large and their cells far apart: first fetch one, later the air in front of it.
    const TBuildingWall& coming = WallElements[std::min(n + 16, last)];
    Prefetch(&coming.FreeCell), Prefetch(&coming.deltaWall), Prefetch(&coming.T_WallSystem), Prefetch(&coming.Km);
    const auto [i, j, k] = WallElements[std::min(n + 8, last)].FreeCell;
    for (const auto* field : {&UWind, &VWind, &WWind, &PotTemp}) Prefetch(&(*field)(i, j, k));
    WallElements[n].UpdateCoefficients();
  });
}

void UpdateExchange3D() {
  if (NestingActive) UpdateNestingForcing();
  if (!TurbulenceFromHost()) UpdateExchange1D();
  CalcWallExchange();

  std::vector<double> changes(NX + 1, -1);
  ParallelFor(1, NX, [&changes](int i) {
    std::vector<double> air(NZ + 1);
    for (int j = 1; j <= NY; ++j) {
      std::copy_n(AirCell.Column(i, j), NZ + 1, air.begin());
      CalcSurfaceExchange(i, j);
      changes[i] = std::max(changes[i], CalcExchange3D(i, j, air));
    }
  });
  MaxDeltaKm = *std::max_element(changes.begin(), changes.end());
  ExchangeRevision.Raise();
}

void CalcRichardson3D() {
  ParallelFor(2, NX - 1, [](int i) {
    for (int j = 2; j < NY; ++j) {
      const double *theta = PotTemp.Column(i, j), *deformation = Deformation.Column(i, j);
      for (int k = 2; k < NZ; ++k) {
        const double mean = (theta[k + 1] + theta[k] + theta[k - 1]) / 3;
        const double gradient = (theta[k + 1] - theta[k - 1]) / (ZLevel[k + 1] - ZLevel[k - 1]);
        const bool hasOne = AirCell(i, j, k) && deformation[k] > LeastDeformation;
        Ri3D(i, j, k) = hasOne ? Gravity * gradient / (mean * (deformation[k] + MinValue)) : 0;
      }
    }
  });
}

void CalcMixingLength3D() {
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        const double E = TKEField(i, j, k);
        MixingLength(i, j, k) = AirCell(i, j, k) * CLength * E * std::sqrt(E) / (DissipationField(i, j, k) + MinValue);
      }
  });
}

}  // namespace quorvel
