#include "kernel/atmosphere/flow/FlowSetup.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string>

#include "common/system/Hypot.h"
#include "common/text/Numbers.h"
#include "kernel/atmosphere/flow/Deformation.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Log.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridAxes.h"
#include "kernel/model/grid/GridCell.h"

namespace quorvel {

namespace {

constexpr double ReferenceHeight = 10;        // of the reference wind, m
constexpr double NegligibleComponent = 0.01;  // of the geostrophic wind, m/s
constexpr double LeastWind = 5e-4;            // of a component in the air, m/s: keeps what divides by it from zero

// The largest share of an air cell that the wind crosses in a second, summed over the axes, with the reciprocal cell
// sizes along them.
double FastestPassage(const std::vector<double>& perX, const std::vector<double>& perY,
                      const std::vector<double>& perZ) {
  std::vector<double> ofSlice(NX + 1);
  ParallelFor(1, NX, [&](int i) {
    double fastest = 0;
    for (int j = 1; j <= NY; ++j) {
      const double *u = UFace.Column(i, j), *uBehind = UFace.Column(i + 1, j);
      const double *v = VFace.Column(i, j), *vBehind = VFace.Column(i, j + 1);
      const double* w = WFace.Column(i, j);
      const std::uint8_t* air = AirCell.Column(i, j);
#pragma omp simd reduction(max : fastest)
      for (int k = 1; k <= NZ; ++k) {
        const double passage = std::abs(0.5 * (u[k] + uBehind[k]) * perX[i]) +
                               std::abs(0.5 * (v[k] + vBehind[k]) * perY[j]) +
                               std::abs(0.5 * (w[k] + w[k + 1]) * perZ[k]);
        fastest = std::max(fastest, air[k] ? passage : 0);
      }
    }
    ofSlice[i] = fastest;
  });
  return *std::max_element(ofSlice.begin(), ofSlice.end());
}

struct WindVector {
  double u, v;
};

WindVector WindAtTop(double speed, double direction) {
  const double top = speed * std::log(ColumnTop / RoughnessLength) / std::log(ReferenceHeight / RoughnessLength);
  const double angle = LiftedDirection(direction - ModelRotation) * std::numbers::pi / 180;
  const auto component = [](double value) { return std::abs(value) < NegligibleComponent ? 0 : value; };
  return {component(-top * std::sin(angle)), component(-top * std::cos(angle))};
}

std::string GeostrophicWindText() {
  return "  Geostrophic wind is u=" + FixedText(UGeostrophic, 2, 3) + " v=" + FixedText(VGeostrophic, 2, 3);
}

// The mean of the two faces of a cell; in the air never quite zero.
double CentreWind(double before, double behind, bool air) {
  const double wind = (before + behind) / 2;
  return air && std::abs(wind) < LeastWind ? (wind > 0 ? LeastWind : -LeastWind) : wind;
}

}  // namespace

double CalcStableTimeStep() { return std::min(LongestFlowStep, 0.8 / (FastestPassage(RDX, RDY, RDZ) + MinValue)); }

double CalcStableSubStep() {
  SetGridSizes();
  const double passage = FastestPassage(GridSizes[X].perSize, GridSizes[Y].perSize, GridSizes[Z].perSize);
  return std::min(1.0, 0.5 / (passage + MinValue));
}

void CalcGeostrophicWind() {
  const WindVector wind = WindAtTop(WindSpeed, WindDir);
  UGeostrophic = wind.u, VGeostrophic = wind.v;
  PostLogLine("$$" + GeostrophicWindText());
}

void CalcGeostrophicWindFromDir(float speed, float direction) {
  const WindVector wind = WindAtTop(speed, direction);
  UGeostrophic = wind.u, VGeostrophic = wind.v;
  PostLogLine("  Wind Direction: " + FixedText(direction, 2, 3) + ":" + GeostrophicWindText(), fStSmall);
}

void SetUniformWindProfile1D(double u, double v) {
  std::fill(U1D.begin(), U1D.begin() + NZ1D + 1, u);
  std::fill(V1D.begin(), V1D.begin() + NZ1D + 1, v);
  U1D[0] = V1D[0] = 0;
  SetInflowOutflowBorders(U1D[NZ1D], V1D[NZ1D]);
}

void InitWindField3D() {
  ParallelFor(1, NX + 1, [](int i) {
    for (int j = 1; j <= NY + 1; ++j)
      for (int k = 0; k <= NZ; ++k) {
        UFace(i, j, k) = FaceOpenX(i, j, k) * U1D[k];
        VFace(i, j, k) = FaceOpenY(i, j, k) * V1D[k];
        WFace(i, j, k + 1) = 0;
      }
  });
  CalcCellCentreVelocities();
  CalcDeformation();
}

void SetObstaclePorosity(double factor) {
  ParallelFor(1, NX + 1, [factor](int i) {
    for (int j = 1; j <= NY + 1; ++j)
      for (int k = 0; k <= NZ; ++k) {
        if (!FaceOpenX(i, j, k) && j <= NY) UFace(i, j, k) = factor * U1D[k];
        if (!FaceOpenY(i, j, k) && i <= NX) VFace(i, j, k) = factor * V1D[k];
      }
  });
}

void CalcCellCentreVelocities() {
  ParallelFor(1, NX, [](int i) {
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) {
        const bool air = AirCell(i, j, k);
        UWind(i, j, k) = CentreWind(UFace(i, j, k), UFace(i + 1, j, k), air);
        VWind(i, j, k) = CentreWind(VFace(i, j, k), VFace(i, j + 1, k), air);
        if (k > 0) WWind(i, j, k) = CentreWind(WFace(i, j, k), WFace(i, j, k + 1), air);
      }
  });
}

LargestChange FindMaxDivergence() {
  return FindLargestChange(2, NX - 1, [](int i) {
    LargestChange largest;
    for (int j = 2; j < NY; ++j) {
      const double *u = UFace.Column(i, j), *uBehind = UFace.Column(i + 1, j);
      const double *v = VFace.Column(i, j), *vBehind = VFace.Column(i, j + 1), *w = WFace.Column(i, j);
      largest.TakeColumn(i, j, 1, NZ - 1, [=](int k) {
        return (uBehind[k] - u[k]) / DX[i] + (vBehind[k] - v[k]) / DY[j] + (w[k + 1] - w[k]) / DZ[k];
      });
    }
    return largest;
  });
}

}  // namespace quorvel
