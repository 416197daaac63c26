#include <gmock/gmock.h>

#include "kernel/model/RunInfo.h"
#include "kernel/objects/CoolingDevices.h"
#include "kernel/objects/SimulationObjects.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class SimulationObjects : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(6, 6, 4, 2);
    tCoolingDev_DBItem type;
    type.fID = "000123", type.fztop = 2;
    GetCoolingDevDB().fDBList = {type};
  }
  void TearDown() override {
    GetObjectsManager().ClearObjectGrids();
    GetCoolingDevDB().fDBList.clear();
  }

  static std::string GridAndList() {
    return LogOf([] {
      GetObjectsManager().GridObjects();
      GetObjectsManager().ListInventory();
    });
  }
};

TEST_F(SimulationObjects, NoneAtAll) {
  EXPECT_THAT(GridAndList(), HasSubstr("****** Quorvel ObjectManager V0.2 ******\n"
                                       "---------------------------------------------\n"
                                       "Total: 0 QUORObjects\n"));
  EXPECT_FALSE(ObjectsActive);
  EXPECT_FALSE(ObjectTFluxGrid.IsSized());
  EXPECT_EQ(GetObjectsManager().GetObject(0), nullptr);
}

TEST_F(SimulationObjects, NeighboursAreTheAirBesideThem) {
  AddBuilding({2, 2, 1, 1}, 1);
  GetObjectsManager().MarkColumn(1, 1, "cdv000123");
  GetObjectsManager().MarkColumn(1, 2, "CDV000123 and more");
  GetObjectsManager().MarkColumn(5, 5, "XYZ000123");
  const std::string log = GridAndList();
  EXPECT_THAT(log, HasSubstr("     #000  cdv000123 CoolingDevice "));
  EXPECT_THAT(log, HasSubstr(" CDV000123 @1,2\n"));
  EXPECT_THAT(log, HasSubstr("Total: 2 QUORObjects\n"));
  EXPECT_THAT(GetObjectsManager().GetObject(0)->fNeighborCells, ElementsAre(tGridCell{1, 2, 1}));
  EXPECT_THAT(GetObjectsManager().GetObject(1)->fNeighborCells,
              ElementsAre(tGridCell{2, 2, 1}, tGridCell{1, 1, 1}, tGridCell{1, 3, 1}));
  EXPECT_EQ(GetObjectsManager().GetObject(2), nullptr);
}

}  // namespace
}  // namespace quorvel
