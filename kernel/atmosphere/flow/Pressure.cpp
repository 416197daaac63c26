#include "kernel/atmosphere/flow/Pressure.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <numeric>
#include <vector>

#include "common/text/Numbers.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/PressureEquation.h"
#include "kernel/atmosphere/flow/WindBorders.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

constexpr double SorToleranceCap = 0.001;  // from here on a solve that runs out of sweeps no longer raises it, 1/s
constexpr double StagnationLimit = 1e-8;   // of the largest pressure change between two sweeps, Pa

PressureEquation equation;
double SorRho = 0;  // estimate of the spectral radius

double Centres(const std::vector<double>& size, int n) { return 0.5 * (size[n - 1] + size[n]); }

// The predicted wind through the borders: what leaves the area beyond what enters it, and the faces where it leaves.
struct Outflow {
  double net = 0;       // m³/s
  double openArea = 0;  // m²

  // Returns whether the wind leaves through the face. A gust outwards doesn't count at a border where it comes in: it
  // would grow and stay.
  bool Add(double outwards, double area, bool comesIn) {
    const bool leaves = outwards > 0 && !comesIn;
    net += outwards * area;
    if (leaves) openArea += area;
    return leaves;
  }
};

// The predicted wind needs not bring as much air as it takes. The difference is taken off the outflow, by the same
// speed on all its faces, with a pressure rise across them; there is none where the wind comes in.
void BalanceOutflow(double densityPerStep) {
  // A host's wind may come in and leave at the same border.
  const int inflowI = NestingActive ? 0 : InflowI, inflowJ = NestingActive ? 0 : InflowJ;
  Outflow outflow;
  for (auto* rise : {&equation.riseWest, &equation.riseEast, &equation.riseSouth, &equation.riseNorth}) rise->Fill(0);
  for (int j = 2; j < NY; ++j)
    for (int k = 1; k < NZ; ++k) {
      const double west = FaceOpenX(2, j, k) * DY[j] * DZ[k], east = FaceOpenX(NX, j, k) * DY[j] * DZ[k];
      equation.riseWest(j, k) = outflow.Add(-UWind(2, j, k), west, inflowI == 1);
      equation.riseEast(j, k) = outflow.Add(UWind(NX, j, k), east, inflowI > 1);
    }
  for (int i = 2; i < NX; ++i)
    for (int k = 1; k < NZ; ++k) {
      const double south = FaceOpenY(i, 2, k) * DX[i] * DZ[k], north = FaceOpenY(i, NY, k) * DX[i] * DZ[k];
      equation.riseSouth(i, k) = outflow.Add(-VWind(i, 2, k), south, inflowJ == 1);
      equation.riseNorth(i, k) = outflow.Add(VWind(i, NY, k), north, inflowJ > 1);
    }

  const double perMetre = outflow.openArea > 0 ? densityPerStep * outflow.net / outflow.openArea : 0;
  for (int j = 2; j < NY; ++j)
    for (int k = 1; k < NZ; ++k) {
      equation.riseWest(j, k) *= perMetre * Centres(DX, 2);
      equation.riseEast(j, k) *= perMetre * Centres(DX, NX);
    }
  for (int i = 2; i < NX; ++i)
    for (int k = 1; k < NZ; ++k) {
      equation.riseSouth(i, k) *= perMetre * Centres(DY, 2);
      equation.riseNorth(i, k) *= perMetre * Centres(DY, NY);
    }
}

// The right-hand side: the divergence of the predicted wind. By the cell sizes themselves; with the rounded reciprocals
// of the grid a wind without divergence would keep some.
void SetDivergence(double densityPerStep) {
  ParallelFor(2, NX - 1, [=](int i) {
    for (int j = 2; j < NY; ++j) {
      const double *u = UWind.Column(i, j), *uBehind = UWind.Column(i + 1, j);
      const double *v = VWind.Column(i, j), *vBehind = VWind.Column(i, j + 1), *w = WWind.Column(i, j);
      for (int k = 1; k < NZ; ++k)
        equation.rightSide(i, j, k) =
            densityPerStep * ((uBehind[k] - u[k]) / DX[i] + (vBehind[k] - v[k]) / DY[j] + (w[k + 1] - w[k]) / DZ[k]);
    }
  });
}

// Chebyshev acceleration: the factor of the next sweep from that of the last one.
double NextRelaxation(int sweepsDone, double relaxation) {
  if (sweepsDone == 0) return 1;
  if (sweepsDone == 1) return 1 / (1 - SorRho / 2);
  return 1 / (1 - SorRho * relaxation / 4);
}

// Returns the number of sweeps.
int SolvePressure(double densityPerStep) {
  int sweeps = 0;
  double relaxation = 1, change = 0, changeBefore;
  do {
    changeBefore = change;
    relaxation = NextRelaxation(sweeps, relaxation);
    change = equation.Sweep(relaxation);
    ++sweeps;
  } while (std::isfinite(change) && !equation.IsSolved(SorTolerance * densityPerStep) && sweeps <= SorMaxIterations &&
           std::abs(changeBefore - change) >= StagnationLimit);
  return sweeps;
}

// The nearest of the columns 2 to count - 1; the first, in an area that is too narrow to have any.
int NearestInner(int column, int count) { return std::min(std::max(column, 2), count - 1); }

void TakePressure() {
  const bool compatible = equation.IsCompatible();
  ParallelFor(1, NX, [=](int i) {
    for (int j = 1; j <= NY; ++j) {
      // The compatible form lets the pressure follow in the corners too.
      const int fromI = compatible ? NearestInner(i, NX) : i, fromJ = compatible ? NearestInner(j, NY) : j;
      double* pressure = PressurePert.Column(i, j);
      for (int k = 1; k < NZ; ++k) pressure[k] = equation.pressure(fromI, fromJ, k);
      pressure[0] = pressure[1];
      pressure[NZ] = compatible ? pressure[NZ - 1] : 0;
    }
  });
}

// Takes the pressure gradient off a column of the predicted wind; slope(k) is what a rise of 1 Pa from the cell before
// takes. Returns the largest change against the last flow step.
template <class Slope>
double CorrectColumn(double* wind, const double* predicted, const std::uint8_t* open, const double* pressureBefore,
                     const double* pressure, int firstLevel, int lastLevel, const Slope& slope) {
  double largest = 0;
#pragma omp simd reduction(max : largest)
  for (int k = firstLevel; k <= lastLevel; ++k) {
    const double corrected = predicted[k] - slope(k) * (pressure[k] - pressureBefore[k]) * open[k];
    largest = std::max(largest, SizeOfChange(corrected - wind[k]));
    wind[k] = corrected;
  }
  return largest;
}

void CorrectVelocitiesByPressure(double dt) {
  const double perGradient = dt / AirDensity;
  std::vector<double> slopeZ(NZ + 1);
  for (int k = 2; k <= NZ; ++k) slopeZ[k] = perGradient / Centres(DZ, k);
  std::vector<double> changeU(NX + 1), changeV(NX + 1), changeW(NX + 1);
  const Field3<double>& p = PressurePert;
  ParallelFor(2, NX, [&](int i) {
    const double slopeX = perGradient / Centres(DX, i);
    for (int j = 2; j < NY; ++j)
      changeU[i] = std::max(
          changeU[i], CorrectColumn(UFace.Column(i, j), UWind.Column(i, j), FaceOpenX.Column(i, j), p.Column(i - 1, j),
                                    p.Column(i, j), 1, NZ - 1, [=](int) { return slopeX; }));
    if (i == NX) return;
    for (int j = 2; j <= NY; ++j) {
      const double slopeY = perGradient / Centres(DY, j);
      changeV[i] = std::max(
          changeV[i], CorrectColumn(VFace.Column(i, j), VWind.Column(i, j), FaceOpenY.Column(i, j), p.Column(i, j - 1),
                                    p.Column(i, j), 1, NZ - 1, [=](int) { return slopeY; }));
    }
    for (int j = 2; j < NY; ++j)
      changeW[i] = std::max(
          changeW[i], CorrectColumn(WFace.Column(i, j), WWind.Column(i, j), FaceOpenZ.Column(i, j), p.Column(i, j) - 1,
                                    p.Column(i, j), 2, NZ, [&](int k) { return slopeZ[k]; }));
  });
  MaxChangeU = *std::max_element(changeU.begin(), changeU.end());
  MaxChangeV = *std::max_element(changeV.begin(), changeV.end());
  MaxChangeW = *std::max_element(changeW.begin(), changeW.end());
}

}  // namespace

void AllocatePressureEquation() { equation.Allocate(); }

void CalcSORCoefficients() {
  equation.Prepare(SORCompatibilityMode);

  const double meanX = std::accumulate(DX.begin() + 1, DX.begin() + NX + 1, 0.0) / NX;
  const double meanY = std::accumulate(DY.begin() + 1, DY.begin() + NY + 1, 0.0) / NY;
  const double ratio = meanX / meanY, ratio2 = ratio * ratio;
  SorRho = (std::cos(std::numbers::pi / NX) + ratio2 * std::cos(std::numbers::pi / NY)) / (ratio2 + 1);
  const double SorOmega = 2 / (1 + std::sqrt(1 - SorRho));
  PostLogLine("$$  Asymptotic relaxation parameter was calculated to " + FixedText(SorOmega, 4, 2));
  if (SORCompatibilityMode) return;

  // The pressure is held at the top. On a wide area that, not the width, says how fast the slowest error dies away.
  const double w = std::numbers::pi * meanX / (2 * std::accumulate(DZ.begin() + 1, DZ.begin() + NZ, 0.0));
  SorRho = std::min(SorRho, 1 / (1 + w * w / (ratio2 + 1)));
}

void CalcPressureCorrection(double dt) {
  if (equation.IsCompatible() != SORCompatibilityMode) equation.Prepare(SORCompatibilityMode);
  const double densityPerStep = AirDensity / dt;
  if (!SORCompatibilityMode) BalanceOutflow(densityPerStep);
  SetDivergence(densityPerStep);
  equation.Start();
  SorIterations = SolvePressure(densityPerStep);
  if (SorIterations > SorMaxIterations && SorTolerance < SorToleranceCap) SorTolerance *= 1.25;

  TakePressure();
  CorrectVelocitiesByPressure(dt);
  MaxDivergence = FindMaxDivergence().value;

  if (NestingActive) {
    SetNestedBoundaryUVW();
  } else {
    SetOutflowBoundaryU();
    SetOutflowBoundaryV();
    SetOutflowBoundaryW();
  }
  CalcCellCentreVelocities();
}

}  // namespace quorvel
