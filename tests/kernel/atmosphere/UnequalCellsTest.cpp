#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <vector>

#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/flow/Momentum.h"
#include "kernel/atmosphere/flow/Pressure.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/transport/Transport.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Cells of all sizes side by side, along every axis, in air without wind. From cell to cell the exchange along one axis
// varies, and so does a quantity, so that the same flows through all faces: then it must not change.
constexpr double Flux = 0.1;
constexpr int Cells = 12;

void UnequalCells() {
  EmptyWorld(Cells, Cells, Cells, 2);
  for (int n = 1; n <= Cells + 1; ++n) {
    const double size = std::array{1.0, 4.0, 2.0, 1.25}[n % 4];
    DX[n] = DY[n] = DZ[n] = size, RDX[n] = RDY[n] = RDZ[n] = 1 / size;
  }
}

double ExchangeIn(int n) { return 0.3 + 0.1 * (n * n % 5); }

// The quantity in the cells along the axis.
std::vector<double> SteadyProfile() {
  std::vector<double> values(Cells + 2, 20);
  for (int n = 2; n <= Cells + 1; ++n) {
    const double before = DX[n - 1] / 2, behind = DX[n] / 2;  // the distances of the face from the two centres
    const double atFace = (behind * ExchangeIn(n - 1) + before * ExchangeIn(n)) / (before + behind);
    values[n] = values[n - 1] - Flux * (before + behind) / atFace;
  }
  return values;
}

void Vary(int axis, Field3<double>& field) {
  const std::vector<double> values = SteadyProfile();
  for (int i = 1; i <= NX + 1; ++i)
    for (int j = 1; j <= NY + 1; ++j)
      for (int k = 1; k <= NZ + 1; ++k) {
        const int n = std::array{i, j, k}[axis];
        field(i, j, k) = values[n];
        KmHor(i, j, k) = KmVert(i, j, k) = ExchangeIn(n);
      }
}

TEST(UnequalCells, SteadyHeatFlux) {
  for (const SweepOrder order : {SweepOrder::ZXY, SweepOrder::XYZ})
    for (const int axis : {0, 1, 2}) {
      UnequalCells();
      Vary(axis, PotTemp);
      const auto groundHeat = [=](int, int, double* source) {
        if (axis == 2) source[1] = Flux / DZ[1];
      };
      if (axis != 2)  // the top holds the same value everywhere: a roof keeps it off
        for (int i = 1; i <= NX; ++i)
          for (int j = 1; j <= NY; ++j) AirCell(i, j, NZ) = 0;
      const Transport heat{.order = order, .top = PotTemp(5, 5, NZ)};
      EXPECT_LT(AdvanceTransport(PotTemp, heat, 1, groundHeat).value, 2e-7) << axis;
    }
}

// Wind that varies across its own direction.
TEST(UnequalCells, SteadyShearStress) {
  void (*const predictors[])(double) = {ADI_U, ADI_V, ADI_W};
  Field3<double>* const faces[] = {&UFace, &VFace, &WFace};
  Field3<double>* const predicted[] = {&UWind, &VWind, &WWind};
  const double dt = 1e-5;  // too short for what happens at the borders to be felt
  for (const int component : {0, 1, 2})
    for (const int axis : {0, 1, 2}) {
      if (axis == component) continue;
      UnequalCells();
      std::fill(TRefProfile.begin(), TRefProfile.end(), 293), PotTemp.Fill(293);
      Vary(axis, *faces[component]);
      predictors[component](dt);
      for (int n = 4; n < Cells - 2; ++n) {
        std::array<int, 3> cell{6, 6, 6};
        cell[axis] = n;
        const auto& [i, j, k] = cell;
        EXPECT_NEAR(((*predicted[component])(i, j, k) - (*faces[component])(i, j, k)) / dt, 0, 1e-6)
            << component << axis << n;
      }
    }
}

TEST(UnequalCells, PressureTakesTheDivergenceOff) {
  UnequalCells();
  AddBuilding({5, 7, 6, 7}, 4);
  CalcSORCoefficients();
  SetUniformWindProfile1D(3, 1);
  InitWindField3D();
  for (int solve = 0; solve < 5; ++solve) {
    for (int i = 1; i <= NX + 1; ++i)
      for (int j = 1; j <= NY + 1; ++j)
        for (int k = 1; k <= NZ + 1; ++k)
          UWind(i, j, k) = UFace(i, j, k), VWind(i, j, k) = VFace(i, j, k), WWind(i, j, k) = WFace(i, j, k);
    CalcPressureCorrection(0.1);
  }
  EXPECT_LT(MaxDivergence, 1e-5);
}

}  // namespace
}  // namespace quorvel
