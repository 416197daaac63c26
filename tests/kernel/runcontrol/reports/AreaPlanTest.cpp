#include <gmock/gmock.h>

#include "kernel/model/grid/Grid.h"
#include "kernel/runcontrol/reports/AreaPlan.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;
using testing::Not;

std::string Plan() { return LogOf(WriteAreaPlan); }

// 3 x 2 columns within a border of one cell.
TEST(AreaPlan, ShowsTheInnerArea) {
  EmptyWorld(5, 4, 4, 2);
  NestingGrids = 1;
  AddBuilding({2, 2, 3, 3}, 2);
  AddBuilding({3, 3, 2, 2}, 2);
  BuildingBottom(3, 2) = 2;
  AddTree({4, 4, 3, 3}, 1, 2, 1.0);
  EXPECT_THAT(Plan(), Not(HasSubstr("Receptors")));

  ReceptorList = {{"A", 4, 2}, {"Yard", 2, 3}};
  const std::string border = std::string(13, ' ') + "___ \n";
  const std::string plan = Plan();
  EXPECT_THAT(plan, HasSubstr("\n" + border + "            |R.*| \n            |.=R| \n" + border));
  EXPECT_THAT(plan, HasSubstr("       0    A   3,  1\n       1   Yard   1,  2\n"));
  EXPECT_THAT(plan, HasSubstr("Total: 2 Receptors\n"));
}

}  // namespace
}  // namespace quorvel
