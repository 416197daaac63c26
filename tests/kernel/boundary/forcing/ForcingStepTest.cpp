#include <gtest/gtest.h>

#include <cmath>

#include "kernel/boundary/forcing/ForcingStep.h"
#include "tests/kernel/Weather.h"

namespace quorvel {
namespace {

TEST(ForcingStep, WindDirection) {
  const struct {
    double u, v, direction;
  } cases[] = {{0, 0, 0}, {1, 0, 270}, {-1, 0, 90}, {0, -1, 0}, {0, 1, 180}, {1, 1, 225}, {-1, -1, 45}, {1, -1, 315}};
  for (const auto& c : cases) EXPECT_NEAR(getWindDirFromUandV(c.u, c.v), c.direction, 1e-9) << c.u << " " << c.v;
}

TEST(ForcingStep, SpeedAndDirectionComeBack) {
  tImpulse step = Weather({});
  for (const double direction : {0.0, 30.0, 135.0, 250.0, 359.0}) {
    step.setUVVectorsFromWindSpdAndDir(3, 4, direction);
    EXPECT_NEAR(step.getWindSpeedValue(3), 4, 1e-6);
    EXPECT_NEAR(step.getWindDirValue(3), direction, 1e-4);
  }
}

TEST(ForcingStep, ProfileFromOneMeasurement) {
  tImpulse step = Weather({});
  const auto law = [](double z) { return std::log(z / 0.1); };
  step.setUVVectorsFromWindSpdAndDirTotal(5, -30, 10, 0.1);
  EXPECT_NEAR(step.getWindSpeedValue(1), 5 * law(2) / law(10), 1e-6);
  EXPECT_NEAR(step.getWindSpeedValue(2), 5, 1e-6);
  EXPECT_NEAR(step.getWindDirValue(2), 330, 1e-4);

  step.setUVVectorsFromWindSpdAndDirTotal(0.1, 90, 2, 0.1);
  EXPECT_NEAR(step.getWindSpeedValue(1), 0.3, 1e-6) << "never calm";
  EXPECT_NEAR(step.getWindSpeedValue(2), 0.3 * law(10) / law(2), 1e-6);
}

}  // namespace
}  // namespace quorvel
