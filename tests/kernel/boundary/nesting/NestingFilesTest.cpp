#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>

#include "common/text/Strings.h"
#include "kernel/model/Clock.h"
#include "kernel/netcdf/NetCDFFile.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/HostFiles.h"
#include "tests/kernel/HostModel.h"
#include "tests/kernel/LogOf.h"

namespace quorvel {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr int Columns = 4, Rows = 3;

class NestingFiles : public testing::Test {
 protected:
  NestingFiles() { ModelDateTime = start; }

  // Every value tells its row, step, level and column; two borders agree in their corner.
  static tNSTGuest Numbered(tDataOrigin origin, const std::vector<int>& minutes = {0, 60}) {
    tNSTGuest data =
        HostData(origin, Columns, Rows, {2, 10}, minutes, [](const HostPlace& at, tInflowProfile& profile) {
          const int i = RunsAlongI(at.border) ? at.index : at.border == fLeft ? 0 : Columns - 1;
          const int j = !RunsAlongI(at.border) ? at.index : at.border == fFront ? 0 : Rows - 1;
          for (int row = 1; row < tInflowProfile::RowCount; ++row)
            profile.fProfileData(row, at.level) =
                float(1000 * row + 100 * at.step + 10 * i + j) + 0.25f * float(at.level);
          profile.setInflowValue(at.level, 0);
          profile.fZTopo = float(100 * at.step + 10 * i + j);
          profile.fHostPositionX = float(i) + 0.5f, profile.fHostPositionY = float(j) + 0.25f;
        });
    float number = 0;
    for (tNestTimeStep& step : data.fNestTimeStepList)
      for (const auto value : data.GivenSkyValues()) step.*value = ++number;
    data.fdX = 3, data.fdY = 4;
    return data;
  }

  // Times, sky and profiles as a list, to compare two data sets.
  static std::vector<double> Contents(const tNSTGuest& data) {
    std::vector<double> values{double(data.fDataOrigin)};
    for (const tNestTimeStep& step : data.fNestTimeStepList) {
      values.push_back(double(step.fDateTime.time_since_epoch().count()));
      for (const tSkyValues& sky : {RadiationOfStep, CloudsOfStep})
        for (const auto value : sky) values.push_back(step.*value);
      for (const tInflowBorder border : AllBorders)
        for (const tInflowProfile& profile : step.Profiles(border))
          for (int row = 0; row < profile.fProfileData.SizeI(); ++row)
            for (int k = 0; k < profile.getHeightLevelCount(); ++k) values.push_back(profile.fProfileData(row, k));
    }
    return values;
  }

  static tNSTGuest Reversed(tNSTGuest data) {
    std::ranges::reverse(data.fNestTimeStepList);
    for (tNestTimeStep& step : data.fNestTimeStepList)
      for (const tInflowBorder border : AllBorders) std::ranges::reverse(step.Profiles(border));
    return data;
  }

  bool Load(const std::string& path) {
    loaded = {};
    return WithLog(log,
                   [&] { return path.ends_with(".nc") ? loaded.LoadFromNetCDFFile(path) : loaded.LoadFromFile(path); });
  }
  bool LoadText(const std::string& text) { return Load(folder.Write("host.nst", text)); }
  bool LoadCDL(const std::string& cdl) {
    EXPECT_TRUE(Ncgen(cdl, netCDF));
    return Load(netCDF);
  }

  const DateTime start = MakeDateTime(2019, 7, 22, 6);
  TemporaryFolder folder;
  const std::string netCDF = folder / "host.nc";
  tNSTGuest loaded;
  std::string log;
};

// --- Text ------------------------------------------------------------------------------------------------------------

TEST_F(NestingFiles, TextInAnyOrder) {
  ASSERT_TRUE(LoadText(NestingText(Reversed(Numbered(fQuorvel))))) << log;
  EXPECT_EQ(Contents(loaded), Contents(Numbered(fQuorvel)));
  EXPECT_EQ(loaded.fNestTimeStepList[0].fWindInflow, -999);
  EXPECT_EQ(loaded.fNestTimeStepList[0].fInflowRear[0].fZTopo, -999);
  EXPECT_EQ(loaded.fdX, 1);

  ASSERT_TRUE(LoadText(ReplaceAll(NestingText(Numbered(fWRF, {})), "<dataOrigin> 1", "<dataOrigin> 7")));
  EXPECT_EQ(Contents(loaded), Contents({}));
}

TEST_F(NestingFiles, TextWithTwoStepsOfOneTimeAndAProfileWithoutAStep) {
  std::string text = NestingText(Numbered(fQuorvel, {0, 0, 60}));
  text.replace(text.rfind("07:00:00"), 8, "07:00:01");
  ASSERT_TRUE(LoadText(text));
  EXPECT_THAT(log, HasSubstr("** [NESTING]: Steps skipped"));
  ASSERT_EQ(loaded.fNestTimeStepList.size(), 2u);
  EXPECT_EQ(loaded.fNestTimeStepList[0].fdirRad, 1);
  EXPECT_EQ(loaded.fNestTimeStepList[0].fInflowRight.size(), 2u * Rows);
  EXPECT_EQ(loaded.fNestTimeStepList[1].fInflowRight.size(), Rows - 1u);
}

TEST_F(NestingFiles, TextOfMoreThan20000Elements) {
  ASSERT_TRUE(LoadText(NestingText(HostData(fWRF, 2600, 2500, {10}, {0, 60}))));
  EXPECT_EQ(loaded.fNestTimeStepList.at(1).fInflowRight.size(), 2500u);
}

TEST_F(NestingFiles, DamagedText) {
  const std::string sound = NestingText(Numbered(fQuorvel));
  for (const auto& [from, to, reason] : {std::tuple{"22.07.2019", "22.13.2019", "is no valid date"},
                                         {",2132.25,", ",2#32.25,", "\"2#32.25\" is read as 2"},
                                         {",2132.25,", ",", "has 24 values instead of 25"},
                                         {"dataJ=\"2\"", "dataJ=\"2000000000\"", "profileData"},
                                         {"<dirRad> 1", "<dirRad> one", "dirRad"}}) {
    EXPECT_FALSE(LoadText(ReplaceAll(sound, from, to))) << to;
    EXPECT_THAT(log, HasSubstr(reason));
  }
  for (std::size_t length = 0; length < sound.rfind("</"); length += 97)
    EXPECT_FALSE(LoadText(sound.substr(0, length))) << length;
}

TEST_F(NestingFiles, SavedTextLoads) {
  tNSTGuest data = Reversed(Numbered(fQuorvel));
  data.fNestTimeStepList[0].fWindInflow = 123.5;
  data.SaveToFile(folder / "saved.nst");
  ASSERT_TRUE(Load(folder / "saved.nst")) << log;
  EXPECT_EQ(Contents(loaded), Contents(Numbered(fQuorvel)));
  EXPECT_EQ(std::tuple(loaded.fFiletype, loaded.fVersion, loaded.fEncryptionLevel, loaded.fdY, loaded.fGridsII),
            std::tuple("%------------QUORVEL Nesting", 1, 6, 4, Columns));
  const tNestTimeStep& last = loaded.fNestTimeStepList[1];
  const tInflowProfile& profile = last.fInflowRight[1];
  EXPECT_EQ(std::tuple(last.fWindInflow, profile.fZTopo, profile.fHostPositionX, profile.fHostPositionY),
            std::tuple(123.5, 131, 3.5, 1.25));
  EXPECT_THAT(folder.Read("saved.nst"), HasSubstr("    2.0000, 1000.0000, 2000.0000,"));
  EXPECT_THROW(data.SaveToFile(folder / "no folder/saved.nst"), std::runtime_error);
}

// --- NetCDF ----------------------------------------------------------------------------------------------------------

TEST_F(NestingFiles, NetCDFOfAnotherProducer) {
  for (const tDataOrigin origin : {fQuorvel, fCosmo}) {
    ASSERT_TRUE(LoadCDL(NestingCDL(Numbered(origin)))) << log;
    EXPECT_EQ(Contents(loaded), Contents(Numbered(origin)));
  }
  EXPECT_EQ(std::tuple(loaded.fdX, loaded.fdY, loaded.fGridsII, loaded.fGridsJJ), std::tuple(3, 4, Columns, Rows));
  const auto placeOf = [this](tInflowBorder border) {
    const tInflowProfile& profile = loaded.fNestTimeStepList[1].Profiles(border)[1];
    return std::tuple(profile.fGridPositionI, profile.fGridPositionJ, profile.fZTopo);
  };
  EXPECT_EQ(placeOf(fFront), std::tuple(1, 0, 110));
  EXPECT_EQ(placeOf(fRear), std::tuple(1, Rows, 112));
  EXPECT_EQ(placeOf(fLeft), std::tuple(0, 1, 101));
  EXPECT_EQ(placeOf(fRight), std::tuple(Columns, 1, 131));
}

TEST_F(NestingFiles, NetCDFTimesAreWholeMinutesInOrder) {
  const std::string cdl = NestingCDL(Numbered(fQuorvel, {0, 1, 2, 3}));
  ASSERT_TRUE(LoadCDL(ReplaceAll(cdl, "0.00000000,1.00000000,2.00000000,3.00000000", "59.98, 0.5, 1.5, 2.5")));
  std::vector<std::pair<DateTime, float>> steps;
  for (const tNestTimeStep& step : loaded.fNestTimeStepList) steps.emplace_back(step.fDateTime, step.fdirRad);
  EXPECT_THAT(steps,
              ElementsAre(testing::Pair(start, 4), testing::Pair(start + 2min, 7), testing::Pair(start + 1h, 1)));
}

TEST_F(NestingFiles, ForeignNetCDF) {
  const std::string sound = NestingCDL(Numbered(fWRF));
  const std::string header = sound.substr(0, sound.find("data:")) + "}";
  for (const auto& [cdl, reason] :
       {std::pair{ReplaceAll(sound, "GridsK", "Levels"), "GridsK: "},
        {ReplaceAll(sound, "HO2Conc", "Other"), "HO2Conc: "},
        {ReplaceAll(sound, "SizeDY", "Other"), "SizeDY: "},
        {ReplaceAll(sound, ":DataOrigin = 1", ":DataOrigin = 0"), "QSWDirHor: "},
        {ReplaceAll(sound, "CloudsHigh = ", "CloudsHigh = 1.,"), "CloudsHigh: Not one value for each step"},
        {ReplaceAll(sound, "2019-07-22 06:00:00", "the start"), "names no date and time"},
        {ReplaceAll(sound, "2019-07-22", "2019-02-30"), "names no date and time"},
        {ReplaceAll(sound, "Minutes since", "seconds since"), "doesn't count minutes"},
        {ReplaceAll(sound, "Ri(Time, GridsK, GridsJ, GridsI)", "Ri(Time, GridsK, GridsI, GridsJ)"), "Ri: It has other"},
        {header, "A step has no valid time"},
        {"netcdf vast {\ndimensions:\nTime = 2000000 ; GridsK = 2000000 ; GridsJ = 2000000 ; GridsI = 2 ;\n}",
         "memory"}}) {
    EXPECT_FALSE(LoadCDL(cdl)) << reason;
    EXPECT_THAT(log, HasSubstr(reason));
    EXPECT_TRUE(loaded.fNestTimeStepList.empty());
  }
}

TEST_F(NestingFiles, SavedNetCDFLoads) {
  for (const tDataOrigin origin : {fQuorvel, fWRF}) {
    tNSTGuest data = Reversed(Numbered(origin));
    data.fNestTimeStepList[0].fInflowFront[0].setTValue(0, 1);  // a corner, which the right border writes over
    data.SaveToNetCDFFile(netCDF);
    ASSERT_TRUE(Load(netCDF)) << log;
    EXPECT_EQ(Contents(loaded), Contents(Numbered(origin)));
    EXPECT_EQ(loaded.fNestTimeStepList[1].fInflowRear[2].fZTopo, 122);
  }
  const NetCDFFile file(netCDF, NetCDFFile::ReadOnly);
  EXPECT_THAT(file.Read(file.VariableID("GridsI")), ElementsAre(0.5, 1.5, 2.5, 3.5));
  EXPECT_THAT(file.Read(file.VariableID("GridsJ")), ElementsAre(0.25, 1.25, 2.25));
  EXPECT_THAT(file.Read(file.VariableID("T"), {{0, 0, 1, 0}, {1, 1, 1, 4}}), ElementsAre(1001, -999, -999, 1031));
  EXPECT_EQ(file.VariableID("HO2Conc"), 28);
  EXPECT_EQ(file.GetFloat(file.VariableID("NOConc"), "valid_max"), 1e6);
  EXPECT_EQ(file.GetFloat(file.VariableID("transverse_mercator"), "longitude_of_central_meridian"), -183);
  EXPECT_THROW(file.GetFloats(file.VariableID("Time"), "QSWDirHor"), NetCDFError);
}

TEST_F(NestingFiles, SavedNetCDFDropsTheFirstSecondAndNoOther) {
  for (const auto& [second, units] :
       {std::pair{1s, "Minutes since 2019-07-22 06:00:00"}, {2s, "Minutes since 2019-07-22 06:00:02"}}) {
    ModelDateTime = start + second;
    Numbered(fQuorvel).SaveToNetCDFFile(netCDF);
    const NetCDFFile file(netCDF, NetCDFFile::ReadOnly);
    EXPECT_EQ(file.GetText(file.VariableID("Time"), "units"), units);
    EXPECT_FLOAT_EQ(file.Read(file.VariableID("Time"))[1], second == 1s ? 60 + 1.f / 60 : 60);
  }
}

TEST_F(NestingFiles, FailedSaveOfNetCDFNamesThePathAndLeavesNothing) {
  const auto fails = [](tNSTGuest data, const std::string& path) {
    EXPECT_THAT([&] { data.SaveToNetCDFFile(path); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr(path)));
  };
  const std::string deep = folder / std::string(200, 'a') + "/" + std::string(200, 'b');
  fails(Numbered(fWRF), deep + "/host.nc");
  std::filesystem::create_directories(deep);
  fails(Numbered(fWRF), deep);  // written, but a folder has its name
  EXPECT_EQ(std::distance(std::filesystem::recursive_directory_iterator(folder.Path()), {}), 2);

  Numbered(fWRF).SaveToNetCDFFile(deep + "/host.nc");
  tNSTGuest narrow = Numbered(fWRF);
  narrow.fNestTimeStepList[1].fInflowRear.pop_back();
  fails(narrow, deep + "/host.nc");
  fails({}, deep + "/host.nc");
  EXPECT_TRUE(Load(deep + "/host.nc"));
}

}  // namespace
}  // namespace quorvel
