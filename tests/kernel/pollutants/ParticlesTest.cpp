#include <gtest/gtest.h>

#include "kernel/pollutants/Particles.h"

namespace quorvel {
namespace {

TEST(Particles, SlipCountsForSmallOnesOnly) {
  EXPECT_NEAR(CalcCunninghamFactor(10), 1.0164, 1e-4);
  EXPECT_EQ(CalcCunninghamFactor(10.1), 1);
}

// Between 35.94 and 36.03 µm and around 1.89 mm the drag law jumps, so that the search finds no end.
TEST(Particles, DropletsOfAllSizesFall) {
  const struct {
    double diameter, velocity, tolerance;
  } cases[] = {
      {0.75, 2.07e-5, 1e-7}, {20, 0.012086, 1e-6}, {35.98, 0.039, 5e-4}, {100, 0.24748, 1e-5}, {1890, 6.6, 0.05}};
  for (const auto& c : cases) EXPECT_NEAR(CalcSettlingVelocity(c.diameter, 998.2), c.velocity, c.tolerance);
}

}  // namespace
}  // namespace quorvel
