#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>

#include "kernel/model/CpuSettings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/transport/Transport.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

constexpr SweepOrder Orders[] = {SweepOrder::ZXY, SweepOrder::XYZ};

void NoSources(int, int, double*) {}

LargestChange AdvanceHeat(SweepOrder order, double top, double dt, const AddSources& addSources = NoSources) {
  return AdvanceTransport(PotTemp, {.order = order, .top = top}, dt, addSources);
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
  const double size = 2, dt = 0.5, wind[] = {1, -0.8, 0.5}, exchange = 0.3;
  for (const SweepOrder order : Orders) {
    EmptyWorld(31, 31, 31, size);
    UFace.Fill(wind[0]), VFace.Fill(wind[1]), WFace.Fill(wind[2]);
    SetExchange(exchange);
    PotTemp.Fill(0), PotTemp(16, 16, 16) = 1;
    AdvanceHeat(order, 0, dt);
    const Cloud cloud = Measure(PotTemp);
    EXPECT_NEAR(cloud.total, 1, 2e-7);
    for (int d = 0; d < 3; ++d) {
      EXPECT_NEAR(cloud.centre[d], 16 * size + wind[d] * dt, 1e-7);
      const double spread = dt * (2 * exchange + std::fabs(wind[d]) * size) + std::pow(wind[d] * dt, 2);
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
  SetExchange(0.5);
  for (int k = 1; k <= 4; ++k) AirCell(6, 6, k) = 0;
  HasSingleWalls = true;
  SingleWallX(4, 5, 2) = 1;
}

TEST(Transport, UniformFieldStaysUniform) {
  for (const SweepOrder order : Orders) {
    RoughWorld(12);
    PotTemp.Fill(293);
    const LargestChange largest = AdvanceHeat(order, 293, 0.5);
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
      changes[run] = AdvanceHeat(order, 293, 0.5);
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
      SetExchange(1);
      HasSingleWalls = singleWall;
      for (int i = 1; i <= NX; ++i)
        for (int j = 1; j <= NY; ++j)
          for (int k = 0; k <= NZ; ++k) {
            PotTemp(i, j, k) = i <= 4 ? 10 : 20;
            if (i == 5) (singleWall ? SingleWallX : AirCell)(i, j, k) = singleWall;
            if (k == NZ) AirCell(i, j, k) = 0;  // the top holds the same value everywhere
          }
      EXPECT_LT(AdvanceHeat(order, 10, 1).value, 1e-12);
      HasSingleWalls = false;
      for (int j = 1; j <= NY; ++j) std::fill_n(AirCell.Column(5, j) + 1, NZ - 1, 1);
      WindRevision.Raise(), ExchangeRevision.Raise();
      EXPECT_GT(AdvanceHeat(order, 10, 1).value, 1);
    }
}

// The border where the wind comes in takes its new value into account within the step; the others hold theirs.
TEST(Transport, InflowEntersWithTheWind) {
  constexpr int last = 8;
  const std::vector<double> column(20, 5.0);
  const struct {
    LateralEnds ends;
    double expected;  // what flows into a field of 0 whose outflow border holds 7
  } cases[] = {{{}, 0}, {{.inflow = column.data()}, 5}};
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
        Transport heat{.order = order, .ends = ends};
        heat.ends.inflowI = inflowI, heat.ends.inflowJ = inflowJ;
        AdvanceTransport(PotTemp, heat, 1, NoSources);
        EXPECT_NEAR(at(inner)[3], expected / 2, 1e-12);  // implicit: x - 0 = 1·(inflow - x)
        EXPECT_EQ(at(inflow)[3], 0);                     // the border itself is set by its own routine
      }
}

// A change far below what single precision could add to the value itself arrives in the field.
TEST(Transport, SmallSourcesAreNotLost) {
  for (const SweepOrder order : Orders) {
    EmptyWorld(6, 6, 5, 1);
    PotTemp.Fill(300);
    AdvanceHeat(order, 290, 0.5, [](int i, int j, double* source) { source[2] = i == 3 && j == 4 ? 2e-9 : 0; });
    EXPECT_NEAR(PotTemp(3, 4, 2), 300 + 1e-9, 1e-13);
    EXPECT_EQ(PotTemp(3, 4, 3), 300);
  }
}

// Of equal changes the first in the order i, j, k counts, and solid cells only on demand.
TEST(Transport, CellOfTheLargestChange) {
  for (const double size : {3.0, std::nan("")})
    for (const bool watchSolidCells : {false, true}) {
      EmptyWorld(6, 6, 5, 1);
      AirCell(2, 2, 1) = 0;
      const LargestChange largest = AdvanceTransport(PotTemp, {.top = 293, .watchSolidCells = watchSolidCells}, 1,
                                                     [=](int i, int j, double* source) {
                                                       if (i == 2 && j == 2) source[1] = 4;
                                                       if (i == 3 && j >= 3) source[7 - j] = -size;
                                                     });
      if (std::isnan(size))
        EXPECT_EQ(largest.value, Infinite);
      else
        EXPECT_EQ((std::array{largest.i, largest.j, largest.k}),
                  (watchSolidCells ? std::array{2, 2, 1} : std::array{3, 3, 4}));
    }
}

// What was derived from wind and exchange is not used once they have changed.
TEST(Transport, FollowsNewWindAndExchange) {
  EmptyWorld(8, 8, 6, 1);
  const auto changeOfAPeak = [] {
    PotTemp.Fill(0), PotTemp(4, 4, 3) = 1;
    return AdvanceHeat(SweepOrder::ZXY, 0, 1).value;
  };
  EXPECT_EQ(changeOfAPeak(), 0);
  SetExchange(1);
  EXPECT_GT(changeOfAPeak(), 0.1);
  SetExchange(0);
  SetWind(Wind{1, 0, 0});
  EXPECT_EQ(changeOfAPeak(), 0.5);
}

// A field in rows takes the steps that one in columns takes, and a rate acts implicitly.
TEST(Transport, InRows) {
  const std::vector<double> column(20, 3.0);
  RoughWorld(15);
  AirCell(9, 9, 9) = 0;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) PotTemp(i, j, k) = k == NZ ? 3 : 2 + std::sin(i * j + k);
  PotTemp(9, 9, 9) = 8;
  RowField rows;
  rows.Allocate();
  for (int i = 1; i <= NX; ++i) CopyToRows(PotTemp, i, rows.Row(i, 0));

  const auto addTerms = [](int i, const SliceTerms& terms) {
    if (i == 9) terms.source[9 * RowLength() + 9] = -6, terms.rate[9 * RowLength() + 9] = -8;
  };
  const auto takeRow = [&](int i, int k, float* changes) {
    for (int j = 2; j < NY; ++j) rows(i, j, k) += changes[j];
  };
  const Transport transport{
      .exchangeFactor = 1.3, .ends = {.inflow = column.data(), .inflowI = 1, .inflowJ = NY}, .top = 3};
  const LargestChange largest = AdvanceInRows({rows, rows, addTerms, takeRow, [](int) {}}, transport, 0.125);
  AdvanceTransport(PotTemp, transport, 0.125, NoSources);
  PotTemp(9, 9, 9) = (8 / 0.125 - 6) / (1 / 0.125 + 8);
  EXPECT_EQ((std::array{largest.i, largest.j, largest.k}), (std::array{9, 9, 9}));
  for (int i = 1; i <= NX; ++i) CopyToColumns(rows.Row(i, 0), SpecHumField, i);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k)
        ASSERT_NEAR(SpecHumField(i, j, k), PotTemp(i, j, k), 1e-6) << i << "," << j << "," << k;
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
