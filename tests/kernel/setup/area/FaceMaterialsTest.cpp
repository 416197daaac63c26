#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/setup/area/FaceMaterials.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

class FaceMaterials : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(8, 8, 6, 2);
    WallDB.index[0].ID = "00WALL", WallDB.index[1].ID = "000000", WallDB.NumDBUsed = 2;
    SingleWallDB.index[0].ID = "000000", SingleWallDB.index[1].ID = "0FENCE", SingleWallDB.NumDBUsed = 2;
    GreeningDB.index[0].ID = "000IVY", GreeningDB.NumDBUsed = 1;
  }
  void TearDown() override { ResetDatabases(); }
};

TEST_F(FaceMaterials, WallsOfTheAreaInput) {
  AssignWallMaterials(3, 3, 2, "wall", "", "", false);
  EXPECT_EQ(WallDBIndexX(3, 3, 2), 0);
  EXPECT_EQ(WallDBIndexY(3, 3, 2), -999);
  EXPECT_FALSE(HasSingleWalls);

  const std::string log = LogOf([] {
    AssignWallMaterials(3, 3, 2, "", "0FENCE", "NOFENC", true);
    AssignWallMaterials(4, 3, 2, "NOWALL", "", "", false);
  });
  EXPECT_EQ(WallDBIndexY(3, 3, 2), 1);
  EXPECT_TRUE(SingleWallY(3, 3, 2) && SingleWallZ(3, 3, 2) && HasSingleWalls);
  EXPECT_EQ(WallDBIndexZ(3, 3, 2), 0);  // the default item of each database
  EXPECT_EQ(WallDBIndexX(4, 3, 2), 1);
  EXPECT_EQ(log,
            " Undefined SingleWall material \"NOFENC\" (Z Wall). Replacing with -00 Default Item\n"
            " Undefined Wall material \"NOWALL\" (X Wall). Replacing with -00 Default Item\n");
}

TEST_F(FaceMaterials, GreeningsNeedAWall) {
  AssignWallMaterials(3, 3, 2, "00WALL", "00WALL", "", false);
  const std::string log = LogOf([] { AssignGreeningMaterials(3, 3, 2, "IVY", "ROSES", "IVY"); });
  EXPECT_EQ(GreeningDBIndexX(3, 3, 2), 0);
  EXPECT_EQ(GreeningDBIndexY(3, 3, 2), -999);
  EXPECT_EQ(GreeningDBIndexZ(3, 3, 2), -999);
  EXPECT_THAT(log, HasSubstr(" Undefined Greening material \"ROSES\" (Y Wall). Deleting Greening"));
  EXPECT_THAT(log, HasSubstr(" Greening defined without wall ID \"IVY\" (Z Roof). Deleting Greening"));
}

}  // namespace
}  // namespace quorvel
