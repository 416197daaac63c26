#include <gmock/gmock.h>

#include <cstdio>

#include "kernel/databases/Database.h"
#include "kernel/databases/SoilDatabases.h"
#include "kernel/databases/WallDatabases.h"
#include "tests/kernel/DatabaseFile.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

// Materials are as good as any kind for what all kinds share.
class DatabaseTest : public testing::Test {
 protected:
  std::vector<std::string> log;
  tMaterialDB database{[this](const std::string& text, const std::string&) { log.push_back(text); }};

  int Load(const std::vector<DatabaseItem>& system, const std::vector<DatabaseItem>& user) {
    return database.InitDBSystem("Material Database", WriteDatabaseFile("system.qdb", system),
                                 WriteDatabaseFile("user.qdb", user));
  }
};

DatabaseItem Material(const std::string& id, const std::string& name) {
  return {"MATERIAL", {"ID=" + id, "Description=" + name}};
}

TEST_F(DatabaseTest, UserItemsReplaceAndExtendTheSystems) {
  EXPECT_EQ(Load({Material("7", "Brick"), Material("00000a", "Wood"), {"WALL", {"ID=1"}}},
                 {Material("000007", "My brick"), Material("A1B2C3D4", "Straw")}),
            0);
  const std::string line = "-------------------------------------";
  EXPECT_THAT(log,
              ElementsAre(line, "Material Database", line, ":: Getting Material Database (System):  OK. Found 2 items",
                          ":: Getting Material Database (user.qdb):  OK. Added 1 items",
                          ":: Material Database: Check validity...  OK"));
  EXPECT_EQ(database.Data[0].name, "My brick");

  EXPECT_EQ(database.GetDBIndexbyID("7"), 0);
  EXPECT_EQ(database.GetDBIndexbyID("00000A"), 1);
  EXPECT_EQ(database.GetDBIndexbyID("a1b2c3"), 2);
  EXPECT_EQ(database.GetDBIndexbyID("0000007"), -999);
  EXPECT_EQ(database.GetDBIndexbyID(""), -999);
  EXPECT_EQ(database.GetDBIndexbyName("STRAW"), 2);
  EXPECT_EQ(database.GetDBIDbyName("wood"), "00000a");
  EXPECT_EQ(database.GetDBIDbyName("Gold"), "");

  log.clear();
  database.WriteDBList("Material Database");
  EXPECT_THAT(log, ElementsAre(" " + line, "Material Database", " " + line,  //
                               " " + line, " Wall Material Database: -------------", " " + line,
                               " #1000 (000007) [U] :My brick", " #1001 (00000a) [S] :Wood",
                               " #1002 (A1B2C3) [U] :Straw", " Total: 3 Materials out of 999 used. ", " " + line));
}

TEST_F(DatabaseTest, FullDatabaseStillTakesReplacements) {
  std::vector<DatabaseItem> system;
  for (int n = 0; n < 1001; ++n) system.push_back(Material(std::to_string(n), "System's"));
  EXPECT_EQ(Load(system, {Material("999", "No place"), Material("998", "User's")}), 0);
  EXPECT_EQ(database.NumDBUsed, 999);
  EXPECT_EQ(database.GetDBIndexbyID("999"), -999);
  EXPECT_EQ(database.Data[998].name, "User's");
}

TEST_F(DatabaseTest, WithoutSystemFileNothingIsLoaded) {
  Load({Material("1", "From the run before")}, {});
  log.clear();
  EXPECT_EQ(database.InitDBSystem("Material Database", "/no/such/file.qdb", WriteDatabaseFile("user.qdb", {})), -1);
  EXPECT_FALSE(database.DBAvailable);
  EXPECT_EQ(database.NumDBUsed, 0);
  EXPECT_EQ(log.back(), "?? Fatal Error: Cannot open Material Database  (System) !");
}

}  // namespace
}  // namespace quorvel
