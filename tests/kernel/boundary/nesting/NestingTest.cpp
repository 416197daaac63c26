#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "tests/kernel/HostModel.h"
#include "tests/kernel/LogOf.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

// Levels of 2 m: level k lies at 2 k - 1 m.
class Nesting : public testing::Test {
 protected:
  Nesting() {
    EmptyWorld(5, 4, 20, 2);
    start = ModelDateTime;
  }
  ~Nesting() override { EmptyWorld(5, 4, 20, 2); }

  tNSTGuest Host(tDataOrigin origin, const HostChange& change = {}, const std::vector<int>& minutes = {0, 60}) {
    ModelDateTime = start;
    return HostData(origin, NX, NY, {11, 31}, minutes, change);
  }

  bool Nest(const tNSTGuest& data, const std::vector<int>& species = {}) {
    return WithLog(log, [&] { return NestIn(data, species); });
  }

  void UpdateAt(double minutes) {
    ModelDateTime = AddSeconds(start, 60 * minutes);
    UpdateNestingForcing();
  }

  DateTime start;
  std::string log;
};

TEST_F(Nesting, ProfilesStandOnTheTerrainOfTheirColumns) {
  TerrainHeight(2, 1) = 2, TerrainHeight(2, NY) = 4, TerrainHeight(1, 2) = 6, TerrainHeight(NX, 2) = 8;
  ASSERT_TRUE(Nest(HostData(fWRF, NX, NY, {11, Missing, 31}, {0, 60}, [](const HostPlace& at, tInflowProfile& profile) {
    profile.setTValue(at.level, 280 + std::abs(at.height) / 10);
    profile.setQspecValue(at.level, at.level == 0 ? 9 : 8);
    profile.fGridPositionI = profile.fGridPositionJ = Missing;
  }))) << log;
  for (const tInflowBorder border : AllBorders) {
    const tNestTimeStep::Border& profiles = RegriddedNesting.fNestTimeStepList[1].Profiles(border);
    EXPECT_FLOAT_EQ(profiles[2].getTValue(11), 282.1f);
    EXPECT_FLOAT_EQ(profiles[1].getTValue(11), 281.9f - 0.2f * float(border));
    EXPECT_FLOAT_EQ(profiles[1].getTValue(0), 281.1f);
    EXPECT_EQ(profiles[1].getQspecValue(NZ1D), 0) << "not below";
    EXPECT_EQ(profiles[1].getTKEValue(11), 0) << "a weather model has none";
  }
}

// Four decimals leave 0 of it in quiet air.
TEST_F(Nesting, SmallDissipationFollowsFromItsExchange) {
  const struct {
    float E, Km, given, eps;
  } cases[] = {{0.002f, 0.022f, 0, 2e-5f}, {0.1f, 2, 0.0006f, 5.5e-4f}, {0.1f, 2, 0.002f, 0.002f}, {0, 0, 0, 0}};
  for (const auto& c : cases) {
    ASSERT_TRUE(Nest(Host(fQuorvel, [&](const HostPlace& at, tInflowProfile& profile) {
      profile.setTKEValue(at.level, c.E), profile.setKmValue(at.level, c.Km), profile.setEpsValue(at.level, c.given);
    })));
    EXPECT_FLOAT_EQ(RegriddedNesting.fNestTimeStepList[1].fInflowLeft[2].getEpsValue(8), c.eps) << c.given;
  }
}

TEST_F(Nesting, ColumnFollowsTheBorderWhereTheWindComesFrom) {
  const std::pair<float, tInflowBorder> winds[] = {
      {10, fRear}, {80, fRight}, {190, fFront}, {280, fLeft}};  // in the grid
  for (const double rotation : {0, 100, -60})
    for (const bool directionIsGiven : {true, false})
      for (const auto& [inGrid, border] : winds) {
        SCOPED_TRACE(testing::Message() << rotation << " " << inGrid << " " << directionIsGiven);
        ModelRotation = rotation;
        const double direction = std::fmod(inGrid + rotation + 360, 360);
        const auto u = float(-4 * SinDeg(inGrid)), v = float(-4 * CosDeg(inGrid));
        tNSTGuest data = Host(fQuorvel, [&](const HostPlace& at, tInflowProfile& profile) {
          profile.setWindUValue(at.level, u), profile.setWindVValue(at.level, v);
          profile.setTValue(at.level, float(290 + at.border)), profile.setKHValue(at.level, float(1 + at.border));
          profile.setTChangeValue(at.level, -1.8f);
        });
        for (tNestTimeStep& step : data.fNestTimeStepList) step.fWindInflow = directionIsGiven ? float(direction) : 0;
        ASSERT_TRUE(Nest(data));
        UpdateAt(20);
        EXPECT_NEAR(WindDir, direction, 1e-3);
        EXPECT_NEAR(WindSpeed, 4, 1e-3);
        EXPECT_EQ(std::tuple(T1D[0], T1D[NZ1D], TRefProfile[NZ]), std::tuple(290 + border, 290 + border, 290 + border));
        EXPECT_EQ(Kh1D[3], 1 + border);
        EXPECT_NEAR(LwCooling1D[3], -0.0005, 1e-9);
        EXPECT_NEAR(V1D[3], v, 1e-5);
        EXPECT_NEAR(UGeostrophic, u, 1e-5);
        EXPECT_EQ(std::pair(InflowI, InflowJ), std::pair(u > 0 ? 1 : NX, v > 0 ? 1 : NY));
      }
}

TEST_F(Nesting, WeatherModelLeavesTheColumnItsTurbulenceAndGivesClouds) {
  tNSTGuest data = Host(fCosmo);
  tNestTimeStep& last = data.fNestTimeStepList[1];
  last.flClouds = 8, last.fmClouds = 8, last.fhClouds = 4;
  ASSERT_TRUE(Nest(data));
  std::ranges::fill(TKE1D, 0.5), std::ranges::fill(Km1D, 4), Km1D[NZ1D] = 9;
  UpdateAt(15);
  EXPECT_EQ(std::tuple(TKE1D[NZ1D - 1], TKE1D[NZ1D], Km1D[NZ1D]), std::tuple(0.5, 0, 4));
  const auto clouds = [] { return std::vector{CloudsLow, CloudsMiddle, CloudsHigh}; };
  EXPECT_THAT(clouds(), testing::Pointwise(testing::DoubleNear(1e-5), {2, 2, 1}));
  UpdateAt(37.5);
  EXPECT_THAT(clouds(), testing::Pointwise(testing::DoubleNear(1e-5), {5, 3, 0}));
}

// The run begins in the third interval, and another caller has moved the mark there first.
TEST_F(Nesting, ValuesRunLinearlyFromStepToStepAndHoldBehindTheLast) {
  const HostChange squares = [](const HostPlace& at, tInflowProfile& profile) {
    profile.setTValue(at.level, float(290 + at.step * at.step + at.index));
  };
  tNSTGuest data = Host(fQuorvel, squares, {-120, -60, 0, 30, 90});
  data.fNestTimeStepList[3].fdirRad = 700;
  ASSERT_TRUE(Nest(data));
  RegriddedNesting.getCurrentBaseNestTimeStep(start);
  for (const auto& [minutes, T, sun] :
       {std::tuple{6, 295.f, 140.f}, {30, 299, 700}, {60, 302.5, 350}, {90, 306, 0}, {91, 306, 0}, {-200, 290, 0}}) {
    UpdateAt(minutes);
    EXPECT_EQ(NestStepNow.fDateTime, ModelDateTime);
    EXPECT_FLOAT_EQ(NestStepNow.fInflowRight[2].getTValue(NZ), T + 2) << minutes;
    EXPECT_FLOAT_EQ(NestStepNow.fdirRad, sun) << minutes;
  }

  const double T = T1D[3];
  T1D[3] = 0;
  UpdateNestingForcing();
  EXPECT_EQ(T1D[3], T) << "a second call for one time fills the column again";

  ASSERT_TRUE(Nest(Host(fQuorvel, {}, {0})));
  UpdateAt(1);
  EXPECT_EQ(T1D[3], 295) << "a single step";
}

TEST_F(Nesting, WindTurnsTheShortWay) {
  for (const auto& [from, to, halfway] :
       {std::tuple{350, 10, 0}, {10, 350, 0}, {100, 200, 150}, {300, 20, 340}, {0, 90, 45}, {Missing, 290, 280}}) {
    tNSTGuest data = Host(fWRF);
    data.fNestTimeStepList[0].fWindInflow = float(from), data.fNestTimeStepList[1].fWindInflow = float(to);
    ASSERT_TRUE(Nest(data));
    UpdateAt(30);
    EXPECT_NEAR(WindDir, halfway, 1e-4) << from << " " << to;
  }
}

TEST_F(Nesting, BackgroundOfAPollutantIsTheMeanOfAllBorders) {
  std::ranges::fill(PollutantBoundaryProfile[SpNO], 3);
  std::ranges::fill(PollutantBoundaryProfile[SpHO2], 3);
  const HostChange polluted = [](const HostPlace& at, tInflowProfile& profile) {
    profile.setO3Value(at.level, at.level == 1 ? Missing : at.border == fLeft ? float(90 * (at.step + 1)) : 0);
    profile.setNOValue(at.level, 50), profile.setHO2Value(at.level, Missing);
  };
  ASSERT_TRUE(Nest(Host(fWRF, polluted), {SpO3, SpHO2}));
  UpdateAt(30);
  for (const int k : {0, NZ}) {
    EXPECT_NEAR(PollutantBoundaryProfile[SpO3][k] * AirDensity, 135 * 4 / 18.0, 1e-4);
    EXPECT_EQ(PollutantBoundaryProfile[SpNO][k], 3);
    EXPECT_EQ(PollutantBoundaryProfile[SpHO2][k], 0);
    EXPECT_EQ(NestStepNow.fInflowRear[0].getNOValue(k), 0);
  }
}

TEST_F(Nesting, MissingSkyIsNotInterpolated) {
  tNSTGuest data = Host(fQuorvel);
  data.fNestTimeStepList[0].flwRad = Missing, data.fNestTimeStepList[1].flwRad = 350;
  ASSERT_TRUE(Nest(data));
  UpdateAt(50);
  EXPECT_TRUE(NestRadiation);
  EXPECT_EQ(NestStepNow.flwRad, Missing);

  data = Host(fWRF);
  data.fNestTimeStepList[1].fmClouds = Missing;
  ASSERT_TRUE(Nest(data));
  CloudsMiddle = 2;
  UpdateAt(50);
  EXPECT_EQ(CloudsMiddle, 2);
  EXPECT_THAT(log, HasSubstr("Not every step has a cloud cover"));
}

TEST_F(Nesting, RefusesDataThatLeaveAColumnWithoutValues) {
  using Damage = void (*)(tNestTimeStep & step);
  constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
  const std::pair<Damage, const char*> cases[] = {
      {[](tNestTimeStep& s) { s.fInflowLeft.pop_back(); }, "the left border has 3 profiles, but the grid needs 4"},
      {[](tNestTimeStep& s) {
         s.fInflowRear[4] = {0, 0};
       },
       "profile 5 of the rear border has no level"},
      {[](tNestTimeStep& s) { s.fInflowRear[0].setLengthProfileData(6, 2); }, "has no TKE"},
      {[](tNestTimeStep& s) { s.fInflowFront[0].setHeightValue(1, 5); }, "heights that don't rise"},
      {[](tNestTimeStep& s) { s.fInflowRight[1].setWindWValue(1, NaN); }, "no number as wind w"},
      {[](tNestTimeStep& s) { s.fInflowRight[1].setWindUValue(1, -2e9f); }, "a wind of 2e+09 m/s"},
      {[](tNestTimeStep& s) { s.fInflowRight[1].setQspecValue(0, 60); }, "a humidity of 60 g/kg"},
      {[](tNestTimeStep& s) { s.fInflowRight[1].setO3Value(1, 9.97e36f); }, "no number as ozone"},
      {[](tNestTimeStep& s) { s.fdifRad = NaN; }, "radiation or cloud cover is no number"}};
  for (const auto& [damage, reason] : cases) {
    tNSTGuest data = Host(fQuorvel);
    damage(data.fNestTimeStepList[1]);
    EXPECT_FALSE(Nest(data, {SpO3})) << reason;
    EXPECT_THAT(log, HasSubstr(reason));
  }

  EXPECT_TRUE(Nest(HostData(fWRF, NX + 2, NY, {10}, {0, 60})));
  EXPECT_THAT(log, HasSubstr("made for 7 x 4 columns, the grid has 5 x 4"));
}

}  // namespace
}  // namespace quorvel
