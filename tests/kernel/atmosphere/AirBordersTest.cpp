#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "kernel/atmosphere/AirBorders.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/transport/Transport.h"
#include "tests/kernel/HostModel.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Every column holds its own number: 10·i + j.
void NumberColumns(Field3<double>& field) {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) field(i, j, k) = 10 * i + j;
}

struct Case {
  double u, v;
  int boundaryType;
  double west, east, south, north, corner;  // at (1, 4), (8, 4), (4, 1), (4, 8) and (1, 1)
};

TEST(AirBorders, FollowWindAndBoundaryType) {
  EmptyWorld(8, 8, 6, 2);
  T1D.assign(T1D.size(), -1);
  const Case cases[] = {{0, 0, 2, 24, 74, 42, 47, 22},    // calm: all sides are open
                        {3, 0, 1, 24, 74, 42, 47, 22},    // open
                        {3, 0, 2, -1, 74, 42, 47, -1},    // forced from the west
                        {-3, 0, 2, 24, -1, 42, 47, 22},   // and from the east
                        {3, 0, 3, 74, 74, 42, 47, 72},    // cyclic
                        {3, 0, 4, 14, 74, 42, 47, 12},    // nested without data: the inflow border stays
                        {3, 2, 2, -1, 74, -1, 47, -1},    // from the south-west
                        {3, -2, 3, 74, 74, 42, 42, 72}};  // cyclic from the north-west
  for (const Case& c : cases) {
    NumberColumns(PotTemp);
    SetInflowOutflowBorders(c.u, c.v);
    RowField rows;
    rows.Allocate();
    for (int i = 1; i <= NX; ++i) CopyToRows(PotTemp, i, rows.Row(i, 0));
    SetBordersByType(PotTemp, c.boundaryType, T1D);
    SetBordersOfLevel(rows, 3, c.boundaryType, T1D[3]);
    SCOPED_TRACE(testing::Message() << c.u << ", " << c.v << ", type " << c.boundaryType);
    EXPECT_EQ(PotTemp(1, 4, 3), c.west);
    EXPECT_EQ(PotTemp(8, 4, 3), c.east);
    EXPECT_EQ(PotTemp(4, 1, 3), c.south);
    EXPECT_EQ(PotTemp(4, 8, 3), c.north);
    EXPECT_EQ(PotTemp(1, 1, 3), c.corner);
    EXPECT_EQ(PotTemp(1, 4, NZ), -1);
    EXPECT_EQ(PotTemp(1, 4, 0), 14);
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j) EXPECT_EQ(rows(i, j, 3), PotTemp(i, j, 3));
  }
}

// Beside a step down at the border the air follows that above the step, also where it comes in again.
TEST(AirBorders, StepsAtTheBorder) {
  EmptyWorld(8, 8, 6, 2);
  AddTerrain({7, 7, 1, 8}, 2), AddTerrain({8, 8, 3, 3}, 2), AddBuilding({4, 4, 2, 2}, 3);
  for (int i = 0; i <= NX; ++i)
    for (int j = 0; j <= NY; ++j)
      for (int k = 0; k <= NZ; ++k) PotTemp(i, j, k) = AirCell(i, j, k) ? 300 + k : 0;
  Blow(3, 0);
  RowField rows;
  rows.Allocate();
  for (int i = 1; i <= NX; ++i) CopyToRows(PotTemp, i, rows.Row(i, 0));
  SetBordersByType(PotTemp, CyclicBorders, T1D);
  SetBordersByType(rows, CyclicBorders, T1D);
  for (const auto& [i, j, firstAir] : {std::array{8, 5, 3}, {1, 5, 3}, {1, 3, 3}, {4, 1, 4}, {5, 1, 1}})
    for (int k = 1; k < NZ; ++k) {
      EXPECT_EQ(PotTemp(i, j, k), 300 + std::max(k, firstAir)) << i << j << k;
      EXPECT_EQ(rows(i, j, k), PotTemp(i, j, k)) << i << j << k;
    }
  EXPECT_TRUE(HasSolidBorders());
  AdvanceTransport(PotTemp, {.ends = EndsByType(CyclicBorders, T1D), .top = 300.0 + NZ}, 1, [](int, int, double*) {});
  EXPECT_GT(PotTemp(2, 3, 1), 300) << "comes in with the wind";
}

// The corners take the profiles of the west and the east.
TEST(AirBorders, NestingGivesEveryLevel) {
  EmptyWorld(8, 7, 6, 2);
  T1D.assign(T1D.size(), -1);
  NestIn(HostData(fQuorvel, NX, NY, {0, 100}, {0, 60}, [](const HostPlace& at, tInflowProfile& profile) {
    profile.setTValue(at.level, 291.f + float(at.border));
  }));
  SetBordersFromNesting(PotTemp, &tInflowProfile::getTValue, T1D);
  for (int k = 0; k < NZ; ++k) {
    EXPECT_EQ(PotTemp(4, 1, k), 291);
    EXPECT_EQ(PotTemp(4, 7, k), 292);
    EXPECT_EQ(PotTemp(1, 1, k), 293);
    EXPECT_EQ(PotTemp(8, 7, k), 294);
  }
  EXPECT_EQ(PotTemp(1, 1, NZ), -1);
}

}  // namespace
}  // namespace quorvel
