#include <gmock/gmock.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/objects/AirFilters.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/series/ObjectFiles.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/DatabaseFile.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::Each;
using testing::EndsWith;
using testing::StartsWith;

// An area of 8 × 8 columns and 8 levels, 2 m each. The installation 000123 is 5 m high and bears leaves above 2 m.
class AirFilters : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(8, 8, 8, 2);
    PlantDB.index[0].ID = PlantDB.Data[0].id = "000123", PlantDB.NumDBUsed = 1;
    PlantDB.Data[0].Transmittance = 0.2F, PlantDB.Data[0].color = 7, PlantDB.Data[0].Albedo = 0.5F;
    ASSERT_TRUE(GetVLRDB().LoadFromFile(WriteDatabaseFile(
        "filters.qdb",
        {{"Vellomar",
          {"ID=123", "Description=Moss wall", "Height=5", "Albedo=0.3", "Transmittance=0.9", "Color=1",
           "LAD-Profile=0,0,0,0,2,2,2,2,2,2", "RAD-Profile=3,1", "DepositionV_Active=0.04", "DepositionV_Passive=0.01",
           "ActivationLvl_PM10=129", "ActivationLvl_PM2.5=25.8", "ActivationLvl_NO2=51.6"}}})));
    for (const int species : {3, 5, 6})
      for (auto* field : {&PollutantConc[species], &MassDeposed[species]})
        field->Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  }
  void TearDown() override {
    GetObjectsManager().ClearObjectGrids();
    GetVLRDB().fDBList.clear();
    ResetDatabases();
    ObjectsFolder.clear();
    for (int species = 1; species <= MaxPollutants; ++species) PollutantConc[species] = {}, MassDeposed[species] = {};
  }

  static tVLRObject& Place(int i, int j) {
    SimplePlantID(i, j) = "000123";
    GetVLRDB().OverrideSimplePlants();
    GetVLRDB().Vellomar2ObjectGrid();
    LogOf([] { GetObjectsManager().GridObjects(); });
    return dynamic_cast<tVLRObject&>(*GetObjectsManager().GetObject(0));
  }
};

TEST_F(AirFilters, PlantTakesThePropertiesOfTheInstallation) {
  Place(4, 4);
  const tPlantDataRec& plant = PlantDB.Data[0];
  EXPECT_EQ(plant.name, "Moss wall");
  EXPECT_EQ(plant.height, 5);
  EXPECT_EQ(plant.Albedo, 0.3F);
  EXPECT_EQ(plant.RADprofil[0], 0.75F);
  EXPECT_THAT(plant.Seasonprofil, Each(1));
  EXPECT_EQ(plant.id, "000123");
  EXPECT_EQ(plant.Transmittance, 0.2F);
  EXPECT_EQ(plant.color, 7);
  EXPECT_EQ(SimplePlantID(4, 4), "000123");
}

// Only where there are leaves, and never in the roof itself.
TEST_F(AirFilters, CellsWithLeaves) {
  for (const int roof : {0, 2}) {
    if (roof > 0) AddBuilding({1, NX, 1, NY}, roof);
    GetObjectsManager().ClearObjectGrids();
    const tVLRObject& filter = Place(4, 4);
    for (int k = 1; k <= NZ; ++k)
      EXPECT_EQ(ObjectGrid(4, 4, k) == &filter, k > roof && k <= roof + 3) << "level " << k << ", roof " << roof;
    EXPECT_EQ(filter.fNeighborCells.size(), 12u);
  }
}

// Levels count in µg/m³, the model in µg per kg of air. Each pollutant switches alone, above its level.
TEST_F(AirFilters, VentilatedInDirtyAir) {
  const tVLRObject& filter = Place(4, 4);
  EXPECT_EQ(filter.fActDepostion, 0);
  GetObjectsManager().UpdateObjects();
  EXPECT_FALSE(filter.FVentilation);
  EXPECT_EQ(filter.fActDepostion, 0.01F);
  for (const auto& [species, level] : {std::pair{5, 129.0}, {6, 25.8}, {3, 51.6}}) {
    PollutantConc[species].Fill(0.99 * level / AirDensity);
    GetObjectsManager().UpdateObjects();
    EXPECT_FALSE(filter.FVentilation) << species;
    PollutantConc[species].Fill(1.01 * level / AirDensity);
    GetObjectsManager().UpdateObjects();
    EXPECT_TRUE(filter.FVentilation) << species;
    EXPECT_EQ(filter.fActDepostion, 0.04F);
    PollutantConc[species].Fill(0);
  }
}

TEST_F(AirFilters, StatusFileCountsWhatTheLeavesCaught) {
  const TemporaryFolder folder;
  const tVLRObject& filter = Place(4, 4);
  LADField.Fill(2);
  MassDeposed[5].Fill(1000), MassDeposed[3].Fill(500);  // µg per m² of leaves
  PollutantConc[6].Fill(100);
  ObjectsFolder = folder.Path();
  InitStatusFiles("Run");
  SaveObjects("Run");
  const std::string text = folder.Read("VLO/Run " + filter.FName + ".DAT");
  EXPECT_THAT(text, StartsWith("# simtime date time PM10averge_\xB5g/m3 "));
  // 3 cells of 8 m³ hold 48 m² of leaves.
  EXPECT_THAT(text, EndsWith(" sumDeposed_NO2_mg \r\n0.00 21.06.2018 12.00.00 0.00000 129.00000 0.00000 0.04000 1 "
                             "48.000000 0.000000 24.000000 \r\n"));
  EXPECT_EQ(filter.fActDepostion, 0);  // the status alone switches nothing
}

}  // namespace
}  // namespace quorvel
