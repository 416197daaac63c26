#include <gmock/gmock.h>

#include "common/keyedfile/DataXStorage.h"
#include "kernel/databases/SoilDatabases.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/DatabaseFile.h"

namespace quorvel {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

std::vector<std::string> errors;
void KeepErrors(const std::string& text, const std::string& style) {
  if (style == "sterror") errors.push_back(text);
}

TEST(SoilDB, ImpossibleValuesAreRepaired) {
  errors.clear();
  tSoilDB soils(KeepErrors);
  const std::vector<std::string> valid = {"ns=0.4",     "nfc=0.2",      "nwilt=0.1", "matpot=-0.1",
                                          "hydro_lf=7", "volumenw=1.5", "b=4"};
  const auto soil = [&](std::vector<std::string> tags) {
    tags.insert(tags.end(), valid.begin(), valid.end());  // of two tags with one name the first counts
    return DatabaseItem{"SOIL", tags};
  };
  soils.InitDBSystem("Soil Database",
                     WriteDatabaseFile("soils.qdb", {soil({"ID=1", "Description=Mud", "ns=0", "b=0"}),
                                                     soil({"ID=2"}),
                                                     {"SOIL", {"ID=3", "versiegelung=1", "volumenw=2"}},
                                                     {"SOIL", {"ID=4", "versiegelung=1"}}}),
                     "");
  EXPECT_THAT(errors,
              ElementsAre("#5000: ID=000001 Name=Mud : This soil has an invalid saturation (ns<=0) value. Error needs "
                          "fixing !!",
                          "#5000: ID=000001 Name=Mud : This soil has an invalid b value. Error needs fixing !!",
                          "** One or more parameters of #5000: ID=000001 Name=Mud  are invalid.       **",
                          "** To continue, I set this soil to \"LOAM\" and go ahead... **",
                          "#5003: ID=000004 Name= : This soil has an invalid heat capacity (volumenw<=0) value. Set to "
                          "that of concrete !!"));
  EXPECT_FLOAT_EQ(soils.Data[0].ns, 0.451f);
  EXPECT_FLOAT_EQ(soils.Data[0].hydro_lf, 7e-6f);
  EXPECT_FLOAT_EQ(soils.Data[0].volumenw, 1.5e6f);
  EXPECT_FLOAT_EQ(soils.Data[1].ns, 0.4f);
  EXPECT_FLOAT_EQ(soils.Data[1].hydro_lf, 7e-6f);
  EXPECT_EQ(soils.Data[2].ns, 0);
  EXPECT_GT(soils.Data[3].volumenw, 1e6f);  // without it the ground would have no temperature
}

// Database files are in the Windows code page, and one of their tags is spelled with an umlaut.
TEST(ProfileDB, ReadsTagsBeyondAscii) {
  tProfileDB profiles;
  profiles.InitDBSystem("Profiles", WriteDatabaseFile("profiles.qdb", {{"PROFILE", {"ID=1", "Emissivit\xE4t=0.5"}}}),
                        "");
  EXPECT_FLOAT_EQ(profiles.Data[0].emissivitaet, 0.5f);
}

TEST(ProfileDB, LayersAndLegend) {
  tProfileDB profiles;
  std::string surplus = "soilprofil=9";
  for (int n = 1; n < 25; ++n) surplus += ",9";
  profiles.InitDBSystem(
      "Profiles",
      WriteDatabaseFile("profiles.qdb",
                        {{"PROFILE", {"ID=1", surplus, "Irrigated=1"}},
                         {"PROFILE", {"ID=2", "soilprofil=1,2,", "Irrigated=2", "Description=Street"}}}),
      "");
  EXPECT_THAT(profiles.Data[0].soilprofil, Each("000009"));
  EXPECT_TRUE(profiles.Data[0].Isirrigated);
  const auto& layers = profiles.Data[1].soilprofil;
  EXPECT_THAT(std::vector(layers.begin(), layers.begin() + 4), ElementsAre("000001", "000002", "000000", "000000"));
  EXPECT_EQ(layers.back(), "000000");
  EXPECT_FALSE(profiles.Data[1].Isirrigated);

  const std::string filename = ScratchPath("profiles.sldx");
  profiles.WriteDB2SLDFile(filename);
  TDataXStorage legend;
  EXPECT_EQ(legend.GetDataXFileMetadata(filename).ContentInfo, "SLDX VISTREL Speciallayer Definition file");
  legend.InitXFileReader(filename);
  ASSERT_EQ(legend.Collectelements("SLD_element"), 2);
  EXPECT_EQ(legend.GetTagValueAsInt(1, "ID", 0), 2001);
  EXPECT_EQ(legend.GetTagValueAsString(1, "title", ""), "Street");
}

}  // namespace
}  // namespace quorvel
