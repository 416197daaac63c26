#include <sys/resource.h>

#include <csignal>
#include <numeric>

#include "common/workspace/Location.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/objects/AirFilters.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class ResultPairs : public OutputWorld {};

// Every value lies where the readers look for it, with and without the nesting border.
TEST_F(ResultPairs, LayoutAndBorder) {
  NestingGrids = 2;
  DX[3] = 5, DY[1] = 7;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ; ++k) UWind(i, j, k) = 100 * i + 10 * j + k;
  for (const int border : {2, 0}) {
    IncludeNestingGrids = border == 0;
    WriteAtmosphereQDX("Pair", "", fsNormal);
    const ResultPair pair(AtmosphereFolder + "/Pair");
    EXPECT_EQ(pair.header.GridsI, 8 - 2 * border);
    EXPECT_EQ(pair.header.GridsJ, 8 - 2 * border);
    EXPECT_EQ(pair.header.sizedx[2 - border], 5);
    EXPECT_EQ(pair.header.sizedy[0], border == 0 ? 7 : 2);
    ASSERT_EQ(pair.data.size(), std::size_t(37 * pair.header.GetLayerSize()));
    EXPECT_EQ(pair.At("Flow u", 3 - border, 4 - border, 5), 345);
    EXPECT_EQ(pair.At("Flow u", 6 - border, 3 - border, 1), 631);
  }
}

TEST_F(ResultPairs, HeaderTellsWhereAndWhen) {
  ModelLocation = {"Essen", 51.5, 7, 15, 0, ""};
  ModelYear = 2021, ModelRotation = 30, WindDir = 10, RunID = "run 7";
  for (const int hour : {6, 23}) {
    ModelDateTime = MakeDateTime(ClockYear, 6, 21, hour);
    const tSunVector sun = CalcSunPosition(ModelDateTime);
    EXPECT_EQ(sun.height > 0, hour == 6);
    WriteRadiationQDX("Pair", "Test 12.00", fsPanicDump);
    const TQDXFile header = ResultPair(RadiationFolder + "/Pair").header;
    EXPECT_NEAR(header.Sunposition, hour == 6 ? sun.azimuth : -999, 1e-4);
    EXPECT_EQ(header.WindInflow, 340);
    EXPECT_EQ(header.simdate + " " + header.simtime, hour == 6 ? "21.06.2021 06.00.00" : "21.06.2021 23.00.00");
    EXPECT_EQ(header.SimBaseID, "Run_RD_");
    EXPECT_EQ(header.Title, "Test 12.00");
    EXPECT_EQ(header.SimFileState, fsPanicDump);
    EXPECT_EQ(header.fileContent, fcRadiation);
    EXPECT_EQ(header.Locationname + " " + header.SimGUID, "Essen run 7");
    EXPECT_EQ(header.ModelRotation, 30);
  }
}

TEST_F(ResultPairs, WindDirection) {
  EXPECT_EQ(CalcWindDirection(0, 1), 180);
  EXPECT_EQ(CalcWindDirection(0, -1), 0);
  EXPECT_EQ(CalcWindDirection(1, 0), 270);
  EXPECT_EQ(CalcWindDirection(-1, 0), 90);
  SetWind(Wind{1, 0, 0});
  ModelRotation = 100;
  EXPECT_EQ(WindDirectionAtCell(3, 3, 3), 10);  // 270 + 100
  ModelRotation = -280;
  EXPECT_EQ(WindDirectionAtCell(3, 3, 3), 350);
}

// Each file knows more kinds of objects than the one before.
TEST_F(ResultPairs, ObjectCodes) {
  AddBuilding({2, 2, 2, 2}, 2);
  AddTerrain({3, 3, 3, 3}, 2);
  const auto codes = [](int i, int j, int k) {
    return std::vector{VegetationFileObjectCode(i, j, k), PollutantFileObjectCode(i, j, k),
                       RadiationFileObjectCode(i, j, k), AtmosphereFileObjectCode(i, j, k),
                       FacadeFileObjectCode(i, j, k)};
  };
  EXPECT_THAT(codes(5, 5, 1), ElementsAre(0, 0, 0, 0, 0));
  EXPECT_THAT(codes(2, 2, 1), ElementsAre(1, 1, 1, 1, 1));
  EXPECT_THAT(codes(3, 3, 1), ElementsAre(2, 2, 2, 2, 2));
  for (const auto& [leaves, code] : {std::pair(0.49, 11), {0.5, 12}, {1.0, 13}, {1.5, 14}, {2.0, 15}, {9.0, 15}}) {
    LADField(5, 5, 1) = leaves;
    EXPECT_EQ(codes(5, 5, 1), std::vector(5, code));
  }

  SourceCell.Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  SourceCell.Fill(Missing);
  EmissionRate[1].Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  SourceCell(5, 5, 1) = 0, EmissionRate[1](5, 5, 1) = 3;
  EXPECT_THAT(codes(5, 5, 1), ElementsAre(15, 4, 4, 4, 4));

  SprayActive = true;
  SpraySource.Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  SpraySource(5, 5, 1) = 1;
  EXPECT_THAT(codes(5, 5, 1), ElementsAre(15, 4, 3, 3, 3));

  tVLRObject filter("VLO000001", 5, 5);
  ObjectsActive = true;
  ObjectGrid.Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
  ObjectGrid(5, 5, 1) = &filter;
  EXPECT_THAT(codes(5, 5, 1), ElementsAre(15, 4, 3, 101, 3));
  GetObjectsManager().ClearObjectGrids();
  SpraySource = {}, SprayActive = false;
  SourceCell = {}, EmissionRate[1] = {};
}

// The size of files is limited as a full disk would do it: the old file stays, the log names the new one.
TEST_F(ResultPairs, FullDisk) {
  WriteAtmosphereQDX("Pair", "first", fsNormal);
  const auto files = Files();
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  const rlimit small{20000, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  const std::string log = LogOf([] { WriteAtmosphereQDX("Pair", "second", fsNormal); });
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);
  EXPECT_EQ(log, "!! Error: Could not write output file " + AtmosphereFolder + "/Pair.QDT\n");
  EXPECT_EQ(Files(), files);
  EXPECT_EQ(ResultPair(AtmosphereFolder + "/Pair").header.Title, "first");
}

// Names from input files stay inside the folder of their topic.
TEST_F(ResultPairs, OddNames) {
  WriteRadiationQDX("../../Linden/Oak 12:00", "", fsNormal);
  EXPECT_THAT(Files(), ElementsAre("radiation/.._.._Linden_Oak 12_00.QDT", "radiation/.._.._Linden_Oak 12_00.QDX"));
}

}  // namespace
}  // namespace quorvel
