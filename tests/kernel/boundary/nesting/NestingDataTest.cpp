#include <gmock/gmock.h>

#include <algorithm>

#include "kernel/boundary/forcing/ForcingFile.h"
#include "kernel/model/Clock.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/HostModel.h"

namespace quorvel {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class NestingData : public testing::Test {
 protected:
  NestingData() { ModelDateTime = start; }
  const DateTime start = MakeDateTime(2018, 7, 22, 6);
};

TEST_F(NestingData, BorderWhereTheWindComesIn) {
  const std::tuple<float, float, tInflowBorder> cases[] = {
      {44.9f, 0, fRear}, {45, 0, fRight}, {135, 0, fFront}, {225, 0, fLeft}, {315, 0, fRear},
      {360, 0, fRear},   {0, -30, fRear}, {0, -50, fRight}, {-90, 0, fLeft}, {0, 90, fLeft}};
  for (const auto& [direction, rotation, border] : cases)
    EXPECT_EQ(tNestTimeStep::getInflowBorder(direction, rotation), border) << direction << " " << rotation;
}

TEST_F(NestingData, MeansOfABorder) {
  const auto stepWith = [](const std::vector<float>& heights) {
    const tNSTGuest data = HostData(fWRF, 3, 2, heights, {0}, [](const HostPlace& at, tInflowProfile& profile) {
      const auto speed = float(at.level + 1 + 10 * at.border);
      profile.setWindUValue(at.level, 3 * speed), profile.setWindVValue(at.level, -4 * speed);
      profile.setTValue(at.level, float(290 + at.level + at.index)), profile.setNOValue(at.level, 7);
    });
    return data.fNestTimeStepList[0];
  };
  const tNestTimeStep step = stepWith({5, 15, 30});
  EXPECT_EQ(step.getTa2500m(fFront), 293);
  EXPECT_EQ(step.getTa2500m(fLeft), 292.5);
  EXPECT_EQ(step.getGeostrophicWind_V(fRear), -52);
  for (const auto type : {fHeight, fObject, fdivLW, fkmLimit, fNO})
    EXPECT_EQ(step.getMeanProfileValue(fRear, type, 0), 0);
  EXPECT_EQ(step.getMeanProfileValue(tInflowBorder(4), fTa, 0), -1);
  EXPECT_EQ(step.fInflowLeft[0].getPollutantValue(1, 2), 7);
  EXPECT_EQ(step.fInflowLeft[0].getPollutantValue(1, 10), 0);

  const std::pair<std::vector<float>, int> levelsNear10m[] = {
      {{5, 15, 30}, 0}, {{0, 2, 10, 20}, 2}, {{25, 50}, 0}, {{0, 25, 50}, 1}, {{0, 2, 4}, 2}};
  for (const auto& [heights, level] : levelsNear10m)
    EXPECT_EQ(stepWith(heights).getWind10m(fRight), 5 * (level + 1)) << testing::PrintToString(heights);
}

TEST_F(NestingData, CurrentStep) {
  EXPECT_FALSE(tNSTGuest().checkIfValidStartEndDate(start, start + 1h));
  tNSTGuest data = HostData(fWRF, 1, 1, {10}, {0, 60, 120, 180});
  EXPECT_TRUE(data.checkIfValidStartEndDate(start, start + 3h));
  EXPECT_FALSE(data.checkIfValidStartEndDate(start - 1s, start + 1h));
  EXPECT_FALSE(data.checkIfValidStartEndDate(start, start + 3h + 1s));
  const std::tuple<std::chrono::minutes, int, bool> cases[] = {{10min, 0, false}, {60min, 1, true},   {61min, 1, false},
                                                               {180min, 2, true}, {181min, 2, false}, {-1min, 0, true}};
  for (const auto& [time, current, changed] : cases) {
    EXPECT_EQ(data.updateActiveNesting(start + time), changed) << time.count();
    EXPECT_EQ(data.getCurrentBaseNestTimeStep(start + time), &data.fNestTimeStepList[current]) << time.count();
    EXPECT_EQ(data.getNextNestTimeStep(), &data.fNestTimeStepList[current + 1]) << time.count();
  }
}

TEST_F(NestingData, MovesIntoAYearWithoutALeapDay) {
  const auto moved = [](DateTime first, const std::vector<int>& minutes) {
    ModelDateTime = first;
    tNSTGuest data = HostData(fWRF, 1, 1, {10}, minutes);
    data.MoveByYears(-2);
    std::vector<std::string> times;
    for (const tNestTimeStep& step : data.fNestTimeStepList) times.push_back(DateTimeText(step.fDateTime));
    return times;
  };
  EXPECT_THAT(moved(MakeDateTime(2020, 2, 28, 6), {0, 1440, 2880}),
              ElementsAre("28.02.2018 06:00:00", "01.03.2018 06:00:00"));
  EXPECT_THAT(moved(MakeDateTime(2020, 2, 29, 6), {0, 1440}),
              ElementsAre("28.02.2018 06:00:00", "01.03.2018 06:00:00"));
  EXPECT_THAT(moved(MakeDateTime(2020, 12, 31, 6), {0, 1440}),
              ElementsAre("31.12.2018 06:00:00", "01.01.2019 06:00:00"));
}

TEST_F(NestingData, ValueAtAHeight) {
  const struct {
    std::vector<float> heights, values;
    float height, air, pollutant;
  } cases[] = {{{10, 30, 50}, {1, 3, 7}, 40, 5, 5},    {{10, 30, 50}, {1, 3, 7}, 30, 3, 3},
               {{10, 30, 50}, {1, 3, 7}, 0, 1, 1},     {{10, 30, 50}, {1, 3, 7}, 60, 9, 7},
               {{10, 30, 50}, {1, -999, 7}, 30, 4, 4}, {{10, -999, 50}, {1, 100, 7}, 30, 4, 4},
               {{10, 30, 50}, {1, 3, -999}, 50, 5, 3}, {{10, 30, 50}, {-999, 3, -999}, 500, 3, 3},
               {{10, 30, 30}, {1, 3, 4}, 500, 4, 4},   {{10, 30}, {-999, -999}, 20, -999, 0}};
  for (const auto& [heights, values, height, air, pollutant] : cases) {
    SCOPED_TRACE(testing::PrintToString(heights) + testing::PrintToString(values) + std::to_string(height));
    tInflowProfile profile(tInflowProfile::RowCount, int(heights.size()));
    for (int k = 0; k < std::ssize(heights); ++k)
      profile.setHeightValue(k, heights[k]), profile.setKmValue(k, values[k]), profile.setO3Value(k, values[k]);
    EXPECT_FLOAT_EQ(GetProfileValueAtHeight(profile, fKm, height), air);
    EXPECT_FLOAT_EQ(GetProfileValueAtHeight(profile, fO3, height), pollutant);
    EXPECT_EQ(GetProfileValueAtHeight(profile, fHeight, height), -1);
    profile.setLengthProfileData(6, int(heights.size()));
    EXPECT_EQ(GetProfileValueAtHeight(profile, fKm, height), -999);
  }
}

TEST_F(NestingData, HostCellsAroundAProfile) {
  t3DArraySingle obstacles(5, 3, 2), heights(5, 3, 2);
  tInflowProfile profile(1, 3);
  profile.fHostPositionX = 5, profile.fHostPositionY = 2;  // the centre of cell (2, 0)
  ASSERT_TRUE(profile.fillInterpolList(0, 2, 4, obstacles, heights));
  ASSERT_TRUE(profile.calcWeights(0));
  ASSERT_EQ(profile.fInterpolList.size(), 4u);
  EXPECT_EQ(profile.fInterpolList[0].I_Host, 2);
  EXPECT_GT(profile.fInterpolList[0].weight, 0.999);

  obstacles(2, 0, 1) = obstacles(3, 0, 1) = obstacles(2, 1, 1) = 1, heights(2, 2, 1) = -999;
  profile.fillInterpolList(2, 2, 4, obstacles, heights);
  EXPECT_FALSE(profile.calcWeights(1));
  ASSERT_TRUE(profile.calcWeights(2));
  ASSERT_EQ(profile.fInterpolList.size(), 6u);
  EXPECT_EQ(profile.fInterpolList[4].I_Host, 4);
  EXPECT_FLOAT_EQ(profile.fInterpolList[4].weight, 1.f / 3);
  EXPECT_FLOAT_EQ(profile.fInterpolList[5].weight, 2.f / 3);

  obstacles.Fill(1), profile.fInterpolList.clear();
  EXPECT_FALSE(profile.fillInterpolList(1, 2, 4, obstacles, heights));
}

// --- As a forcing ----------------------------------------------------------------------------------------------------

std::vector<tImpulse> StepsWithData(const tFOFile& forcing) {
  std::vector<tImpulse> steps = forcing.fTimesteps;
  std::erase_if(steps, [](const tImpulse& step) { return step.fDataSource == fInvalid; });
  return steps;
}

TEST_F(NestingData, BecomesAHalfHourlyForcing) {
  tNSTGuest data = HostData(fCosmo, 3, 1, {0, 10, 100}, {0, 90, 135}, [](const HostPlace& at, tInflowProfile& profile) {
    profile.setTValue(at.level, at.border == fRear ? -999 : float(290 + 3 * at.step + (at.border == fFront ? 0 : 5)));
    if (at.step == 1 && at.level == 2) profile.setQspecValue(at.level, -999);
    for (int s = 1; s <= 9; ++s)
      profile.fProfileData(tInflowProfile::RowOfSpecies(s), at.level) =
          s == 9 ? -999 : float(s * at.level * (at.step + 1));
  });
  data.fNestTimeStepList[1].flClouds = 6, data.fNestTimeStepList[0].fdirRad = 800;
  tFOFile forcing;
  EXPECT_FALSE(forcing.LoadFromNesting({}));
  ASSERT_TRUE(forcing.LoadFromNesting(data));
  EXPECT_EQ(forcing.fTimesteps.size(), 365u * 48 + 1);  // the step at a quarter past stands beside the year

  const std::vector<tImpulse> steps = StepsWithData(forcing);
  ASSERT_EQ(steps.size(), 5u);
  for (int n = 0; n <= 3; ++n) {
    SCOPED_TRACE(n);
    EXPECT_EQ(steps[n].fDateTime, start + n * 30min);
    EXPECT_EQ(steps[n].fDataSource, fCOSMONST);
    EXPECT_EQ(steps[n].getHeight(2), 100);
    EXPECT_FLOAT_EQ(steps[n].fProfileData(tImpulse::PotentialT, 1), float(292 + n));
    EXPECT_EQ(steps[n].fProfileData(tImpulse::SpecHumidity, 2), n == 0 ? 8 : -999);
    EXPECT_FLOAT_EQ(steps[n].flClouds, float(2 * n));
    EXPECT_EQ(steps[n].fdirRad, -999);
    EXPECT_EQ(steps[n].fPrecipitation, 0);
    for (int s = 1; s <= 9; ++s) EXPECT_NEAR(steps[n].fBckPollutantAr[s], s == 9 ? 0 : 2 * s * (1 + n / 3.0), 1e-5);
  }

  forcing.SaveToFile(ScratchPath("nested.forcing"));
  tFOFile loaded;
  ASSERT_TRUE(loaded.LoadFromFile(ScratchPath("nested.forcing")));
  EXPECT_TRUE(loaded.checkIfValidData(start, start + 1h).allValid);

  data.MoveByYears(1);
  ASSERT_TRUE(forcing.LoadFromNesting(data));
  EXPECT_EQ(forcing.fTimesteps.size(), 365u * 48 + 5);
}

}  // namespace
}  // namespace quorvel
