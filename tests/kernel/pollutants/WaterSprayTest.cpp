#include <gmock/gmock.h>

#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/pollutants/SprayDroplets.h"
#include "kernel/pollutants/WaterSpray.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/PollutantWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;

constexpr double CoolingPerGram = 2.430e6 / 1200 * 0.001 / 1.29;  // K per g/m³ at 303 K

// A nozzle 7 m above the ground gives off 80 g/s into a cell of 8 m³.
struct WaterSpray : testing::Test {
  WaterSpray() {
    EmptyWorld(12, 12, 8, 2);
    tSourceDataRec nozzle = SteadySource("0000S1", 1, 7, 80);
    nozzle.SpecialID = 2;
    AddSource(nozzle, 6, 6);
    UserPollutantType = "SPRAY";
    KmHor.Fill(0.1), KmVert.Fill(0.1);
    Blow(0, 0);
    SetAir(303, 8);
  }
  ~WaterSpray() { SprayActive = false, SetInflowOutflowBorders(1, 1); }

  static void SetAir(double T, double q) {
    PotTemp.Fill(T), SpecHumField.Fill(q);
    std::fill(TRefProfile.begin(), TRefProfile.end(), T);
  }
  static std::string StartWith(double diameter) {
    UserParticleDiameter = diameter;
    return StartPollutants();
  }
  template <class Value>
  static double Sum(const Value& value) {
    double sum = 0;
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 1; k <= NZ; ++k) sum += value(i, j, k);
    return sum;
  }
};

TEST_F(WaterSpray, DropletsInTheLog) {
  EXPECT_THAT(StartWith(100), HasSubstr("Droplet Diameter (µm)       :100.00\n"
                                        "Settling Velocity (m/s)     :0.25\n"
                                        "Static Ventilation Factor   :1.16\n"));
  EXPECT_NEAR(SprayVentilationFactor, 1.1567, 1e-4);
  StartWith(20);
  EXPECT_NEAR(SprayVentilationFactor, 1.0015, 1e-4);
}

// In saturated air the water stays in the air until it reaches the ground.
TEST_F(WaterSpray, FallsToTheGround) {
  SetAir(303, CalcQSat(303));
  StartWith(100);
  for (int step = 0; step < 4; ++step) CalcWaterSpray(1);
  EXPECT_NEAR(Sum(SprayConc), 4 * 10, 0.1);
  EXPECT_GT(SprayConc(6, 6, 3), SprayConc(6, 6, 5));
  EXPECT_EQ(Sum(SprayEvaporation), 0);
  SpraySource.Fill(0);
  for (int step = 0; step < 60; ++step) CalcWaterSpray(5);
  EXPECT_EQ(Sum(SprayConc), 0);
}

// What has evaporated has left the droplets and has taken its heat from the air.
TEST_F(WaterSpray, EvaporatesInDryAir) {
  StartWith(100);
  double evaporated = 0;
  for (int step = 0; step < 10; ++step) {
    CalcWaterSpray(0.2);
    evaporated -= 0.2 * Sum(SprayEvaporation);
  }
  EXPECT_GT(evaporated, 0.01);
  EXPECT_NEAR(Sum(SprayConc) + evaporated, 2 * 10, 0.1);
  EXPECT_NEAR(SprayCooling(6, 6, 4) / SprayEvaporation(6, 6, 4), CoolingPerGram, 1e-3 * CoolingPerGram);

  std::fill(TRefProfile.begin(), TRefProfile.end(), 293);
  const double before = SprayConc(6, 6, 4);
  CalcWaterSpray(0.2);
  // A droplet of 100 µm lives 3 / (2 × rate), some 7 s, in air of 30 °C and 30 %.
  EXPECT_NEAR(SprayEvaporation(6, 6, 4) / before, -0.2087, 1e-4);
  EXPECT_EQ(SprayCooling(6, 6, 4), 0);
}

TEST_F(WaterSpray, DriftsWithTheWind) {
  StartWith(20);
  for (const double u : {1.0, -1.0}) {
    Blow(u, 0);
    SprayConc.Fill(0);
    for (int step = 0; step < 20; ++step) CalcWaterSpray(1);
    EXPECT_GT(SprayConc(u > 0 ? 7 : 5, 6, 4), SprayConc(u > 0 ? 5 : 7, 6, 4));
    EXPECT_EQ(SprayConc(u > 0 ? 1 : NX, 6, 4), 0);
    EXPECT_EQ(SprayConc(u > 0 ? NX : 1, 6, 4), SprayConc(u > 0 ? NX - 1 : 2, 6, 4));
  }
}

// The finest fog is gone within a small part of a step, and still cools the air by no more than what evaporates.
TEST_F(WaterSpray, FinestFogCoolsByWhatEvaporates) {
  StartWith(0.75);
  for (int step = 0; step < 2; ++step) CalcWaterSpray(10);
  EXPECT_NEAR(-Sum(SprayEvaporation), 10, 0.5);
  EXPECT_NEAR(-Sum(SprayCooling), 10 * CoolingPerGram, 0.5 * CoolingPerGram);
}

}  // namespace
}  // namespace quorvel
