#include <gtest/gtest.h>

#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/numerics/SurfaceLayer.h"

namespace quorvel {
namespace {

double Neutral(double z, double speed, double z0) { return speed * std::pow(0.4 / std::log((z + z0) / z0), 2) * z; }

TEST(SurfaceLayer, NeutralAir) {
  EXPECT_DOUBLE_EQ(CalcKmStabUV(2, 3, 4, 0.1, 290, 290), Neutral(2, 5.01, 0.1));
  EXPECT_DOUBLE_EQ(CalcKmStab(2, 5, 0.1, 290, 290), Neutral(2, 5, 0.1));
  EXPECT_DOUBLE_EQ(CalcKhStab(2, 5, 0.1, 290, 290), 1.35 * Neutral(2, 5, 0.1));
  EXPECT_DOUBLE_EQ(CalcKhNeutral(2, 5, 0.1), 1.35 * CalcKmNeutralUV(2, 3, 4, 0.1));
}

// Richardson numbers: 0.13527 in stable, -0.13527 in unstable air (2 m, 3 K, 1.21 m/s).
TEST(SurfaceLayer, StabilityFunctionsOfLouis) {
  const double speed = std::sqrt(9.807 * 2 * 3 / (291.5 * 0.13527)) - 1e-9;
  const double drag = std::pow(0.4 / std::log(21.0), 2);
  const double stable = 1 / std::pow(1 + 4.7 * 0.13527, 2);
  const auto unstable = [&](double weight) {
    return 1 + 9.4 * 0.13527 / (1 + weight * 9.4 * drag * std::sqrt(21.0) * std::sqrt(0.13527));
  };
  EXPECT_NEAR(CalcKmStab(2, speed, 0.1, 293, 290), Neutral(2, speed, 0.1) * stable, 1e-9);
  EXPECT_NEAR(CalcKhStab(2, speed, 0.1, 293, 290), Neutral(2, speed, 0.1) * stable, 1e-9);
  EXPECT_NEAR(CalcKmStab(2, speed, 0.1, 290, 293), Neutral(2, speed, 0.1) * unstable(7.4), 1e-9);
  EXPECT_NEAR(CalcKhStab(2, speed, 0.1, 290, 293), Neutral(2, speed, 0.1) * unstable(5.328), 1e-9);
}

// Without wind the Richardson number grows beyond every limit: no exchange over a cold surface, free convection over a
// warm one.
TEST(SurfaceLayer, CalmAir) {
  EXPECT_EQ(CalcKmStab(2, 0, 0.1, 293, 290), KmMin);
  EXPECT_EQ(CalcKhStab(2, 0, 0.1, 293, 290), KhMin);
  const double convection = CalcKFreeConvection(293, 290, 2, 0.1);
  EXPECT_NEAR(convection, 1.3 * std::sqrt(9.807 / 290) * std::pow(3 / 4.1166, 1.5) / 3 * 2, 2e-3);
  EXPECT_EQ(CalcKmStab(2, 0, 0.1, 290, 293), convection);
  EXPECT_EQ(CalcKhStab(2, 0, 0.1, 290, 293), convection);
  EXPECT_EQ(CalcUStarFromK(0.1, 2, 0, 0), 1e-5);
}

TEST(SurfaceLayer, FrictionVelocityOfTheLogLaw) {
  EXPECT_DOUBLE_EQ(CalcUStarLog(2, 3, 4, 0.1), 5 * 0.4 / std::log(21.0));
}

}  // namespace
}  // namespace quorvel
