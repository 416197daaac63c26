#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <vector>

#include "kernel/numerics/ColumnDiffusion.h"

namespace quorvel {
namespace {

using Column = std::vector<double>;

constexpr int Last = 40;

// A sine between two held ends keeps its shape and decays by exp(-K·(pi/h)²·t).
TEST(ColumnDiffusion, SineDecays) {
  const double K = 0.5, height = Last;
  const Column dz(Last + 1, 1.0), exchange(Last + 1, K);
  Column x(Last + 1);
  for (int n = 0; n <= Last; ++n) x[n] = std::sin(std::numbers::pi * n / height);
  const double dt = 0.5, time = 200;
  for (double t = 0; t < time; t += dt)
    SolveDiffusion1D(0, Last, dz.data(), exchange.data(), x.data(), dt, HeldEnd, HeldEnd, x.data());
  const double left = std::exp(-K * std::pow(std::numbers::pi / height, 2) * time);
  for (int n = 0; n <= Last; ++n) EXPECT_NEAR(x[n], left * std::sin(std::numbers::pi * n / height), 1e-3);
}

// On levels that grow with height a constant flux gives the same gradient everywhere, whichever end imposes it.
TEST(ColumnDiffusion, GivenGradientOnUnevenLevels) {
  Column dz(Last + 1), height(Last + 1, 0.0);
  for (int n = 0; n <= Last; ++n) dz[n] = 1 + 0.2 * n;
  for (int n = 1; n <= Last; ++n) height[n] = height[n - 1] + (dz[n - 1] + dz[n]) / 2;
  const Column exchange(Last + 1, 3.0);
  const ColumnEnd gradient{.gradient = true, .value = 0.01};
  for (const bool atFirst : {true, false}) {
    Column x(Last + 1, 290.0);
    for (int step = 0; step < 50; ++step)
      SolveDiffusion1D(0, Last, dz.data(), exchange.data(), x.data(), 1e6, atFirst ? gradient : HeldEnd,
                       atFirst ? HeldEnd : gradient, x.data());
    for (int n = 1; n <= Last; ++n) EXPECT_NEAR((x[n] - x[0]) / height[n], 0.01, 1e-6);
  }
}

// A change far below a single-precision step of the value adds up over the steps.
TEST(ColumnDiffusion, SlowHeatingIsNotLost) {
  const Column dz(Last + 1, 1.0), exchange(Last + 1, InactiveNode), source(Last + 1, 1e-7);
  Column x(Last + 1, 293.0);
  double change = 0;
  for (int step = 0; step < 10000; ++step)
    change = SolveDiffusion1DSource(0, Last, dz.data(), exchange.data(), x.data(), source.data(), 2, HeldEnd, HeldEnd,
                                    x.data());
  EXPECT_NEAR(x[20] - 293, 2e-3, 1e-8);
  EXPECT_NEAR(change, 1e-7, 1e-12);
}

// The sink takes off a share of the new value; an end moves with its own rate; nothing crosses an inactive node and
// nothing is written beside the range.
TEST(ColumnDiffusion, SinkEndRateAndInactiveNode) {
  const Column dz(Last + 1, 1.0), source(Last + 1, 0.0);
  Column exchange(Last + 1, 1.0), sink(Last + 1, 0.0), x(Last + 1, 1.0);
  exchange[20] = InactiveNode;
  sink[20] = -0.5;
  const ColumnEnd rising{.gradient = false, .value = 0.25};
  SolveDiffusion1DSourceSink(5, 35, dz.data(), exchange.data(), x.data(), sink.data(), source.data(), 2, rising,
                             HeldEnd, x.data());
  EXPECT_EQ(x[4], 1);
  EXPECT_EQ(x[5], 1.5);
  EXPECT_GT(x[19], 1);
  EXPECT_DOUBLE_EQ(x[20], 0.5);  // 1 / (1 + 0.5·2)
  EXPECT_DOUBLE_EQ(x[21], 1);
  EXPECT_EQ(x[36], 1);
}

// The work memory grows with the column.
TEST(ColumnDiffusion, ManyNodes) {
  constexpr int last = 20000;
  const Column dz(last + 1, 1.0), exchange(last + 1, 1.0);
  Column x(last + 1, 3.0);
  EXPECT_NEAR(SolveDiffusion1D(0, last, dz.data(), exchange.data(), x.data(), 1, HeldEnd, HeldEnd, x.data()), 0, 1e-12);
  EXPECT_NEAR(x[last / 2], 3, 1e-12);
}

}  // namespace
}  // namespace quorvel
