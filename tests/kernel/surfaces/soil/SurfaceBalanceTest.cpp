#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "kernel/boundary/SurfaceHumidity.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/runcontrol/Panic.h"
#include "kernel/setup/Gridding.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "kernel/surfaces/soil/SurfaceBalance.h"
#include "tests/kernel/Ground.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

enum { loam, asphalt, water };

// Rows of loam, asphalt and water under one sky.
struct SurfaceBalance : testing::Test {
  SurfaceBalance() {
    EmptyWorld(3, 3, 5, 2.0);
    DefineGround({Loam(), Asphalt(), WaterSoil()});
    for (const int soil : {loam, asphalt, water})
      for (int j = 1; j <= NY; ++j) LayGround(soil, soil + 1, j);
    SoilWaterUpper = 80;
    InitSoilMoisture();
    InitSoilTemperature();
    SetAir(293, 8);
    KhVert.Fill(0.02);
    SurfTLowerLimit = 263, SurfTResetValue = 293;
    SetSky(60, 800, 100, 350);
  }

  static void SetSky(double sunHeight, double direct, double diffuse, double longwave) {
    SunPosition.height = sunHeight;
    LambertFactor.Fill(float(std::max(0.0, std::sin(sunHeight * std::numbers::pi / 180))));
    DirectSW.Fill(direct);
    DiffuseSWFactor.Fill(1), DiffuseSWTop = diffuse;
    LWFluxes[5].Fill(float(longwave));
  }

  // What a column absorbs less what it gives away, W/m².
  static double Imbalance(int i, int j) {
    const double received = LambertFactor(i, j) * DirectSW(i, j, 1) + DiffuseSWTop;
    const double absorbed = received - SurfSWReflected(i, j);
    return absorbed + LWBudget(i, j) - SensHeatFlux(i, j) - LatHeatFlux(i, j) - SoilHeatFlux(i, j);
  }
};

TEST_F(SurfaceBalance, ClosesByDayAndNight) {
  for (const bool day : {true, false}) {
    if (!day) SetSky(-20, 0, 0, 300);
    CalcSurfaceTemperatures();
    for (const int i : {loam + 1, asphalt + 1}) {
      EXPECT_NEAR(Imbalance(i, 2), 0, 0.5) << "row " << i;
      EXPECT_NEAR(LWBudget(i, 2), LWFluxes[5](i, 2, 1) - LWEmitted(i, 2), 0.01);
    }
    // Water absorbs 45 % of the light at its surface.
    const double light = LambertFactor(3, 2) * DirectSW(3, 2, 1) * (1 - SurfAlbedo(3, 2)) + 0.9 * DiffuseSWTop;
    EXPECT_NEAR(0.45 * light + LWBudget(3, 2) - SensHeatFlux(3, 2) - LatHeatFlux(3, 2) - SoilHeatFlux(3, 2), 0, 0.5);
  }
}

// The water that the soil loses is the water that the latent heat evaporates, also on a hill.
TEST_F(SurfaceBalance, EvaporationAgreesWithTheLatentHeat) {
  AddTerrain({1, 3, 3, 3}, 3);
  CalcSurfaceTemperatures();
  for (const int i : {loam + 1, water + 1})
    for (const int j : {1, 3}) {
      EXPECT_GT(LatHeatFlux(i, j), 50);
      EXPECT_NEAR(WaterFlux(i, j) * CalcLatentHeat(PotTemp(i, j, 0)), LatHeatFlux(i, j), 0.01);
    }
  EXPECT_EQ(LatHeatFlux(asphalt + 1, 1), 0);
  EXPECT_EQ(WaterFlux(asphalt + 1, 1), 0);
  Irrigated(asphalt + 1, 1) = 1;  // a wetted street evaporates, but not out of the soil
  CalcSurfaceTemperatures();
  EXPECT_GT(LatHeatFlux(asphalt + 1, 1), 50);
  EXPECT_EQ(WaterFlux(asphalt + 1, 1), 0);
}

// The first air cell of a hill is higher than the split ones beside it.
TEST_F(SurfaceBalance, TheAirTakesTheHeatThatTheGroundGives) {
  AddTerrain({1, 3, 3, 3}, 3);
  DZ[1] = 0.4, CalcCellFaceDistances();
  CalcSurfaceTemperatures();
  for (const int j : {1, 3}) {
    const int k = TerrainLevel(2, j) + 1;
    const double taken = RhoCp * KhVert(2, j, 0) / DistZMinus(2, j, k) * (PotTemp(2, j, 0) - PotTemp(2, j, k));
    EXPECT_NEAR(SensHeatFlux(2, j), taken, 0.01) << j;
  }
}

TEST_F(SurfaceBalance, TerrainUpToTheTopHasNoSurface) {
  AddTerrain({1, 1, 2, 2}, NZ);
  CalcSurfaceTemperatures();
  EXPECT_EQ(PotTemp(1, 2, 0), 293);
  EXPECT_NE(PotTemp(1, 3, 0), 293);
}

TEST_F(SurfaceBalance, FrozenSoilDoesNotEvaporate) {
  SetAir(265, 1);
  SoilTemp.Fill(265);
  SurfTLowerLimit = 235;
  SetSky(-20, 0, 0, 230);
  CalcSurfaceTemperatures();
  EXPECT_LT(PotTemp(1, 2, 0), 273);
  EXPECT_EQ(LatHeatFlux(1, 2), 0);
  EXPECT_EQ(SpecHumField(1, 2, 0), 1);  // that of the air
}

// Asphalt gets hottest, water hardly changes, and all cool down at night.
TEST_F(SurfaceBalance, SummerDay) {
  KhVert.Fill(0.01);  // a light wind
  double warmest[3] = {0, 0, 0}, coldest[3] = {400, 400, 400};
  for (int step = 0; step < 2 * 24 * 60; ++step) {
    const double hour = step / 60.0, height = 60 * std::sin((std::fmod(hour, 24.0) - 6) * std::numbers::pi / 12);
    const double sine = std::max(0.0, std::sin(height * std::numbers::pi / 180));
    SetSky(height, sine > 0 ? 850 : 0, 110 * sine, 340);
    CalcSurfaceTemperatures();
    CalcSoil(60);
    for (int i = 1; hour >= 24 && i <= 3; ++i) {
      warmest[i - 1] = std::max(warmest[i - 1], PotTemp(i, 2, 0));
      coldest[i - 1] = std::min(coldest[i - 1], PotTemp(i, 2, 0));
    }
  }
  EXPECT_GT(warmest[asphalt], warmest[loam] + 2);
  EXPECT_GT(warmest[loam], warmest[water] + 5);
  EXPECT_GT(warmest[asphalt], 313);
  EXPECT_LT(warmest[asphalt], 340);
  EXPECT_LT(warmest[water] - coldest[water], 8);
  EXPECT_GT(warmest[loam] - coldest[loam], 15);
}

// Calm air carries heat away from a warm surface only: the temperature must settle where both agree, not jump between
// a warm surface without exchange and a cool one with it.
TEST_F(SurfaceBalance, SettlesInCalmAir) {
  const auto step = [] {
    const double T = PotTemp(1, 2, 0);
    KhVert(1, 2, 0) = CalcKhStab(DZ[1] / 2, 0.1, 0.1, PotTemp(1, 2, 1), T);
    CalcSurfaceTemperatures();
    return std::abs(PotTemp(1, 2, 0) - T);
  };
  for (int n = 0; n < 30; ++n) step();
  for (int n = 0; n < 10; ++n) EXPECT_LT(step(), 1.5);
  EXPECT_GT(PotTemp(1, 2, 0), PotTemp(1, 2, 1));
}

TEST_F(SurfaceBalance, AlbedoOfGround) {
  const auto albedo = [](int i) {
    CalcSurfaceAlbedo();
    return SurfAlbedo(i, 1);
  };
  const double ns = SoilDB.Data[loam].ns;
  SoilWater(1, 1, 1) = 0.25 * ns;
  EXPECT_NEAR(albedo(1), 0.225, 1e-6);
  SoilWater(1, 1, 1) = 0.7 * ns;
  EXPECT_NEAR(albedo(1), 0.14, 1e-6);
  EXPECT_EQ(albedo(2), 0.2);  // the profile's
  for (const auto& [height, expected] : {std::pair{90.0, -0.0139}, {45.0, 0.0328}, {5.0, 0.4}, {-10.0, 0.4}}) {
    SunPosition.height = height;
    EXPECT_NEAR(albedo(3), expected, 1e-9);
  }
  SunPosition.height = 45, Irrigated(1, 1) = 1;
  EXPECT_NEAR(albedo(1), 0.0328, 1e-9);
}

// Only ground in the open has a surface temperature of its own: also under a raised building.
TEST_F(SurfaceBalance, ColumnsWithBuildings) {
  BuildingHeight(1, 1) = BuildingHeight(1, 2) = 10, BuildingBottom(1, 2) = 4;
  CalcSurfaceTemperatures();
  EXPECT_EQ(PotTemp(1, 1, 0), 293);
  EXPECT_NE(PotTemp(1, 2, 0), 293);
  PotTemp.Fill(300), PotTemp(1, 1, 0) = PotTemp(1, 2, 0) = 0;
  EXPECT_DOUBLE_EQ(GetMeanSurfaceTemperature(), 300);
  BuildingHeight.Fill(10);
  EXPECT_EQ(GetMeanSurfaceTemperature(), 293);
}

// The ground of a passage takes its vapour from the air in it, not from inside the house above.
TEST_F(SurfaceBalance, PassageOneCellHigh) {
  SoilWater(1, 2, 1) = SoilWater(1, 3, 1) = 0.1;
  SetBuildingCell(1, 2, 2), SpecHumField(1, 2, 2) = 30;
  CalcSurfaceTemperatures();
  EXPECT_EQ(SpecHumField(1, 2, 0), SpecHumField(1, 3, 0));
}

// Works before the soils are linked to the grid: from the profiles' identifiers.
TEST_F(SurfaceBalance, InitialHumidity) {
  SoilType.Fill(0), ProfileIndex.Fill(0);
  SoilWaterUpper = 50;
  const double saturated = CalcQSat(300), wet = (0.155 + 0.5 * 0.085) / 0.24;
  const double overLoam = wet * saturated + (1 - wet) * 8;
  EXPECT_NEAR(CalcInitialSurfaceHumidity(300, 8), (overLoam + 8 + saturated) / 3, 1e-4);
  ProfileDB.Data[asphalt].Isirrigated = true;
  EXPECT_NEAR(CalcInitialSurfaceHumidity(300, 8), (overLoam + 1.8 * saturated) / 3, 1e-4);
  for (int i = 1; i <= 3; ++i)
    for (int j = 1; j <= 3; ++j) ProfileID(i, j) = "NOBODY";
  EXPECT_NEAR(CalcInitialSurfaceHumidity(300, 8), overLoam, 1e-4);
  EXPECT_DOUBLE_EQ(CalcInitialSurfaceHumidity(270, 8), 8);
}

// The run goes on with the temperature of the column beside the area; the first time it leaves one dump behind.
TEST_F(OutputWorld, ImpossibleSurfaceTemperaturesAreReset) {
  DefineGround({Loam()});
  InitSoilMoisture(), InitSoilTemperature();
  SurfTLowerLimit = 263, SurfTResetValue = 293;
  LWFluxes[5].Fill(400);
  LWFluxes[5](1, 1, 1) = std::numeric_limits<float>::quiet_NaN();
  LWFluxes[5](2, 3, 1) = 50000;
  OutputSurface = true, PanicWritten = false;
  const std::string log = LogOf([] {
    for (const FailedSearch& search : CalcSurfaceTemperatures()) ReportAndResetSurface(search);
  });
  EXPECT_EQ(PotTemp(1, 1, 0), 293);
  EXPECT_EQ(SpecHumField(1, 1, 0), 7);
  EXPECT_EQ(PotTemp(2, 3, 0), 293);
  EXPECT_THAT(log, testing::ContainsRegex("prognose in .1,1.: Invalid T0(.|\n)*I will call it \"PANIC\"(.|\n)*"
                                          "prognose in .2,3.: Invalid T0(.|\n)*!! .No new files produced now."));
  const std::vector<std::string> files = Files();
  EXPECT_EQ(std::count_if(files.begin(), files.end(),
                          [](const std::string& file) {
                            return file.find(" ##PANIC##") != file.npos && file.find(".QDX") != file.npos;
                          }),
            1);
  PanicWritten = false;
}

}  // namespace
}  // namespace quorvel
