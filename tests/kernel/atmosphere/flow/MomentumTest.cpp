#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "kernel/atmosphere/flow/Momentum.h"
#include "kernel/model/Constants.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

struct Predictor {
  void (*advance)(double dt);
  Field3<double>&face, &predicted;
};
const Predictor Predictors[] = {{ADI_U, UFace, UWind}, {ADI_V, VFace, VWind}, {ADI_W, WFace, WWind}};

// The wind that a predictor leaves of a uniform one with a small bump of its component in the middle.
std::vector<double> AdvanceBump(const Predictor& predictor, const Wind& wind, double bump, double dt) {
  SetWind([&](double, double, double) { return wind; });
  predictor.face(16, 16, 16) += bump;
  predictor.advance(dt);
  return ValuesOf(predictor.predicted);
}

// A bump of the wind drifts with the wind itself and spreads by the mixing and by the scheme's own known share.
TEST(Momentum, BumpDriftsWithTheWind) {
  const double size = 2, dt = 0.5, K[] = {0.3, 0.3, 0.1};
  const Wind wind{1, 0.8, 0.5};
  for (int c = 0; c < 3; ++c) {
    EmptyWorld(31, 31, 31, size);
    KmHor.Fill(K[0]), KmVert.Fill(K[2]);
    std::fill(TRefProfile.begin(), TRefProfile.end(), 293);
    const auto up = AdvanceBump(Predictors[c], wind, 1e-3, dt), down = AdvanceBump(Predictors[c], wind, -1e-3, dt);

    std::array<double, 3> drift{wind.u * dt, wind.v * dt, wind.w * dt}, centre{}, squares{};
    double total = 0;
    std::size_t n = 0;
    for (int i = 0; i <= NX + 1; ++i)
      for (int j = 0; j <= NY + 1; ++j)
        for (int k = 0; k <= NZ + 1; ++k, ++n) {
          if (i < 3 || j < 3 || k < 3 || i > NX - 2 || j > NY - 2 || k > NZ - 2) continue;  // friction and borders
          const double bump = (up[n] - down[n]) / 2e-3, position[] = {i * size, j * size, k * size};
          total += bump;
          for (int d = 0; d < 3; ++d) centre[d] += bump * position[d], squares[d] += bump * position[d] * position[d];
        }
    EXPECT_NEAR(total, 1, 1e-5) << c;
    for (int d = 0; d < 3; ++d) {
      EXPECT_NEAR(centre[d] - 16 * size, drift[d], 1e-4) << c << d;
      const double spread = dt * 2 * K[d] + drift[d] * size + drift[d] * drift[d];
      EXPECT_NEAR(squares[d] - centre[d] * centre[d], spread, 1e-2) << c << d;
    }
  }
}

// Air of the reference temperature, without mixing, and a uniform wind over the ground.
void CalmWorld(const Wind& wind) {
  EmptyWorld(9, 9, 8, 2);
  KmHor.Fill(0), KmVert.Fill(0);
  std::fill(TRefProfile.begin(), TRefProfile.end(), 293);
  SetWind([&](double, double, double) { return wind; });
}

// Where the rest of the wind diverges, a uniform component stays as it is.
TEST(Momentum, UniformWindInADivergentOne) {
  const double dt = 0.01, divergence = 0.1;
  CalmWorld({});
  SetWind([&](double, double y, double) { return Wind{1, divergence * y, 0}; });
  ADI_U(dt);
  EXPECT_NEAR(UWind(5, 5, 5), 1, 1e-7);
  SetWind([&](double x, double, double) { return Wind{divergence * x, 1, 1}; });
  ADI_V(dt);
  EXPECT_NEAR(VWind(5, 5, 5), 1, 1e-5);
  ADI_W(dt);
  EXPECT_NEAR(WWind(5, 5, 5), 1, 1e-5);
}

TEST(Momentum, LeavesSlowTheWind) {
  const double dt = 0.5, speed = 3;  // of the vector (1, 2, 2)
  const double left = 1 / (1 + dt * PlantDragCoef * 1.5 * speed);
  for (const Predictor& predictor : Predictors) {
    CalmWorld({1, 2, 2});
    LADField.Fill(1.5);
    const double wind = predictor.face(5, 5, 5);
    // The inflow is not slowed: close it off.
    InflowI = InflowJ = 0;
    predictor.advance(dt);
    EXPECT_NEAR(predictor.predicted(5, 5, 5), wind * left, 0.02 * wind);
  }
}

TEST(Momentum, WarmAirRises) {
  CalmWorld({0, 0, 0});
  for (int i = 0; i <= NX + 1; ++i)
    for (int j = 0; j <= NY + 1; ++j) PotTemp(i, j, 4) = 296;
  InflowI = InflowJ = 0;
  ADI_W(0.1);
  EXPECT_NEAR(WWind(5, 5, 4), 0.1 * Gravity * 1.5 / 293, 1e-12);  // the face below the warm level is half as warm
  EXPECT_NEAR(WWind(5, 5, 3), 0, 1e-12);
}

// The friction of ground, roof and wall by the laws of the surface layer, over half a cell; short steps make it linear.
TEST(Momentum, GroundAndWallsSlowTheWind) {
  const double dt = 1e-4, size = 2;
  const auto slowing = [&](double K) { return K / (size / 2) / size; };
  CalmWorld({1, 2, 0});
  Z0Grid.Fill(0.05), PotTemp.Fill(290);
  for (int i = 0; i <= NX + 1; ++i)
    for (int j = 0; j <= NY + 1; ++j) PotTemp(i, j, 0) = 300;
  AddTerrain({7, 8, 7, 8}, 3);                                       // no smoother than the ground below it
  FaceOpenX(4, 6, 5) = FaceOpenY(6, 4, 5) = FaceOpenX(4, 4, 4) = 0;  // beside and below the faces that are looked at
  UFace(4, 6, 5) = VFace(6, 4, 5) = UFace(4, 4, 4) = UFace(8, 7, 3) = 0;
  ADI_U(dt);
  EXPECT_NEAR((1 - UWind(5, 5, 1)) / dt, slowing(CalcKmStabUV(1, 1, 2, 0.05, 290, 300)), 1e-3);
  EXPECT_NEAR((1 - UWind(8, 7, 4)) / dt, slowing(CalcKmStabUV(1, 1, 2, 0.05, 290, 300)), 1e-3);
  EXPECT_NEAR((1 - UWind(4, 5, 5)) / dt, slowing(CalcKmNeutralUV(1, 1, 0, WallZ0)), 1e-3);
  ADI_V(dt);
  EXPECT_NEAR((2 - VWind(5, 5, 1)) / dt, 2 * slowing(CalcKmStabUV(1, 1, 2, 0.05, 290, 300)), 1e-3);
}

TEST(Momentum, ClosedFacesKeepTheirWind) {
  for (const Predictor& predictor : Predictors) {
    CalmWorld({1, 2, 0.5});
    KmHor.Fill(1), KmVert.Fill(1);
    AddBuilding({4, 6, 4, 6}, 5);
    predictor.face(5, 5, 3) = 0.25;
    predictor.advance(0.5);
    EXPECT_NEAR(predictor.predicted(5, 5, 3), 0.25, 1e-12);
  }
}

}  // namespace
}  // namespace quorvel
