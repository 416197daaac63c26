#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>
#include <optional>
#include <set>

#include "common/results/ResultValues.h"
#include "common/text/Strings.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "tests/kernel/HostFiles.h"
#include "tests/kernel/HostModel.h"
#include "tests/kernel/KeyedText.h"
#include "tests/kernel/output/OutputWorld.h"
#include "tests/program/Installation.h"
#include "tests/program/SmallProject.h"

namespace quorvel {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

// Whole runs of an hour whose borders come from a larger model. Its data have the real year and end with the run.

constexpr int Size = Columns + 4, Middle = Size / 2;  // with the nesting cells
const std::vector<float> OwnLevels{0, 1.5, 4.5, 7.5, 10.5, 13.5, 16.5, 19.5, 22.5, 25.5, 28.5, 100, 500, 2500};
const std::vector<float> WeatherLevels{12, 40, 100, 500, 1500};

std::string House(int i, int j) { return i >= 4 && i <= 5 && j >= 4 && j <= 5 ? "9" : "0"; }

// One variable of a result, by cells counted from 0.
struct Values {
  std::vector<float> values;
  int size = 0;

  float operator()(int i, int j, int k) const { return values.at((k * size + j) * size + i); }
};

class NestedRun : public Kernel {
 protected:
  NestedRun() { ModelDateTime = MakeDateTime(2021, 6, 23, 11); }

  int Start(const std::string& name, const std::string& nesting, const std::string& sections = "") {
    root.Write("ws/house/area.INX", area);
    const std::string output = Element("OutputSettings", Tag("inclNestingGrids", "1") + Tag("writeSolarAccess", "0"));
    root.Write(
        "ws/house/" + name + ".vozo",
        SmallDescription("11:00:00", "1", (nesting.empty() ? "" : Element("Nesting", nesting)) + output + sections));
    return RunFile(name + ".vozo");
  }

  std::string AsText(const tNSTGuest& data) {
    root.Write("ws/house/host.nst", NestingText(data));
    return Tag("fileName", "host.nst");
  }
  std::string AsNetCDF(const tNSTGuest& data) {
    EXPECT_TRUE(Ncgen(NestingCDL(data), root / "ws/house/host.nc"));
    return Tag("fileName", "host.nc");
  }

  // At the end of the run, from the result of that folder that has the variable.
  Values Last(const std::string& folder, const std::string& variable) {
    Values last;
    std::string time;
    for (const auto& entry : fs::directory_iterator(root / ("ws/house/" + folder))) {
      TQDXFile header;
      if (entry.path().extension() != ".QDX" || header.ReadFile(entry.path().string()) != 0) continue;
      const ResultValues result(header);
      const float* values = result.Variable(variable);
      if (!values || header.SimFileState != fsNormal || header.simtime < time) continue;
      last = {{values, values + header.GridsI * header.GridsJ * header.GridsK}, header.GridsI};
      time = header.simtime;
    }
    EXPECT_THAT(time, testing::StartsWith("12.00.")) << variable;
    return last;
  }
  Values Air(const std::string& variable) { return Last("day_output/atmosphere", variable); }

  std::string area = SmallArea(NoBuilding, NoPlant, DefaultSoil);
};

// The host warms, moistens and stirs its air during the hour, more so in the north; its sun sets behind clouds.
TEST_F(NestedRun, TakesEveryBorderFromItsOwnModelInEitherKindOfFile) {
  tNSTGuest host = HostData(fQuorvel, Size, Size, OwnLevels, {0, 30, 60}, [](const HostPlace& at, tInflowProfile& p) {
    const int j = at.border == fFront ? 0 : at.border == fRear ? Size - 1 : at.index, k = at.level;
    const float change = float(at.step) / 2;
    p.setTValue(k, 293 + change * (2 + 0.1f * float(j)));
    p.setQspecValue(k, 7 + change * (1 + 0.1f * float(j)));
    p.setWindUValue(k, p.getWindUValue(k) * (1 + change / 2));
    p.setTKEValue(k, p.getTKEValue(k) * (1 + change * 1.25f));
    p.setEpsValue(k, p.getEpsValue(k) * (1 + change * 2.375f));
    p.setNO2Value(k, at.height > 30 ? Missing : 20 + 20 * change);
    p.setPM25Value(k, 500);  // not asked for
  });
  for (tNestTimeStep& step : host.fNestTimeStepList) step.fdirRad = 100, step.fdifRad = 50, step.flwRad = 380;
  host.fNestTimeStepList[0].fdirRad = 300;
  const std::string species = Tag("nestNO2", "1");
  const std::string sources =
      Element("Sources", Tag("userPolluType", "2") + Tag("isoprene", "1")) + Element("Background", Tag("PM_2_5", "5"));
  ASSERT_EQ(Start("day", AsText(host) + species, sources), 0) << log;

  const Values T = Air("Potential Air Temperature"), q = Air("Spec. Humidity"), u = Air("Flow u"), v = Air("Flow v");
  const Values E = Air("TKE"), eps = Air("Dissipation");
  const Values NO2 = Last("day_output/pollutants", "NO2 Concentration");
  const Values PM = Last("day_output/pollutants", "PM2.5 Concentration");
  const int k = 5;
  const tInflowProfile& end = host.fNestTimeStepList[2].fInflowLeft[0];
  for (const auto& [i, j] : {std::pair{0, 3}, {0, 10}, {Size - 1, 3}, {Middle, 0}, {Middle, Size - 1}}) {
    SCOPED_TRACE(testing::Message() << "border " << i << " " << j);
    EXPECT_NEAR(T(i, j, k) + 273.15, 295 + 0.1 * j, 1e-3);
    EXPECT_NEAR(q(i, j, k), 8 + 0.1 * j, 1e-3);
    EXPECT_NEAR(E(i, j, k), end.getTKEValue(k + 1), 1e-4);
    EXPECT_NEAR(eps(i, j, k), end.getEpsValue(k + 1), 1e-5);
  }
  // The wind carries each profile across the area. Its last update lies up to a quarter of an hour back.
  for (const int j : {3, 10}) {
    SCOPED_TRACE(testing::Message() << "row " << j);
    EXPECT_NEAR(T(Middle, j, k) + 273.15, 295 + 0.1 * j, 0.2);
    EXPECT_NEAR(q(Middle, j, k), 8 + 0.1 * j, 0.2);
    EXPECT_NEAR(u(Middle, j, k), end.getWindUValue(k + 1), 0.1 * end.getWindUValue(k + 1));
    EXPECT_NEAR(v(Middle, j, k), 0, 0.1);
    EXPECT_NEAR(E(Middle, j, k), end.getTKEValue(k + 1), 0.25 * end.getTKEValue(k + 1));
    EXPECT_NEAR(NO2(Middle, j, k), 40, 1);
    EXPECT_NEAR(PM(Middle, j, k), 5, 0.2);
  }
  EXPECT_NEAR(Air("Direct Sw Radiation")(Middle, Middle, k), 100, 0.1);

  ASSERT_EQ(Start("twin", AsNetCDF(host) + species, sources), 0) << log;
  EXPECT_EQ(Last("twin_output/atmosphere", "Potential Air Temperature").values, T.values);
  EXPECT_EQ(Last("twin_output/atmosphere", "Flow u").values, u.values);
  EXPECT_EQ(Last("twin_output/atmosphere", "TKE").values, E.values);
  EXPECT_EQ(Last("twin_output/pollutants", "NO2 Concentration").values, NO2.values);
}

// It has few levels and no turbulence. Its wind turns from west over north to east, and its sky clouds over.
TEST_F(NestedRun, FollowsAWeatherModel) {
  area = SmallArea(House, NoPlant, DefaultSoil);
  tNSTGuest host =
      HostData(fWRF, Size, Size, WeatherLevels, {0, 15, 30, 60}, [](const HostPlace& at, tInflowProfile& p) {
        const float speed = p.getWindUValue(at.level);
        p.setWindUValue(at.level, at.step == 0 ? speed : at.step == 1 ? 0 : -speed);
        p.setWindVValue(at.level, at.step == 1 ? -speed : 0);
        p.setTValue(at.level, at.border == fRight ? 297 : 295);
        p.setTKEValue(at.level, Missing), p.setEpsValue(at.level, Missing);
      });
  for (const int step : {2, 3}) host.fNestTimeStepList[step].flClouds = 8;
  ASSERT_EQ(Start("day", AsNetCDF(host)), 0) << log;

  const Values u = Air("Flow u"), E = Air("TKE");
  EXPECT_NEAR(u(Size - 2, 3, 6), -2.5, 0.4);
  EXPECT_GT(u(Middle - 2, Middle, 1), 0.5 * u(Size - 2, Middle, 1)) << "the lee lies to the west";
  EXPECT_NEAR(Air("Potential Air Temperature")(Middle, Middle, 7) + 273.15, 297, 0.2);
  EXPECT_GT(E(Size - 1, Middle, 2), 0.01) << "the column's own turbulence flows in";
  EXPECT_LT(*std::ranges::max_element(E.values), 20);
  EXPECT_LT(Air("Direct Sw Radiation")(2, 2, 6), 50);
}

// The area stands on 6 m of terrain, and a house on its border. Like results of this model the data have a gap.
TEST_F(NestedRun, StandsOnTerrain) {
  area =
      SmallArea([](int i, int j) { return i == Columns - 1 && j == 4 ? "9" : "0"; }, NoPlant, DefaultSoil, false, "6");
  tNSTGuest host = HostData(fQuorvel, Columns, Columns, OwnLevels, {0, 60}, [](const HostPlace& at, tInflowProfile& p) {
    p.setTValue(at.level, 294 + std::min(at.height, 30.f) / 100);
    if (at.level == 8 || at.level == 9)
      for (int row = 0; row < tInflowProfile::RowCount; ++row) p.fProfileData(row, at.level) = Missing;
  });
  for (tNestTimeStep& step : host.fNestTimeStepList) step.fdirRad = step.fdifRad = step.flwRad = Missing;
  ASSERT_EQ(Start("day", AsText(host)), 0) << log;
  EXPECT_THAT(log, HasSubstr("the run computes its own"));

  const Values T = Air("Potential Air Temperature"), u = Air("Flow u");
  const tInflowProfile& given = host.fNestTimeStepList[0].fInflowLeft[0];
  for (int k = 2; k < 9; ++k) {
    EXPECT_NEAR(T(0, 7, k) + 273.15, 294 + OwnLevels[k - 1] / 100, 1e-3) << k;
    EXPECT_NEAR(u(3, 8, k), given.getWindUValue(k - 1), 0.2 * given.getWindUValue(k - 1)) << k;
  }
  EXPECT_EQ(u(0, 7, 1), 0) << "in the terrain";
  EXPECT_EQ(u(Columns - 1, 4, 3), 0) << "in the house";
  EXPECT_GT(Air("Direct Sw Radiation")(3, 3, 6), 500);
}

// The borders of a nesting result as a step, with its gaps and its -999.
tNestTimeStep BordersOf(const ResultPair& result, DateTime time) {
  using enum tInflowProfile::Row;
  const std::pair<int, tInflowProfile::Row> rows[] = {
      {1, WindU}, {2, WindV}, {3, WindW},    {4, T},          {5, Qspec}, {6, TKE},      {7, Eps},
      {8, Ri},    {9, Km},    {10, TChange}, {11, MixLength}, {12, KH},   {13, KmLimit}, {25, Height}};
  const int levels = result.header.GridsK, layer = Columns * Columns;
  tNestTimeStep step;
  step.fDateTime = time;
  for (int n = 0; n < 3; ++n) step.*RadiationOfStep[n] = result.data.at((26 * levels + 3 + n) * layer);
  for (const tInflowBorder border : AllBorders)
    for (int n = 0; n < Columns; ++n) {
      const int across = border == fFront || border == fLeft ? 0 : Columns - 1;
      const int column = RunsAlongI(border) ? across * Columns + n : n * Columns + across;
      tInflowProfile& profile = step.Profiles(border).emplace_back(RowCount, levels);
      for (const auto& [variable, row] : rows)
        for (int k = 0; k < levels; ++k)
          profile.fProfileData(row, k) = result.data.at((variable * levels + k) * layer + column);
    }
  return step;
}

TEST_F(NestedRun, RepeatsTheRunThatGaveItsBorders) {
  area = SmallArea(House, NoPlant, DefaultSoil, false, "3");
  // A nested wind blows longer at each update: the host's comes as near to rest by more updates.
  ASSERT_EQ(Start("host", "", Element("ModelTiming", Tag("flowSteps", "15"))), 0) << log;
  std::set<fs::path> results;
  for (const auto& entry : fs::directory_iterator(root / "ws/house/host_output/nesting"))
    results.insert(fs::path(entry).replace_extension());
  tNSTGuest host;
  host.fNestTimeStepList = {BordersOf(ResultPair(*results.begin()), MakeDateTime(ClockYear, 6, 23, 11, 0, 1)),
                            BordersOf(ResultPair(*results.rbegin()), MakeDateTime(ClockYear, 6, 23, 12))};
  host.SaveToNetCDFFile(root / "ws/house/host.nc");
  ASSERT_EQ(Start("day", Tag("fileName", "host.nc")), 0) << log;

  for (const auto& [name, tolerance] :
       {std::pair{"Potential Air Temperature", 0.1f}, {"Spec. Humidity", 0.1f}, {"Flow u", 0.06f}, {"TKE", 0.02f}}) {
    const Values nested = Air(name), alone = Last("host_output/atmosphere", name);
    float largest = 0;
    for (int k = 1; k < 9; ++k)
      for (int j = 1; j < Columns - 1; ++j)
        for (int i = 1; i < Columns - 1; ++i) largest = std::max(largest, std::abs(nested(i, j, k) - alone(i, j, k)));
    EXPECT_LT(largest, tolerance) << name;
  }
}

TEST_F(NestedRun, AnalysesItsOwnSectorWinds) {
  area = SmallArea(House, NoPlant, DefaultSoil);
  const std::string analysis = Element("Boughway", "");
  ASSERT_EQ(Start("alone", "", analysis + Element("LBC", Tag("LBC_TKE", "2"))), 0) << log;
  ASSERT_EQ(Start("day", AsText(HostData(fQuorvel, Size, Size, OwnLevels, {0, 60})), analysis), 0) << log;
  const auto winds = [this](const std::string& run) {
    return ResultPair(root / ("ws/house/" + run + "_output/Boughway/Day_BWWIND")).data;
  };
  EXPECT_THAT(winds("day"), testing::Pointwise(testing::FloatNear(0.01f), winds("alone")));
  EXPECT_NEAR(Air("Flow u")(1, 2, 6), 2.6, 0.3) << "and then takes the host's";
}

TEST_F(NestedRun, RefusesAFaultyFileWithItsReasonBeforeItStarts) {
  const auto data = [](int columns, int minutes, const HostChange& change = {}) {
    return NestingText(HostData(fQuorvel, columns, Size, {0, 10, 100}, {0, minutes}, change));
  };
  const auto with = [&](tInflowProfile::Row row, float value) {
    return data(Size, 60, [=](const HostPlace& at, tInflowProfile& profile) {
      if (at.step == 1 && at.border == fRight && at.index == 2) profile.fProfileData(row, at.level) = value;
    });
  };
  const std::string sound = data(Size, 60), corrupted = "seems to be corrupted. **";
  const tNSTGuest small = HostData(fWRF, Size, Size, {10, 100}, {0, 60});
  ASSERT_TRUE(Ncgen(NestingCDL(small), root / "sound.nc"));
  ASSERT_TRUE(Ncgen(NestingCDL(small), root / "classic.nc", "classic"));
  const std::string netCDF = root.Read("sound.nc"), classic = root.Read("classic.nc");
  const struct {
    std::string name;
    std::optional<std::string> bytes;
    std::string reason, verdict;
  } cases[] = {
      {"none.nst", {}, "It is missing", corrupted},
      {"none.nc", {}, "No such file", corrupted},
      {"area.nst", area, "holds no time steps", corrupted},
      {"text.nc", sound, "Unknown file format", corrupted},
      {"netcdf.nst", netCDF + "\n", "[NESTING]: The file", corrupted},
      {"half.nc", netCDF.substr(0, netCDF.size() / 2), "The file can't be read", corrupted},
      {"classic.nc", classic.substr(0, classic.size() - 100), "The file can't be read", corrupted},
      {"steps.nst", sound.substr(0, sound.find("<inflowFront>")) + "</QUORVEL_Datafile>\n",
       "front border has 0 profiles", corrupted},
      {"cut.nst", sound.substr(0, sound.rfind("</profileData>") - 30), "It breaks off", corrupted},
      {"date.nst", ReplaceAll(sound, "12:00:00", "24:00:00"), "\"24:00:00\" is no valid date and time", corrupted},
      {"narrow.nst", data(Columns, 60), "has 10 profiles, but the grid needs 14", corrupted},
      {"calm.nst", with(tInflowProfile::WindV, Missing), "12:00:00 profile 3 of the right border has no wind v",
       corrupted},
      {"celsius.nst", with(tInflowProfile::T, 21), "has a temperature of 21 K", corrupted},
      {"storm.nst", with(tInflowProfile::WindU, 2e9f), "has a wind of 2e+09 m/s", corrupted},
      {"short.nst", data(Size, 59), "to 23.06.2021 11:59:00", "does not match the nesting steps!"}};
  for (const auto& [name, bytes, reason, verdict] : cases) {
    if (bytes) root.Write("ws/house/" + name, *bytes);
    EXPECT_EQ(Start("day", Tag("fileName", name)), 1) << name;
    EXPECT_THAT(log, testing::AllOf(HasSubstr(reason), HasSubstr(verdict))) << name;
    EXPECT_FALSE(fs::exists(root / "ws/house/day_output")) << name;
  }
}

}  // namespace
}  // namespace quorvel
