#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/setup/SoilLinking.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

void AddSoil(int position, const std::string& id, int sealing) {
  SoilDB.index[position].ID = SoilDB.Data[position].code = id;
  SoilDB.Data[position].name = "soil " + id;
  SoilDB.Data[position].versiegelung = sealing;
  SoilDB.NumDBUsed = position + 1;
}

void AddProfile(int position, const std::string& id, const std::string& top, const std::string& below, float z0) {
  tProfileDataRec& profile = ProfileDB.Data[position];
  ProfileDB.index[position].ID = profile.Code = id;
  profile.typeName = "profile " + id;
  profile.soilprofil.fill(below), profile.soilprofil[0] = top;
  profile.z0_length = z0, profile.albedo = 0.2f, profile.emissivitaet = 0.9f, profile.Isirrigated = position == 1;
  ProfileDB.NumDBUsed = position + 1;
}

class SoilLinking : public testing::Test {
 protected:
  void SetUp() override {
    EmptyWorld(4, 4, 4, 2);
    AddSoil(0, "0000LO", 0), AddSoil(1, "0000AS", 1);
    AddProfile(0, "LAWN01", "0000LO", "0000LO", 0.0004f);
    AddProfile(1, "ROAD01", "0000AS", "0000LO", 0.0002f);
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j) ProfileID(i, j) = (i + j) % 2 == 1 ? "LAWN01" : "road01";
  }
  void TearDown() override { ResetDatabases(); }

  std::string Link() {
    return LogOf([&] { linked = LinkSoilDatabases(); });
  }
  bool linked = false;
};

TEST_F(SoilLinking, ColumnsTakeTheirProfile) {
  EXPECT_THAT(Link(), HasSubstr("$$ Average z0 over nesting area:0.001\n"));
  EXPECT_TRUE(linked);
  EXPECT_EQ(ProfileIndex(1, 1), 1);
  EXPECT_EQ(SoilType(1, 1, 1), 1);
  EXPECT_EQ(SoilType(1, 1, 19), 0);
  EXPECT_TRUE(SealedSurface(1, 1) && Irrigated(1, 1));
  EXPECT_FALSE(SealedSurface(2, 1) || Irrigated(2, 1));
  EXPECT_EQ(SurfAlbedo(1, 1), 0.2);  // without the digits of single precision
  EXPECT_EQ(Z0Grid(2, 1), 0.0004);
  EXPECT_EQ(ColumnZ0, 0.001);
}

TEST_F(SoilLinking, UnknownIdentifiersBecomeTheFirstRecord) {
  ProfileDB.Data[1].soilprofil[4] = "NOSOIL";
  ProfileID(3, 2) = "SWAMP";
  const std::string log = Link();
  EXPECT_THAT(log, HasSubstr("Soil ID [NOSOIL] referenced in profil \"profile ROAD01\" is not defined in the SoilsDB. "
                             "\"soil 0000LO\" will be used instead !"));
  EXPECT_THAT(log, HasSubstr("$$ Quorvel has replaced 1 invalid links"));
  EXPECT_THAT(log, HasSubstr("$$ Quorvel has replaced 1 invalid profiles in configuration."));
  EXPECT_THAT(log, HasSubstr("$$  \"SWAMP\"@3,2\n"));
  EXPECT_EQ(ProfileID(3, 2), "LAWN01");
  EXPECT_EQ(ProfileIndex(3, 2), 0);
}

TEST_F(SoilLinking, MoreSoilsThanAByteCounts) {
  for (int n = 2; n < 400; ++n) AddSoil(n, "S" + std::to_string(10000 + n), 0);
  ProfileDB.Data[0].soilprofil[1] = "S10399";
  Link();
  EXPECT_EQ(SoilType(2, 1, 2), 399);
}

TEST_F(SoilLinking, EmptyDatabaseEndsTheRun) {
  SoilDB.NumDBUsed = 0;
  EXPECT_THAT(Link(), HasSubstr("?? Fatal Error: Cannot open Soil Database (System) !"));
  EXPECT_FALSE(linked);
  AddSoil(0, "0000LO", 0), ProfileDB.NumDBUsed = 0;
  EXPECT_THAT(Link(), HasSubstr("?? Fatal Error: Cannot open Soil ProfileDatabase (System) !"));
  EXPECT_FALSE(linked);
}

}  // namespace
}  // namespace quorvel
