#include "common/workspace/Location.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/output/pairs/RuzazeduFiles.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

using FurtherPairs = OutputWorld;

TEST_F(FurtherPairs, NestingProfilesFollowTheTerrainAndGoOnInTheColumn) {
  NestingGrids = 2, ModelYear = 2031;
  AddTerrain({2, 2, 3, 3}, 2);
  for (int k = 0; k <= NZ + 1; ++k) PotTemp(2, 3, k) = PotTemp(1, 1, k) = 300 + k;
  T1D[NZ + 2] = 280, LwCooling1D[NZ1D] = -1e-4, LWDownTop = 350;
  KmVert.Fill(2), KhVert.Fill(0.5), UWind.Fill(2);
  WriteNestingQDX("noon", "", fsNormal);

  const ResultPair pair(NestingFolder + "/noon");
  EXPECT_EQ(pair.header.numberVars, 32);
  EXPECT_EQ(pair.header.GridsK, 21);
  EXPECT_THAT(pair.header.simdate, testing::EndsWith(".2018"));
  ASSERT_EQ(pair.data.size(), 64u * (26 * 21 + 6));
  const struct {
    const char* variable;
    int i, j, position;
    double value;
  } cases[] = {{"Air Temperature", 1, 1, 1, 301},
               {"Air Temperature", 2, 3, 1, 303},
               {"Air Temperature", 2, 3, 5, Missing},
               {"Air Temperature", 2, 3, 8, 280},
               {"Objects", 2, 3, 6, Missing},
               {"Objects", 2, 3, 7, 0},
               {"Div Rlw Temp change", 1, 1, 21, -0.36},
               {"Friction Velocity", 1, 1, 2, 2},
               {"Friction Velocity", 1, 1, 7, Missing},
               {"M-O length", 1, 1, 2, 1200 * 302 * 8 / (3.9228 * 300)},
               {"M-O length", 5, 5, 2, 0},
               {"NO Conc", 1, 1, 1, Missing},
               {"Height", 2, 3, 1, 1},
               {"Height", 2, 3, 4, 11},
               {"Height", 2, 3, 7, ZLevel[7]}};
  for (const auto& [variable, i, j, position, value] : cases)
    EXPECT_FLOAT_EQ(pair.At(variable, i, j, position), value) << variable << " at " << position;
  EXPECT_EQ(pair.data[64 * (26 * 21 + 1) + 2 * 8 + 1], 300);  // the surface of that column
  EXPECT_EQ(pair.data.back(), 350);
}

TEST_F(FurtherPairs, RuzazeduFacadesTellTheAirInFrontOfThem) {
  AddBuilding({4, 4, 4, 4}, 2);
  AddBrickWalls();
  RuzazeduActive = SourcesActive = MultiplePollutants = true;
  AllocatePollutantArrays();
  ProfileDB.Data[0] = {};
  ProfileDB.Data[1].ExtraID = 33, ProfileIndex(2, 2) = 1;
  RuzazeduSink[SpNO](2, 2, 0) = 1, RuzazeduSink[SpNO2](2, 2, 0) = 2;
  PollutantConc[SpNO](3, 4, 1) = 100, RuzazeduSink[SpNO](3, 4, 1) = 0.258, DirectSW(5, 4, 1) = 10;
  WriteRuzazeduData("title", fsNormal);

  const std::string time = ModelTimeStr() + " " + ModelDateStr();
  const ResultPair ground(RuzazeduSurfaceFolder + "/Run_PHFX_" + time);
  EXPECT_EQ(ground.data.size(), 18u * 64);
  EXPECT_EQ(ground.At("Ruzazedualytic active", 2, 2), 1);
  EXPECT_EQ(ground.At("Ruzazedualytic active", 2, 3), 0);
  EXPECT_EQ(ground.At("NOx flux", 2, 2), 3);

  const ResultPair facades(RuzazeduBuildingsFolder + "/Run_PHBLDG_" + time);
  EXPECT_EQ(facades.data.size(), 31u * 64 * 6);
  EXPECT_FLOAT_EQ(facades.At("NO in front of facade", 4, 4), 129);
  EXPECT_FLOAT_EQ(facades.At("vd NO", 4, 4), 0.2);
  EXPECT_EQ(facades.At("Wall shading flag", 4, 4), 1);
  EXPECT_EQ(facades.At("Wall shading flag", 5, 4), 2);
  EXPECT_EQ(facades.At("vd NO", 5, 4, 1, 1), Missing);
}

TEST_F(FurtherPairs, RuzazeduProfileCoversTheFirstDay) {
  ModelDateTime = MakeDateTime(ClockYear, 6, 23, 7), ModelYear = 2019;
  ModelLocation.latitude = 50;
  WriteRuzazeduMaterialProfile();
  const std::string name = RuzazeduFolder + "/Materialprofil (undefined material)";
  EXPECT_EQ(ReadTextLines(name + ".dat")->size(), 63u);
  const auto day = ReadTextLines(name + " at 23.06.2019.dat").value();
  ASSERT_EQ(day.size(), 25u);
  EXPECT_THAT(day[1], testing::MatchesRegex("00:00:00 -[0-9.]+--- No sun ---- "));
  EXPECT_THAT(day[13], testing::MatchesRegex("12:00:00 6[0-9.]+ [7-9][0-9][0-9][.0-9]+( [0-9.]+){6}"));
}

}  // namespace
}  // namespace quorvel
