#include <gmock/gmock.h>

#include <cmath>

#include "common/text/Strings.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/objects/CoolingDevices.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/series/ObjectFiles.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/DatabaseFile.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::EndsWith;
using testing::MatchesRegex;
using testing::StartsWith;

// An area of 8 × 8 columns and 8 levels, 2 m each, with a type of device that is 3 m high.
class CoolingDevices : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(8, 8, 8, 2);
    tCoolingDev_DBItem type;
    type.fID = "00COOL", type.fztop = 3;
    GetCoolingDevDB().fDBList = {type};
    SetWind(Wind{1, 0, 0});
    SetAir(303, 8);
    for (auto* longwave : {&LWFluxes[ViewUp], &LWFluxes[ViewDown]}) longwave->Fill(400);
  }
  void TearDown() override {
    GetObjectsManager().ClearObjectGrids();
    GetCoolingDevDB().fDBList.clear();
    ObjectsFolder.clear();
  }

  // The device of a column, as a run sets it up.
  static tCoolingDevObject& Place(int i, int j, const std::string& id = "00cool") {
    SimplePlantID(i, j) = id;
    GetCoolingDevDB().CoolingDev2ObjectGrid();
    LogOf([] { GetObjectsManager().GridObjects(); });
    return dynamic_cast<tCoolingDevObject&>(*GetObjectsManager().GetObject(0));
  }
};

TEST_F(CoolingDevices, TypesFromAFile) {
  tCoolingDev_Armarium database;
  ASSERT_TRUE(database.LoadFromFile(
      WriteDatabaseFile("devices.qdb", {{"CoolingDevice", {"ID=ab1", "zTop=2.5", "minTemp=25", "SurfaceCooler=4"}},
                                        {"COOLINGDEVICE", {"ID=other"}},
                                        {"CoolingDevice", {"ID=12345678"}}})));
  ASSERT_EQ(database.fDBList.size(), 2u);
  EXPECT_EQ(database.GetObjectDBIndex("000AB1"), 0);
  EXPECT_EQ(database.GetObjectDBIndex("123456"), 1);
  EXPECT_EQ(database.GetObjectDBIndex(""), Missing);
  EXPECT_FLOAT_EQ(database.fDBList[0].fMinTempRequired, 298.15F);
  EXPECT_FLOAT_EQ(database.fDBList[0].fSurfaceCooler, 4);
  EXPECT_FLOAT_EQ(database.fDBList[1].fMinTempRequired, 294.15F);
  EXPECT_FLOAT_EQ(database.fDBList[1].fEmisAbsorber, 0.9F);

  const TemporaryFolder folder;
  EXPECT_FALSE(database.LoadFromFile(folder / "nowhere.qdb"));
  EXPECT_FALSE(database.LoadFromFile(folder.Write("notes.txt", "no database")));
}

// The same device has the same cells and cools alike, whatever it stands on.
TEST_F(CoolingDevices, StandOnGroundHillAndRoof) {
  struct Stand {
    int terrain, building, bottom;  // levels, levels, m
    int below;                      // level
  };
  for (const Stand& stand : {Stand{0, 0, 0, 0}, {3, 0, 0, 3}, {0, 2, 0, 2}, {3, 5, 0, 5}, {2, 6, 10, 2}}) {
    SCOPED_TRACE(testing::Message() << stand.terrain << " levels of terrain, building up to " << stand.building);
    SetUp();
    AddTerrain({1, NX, 1, NY}, stand.terrain);
    if (stand.building > 0) AddBuilding({1, NX, 1, NY}, stand.building);
    if (stand.bottom > 0)
      for (int i = 1; i <= NX; ++i)
        for (int j = 1; j <= NY; ++j) {
          BuildingBottom(i, j) = stand.bottom;
          for (int k = stand.terrain + 1; k <= 5; ++k) AirCell(i, j, k) = 1, CellKind(i, j, k) = 0;
        }
    const tCoolingDevObject& device = Place(4, 4);
    EXPECT_EQ(SimplePlantID(4, 4), "");
    EXPECT_EQ(device.fGridsOccupied, 2);
    EXPECT_FLOAT_EQ(device.fVolumeOccupied, 16);
    EXPECT_EQ(device.fNeighborCells.size(), 8u);
    EXPECT_EQ(ObjectGrid(4, 4, stand.below + 1), &device);
    EXPECT_EQ(ObjectGrid(4, 4, stand.below), nullptr);
  }
}

TEST_F(CoolingDevices, CoolAndMoistenWarmDryAir) {
  const tCoolingDevObject& device = Place(4, 4);
  EXPECT_TRUE(ObjectsActive);
  GetObjectsManager().UpdateObjects();
  EXPECT_TRUE(device.fIsActive);
  EXPECT_LT(device.fTAbsorber, 303);
  EXPECT_GT(device.fTAbsorber, CalcTdew(8, 303) - 1);  // evaporation cools no further
  EXPECT_LT(device.fFluxT, 0);
  EXPECT_GT(device.fFluxQ, 0);
  // What the air gains in water the absorber loses.
  EXPECT_NEAR(device.fFluxQ * device.fVolumeOccupied * AirDensity, -device.fWaterFluxact, 1e-6);
  // Without exchange the cover would take the temperature at which it emits what it receives.
  EXPECT_NEAR(0.9 * (400 - StefanBoltzmann * std::pow(double(device.fTBox), 4)),
              device.fHCBox * (device.fTBox - device.fAverageT), 0.1);

  GetObjectsManager().UpdateObjects();  // replaces the sources
  EXPECT_EQ(ObjectTFluxGrid(4, 4, 1), device.fFluxT);
  EXPECT_EQ(ObjectQFluxGrid(4, 4, 2), device.fFluxQ);
  EXPECT_EQ(ObjectTFluxGrid(4, 4, 3), 0);
  EXPECT_EQ(ObjectTFluxGrid(5, 4, 1), 0);

  GetCoolingDevDB().fDBList[0].fWateringAbsorber = 0;
  GetObjectsManager().UpdateObjects();
  EXPECT_EQ(device.fFluxQ, 0);
  EXPECT_NE(device.fFluxT, 0);
}

TEST_F(CoolingDevices, RestInColdOrMoistAir) {
  const tCoolingDevObject& device = Place(4, 4);
  tCoolingDev_DBItem& type = GetCoolingDevDB().fDBList[0];
  const auto works = [&](double T, double relativeHumidity) {
    SetAir(T, CalcQSat(T) * relativeHumidity / 100);
    GetObjectsManager().UpdateObjects();
    EXPECT_EQ(device.fFluxT != 0, device.fIsActive);
    EXPECT_EQ(ObjectTFluxGrid(4, 4, 1) != 0, device.fIsActive);
    return device.fIsActive;
  };
  EXPECT_FALSE(works(293.15, 50));
  EXPECT_TRUE(works(295.15, 50));
  EXPECT_FALSE(works(303.15, 90));
  type.fMinTempRequired = 303.15F, type.fMaxRFAllowed = device.fAveragerH;
  EXPECT_TRUE(works(303.15, 90));  // right at both limits
}

// Between walls there is no air to work with.
TEST_F(CoolingDevices, ClosedInDeviceKeepsItsStart) {
  AddBuilding({1, 8, 1, 3}, 8), AddBuilding({1, 8, 5, 8}, 8), AddBuilding({3, 3, 4, 4}, 8),
      AddBuilding({5, 5, 4, 4}, 8);
  const tCoolingDevObject& device = Place(4, 4);
  GetObjectsManager().UpdateObjects();
  EXPECT_TRUE(device.fNeighborCells.empty());
  EXPECT_FALSE(device.fIsActive);
  EXPECT_EQ(device.fTBox, 293);
}

// The identifier comes from the area input and may hold anything.
TEST_F(CoolingDevices, StatusFile) {
  const TemporaryFolder folder;
  GetCoolingDevDB().fDBList[0].fID = "/../UP";
  const tCoolingDevObject& device = Place(4, 4, "/../UP");
  ObjectsFolder = folder / "QUORObjects";
  InitStatusFiles("Run");
  GetObjectsManager().UpdateObjects();
  ModelTime = 630;
  SaveObjects("Run");
  const std::string file = "QUORObjects/CDV/Run " + ReplaceAll(device.FName, "/", "_") + ".DAT";
  EXPECT_THAT(device.FName, EndsWith(" CDV/../UP @4,4"));
  std::string text = folder.Read(file);
  EXPECT_THAT(text, StartsWith("# simtime date time T.average(\xB0"
                               "C) q.average(g/kg) rH.average (%) "));
  text.erase(0, text.find("\r\n") + 2);
  EXPECT_THAT(text, MatchesRegex("10.50 21.06.2018 12.00.00 29.85000 8.00000 [0-9.]+ 0.0000 400.0000 1.0000 "
                                 "[0-9.]+ [0-9.]+ [0-9.]+ -0.[0-9]+  0.[0-9]+ -[0-9.]+ 1\r\n"));
}

}  // namespace
}  // namespace quorvel
