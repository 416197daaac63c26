#include <gmock/gmock.h>

#include <functional>
#include <regex>

#include "common/text/Strings.h"
#include "common/workspace/Location.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/runcontrol/ModelWorldSetup.h"
#include "kernel/setup/description/ApplyDescription.h"
#include "kernel/setup/description/VOZOFile.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/DatabaseFile.h"
#include "tests/kernel/FirstProject.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {

namespace {

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

// A change of the first project, which also gets a database of its own.
struct Change {
  std::string file, from, to;
};

std::string Keys(const std::vector<std::string>& keys) {
  std::string text;
  for (const std::string& key : keys) text += std::regex_replace(key, std::regex("(.*)=(.*)"), "<$1> $2 </$1>\n");
  return text;
}
Change AddElement(const std::string& file, const std::string& element, const std::vector<std::string>& keys) {
  const std::string end = "</QUORVEL_Datafile>";
  return {file, end, "<" + element + ">\n" + Keys(keys) + "</" + element + ">\n" + end};
}
Change Section(const std::string& element, const std::string& key) { return AddElement("Noon.vozo", element, {key}); }
Change Item(const std::string& kind, const std::vector<std::string>& keys) { return AddElement("own.qdb", kind, keys); }
Change Main(const std::string& key) { return {"Noon.vozo", "<mainData>\n", "<mainData>\n" + Keys({key})}; }
Change Area(const std::string& element, const std::string& key) {
  return {"House.INX", "<" + element + ">\n", "<" + element + ">\n" + Keys({key})};
}

class BadInput : public testing::Test {
 protected:
  // All of a run before its first step.
  bool Accepts(const Change& change) {
    auto files = FirstProjectFiles();
    files["First/own.qdb"] = ReplaceAll(files["First/project.infox"], "infoX", "DATA");
    std::string& changed = files["First/" + change.file];
    changed.replace(changed.find(change.from), change.from.size(), change.to);
    for (const auto& [name, text] : files) folder.Write(name.substr(name.find('/') + 1), text);

    EmptyWorld(3, 3, 3, 1);
    testing::internal::CaptureStdout();
    tVOZOFile description;
    const bool accepted = InitDB(ShippedDatabase(), folder / "own.qdb") &&
                          description.LoadFromFile(folder / "Noon.vozo", false) && ApplyVOZOFile(description) &&
                          BuildModelWorld();
    log = ReplaceAll(testing::internal::GetCapturedStdout(), folder / "", "");
    return accepted;
  }

  TemporaryFolder folder;
  std::string log;
};

TEST_F(BadInput, ValuesThatCannotBe) {
  const auto lai = [] { return GreeningDB.Data[GreeningDB.GetDBIndexbyID("0000G1")].LAI; };
  const auto z0 = [] { return Z0Grid(6, 6); };
  const struct {
    Change change;
    std::string line;
    std::function<double()> value;  // none: the run is refused
    double repaired = 0;
  } cases[] = {
      {Main("T_H=20"), "** Noon.vozo: T_H is 20, possible is 180 to 400 K. It takes its default",
       [] { return Temp2500m; }, 294.15},
      {Main("Q_2m=-5"), "** Noon.vozo: Q_2m is -5,", [] { return RelHum2m; }, 50},
      {Main("z0=0"), "** Noon.vozo: z0 is 0,", [] { return RoughnessLength; }, 0.001},
      {Section("Soil", "tempUpperlayer=20"), "** Noon.vozo: tempUpperlayer is 20,", [] { return SoilTempUpper; }, 293},
      {Section("Soil", "waterUpperlayer=0.5"), "** Noon.vozo: waterUpperlayer is 0.5,", [] { return SoilWaterUpper; },
       10},
      {Section("Building", "indoorTemp=20"), "** Noon.vozo: indoorTemp is 20,", [] { return IndoorTemp; }, 293},
      {Section("ModelTiming", "plantSteps=0"), "** Noon.vozo: plantSteps is 0,", [] { return PlantInterval; }, 600},
      {Section("Sources", "userPartDensity=-1"), "** Noon.vozo: userPartDensity is -1,",
       [] { return UserParticleDensity; }, 1},
      {Section("TimeSteps", "dt_step02=1e-6"), "** Noon.vozo: dt_step02 is 1e-06,", [] { return DtClass2; }, 1},
      {Section("RadScheme", "RayTraceStepWidthLowRes=1e-6"), "** Noon.vozo: RayTraceStepWidthLowRes is 1e-06,",
       [] { return RayTraceStepLowRes; }, 0.5},
      {Section("SimpleForcing", "TAir=300,20"), "** Noon.vozo: TAir is 20,",
       [] { return SimpleForcingT[0] + SimpleForcingT[1]; }, 593},
      {Area("locationData", "location_Latitude=95"), "** House.INX: location_Latitude is 95,",
       [] { return ModelLocation.latitude; }, 53},
      {Area("locationData", "location_Longitude=1e30"), "** House.INX: location_Longitude is 1e+30,",
       [] { return ModelLocation.longitude; }, 7.5},
      {Area("modelGeometry", "dx=1e-6"), "!! House.INX: dx is 1e-06,", {}},
      {Area("modelGeometry", "dz-base=0"), "** House.INX: dz-base is 0,", {}},
      {Item("PROFILE", {"ID=000000", "z0_Length=0"}), "** own.qdb, PROFILE 000000: z0_Length is 0,", z0, 0.01},
      {Item("PROFILE", {"ID=000000", "z0_Length=5000"}), "** own.qdb, PROFILE 000000: z0_Length is 5000,", z0, 0.01},
      {Item("GREENING", {"ID=G1", "LAI=-1"}), "** own.qdb, GREENING 0000G1: LAI is -1,", lai, 1.5},
      {Item("SOIL", {"ID=000000", "volumenw=-1"}), "!! own.qdb, SOIL 000000: volumenw is -1,", {}},
      {Item("SOIL", {"ID=UNUSED", "volumenw=-1"}), "** own.qdb, SOIL UNUSED: volumenw is -1,", [] { return NX; }, 15},
      {Item("SOIL", {"ID=000000", "versiegelung=1", "volumenw=-1"}), "** own.qdb, SOIL 000000: volumenw is -1,",
       [] { return SoilDB.Data[SoilDB.GetDBIndexbyID("000000")].volumenw; }, 2.2e6},
  };
  for (const auto& [change, line, value, repaired] : cases) {
    SCOPED_TRACE(line);
    EXPECT_EQ(Accepts(change), bool(value));
    EXPECT_TRUE(log.find("\n" + line) != log.npos);
    if (value) {
      EXPECT_NEAR(value(), repaired, 1e-6 * repaired);
    }
  }
}

// Such as heights over the sea. The grid has ten levels of 3 m.
TEST_F(BadInput, TerrainAndHousesAboveTheGrid) {
  const auto terrain = [](const std::string& height) -> Change {
    const std::string end = "</QUORVEL_Datafile>", zeros = "0,0,0,0,0\n";
    return {"House.INX", end,
            "<dem>\n<terrainheight type=\"matrix-data\" dataI=\"5\" dataJ=\"4\">\n" + zeros + zeros + zeros + height +
                ",0,0,0,0\n</terrainheight>\n</dem>\n" + end};
  };
  const auto house = [](const std::string& height) -> Change {
    return {"House.INX", "0,6,6,0,0", "0," + height + ",6,0,0"};
  };
  EXPECT_TRUE(Accepts(terrain("24")) && Accepts(house("24")));
  EXPECT_THAT(log, Not(HasSubstr("second-highest")));
  EXPECT_TRUE(Accepts(house("26")));
  EXPECT_THAT(log, HasSubstr("** Buildings reach the second-highest level of the grid, 25.5 m, in 1 columns"));
  for (const std::string height : {"26", "480"}) {
    EXPECT_FALSE(Accepts(terrain(height)));
    EXPECT_THAT(log, HasSubstr("!! The terrain reaches the second-highest level of the grid, 25.5 m, in "));
  }
}

TEST_F(BadInput, WhatIsReadAsSomethingElseIsSaid) {
  const std::string zTop = "<zTop type=\"matrix-data\" dataI=\"5\" dataJ=\"4\">", row = "    0,6,6,0,0\n";
  const struct {
    Change change;
    std::string line;
  } cases[] = {
      {Main("windSpeed=2,5"), "** Noon.vozo: windSpeed \"2,5\" is read as 2\n"},
      {Main("simDuration=1.5"), "** Noon.vozo: simDuration \"1.5\" is read as 1\n"},
      {Section("Building", "indoorConst=yes"), "** Noon.vozo: indoorConst \"yes\" is read as 0\n"},
      {AddElement("Noon.vozo", "FullForcing", {"fileName=Noon.forcing", "interpolationMethod=Cubic"}),
       "** Noon.vozo: interpolationMethod \"Cubic\" is read as linear\n"},
      {Section("SimpleForcing", "Qrel=50,5,60"), "** Noon.vozo: Qrel has 3 values instead of 24\n"},
      {Item("MATERIAL", {"ID=M1", "Density=1,5"}), "** own.qdb, MATERIAL 0000M1: Density \"1,5\" is read as 1\n"},
      {{"own.qdb", "</QUORVEL_Datafile>", "</QUORVEL_Datafile>\n<QUORVEL_Datafile>\n</QUORVEL_Datafile>"},
       "** own.qdb has a second file joined to its end."},
      {{"House.INX", zTop, "<zTop>"}, "** House.INX: zTop counts as empty: it lacks type=\"matrix-data\" dataI=\"5\""},
      {{"House.INX", "dataI=\"5\"", "dataI=\"6\""}, "** House.INX: zTop has 6 x 4 values instead of 5 x 4\n"},
      {{"House.INX", row, ""}, "** House.INX: zTop has 3 rows instead of 4\n"},
      {{"House.INX", row, row + row}, "** House.INX: zTop has more than 4 rows"},
      {{"House.INX", row, "0,6,6,0\n"}, "** House.INX: zTop row 2 has 4 values instead of 5\n"},
      {{"House.INX", row, "0,6,5,6,5,0,0\n"}, "** House.INX: zTop row 2 has 7 values instead of 5\n"},
      {{"House.INX", row, "0,6.5,6,0,0\n"}, "** House.INX: zTop row 2: \"6.5\" is read as 6\n"},
      {AddElement("House.INX", "sources2D", {"ID_source=1"}), "** House.INX: ID_sources is missing"},
      {Item("MATERIAL", {"ID=RENMED", "Absorption=0.6", "Reflection=0.85", "Transmission=0"}),
       "** MATERIAL RENMED: Absorption, Transmission and Reflection sum to 1.45 instead of 1"},
      {{"House.INX", "</QUORVEL_Datafile>", "<de"}, "** House.INX is cut off"},
      {{"own.qdb", "</QUORVEL_Datafile>", ""}, "** own.qdb is cut off"},
      {{"Noon.vozo", "</QUORVEL_Datafile>", "<!-- note -->\n</QUORVEL_Datafile>"}, "** Noon.vozo: The element <!-->"},
      {{"House.INX", "</soils2D>", ""}, "** House.INX: The element <soils2D>, or a tag in it, isn't closed"},
      {{"own.qdb", "</QUORVEL_Datafile>", "<note>\n</QUORVEL_Datafile>"}, "** own.qdb: The element <note>"},
  };
  for (const auto& [change, line] : cases) {
    EXPECT_TRUE(Accepts(change)) << line;
    EXPECT_TRUE(log.find("\n" + line) != log.npos) << line;
  }
}

TEST_F(BadInput, SoundFilesRaiseNoDoubt) {
  EXPECT_TRUE(Accepts(Main("simDuration=2.000")));
  EXPECT_THAT(log, Not(ContainsRegex("possible is|is read as|cut off|closed|instead of|counts as")));
}

}  // namespace
}  // namespace quorvel
