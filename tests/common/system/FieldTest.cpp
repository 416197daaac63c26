#include <gtest/gtest.h>

#include "common/system/Field.h"

namespace quorvel {
namespace {

TEST(Field, KeepsItsValuesInANewSize) {
  Field3<int> field(2, 3, 4);
  field(1, 2, 3) = 7;
  field.Resize(3, 3, 20);
  EXPECT_EQ(field(1, 2, 3), 7);
  EXPECT_EQ(field(2, 2, 19), 0);
}

// What a move leaves behind can be used again in its old size.
TEST(Field, CanBeSizedAgainAfterAMove) {
  Field3<int> cells(2, 3, 4);
  Field2<int> columns(2, 3);
  const Field3<int> movedCells = std::move(cells);
  const Field2<int> movedColumns = std::move(columns);
  cells.Resize(2, 3, 4), columns.Resize(2, 3);
  cells(1, 2, 3) = columns(1, 2) = 7;
  EXPECT_EQ(cells(1, 2, 3) + columns(1, 2), 14);
  EXPECT_EQ(movedCells(1, 2, 3) + movedColumns(1, 2), 0);
}

}  // namespace
}  // namespace quorvel
