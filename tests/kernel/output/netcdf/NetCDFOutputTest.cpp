#include <sys/stat.h>

#include <cstdio>

#include "common/system/Paths.h"
#include "common/workspace/Location.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/netcdf/NetCDFFile.h"
#include "kernel/output/LostFiles.h"
#include "kernel/output/Output.h"
#include "kernel/output/netcdf/NetCDFOutput.h"
#include "kernel/setup/area/AreaInput.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::HasSubstr;
using testing::Not;

constexpr int Global = NetCDFFile::Global;

class NetCDFOutput : public OutputWorld {
 protected:
  void SetUp() override {
    Start(5, 4, 3, 2);
    OutputNetCDF = NetCDFAllInOneFile = true;
    ModelDateTime = MakeDateTime(2018, 6, 23, 6), ModelYear = 2025;
    ModelLocation = {.Name = "Köln", .latitude = 50.9, .longitude = 7, .timezoneLongitude = 7.5};
    GeorefLowerLeft = {356000, 5644000}, UTMZone = 32;
    ForgetLostFiles();
  }
  void TearDown() override { ReleaseNetCDFWriter(); }

  // An output of the run, after which an hour passes and the air gets a degree warmer. Returns the log.
  std::string Output(tSimFileState state = fsNormal, const std::string& marker = "") {
    PotTemp.Fill(273.15 + ++outputs);
    const std::string log = LogOf([&] { WriteOutputFiles("", marker, state); });
    ModelDateTime += std::chrono::hours(1);
    return log;
  }

  std::string Path(const std::string& time = "06") const {
    return NetCDFFolder + "/Run_2025-06-23_" + time + ".00.00.nc";
  }

  static std::vector<float> Values(const std::string& path, const std::string& name) {
    const NetCDFFile file(path, NetCDFFile::ReadOnly);
    return file.Read(file.VariableID(name));
  }
  static std::vector<float> Temperatures(const std::string& path) {
    const NetCDFFile file(path, NetCDFFile::ReadOnly);
    return file.Read(file.VariableID("T"), {{0, 2, 3, 4}, {file.DimensionLength("Time"), 1, 1, 1}});
  }

  // What the library's own tool makes of a file, with the storage of the variables.
  static std::string Dump(const std::string& path) {
    std::string text;
    FILE* pipe = popen(("ncdump -s '" + path + "'").c_str(), "r");
    for (int c; (c = std::fgetc(pipe)) != EOF;) text += char(c);
    EXPECT_EQ(pclose(pipe), 0);
    return text;
  }

  int outputs = 0;
};

TEST_F(NetCDFOutput, OneFileGrowsByARecordAndIsReadableInBetween) {
  WindDir = 10, ModelRotation = 30;
  Output(fsCheck);
  ModelDateTime -= std::chrono::hours(1), outputs = 0;
  Output(fsPanicDump, "PANIC");  // may come before the initial output
  EXPECT_THAT(Temperatures(Path()), ElementsAre(1));
  WindDir = 100;
  Output(fsInitialisation, " (initialisation)");
  Output();

  EXPECT_THAT(Temperatures(Path()), ElementsAre(1, 2, 3));
  EXPECT_THAT(Values(Path(), "Time"), ElementsAre(0, FloatNear(3599 / 3600.f, 1e-6), FloatNear(7199 / 3600.f, 1e-6)));
  const NetCDFFile file(Path(), NetCDFFile::ReadOnly);
  EXPECT_THAT(file.GetFloats(Global, "WindInflow"), ElementsAre(340, 70, 70));
  EXPECT_EQ(file.GetFloats(Global, "SunPositionAzimuth").size(), 3u);
  const std::string dump = Dump(Path());
  for (const char* line :
       {"Time = UNLIMITED ; // (3 currently)", "Time:units = \"Hours since 2025-06-23 06:00:00 1\"",
        "float T(Time, GridsK, GridsJ, GridsI)", "T:_ChunkSizes = 1, 3, 4, 5 ;", "T:_DeflateLevel = 1 ;",
        "SoilTemp:_ChunkSizes = 1, 19, 4, 5 ;", "int ZTopo(Time, GridsJ, GridsI)", "ZTopo:valid_max = 15000 ;",
        "PAR:units = \"umol m-2 s-1\"", ":LocationName = \"Köln\"", "GridsI = 1, 3, 5, 7, 9 ;", "EPSG:32632"})
    EXPECT_THAT(dump, HasSubstr(line));
}

TEST_F(NetCDFOutput, ARepeatedRegularOutputReplacesItsRecordButNoDump) {
  Output(fsInitialisation);
  for (const tSimFileState state : {fsPanicDump, fsNormal, fsNormal}) {
    Output(state);
    ModelDateTime -= std::chrono::hours(1);
  }
  EXPECT_THAT(Temperatures(Path()), ElementsAre(1, 2, 4));
  EXPECT_EQ(NetCDFFile(Path(), NetCDFFile::ReadOnly).GetFloats(Global, "WindInflow").size(), 3u);
}

TEST_F(NetCDFOutput, AFileForEachTimeHasNoTimeAxis) {
  NetCDFAllInOneFile = false;
  AddTerrain({1, 1, 1, 1}, 2);
  AddBuilding({3, 3, 2, 2}, 1);
  AddBrickWalls();
  WallElements[WallElementIndexX(3, 2, 1)].WallMicroClimate.Rad_Sw_Dir = 0.4;
  WallElements[WallElementIndexX(4, 2, 1)].WallMicroClimate.Rad_Sw_Dir = 0.5;
  Output(fsInitialisation, " (initialisation)");
  Output();
  EXPECT_TRUE(FileExists(NetCDFFolder + "/Run_ (initialisation)2025-06-23_06.00.00.nc"));

  const std::string dump = Dump(Path("07"));
  EXPECT_THAT(dump, Not(HasSubstr("(Time")));
  for (const char* line : {"T:_ChunkSizes = 1, 4, 5 ;", "TSurf:_ChunkSizes = 1, 5 ;", ":WindInflow = "})
    EXPECT_THAT(dump, HasSubstr(line));
  EXPECT_EQ(Values(Path("07"), "DEMOffset").front(), 2);
  const std::vector<float> flags = Values(Path("07"), "XFac_WallShadingFlag");
  EXPECT_THAT(std::span(flags).subspan(5, 5), ElementsAre(-999, -999, 1, 0, -999));
}

// Turned by 90 degrees the grid's y axis points east, and its x axis south.
TEST_F(NetCDFOutput, ATurnedAreaInTheSouthWithoutAZone) {
  ModelLocation = {.Name = "", .latitude = -33.45, .longitude = -70.66};
  GeorefLowerLeft = {345700, 6297600}, UTMZone = -1, ModelRotation = 90;
  Output();
  EXPECT_EQ(Values(Path(), "UTM_X").back(), 345700 + 6);
  EXPECT_EQ(Values(Path(), "UTM_Y").back(), 6297600 - 8);
  EXPECT_NEAR(Values(Path(), "Lon").back(), -70.66, 0.002);
  EXPECT_NEAR(Values(Path(), "Lat").back(), -33.45, 0.002);

  const NetCDFFile file(Path(), NetCDFFile::ReadOnly);
  const int mapping = file.VariableID("transverse_mercator");
  EXPECT_EQ(file.GetInt(Global, "UTMZone"), 19);
  EXPECT_EQ(file.GetText(mapping, "epsg_code"), "EPSG:32719");
  EXPECT_EQ(file.GetFloat(mapping, "false_northing"), 1e7);
  EXPECT_EQ(file.GetFloat(mapping, "longitude_of_central_meridian"), -69);
  EXPECT_EQ(file.GetFloat(mapping, "angle_of_rotation_from_east_to_x"), -90);
}

TEST_F(NetCDFOutput, AFailureCostsOneOutput) {
  std::filesystem::remove(NetCDFFolder);
  folder.Write("NetCDF", "a file in place of the folder");
  EXPECT_THAT(Output(fsInitialisation), HasSubstr("!! Error: Could not write NetCDF file " + Path() + ": "));
  EXPECT_EQ(LostFileCount(), 1);
  std::filesystem::remove(NetCDFFolder);
  Output();

  std::filesystem::rename(Path("07"), folder / "away");
  EXPECT_THAT(Output(), HasSubstr(Path("07") + ": No such file or directory"));
  std::filesystem::rename(folder / "away", Path("07"));
  Output();
  EXPECT_THAT(Temperatures(Path("07")), ElementsAre(2, 4));
}

TEST_F(NetCDFOutput, APipeOfItsNameStays) {
  std::filesystem::create_directories(NetCDFFolder);
  ASSERT_EQ(mkfifo(Path().c_str(), 0600), 0);
  EXPECT_THAT(Output(), HasSubstr(Path() + ": a device or a pipe has its name"));
  EXPECT_TRUE(std::filesystem::is_fifo(Path()));
}

}  // namespace
}  // namespace quorvel
