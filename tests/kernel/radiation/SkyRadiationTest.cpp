#include <gtest/gtest.h>

#include "kernel/model/Degrees.h"
#include "kernel/model/Settings.h"
#include "kernel/radiation/SkyRadiation.h"

namespace quorvel {
namespace {

struct Light {
  double direct, diffuse;
};

Light LightAt(double height, double vapourPressure = 12) {
  Light light;
  CalcShortwaveRadiation({height, 180, 0}, 0.07, vapourPressure, light.direct, light.diffuse);
  return light;
}

class SkyRadiation : public testing::Test {
 protected:
  void SetUp() override { SetInternalDefaults(); }
};

// A wrong number in the table would show: its sum is the light above the atmosphere.
TEST_F(SkyRadiation, SpectrumSumsToTheSolarConstant) {
  double sum = 0;
  for (std::size_t n = 1; n < SolarSpectrum.size(); ++n)
    sum += 1000.0 * (SolarSpectrum[n].value + SolarSpectrum[n - 1].value) / 2 *
           (SolarSpectrum[n].wavelength - SolarSpectrum[n - 1].wavelength);
  EXPECT_NEAR(sum, 1361, 0.03 * 1361);
}

TEST_F(SkyRadiation, ClearDay) {
  const Light noon = LightAt(60), evening = LightAt(8);
  EXPECT_NEAR(noon.direct, 950, 70);
  EXPECT_NEAR(noon.diffuse / (noon.direct * SinDeg(60)), 0.14, 0.03);
  EXPECT_LT(evening.direct, noon.direct / 2);
  EXPECT_GT(evening.diffuse / (evening.direct * SinDeg(8)), 0.4);
  EXPECT_EQ(LightAt(0).direct + LightAt(0).diffuse, 0);
  EXPECT_EQ(LightAt(2, 40).direct + LightAt(2, 40).diffuse, 0);  // moist air takes all of a low sun
}

// The sun is 3.3 % nearer in December than in June.
TEST_F(SkyRadiation, SunIsStrongestInDecember) {
  Light june, december;
  CalcShortwaveRadiation({60, 180, 23.4}, 0.07, 0, june.direct, june.diffuse);
  CalcShortwaveRadiation({60, 180, -23.4}, 0.07, 0, december.direct, december.diffuse);
  EXPECT_NEAR(december.direct / june.direct, 1.033 * 1.033, 0.01);
}

TEST_F(SkyRadiation, CloudsTakeTheDirectLight) {
  const double clear = LightAt(50).direct;
  CloudsLow = 4;
  EXPECT_NEAR(LightAt(50).direct, clear / 2, 1e-9);
  CloudsHigh = 4;
  EXPECT_EQ(LightAt(50).direct, 0);
  EXPECT_GT(LightAt(50).diffuse, 50);
}

TEST_F(SkyRadiation, LongwaveOfTheSky) {
  const double clear = CalcLongwaveDown(293.15);
  EXPECT_NEAR(clear, 330, 20);
  EXPECT_EQ(CalcLongwaveDown(100), 50);
  CloudsLow = 8;
  EXPECT_NEAR(CalcLongwaveDown(293.15), 1.22 * clear, 1e-9);
}

// With every photon used, the flux is that of the whole light, whose mean wavelength is about 1 µm.
TEST_F(SkyRadiation, PhotonsOfTheSpectrum) {
  double used, direct, diffuse;
  CalcSpectralSolarRadiation({60, 180, 0}, 0.07f, 12, used, direct, diffuse);
  EXPECT_EQ(used + direct + diffuse, 0);  // no efficiencies are known
  for (auto& band : RuzazeduEfficiencySpectrum) band.value = 1;
  CalcSpectralSolarRadiation({60, 180, 0}, 0.07f, 12, used, direct, diffuse);
  for (auto& band : RuzazeduEfficiencySpectrum) band.value = 0;
  const Light light = LightAt(60);
  EXPECT_NEAR(direct / light.direct, 8.36e-6, 0.6e-6);
  EXPECT_NEAR(direct / diffuse, light.direct / light.diffuse, 1e-4);
}

}  // namespace
}  // namespace quorvel
