#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/ColumnDiffusion.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

enum { loam, asphalt, water };

struct SoilModel : testing::Test {
  SoilModel() {
    EmptyWorld(6, 6, 3, 2.0);
    DefineGround({Loam(), Asphalt(), WaterSoil()});
    InitSoilMoisture();
    InitSoilTemperature();
    SetSurfaceTemperature(293);
  }
  ~SoilModel() { ForcePrecip = false; }

  static void SetSurfaceTemperature(double T) {
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j) PotTemp(i, j, 0) = T;
  }
  static void Run(double seconds, double dt) {
    for (double t = 0; t < seconds; t += dt) CalcSoil(dt);
  }
  // Water in the moving layers of a column, mm.
  static double WaterColumn(int i, int j) {
    double depth = 0;
    for (int k = 1; k < SoilLayers; ++k) depth += SoilWater(i, j, k) * SoilLayerThickness[k] * 1000;
    return depth;
  }
};

TEST_F(SoilModel, StartValuesByLayerGroupAndKind) {
  SoilWaterUpper = 150, SoilWaterDeep = 40;
  SoilTempMiddle = 288;
  LayGround(asphalt, 2, 2), LayGround(water, 3, 3);
  InitSoilMoisture();
  InitSoilTemperature();
  EXPECT_NEAR(SoilWater(1, 1, 7), 0.99 * 0.085 + 0.155, 1e-6);  // never more than 99 %
  EXPECT_NEAR(SoilWater(1, 1, 14), 0.4 * 0.085 + 0.155, 1e-6);
  EXPECT_EQ(SoilWater(2, 2, 3), 0);
  EXPECT_EQ(SoilWater(3, 3, 3), 1);
  EXPECT_EQ(SoilTemp(1, 1, 7), 293);
  EXPECT_EQ(SoilTemp(1, 1, 8), 288);
}

// A warm surface over cold ground: after a day the wave stands where the analytic solution has it.
TEST_F(SoilModel, HeatEntersLikeIntoAHalfSpace) {
  LayGround(asphalt);
  InitSoilMoisture();
  SetSurfaceTemperature(303);
  Run(86400, 60);
  const double depth = std::sqrt(0.9 / 2.251e6 * 86400);
  for (const int k : {4, 8, 10})
    EXPECT_NEAR(SoilTemp(3, 3, k), 293 + 10 * std::erfc(SoilLayerDepth[k] / 2 / depth), 0.2) << "layer " << k;
  EXPECT_EQ(SoilTemp(3, 3, SoilLayers), 293);
  EXPECT_EQ(SoilWater(3, 3, 1), 0);
}

// What the surface takes in is what the layers gain, however different they are: wood on a soil with dry and moist
// layers.
TEST_F(SoilModel, HeatIsConservedBetweenLayers) {
  tSoilDataRec wood = Asphalt();
  wood.volumenw = 0.8e6f, wood.waerme_lf = 0.14f;
  DefineGround({Loam(), wood});
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= SoilLayers; ++k) SoilType(i, j, k) = k <= 2, SoilWater(i, j, k) = k <= 5 ? 0.02 : 0.2;
  const auto heat = [] {  // J/m²
    double sum = 0;
    for (int k = 1; k < SoilLayers; ++k) {
      const double capacity = k <= 2 ? 0.8e6 : (1 - 0.451) * 1.212e6 + SoilWater(3, 3, k) * 4.182e6;
      sum += capacity * SoilLayerThickness[k] * (SoilTemp(3, 3, k) - 293);
    }
    return sum;
  };
  SetSurfaceTemperature(313);
  double entered = 0;
  for (int step = 0; step < 720; ++step) {
    CalcSoil(10);
    entered += 10 * TopSoilConductivity(3, 3) * (313 - SoilTemp(3, 3, 1)) / (SoilLayerThickness[1] / 2);
  }
  EXPECT_NEAR(heat() / entered, 1, 0.01);  // the water that moves takes a little along
}

TEST_F(SoilModel, HeatPropertiesFollowWaterFrostAndKind) {
  ProfileDB.Data[water].AddValue1 = 0.001f;
  LayGround(asphalt, 2, 2), LayGround(water, 3, 3);
  InitSoilMoisture();
  SoilWater(1, 1, 1) = SoilWater(1, 2, 1) = 0.2, SoilWater(1, 3, 1) = 0.01;
  SoilTemp(1, 2, 1) = 270;
  CalcSoil(1);
  const double matrix = (1 - 0.451) * 1.212e6, pF = std::log10(47.8 * std::pow(0.451 / 0.2, 5.39));
  const double lambda = 419 * std::exp(-(pF + 2.7));
  EXPECT_NEAR(TopSoilConductivity(1, 1), lambda, 1e-5);
  EXPECT_NEAR(SoilHeatDiff(1, 1, 1), lambda / (matrix + 0.2 * 4.182e6), 1e-12);
  EXPECT_NEAR(SoilHeatDiff(1, 2, 1), lambda / (matrix + 0.2 * 1.8782e6), 1e-12);  // ice
  EXPECT_EQ(TopSoilConductivity(1, 3), 0.172);                                    // dry
  EXPECT_NEAR(SoilHeatDiff(2, 2, 1), 0.9 / 2.251e6, 1e-12);
  EXPECT_NEAR(SoilHeatDiff(3, 3, 1), 0.598 / 4.182e6 + 0.001, 1e-9);

  EXPECT_NEAR(SoilHydCond(1, 1, 1), 7e-6 * std::pow(0.2 / 0.451, 2 * 5.39 + 3), 1e-15);
  EXPECT_EQ(SoilHydCond(1, 2, 1), 1e-6);
  EXPECT_EQ(SoilHydCond(2, 2, 1), -1);
  EXPECT_EQ(SoilHydCond(3, 3, 1), -1);
}

// What falls less what evaporates, what roots take and what leaves through the bottom is what the soil gains.
TEST_F(SoilModel, WaterIsConserved) {
  for (const bool frozen : {false, true}) {
    InitSoilMoisture();
    SoilTemp.Fill(frozen ? 270 : 293);
    const double before = WaterColumn(3, 3);
    WaterInput(3, 3) = 5.0f / 3600;  // 5 mm per hour drip from a tree
    WaterFlux(3, 3) = 1.0f / 3600;
    RootWaterUptake(3, 3, 9) = 1e-3 / 3600 / 0.1;  // 1 mm per hour
    Run(2 * 3600, 10);
    const double gain = 2 * ((5 - 1) / 0.9982 - 1);  // the bottom lets through some thousandth of a mm
    EXPECT_NEAR(WaterColumn(3, 3) - before, gain, 0.002) << (frozen ? "frozen" : "not frozen");
  }
}

// Rain reaches the soil under plants as drip and elsewhere directly, at the same rate; roofs, asphalt and water take
// none.
TEST_F(SoilModel, RainEntersOnlyOpenSoil) {
  ForcingRates.fPrecipitation = 3.0f / 3600;
  ForcePrecip = true;
  const double rate = GetForcedPrecipitation(10) / 10;
  LayGround(asphalt, 1, 1), LayGround(water, 1, 2);
  InitSoilMoisture();
  VegetationTop(3, 3) = 1;
  WaterInput(3, 3) = float(rate);
  SetBuildingCell(4, 4, 1), VegetationTop(4, 4) = -1;
  const double before = WaterColumn(5, 5);
  Run(3600, 10);
  EXPECT_NEAR(WaterColumn(5, 5) - before, rate * 3600, 0.01 + 1e-3 * rate * 3600);
  EXPECT_NEAR(WaterColumn(3, 3), WaterColumn(5, 5), 1e-6);
  EXPECT_NEAR(WaterColumn(4, 4), before, 0.01);
  EXPECT_EQ(SoilWater(1, 1, 1), 0);
  EXPECT_EQ(SoilWater(1, 2, 1), 1);
}

TEST_F(SoilModel, IrrigationKeepsTheUpperLayersMoist) {
  SoilWater.Fill(0.16);
  Irrigated(2, 2) = 1;
  CalcSoil(0.01);
  EXPECT_NEAR(SoilWater(2, 2, 5), 0.155 + 0.8 * 0.085, 1e-5);
  EXPECT_NEAR(SoilWater(2, 2, 13), 0.155 + 0.5 * 0.085, 1e-5);
  EXPECT_NEAR(SoilWater(2, 2, 14), 0.16, 1e-5);
  EXPECT_NEAR(SoilWater(1, 1, 5), 0.16, 1e-5);

  SoilWaterBedrock = 10;
  IrrigateSoilProfile({"", "IrrigateSoilProfile", "0000LO", "100", "50", "20"});
  for (const auto& [layer, share] : {std::pair{1, 1.0}, {8, 0.5}, {12, 0.2}, {15, 0.1}})
    EXPECT_NEAR(SoilWater(1, 1, layer), 0.155 + share * 0.085, 1e-6);
  IrrigateSoilProfile({"", "IrrigateSoilProfile", "0000LO", "many"});
  EXPECT_NEAR(SoilWater(1, 1, 1), 0.24, 1e-6);
}

TEST_F(SoilModel, PlantAvailableWater) {
  const auto available = [](double content, double T) {
    SoilWater(1, 1, 3) = content, SoilTemp(1, 1, 3) = T;
    return GetSoilWaterAvailability(1, 1, 3);
  };
  EXPECT_NEAR(available(0.155 + 0.0425, 293), 0.5, 1e-6);
  EXPECT_EQ(available(0.3, 293), 1);
  EXPECT_EQ(available(0.1, 293), 0.1);
  EXPECT_EQ(available(0.3, 270), 0.1);  // ice
  LayGround(asphalt, 1, 1);
  EXPECT_EQ(available(0.3, 293), 0);
  LayGround(loam, 1, 1);
  SoilDB.Data[loam].nwilt = SoilDB.Data[loam].nfc;  // nothing between them
  EXPECT_EQ(available(0.25, 293), 1);
  EXPECT_EQ(available(0.2, 293), 0.1);
}

TEST_F(SoilModel, LargestChanges) {
  PotTemp(5, 2, 0) = 303;
  SoilWater(2, 5, 4) = 0.3;
  const double T = SoilTemp(5, 2, 1), water = SoilWater(2, 5, 4);
  CalcSoil(2);
  EXPECT_NEAR(MaxDeltaTSoil, (SoilTemp(5, 2, 1) - T) / 2, 1e-12);
  EXPECT_NEAR(MaxDeltaQSoil, (water - SoilWater(2, 5, 4)) / 2, 1e-12);
  SoilTemp(1, 1, 3) = std::numeric_limits<double>::quiet_NaN();
  CalcSoil(2);
  EXPECT_EQ(MaxDeltaTSoil, std::numeric_limits<double>::infinity());
}

// Light warms the water below its surface and nothing under the water.
TEST_F(SoilModel, LightWarmsShallowWater) {
  ProfileDB.Data[water].AddValue2 = 2;
  LayGround(water, 3, 3);
  for (int k = 9; k <= SoilLayers; ++k) SoilType(3, 3, k) = loam;
  InitSoilMoisture();
  SunPosition.height = 30;
  DirectSW.Fill(800);
  SurfAlbedo(3, 3) = 0.1;
  CalcSoil(1);
  const double light = 0.55 * 0.5 * 800 * 0.9;
  const double rate = light * (std::exp(-2 * 0.08) - std::exp(-2 * 0.1)) / 0.02 / 4.182e6;  // between 8 and 10 cm
  EXPECT_NEAR(SoilTemp(3, 3, 7) - 293, rate, 1e-3 * rate);
  EXPECT_NEAR(SoilTemp(3, 3, 9), 293, 1e-3 * rate);
}

// The databases allow values that no lake and no soil has.
TEST_F(SoilModel, SteadyWithAnyMixingAndExponent) {
  ProfileDB.Data[water].AddValue1 = 1.9f;
  SoilDB.Data[loam].b = 90;
  LayGround(water), LayGround(loam, 1, 1);
  InitSoilMoisture();
  SoilWater(1, 1, 5) = 0;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) PotTemp(i, j, 0) = 293 + (i + j) % 2;
  Run(2000, 10);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) ASSERT_NEAR(SoilTemp(i, j, 9), 293.5, 0.6) << i << "," << j;
  EXPECT_NEAR(SoilWater(1, 1, 5), 0, 0.01);
}

// The columns go side by side in strips and on threads, with the result of the columns one by one, row after row: each
// sees the new temperatures of the columns before it and the old ones of those behind.
TEST_F(SoilModel, SameAsRowAfterRow) {
  EmptyWorld(21, 19, SoilLayers - 1, 1.5);
  DefineGround({Asphalt()});
  const auto start = [](int i, int j, int k) { return 290 + (i * 7 + j * 3 + k) % 11; };
  const auto run = [&](int cores) {
    CPUSettings.SetActiveCores(cores);
    SoilHeatDiff.Fill(0.9 / 2.251e6);
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 0; k <= SoilLayers; ++k) (k == 0 ? PotTemp : SoilTemp)(i, j, k) = start(i, j, k);
    CalcSoil(3600);
  };

  Field3<double> expected(NX + 2, NY + 2, SoilLayers + 1);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 0; k <= SoilLayers; ++k) expected(i, j, k) = start(i, j, k);
  const double K = 0.9 / 2.251e6;
  const std::vector<double> diffusivity(SoilLayers + 1, K);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      std::vector<double> source(SoilLayers + 1);
      for (const auto& [ni, nj] : {std::pair{i - 1, j}, {i + 1, j}, {i, j - 1}, {i, j + 1}})
        if (!IsOutsideModelArea2D(ni, nj))
          for (int k = 1; k <= SoilLayers; ++k) source[k] += K * (expected(ni, nj, k) - expected(i, j, k)) / 1.5 / 1.5;
      double* column = expected.Column(i, j);
      SolveDiffusion1DSource(0, SoilLayers, SoilLayerThickness.data(), diffusivity.data(), column, source.data(), 3600,
                             HeldEnd, HeldEnd, column);
    }

  run(1);
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= SoilLayers; ++k)
        ASSERT_NEAR(SoilTemp(i, j, k), expected(i, j, k), 1e-5) << i << "," << j << "," << k;
  const std::vector<double> single = ValuesOf(SoilTemp);
  run(CPUSettings.NrCoresAvailable);
  EXPECT_EQ(ValuesOf(SoilTemp), single);
}

}  // namespace
}  // namespace quorvel
