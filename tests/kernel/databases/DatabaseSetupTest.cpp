#include <gmock/gmock.h>

#include <fstream>
#include <set>

#include "kernel/databases/DatabaseSetup.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/DatabaseFile.h"
#include "tests/kernel/LogOf.h"

namespace quorvel {
namespace {

using testing::HasSubstr;
using testing::Not;

// The shipped database needs no repair, has a default item of every kind, and all its references lead somewhere.
TEST(DatabaseSetup, ShippedDatabaseIsSound) {
  bool complete = false;
  const std::string log = LogOf([&] { complete = InitDB(ShippedDatabase(), ""); });
  EXPECT_TRUE(complete);
  EXPECT_THAT(log, Not(HasSubstr("invalid")));
  EXPECT_THAT(log, Not(HasSubstr("Error")));
  EXPECT_THAT(log, Not(HasSubstr("corrected")));
  std::size_t before = 0;
  for (const std::string name : {"Soil", "Soil Profile", "Sources", "Simple Plant", "3D Plant", "Material", "Wall",
                                 "Single Wall", "Greenings"}) {
    const std::size_t place = log.find("\n" + name + " Database\n");
    EXPECT_GT(place, before) << name;
    before = place;
  }
  for (const tQuorvelDB* database : std::initializer_list<tQuorvelDB*>{
           &SoilDB, &ProfileDB, &SourceDB, &PlantDB, &Plant3DDB, &MaterialDB, &WallDB, &SingleWallDB, &GreeningDB}) {
    EXPECT_EQ(database->GetDBIndexbyID("0"), 0);
    std::set<std::string> identifiers;
    for (int p = 0; p < database->NumDBUsed; ++p)
      EXPECT_TRUE(identifiers.insert(database->index[p].ID).second) << database->index[p].name;
  }

  for (int p = 0; p < ProfileDB.NumDBUsed; ++p)
    for (const auto& soil : ProfileDB.Data[p].soilprofil) EXPECT_GE(SoilDB.GetDBIndexbyID(soil), 0) << soil;
  for (int p = 0; p < WallDB.NumDBUsed; ++p)
    for (const auto& material : WallDB.Data[p].materialID)
      EXPECT_GE(MaterialDB.GetDBIndexbyID(material), 0) << material;
  for (int p = 0; p < SingleWallDB.NumDBUsed; ++p)
    EXPECT_GE(MaterialDB.GetDBIndexbyID(SingleWallDB.Data[p].MaterialID), 0);
  for (int p = 0; p < GreeningDB.NumDBUsed; ++p) {
    EXPECT_GE(PlantDB.GetDBIndexbyID(GreeningDB.Data[p].SimplePlantID), 0);
    for (const auto& soil : GreeningDB.Data[p].soilID) EXPECT_GE(SoilDB.GetDBIndexbyID(soil), 0) << soil;
  }
  ResetDatabases();
}

// The user's version of the first item of every kind, as the log lists it.
TEST(DatabaseSetup, LogListsEveryKind) {
  const std::string user = WriteDatabaseFile(
      "user.qdb", {{"SOIL", {"ID=0", "Description=Mine", "versiegelung=1"}},
                   {"PROFILE", {"ID=0", "Description=Mine", "soilprofil=SAND00,2"}},
                   {"SOURCE", {"ID=0", "Description=Mine", "Sourcetype=1"}},
                   {"PLANT", {"ID=0", "Description=Mine", "Leaftype=2"}},
                   {"PLANT3D", {"ID=0", "Description=Mine", "Albedo=0.2", "Transmittance=0.2", "L-SystemBased=1"}},
                   {"MATERIAL", {"ID=0", "Description=Mine"}},
                   {"WALL", {"ID=0", "Description=Mine", "Materials=0,0,GLASS0", "ThicknessLayers=0.1,0.2,0.05"}},
                   {"SINGLEWALL", {"ID=0", "Name=Mine", "Material=0"}},
                   {"GREENING", {"ID=0", "Name=Mine", "SimplePlantID=0", "SoilID=1,2,3"}},
                   {"GREENING", {"ID=NEW", "Name=Another"}}});
  const std::string log = LogOf([&] { InitDB(ShippedDatabase(), user); });
  for (const std::string line :
       {" #5000 (000000) [U] :Mine Soil type: artificial soil",
        " #2000 (000000) [U] :Mine Soils: "
        "[SAND00-000002-000000-000000-000000-000000-000000-000000-000000-000000-(...)]",
        " #6000 (000000) [U] :Mine Source type: Line", " #8000 (000000) [U] :Mine Plant type: (Conifer)",
        " #9000 (000000) [U] :Mine Plant type: (Grass)  L-System based", " #1000 (000000) [U] :Mine",
        " #7000 (000000) [U] :Mine Materials: |000000|000000|GLASS0| Thickness: 0.3500 m, Transmission: 0.00",
        " #4000 (000000) [U] :Mine Material: |0|",
        " #11000 (000000) [U] :Mine SimplePlant: [0] Soil Substrate: |000001|000002|000003|"})
    EXPECT_THAT(log, HasSubstr("\n" + line + "\n"));
  EXPECT_THAT(log, HasSubstr(":: Getting Greenings Database (user.qdb):  OK. Added 1 items"));
  ResetDatabases();
}

TEST(DatabaseSetup, SourcesMayBeMissingAndWallsNot) {
  bool complete = false;
  const std::string file = WriteDatabaseFile("nosources.qdb", {{"SOIL", {"ID=0", "versiegelung=1"}}});
  EXPECT_THAT(LogOf([&] { complete = InitDB(file, ""); }), HasSubstr("Quorvel will skip all sources"));
  EXPECT_TRUE(complete);

  const std::string noDatabase = ScratchPath("letter.qdb");
  std::ofstream(noDatabase) << "Dear user,\n";
  EXPECT_THAT(LogOf([&] { complete = InitDB(file, noDatabase); }), HasSubstr("letter.qdb is damaged"));

  EXPECT_THAT(LogOf([&] { complete = InitDB("/no/such/file.qdb", ""); }),
              HasSubstr("?? Fatal Error: Cannot open Soil Database (System) !"));
  EXPECT_FALSE(complete);
  ResetDatabases();
}

TEST(DatabaseSetup, GreeningsFindTheirPlantAndSoil) {
  const std::string file = WriteDatabaseFile(
      "greenings.qdb",
      {{"SOIL", {"ID=0", "versiegelung=1"}},
       {"SOIL", {"ID=ABC", "versiegelung=1"}},
       {"PLANT", {"ID=0"}},
       {"PLANT", {"ID=7"}},
       {"GREENING", {"ID=1", "SimplePlantID=7", "SoilID=12,abc", "ThicknessLayers=0.2,0", "subAlbedo=2"}},
       {"SOURCE", {"ID=1", "Sourcetype=2", "Emissionprofile_NO=1,2,3", "Emissionprofile_NO2=5"}}});
  const std::string log = LogOf([&] { InitDB(file, ""); });
  const tGreeningDataRec& greening = GreeningDB.Data[0];
  EXPECT_EQ(greening.SimplePlantID, "7");
  EXPECT_EQ(greening.SimplePlantIndex, 1);
  EXPECT_THAT(greening.soilID, testing::ElementsAre("000012", "000abc", "000000"));
  EXPECT_THAT(greening.substrateIndex, testing::ElementsAre(0, 1, 0));
  EXPECT_THAT(greening.sthicknessLayer, testing::ElementsAre(0.2f, 0.01f, 0.1f));
  EXPECT_EQ(greening.SubstrateAlbedo, 2);  // of no concern without a substrate

  const tEmissionData& emission = SourceDB.Data[0].emission;
  EXPECT_THAT(log, HasSubstr(" #6000 (000001) [S] : Source type: Area\n Total: 1 sources out of 999 used.\n"));
  EXPECT_EQ(emission[2][1], 3);
  EXPECT_EQ(emission[0][2], 5);
  EXPECT_EQ(emission[2][2], 0);
  ResetDatabases();
}

}  // namespace
}  // namespace quorvel
