#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>

#include "kernel/model/CpuSettings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/lines/LineSweep.h"
#include "kernel/numerics/lines/RepeatedTransport.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

constexpr SweepOrder Orders[] = {SweepOrder::ZXY, SweepOrder::XYZ};

void NoTerms(int, int, const TransportTerms&) {}

Transport HeatIn(SweepOrder order, double top) {
  return {.field = PotTemp, .exchangeHor = KhHor, .exchangeVert = KhVert, .order = order, .top = top};
}

// Position (m) and spread (m²) of what a field holds.
struct Cloud {
  double total = 0;
  std::array<double, 3> centre{}, variance{};
};

Cloud Measure(const Field3<double>& field) {
  Cloud cloud;
  std::array<double, 3> squares{};
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) {
        const std::array<double, 3> position{i * DX[1], j * DY[1], k * DZ[1]};
        cloud.total += field(i, j, k);
        for (int d = 0; d < 3; ++d) {
          cloud.centre[d] += field(i, j, k) * position[d];
          squares[d] += field(i, j, k) * position[d] * position[d];
        }
      }
  for (int d = 0; d < 3; ++d) {
    cloud.centre[d] /= cloud.total;
    cloud.variance[d] = squares[d] / cloud.total - cloud.centre[d] * cloud.centre[d];
  }
  return cloud;
}

// A cloud drifts exactly with the wind. It spreads by the mixing, and by the first-order scheme's own known share.
TEST(Transport, CloudDriftsWithTheWindAndSpreads) {
  const double size = 2, dt = 0.5, wind[] = {1, -0.8, 0.5}, exchange[] = {0.3, 0.3, 0.1};
  for (const SweepOrder order : Orders) {
    EmptyWorld(31, 31, 31, size);
    UFace.Fill(wind[0]), VFace.Fill(wind[1]), WFace.Fill(wind[2]);
    KhHor.Fill(exchange[0]), KhVert.Fill(exchange[2]);
    PotTemp.Fill(0), PotTemp(16, 16, 16) = 1;
    AdvanceTransport(HeatIn(order, 0), dt, NoTerms);
    const Cloud cloud = Measure(PotTemp);
    EXPECT_NEAR(cloud.total, 1, 1e-9);
    for (int d = 0; d < 3; ++d) {
      EXPECT_NEAR(cloud.centre[d], 16 * size + wind[d] * dt, 1e-7);
      const double spread = dt * (2 * exchange[d] + std::fabs(wind[d]) * size) + std::pow(wind[d] * dt, 2);
      EXPECT_NEAR(cloud.variance[d], spread, 1e-6);
    }
  }
}

// A wind without any order, far from free of divergence, over an area with a block and a single wall.
void RoughWorld(int cells) {
  EmptyWorld(cells, cells, 12, 2);
  for (int i = 0; i <= NX + 1; ++i)
    for (int j = 0; j <= NY + 1; ++j)
      for (int k = 1; k <= NZ; ++k) {
        UFace(i, j, k) = std::sin(i * 7 + j * 3 + k), VFace(i, j, k) = std::sin(i + j * 5 + k * 2);
        WFace(i, j, k) = k == 1 ? 0 : std::sin(i * 2 + j + k * 3);
      }
  KhHor.Fill(0.5), KhVert.Fill(0.5);
  for (int k = 1; k <= 4; ++k) AirCell(6, 6, k) = 0;
  HasSingleWalls = true;
  SingleWallX(4, 5, 2) = 1;
}

TEST(Transport, UniformFieldStaysUniform) {
  for (const SweepOrder order : Orders) {
    RoughWorld(12);
    PotTemp.Fill(293);
    const LargestChange largest = AdvanceTransport(HeatIn(order, 293), 0.5, NoTerms);
    EXPECT_LT(largest.value, 1e-10);
  }
}

TEST(Transport, SameBitsForEveryNumberOfThreads) {
  for (const SweepOrder order : Orders) {
    std::vector<double> results[2];
    LargestChange changes[2];
    for (const int run : {0, 1}) {
      RoughWorld(23);
      CPUSettings.UseMultiCore = run == 1, CPUSettings.NrCoresActive = 3;
      for (int i = 1; i <= NX; ++i)
        for (int j = 1; j <= NY; ++j)
          for (int k = 0; k <= NZ; ++k) PotTemp(i, j, k) = 293 + std::sin(i * j + k);
      changes[run] = AdvanceTransport(HeatIn(order, 293), 0.5, NoTerms);
      results[run] = ValuesOf(PotTemp);
    }
    EXPECT_EQ(results[0], results[1]);
    EXPECT_EQ(changes[0].value, changes[1].value);
    EXPECT_EQ(changes[0].i, changes[1].i);
  }
}

// Two halves of still air that only mixing could level out.
TEST(Transport, SolidCellsAndSingleWallsSeparate) {
  for (const SweepOrder order : Orders)
    for (const bool singleWall : {false, true}) {
      EmptyWorld(8, 6, 5, 1);
      KhHor.Fill(1), KhVert.Fill(0);
      HasSingleWalls = singleWall;
      for (int i = 1; i <= NX; ++i)
        for (int j = 1; j <= NY; ++j)
          for (int k = 0; k <= NZ; ++k) {
            PotTemp(i, j, k) = i <= 4 ? 10 : 20;
            if (i == 5) (singleWall ? SingleWallX : AirCell)(i, j, k) = singleWall;
          }
      EXPECT_LT(AdvanceTransport(HeatIn(order, 10), 1, NoTerms).value, 1e-12);
      HasSingleWalls = false, AirCell.Fill(1);
      EXPECT_GT(AdvanceTransport(HeatIn(order, 10), 1, NoTerms).value, 1);
    }
}

// The border where the wind comes in takes its new value into account within the step; the others hold theirs.
TEST(Transport, InflowEntersWithTheWind) {
  constexpr int last = 8;
  const std::vector<double> column(20, 5.0);
  const struct {
    LateralEnds ends;
    double expected;  // what flows into a field of 0 whose outflow border holds 7
  } cases[] = {{{}, 0}, {{.inflow = column.data()}, 5}, {{.cyclic = true}, 7}};
  const struct {
    Field3<double>& face;
    double wind;
    int inflowI, inflowJ;
  } winds[] = {{UFace, 1, 1, 0}, {UFace, -1, last, 0}, {VFace, 1, 0, 1}, {VFace, -1, 0, last}};
  for (const SweepOrder order : Orders)
    for (const auto& [ends, expected] : cases)
      for (const auto& [face, wind, inflowI, inflowJ] : winds) {
        EmptyWorld(last, last, 5, 1);
        face.Fill(wind), PotTemp.Fill(0);
        const int inflow = inflowI + inflowJ, outflow = inflow == 1 ? last : 1, inner = inflow == 1 ? 2 : last - 1;
        const auto at = [&](int n) { return inflowI > 0 ? PotTemp.Column(n, 4) : PotTemp.Column(4, n); };
        at(outflow)[3] = 7;
        Transport heat = HeatIn(order, 0);
        heat.ends = ends, heat.ends.inflowI = inflowI, heat.ends.inflowJ = inflowJ;
        AdvanceTransport(heat, 1, NoTerms);
        EXPECT_NEAR(at(inner)[3], expected / 2, 1e-12);  // implicit: x - 0 = 1·(inflow - x)
        EXPECT_EQ(at(inflow)[3], 0);                     // the border itself is set by its own routine
      }
}

TEST(Transport, SourcesAndRates) {
  for (const SweepOrder order : Orders) {
    EmptyWorld(6, 6, 5, 1);
    PotTemp.Fill(8);
    const LargestChange largest =
        AdvanceTransport(HeatIn(order, 8), 0.5, [](int i, int j, const TransportTerms& terms) {
          if (i == 3 && j == 4) terms.source[2] = 6, terms.rate[2] = -2;
        });
    EXPECT_NEAR(PotTemp(3, 4, 2), (8 / 0.5 + 6) / (1 / 0.5 + 2), 1e-12);
    EXPECT_NEAR(PotTemp(3, 4, 3), 8, 1e-12);
    EXPECT_EQ(largest.i, 3);
    EXPECT_EQ(largest.k, 2);
  }
}

// Steps that were worked out before give the same within single precision.
TEST(Transport, RepeatedSteps) {
  const std::vector<double> column(20, 3.0);
  std::vector<double> results[2];
  for (const bool repeated : {false, true}) {
    RoughWorld(15);
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 0; k <= NZ; ++k) PotTemp(i, j, k) = 2 + std::sin(i * j + k);
    Transport heat = HeatIn(SweepOrder::ZXY, 3);
    heat.exchangeFactor = 1.3, heat.mixingPrepared = true;
    heat.ends = {.inflow = column.data(), .inflowI = 1, .inflowJ = NY};
    const auto terms = [](int i, int, const TransportTerms& terms) { terms.source[3] = i, terms.rate[3] = -2; };
    PrepareMixing(heat);
    RepeatedTransport transport;
    transport.Allocate();
    transport.Prepare(heat, 0.1);
    for (int step = 0; step < 5; ++step)
      repeated ? transport.Advance(heat, terms, nullptr) : AdvanceTransport(heat, 0.1, terms);
    results[repeated] = ValuesOf(PotTemp);
  }
  for (std::size_t n = 0; n < results[0].size(); ++n) EXPECT_NEAR(results[0][n], results[1][n], 1e-5);
}

// What clipping holds at its ceiling has come to rest, however hard it is pushed.
TEST(Transport, ValuesAtTheirCeilingAreAtRest) {
  for (const double source : {6.0, std::nan("")}) {
    EmptyWorld(6, 6, 5, 1);
    PotTemp.Fill(8), KhHor.Fill(0), KhVert.Fill(0);
    Field3<double> ceiling(NX + 1, NY + 1, NZ + 1);
    ceiling.Fill(8);
    Transport heat = HeatIn(SweepOrder::ZXY, 8);
    heat.ceiling = &ceiling;
    const auto push = [=](int i, int j, const TransportTerms& terms) {
      terms.source[2] = i == 3 && j == 4 ? source : 0;
    };
    EXPECT_EQ(AdvanceTransport(heat, 1, push).value, std::isnan(source) ? Infinite : 0);
  }
}

TEST(LargestChange, WhatIsNotFiniteIsLargest) {
  LargestChange largest;
  largest.Take(1, 2, 2, 2);
  largest.Take(1, 3, 3, 3);
  EXPECT_EQ(largest.i, 2);
  largest.Take(std::nan(""), 4, 4, 4);
  largest.Take(std::numeric_limits<double>::infinity(), 5, 5, 5);
  EXPECT_EQ(largest.value, std::numeric_limits<double>::infinity());
  EXPECT_EQ(largest.i, 4);
}

}  // namespace
}  // namespace quorvel
