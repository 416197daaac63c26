#include <gtest/gtest.h>

#include <initializer_list>
#include <utility>

#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/pollutants/Photochemistry.h"
#include "kernel/pollutants/Pollutants.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/PollutantWorld.h"

namespace quorvel {
namespace {

// Still air that keeps what is in it.
struct Photochemistry : testing::Test {
  Photochemistry() {
    EmptyWorld(6, 6, 6, 2);
    MultiplePollutants = ChemistryActive = true;
    PotTemp.Fill(298);
    for (auto* field : {&KmVert, &KmHor, &KhVert}) field->Fill(0);
    SetWind(Wind{0, 0, 0});
    AddSource(SteadySource("0000S1", 1, 1, 0), 3, 3);
  }
  static void Start(std::initializer_list<std::pair<int, double>> background) {
    for (const auto& [species, value] : background) PollutantBoundaryProfile[species].assign(NZAlloc + 1, value);
    StartPollutants();
  }
  static double MolesOf(int species, double molarMass) { return PollutantConc[species](4, 4, 3) / molarMass; }
  static double Change(int species) { return ReactionRate[species](4, 4, 3); }
};

TEST_F(Photochemistry, FindsItsBalanceByDay) {
  Start({{SpNO, 20}, {SpNO2, 40}, {SpO3, 30}});
  DirectSW.Fill(600);
  const double nitrogen = MolesOf(SpNO, 30.006) + MolesOf(SpNO2, 46.006);
  const double ozone = MolesOf(SpO3, 48) + MolesOf(SpNO2, 46.006);
  for (int step = 0; step < 75; ++step) UpdatePollutants(20);
  EXPECT_NEAR(MolesOf(SpNO, 30.006) + MolesOf(SpNO2, 46.006), nitrogen, 1e-5);
  EXPECT_NEAR(MolesOf(SpO3, 48) + MolesOf(SpNO2, 46.006), ozone, 1e-5);
  EXPECT_NEAR(PhotolysisRate(4, 4, 3), 0.0052268, 1e-7);

  // Molecules per cm³: as much NO2 is split as NO and ozone make.
  const double molecules = 6.022e11 * 1.29;
  const double made = 1.813e-14 * MolesOf(SpNO, 30.006) * MolesOf(SpO3, 48) * molecules;
  EXPECT_NEAR(made / (0.0052268 * MolesOf(SpNO2, 46.006)), 1, 1e-3);
  EXPECT_NEAR(Change(SpNO2), 0, 1e-6);
}

TEST_F(Photochemistry, OzoneAndNOUseEachOtherUpAtNight) {
  Start({{SpNO, 20}, {SpNO2, 40}, {SpO3, 30}});
  CalcPhotochemistry(1e-6);
  EXPECT_EQ(PhotolysisRate(4, 4, 3), 0);
  EXPECT_LT(Change(SpO3), 0);
  EXPECT_NEAR(Change(SpO3), Change(SpNO) * 48 / 30.006, 1e-7);
  EXPECT_NEAR(Change(SpNO2), -Change(SpNO) * 46.006 / 30.006, 1e-7);
  EXPECT_FALSE(ReactionRate[SpIsoprene].IsSized());
  for (int step = 0; step < 100; ++step) UpdatePollutants(50);
  EXPECT_LT(PollutantConc[SpO3](4, 4, 3), 1);
  EXPECT_GT(PollutantConc[SpNO](4, 4, 3), 0.9);
}

// Isoprene turns into RO2, which takes NO and leaves NO2 and HO2.
TEST_F(Photochemistry, WithIsoprene) {
  IsopreneActive = true;
  Start({{SpNO, 20}, {SpNO2, 0}, {SpO3, 0}, {SpIsoprene, 10}, {SpRO2, 1}, {SpHO2, 0}});
  CalcPhotochemistry(1e-6);
  const double perOH = RateIsopreneOH(298) * 5e8;  // molecules of OH per cm³
  EXPECT_NEAR(Change(SpIsoprene) / (-10 * perOH), 1, 1e-3);
  const double madeByNO = RateRO2plusNO(298) * 20 / 30.006 * 6.022e11 * 1.29;
  EXPECT_NEAR(Change(SpRO2) / (10 * perOH * 117.1232 / 68.12 - madeByNO), 1, 1e-3);
  EXPECT_NEAR(Change(SpHO2) / (0.803 * madeByNO * 33.01 / 117.1232), 1, 1e-3);
  EXPECT_NEAR(Change(SpNO2) / (0.883 * madeByNO * 46.006 / 117.1232), 1, 1e-3);
}

// RO2 and HO2 react within a fraction of a second, ozone in thick exhaust within a few: no step makes nitrogen of
// nothing.
TEST_F(Photochemistry, StepsMayBeLong) {
  IsopreneActive = true;
  DirectSW.Fill(600);
  for (const double NO : {100.0, 3000.0}) {
    const auto airAfter20s = [=](double dt) {
      Start({{SpNO, NO}, {SpNO2, 20}, {SpO3, 60}, {SpIsoprene, 5}});
      for (double t = 0; t < 19.9; t += dt) UpdatePollutants(dt);
      return std::pair(PollutantConc[SpNO](4, 4, 3), PollutantConc[SpNO2](4, 4, 3));
    };
    const auto [exactNO, exactNO2] = airAfter20s(0.1);
    const auto [longNO, longNO2] = airAfter20s(5);
    EXPECT_NEAR(longNO / exactNO, 1, 0.1) << NO;
    EXPECT_NEAR(longNO2 / exactNO2, 1, 0.1) << NO;
  }
}

}  // namespace
}  // namespace quorvel
