#include <gtest/gtest.h>

#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/ViewScape.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

TEST(ViewScape, ColumnBesideAWall) {
  EmptyWorld(20, 20, 4, 2);
  AddBuilding({13, 20, 1, 20}, 3);
  AddTree({3, 5, 9, 11}, 1, 2, 0.5);
  RayGrid.Update();
  const tZadiRuzevColumnHires column = CalcViewScape({"A", 10, 10});
  int directions = 0;
  for (int ring = 0; ring < column.Rings; ++ring)
    for (int slot = 0; slot < column.Slots; ++slot) directions += column(ring, slot, 1).Sum != -999;
  EXPECT_EQ(directions, 41256);

  EXPECT_EQ(column(181, 179, 1).Sky, 1);  // the zenith
  EXPECT_EQ(column(181, 180, 1).Sum, -999);
  EXPECT_EQ(column(0, 179, 1).Soil, 1);      // the nadir
  EXPECT_EQ(column(180, 177, 1).Sum, -999);  // four directions around the zenith
  EXPECT_EQ(column(180, 178, 1).Sky, 1);
  EXPECT_EQ(column(90, 90, 1).Soil + column(90, 90, 1).Building, 1);  // just below the horizon
  EXPECT_EQ(column(91, 90, 1).Building, 1);                           // just above it, to the east
  EXPECT_EQ(column(91, 180, 1).Sky, 1);                               // to the south
  const tViewScapeRecord& tree = column(91, 270, 1);
  EXPECT_GT(tree.Vegetation, 0.5);
  EXPECT_EQ(tree.Sky_onlyBldg, 1);
  EXPECT_NEAR(tree.Sum, 1, 1e-12);

  const tZadiRuzevColumnHires roof = CalcViewScape({"B", 15, 10});
  EXPECT_EQ(roof(91, 90, 2).Sum, 0);  // inside the building
  EXPECT_EQ(roof(91, 90, 4).Sky, 1);
}

}  // namespace
}  // namespace quorvel
