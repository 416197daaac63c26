#include <numeric>

#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/output/series/ReceptorFiles.h"
#include "kernel/radiation/ViewFactors.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::StartsWith;

// A hill of two levels with a receptor on it; every field holds its level, so that a value from the wrong one shows.
class GroundQuantities : public OutputWorld {
 protected:
  void SetUp() override {
    OutputWorld::SetUp();
    AddTerrain({4, 4, 4, 4}, 2);
    BioClimateLevel(4, 4) = 4;
    ReceptorList = {{"R1", 4, 4}}, ReceptorsActive = true;
    for (int k = 0; k <= NZ; ++k) {
      PotTemp(4, 4, k) = 293.15 + k, PotTempAtOutput(4, 4, k) = 292.15 + k, SpecHumField(4, 4, k) = 7 + k;
      UWind(4, 4, k) = 3 * k, VWind(4, 4, k) = 4 * k, WWind(4, 4, k) = 12 * k;
      KmVert(4, 4, k) = 10 + k, KhVert(4, 4, k) = 20 + k;
      DirectSW(4, 4, k) = 100 * k, DiffuseSWFactor(4, 4, k) = 0.1 * k, ScatteredSW(4, 4, k) = k;
      RadiationFields[5](4, 4, k) = 50 + k, LWFluxes[5](4, 4, k) = 300 + k;
      MeanRadTemp(4, 4, k) = 313.15 + k;
      ViewShedGrid(4, 4, k).Sky = 0.1 * k;
    }
    DiffuseSWTop = 200, TSurfRef = 290.15;
    LambertFactor(4, 4) = 0.5, DirectSWHorFactor(4, 4) = 0.25;
    SensHeatFlux(4, 4) = 31, LatHeatFlux(4, 4) = 32, SoilHeatFlux(4, 4) = 33;
    LWEmitted(4, 4) = 34, LWBudget(4, 4) = -35, WaterFlux(4, 4) = 0.002F, SurfAlbedo(4, 4) = 0.3;
    ModelTime = 1800, TSnapshotTime = 0;
  }
};

TEST_F(GroundQuantities, Surface) {
  ProfileIndex(4, 4) = 3;
  SurfaceInclination(4, 4) = 5, SurfaceExposition(4, 4) = 350, ModelRotation = 30;
  ShadowFlag(4, 4) = 1;
  SetBuildingCell(2, 2, 1);
  WriteSurfaceQDX("Pair", "", fsNormal);
  const ResultPair pair(SurfaceFolder + "/Pair");
  EXPECT_EQ(pair.header.filetype, 1);
  EXPECT_THAT(pair.header.sizedz, ElementsAre(0));
  ASSERT_EQ(pair.data.size(), 37u * 8 * 8);
  const std::pair<const char*, double> expected[] = {{"Index Surface Grid", 2},
                                                     {"Soil Profile Type", 2003},
                                                     {"z Topo", 4},
                                                     {"Surface inclination", 5},
                                                     {"Surface exposition", 20},
                                                     {"Shadow Flag", 1},
                                                     {"T Surface", 20},
                                                     {"T Surface Diff.", 3},
                                                     {"T Surface Change", 2},
                                                     {"q Surface", 7},
                                                     {"uv above Surface", 15},
                                                     {"Sensible heat flux", 31},
                                                     {"Exchange Coeff. Heat", 20},
                                                     {"Latent heat flux", 32},
                                                     {"Soil heat Flux", 33},
                                                     {"Q_Sw Direct", 150},
                                                     {"Q_Sw Direct Horizontal", 75},
                                                     {"Q_Sw Diffuse Horizontal", 63},
                                                     {"Q_Sw Reflected Received Horizontal", 53},
                                                     {"Lambert Factor", 0.5},
                                                     {"Q_Lw emitted", 34},
                                                     {"Q_Lw budget", -35},
                                                     {"Q_Lw Sum all Fluxes", 303},
                                                     {"Water Flux", 2},
                                                     {"Sky-View-Faktor", 0.3},
                                                     {"Building Height", 0},
                                                     {"Surface Albedo", 0.3},
                                                     {"Deposition Speed", 0},
                                                     {"Mass Deposed", 0},
                                                     {"z node Rudida", 4},
                                                     {"z Rudida", 7},
                                                     {"T Air Rudida", 24},
                                                     {"q Air Rudida", 11},
                                                     {"TMRT Rudida", 44},
                                                     {"Wind Speed Rudida", 52},
                                                     {"Mass Rudida", 0},
                                                     {"Receptors", 1}};
  for (const auto& [variable, value] : expected) EXPECT_NEAR(pair.At(variable, 4, 4), value, 1e-4) << variable;
  EXPECT_EQ(pair.At("Soil Profile Type", 2, 2), -1);  // a building stands on it
  EXPECT_EQ(pair.At("Surface exposition", 5, 5), -999);
  EXPECT_EQ(pair.At("Receptors", 5, 5), 0);
}

// Species 1 at the ground and where pedestrians are, in µg/m³.
TEST_F(GroundQuantities, PollutantOfTheSurface) {
  for (auto* fields : {&PollutantConc, &DepositionSpeed, &MassDeposed}) {
    (*fields)[1].Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
    for (int k = 0; k <= NZ; ++k) (*fields)[1](4, 4, k) = 1 + k;
  }
  WriteSurfaceQDX("Pair", "", fsNormal);
  const ResultPair pair(SurfaceFolder + "/Pair");
  EXPECT_EQ(pair.At("Deposition Speed", 4, 4), 1000);
  EXPECT_EQ(pair.At("Mass Deposed", 4, 4), 1);
  EXPECT_FLOAT_EQ(pair.At("Mass Rudida", 4, 4), 6.45F);
  for (auto* fields : {&PollutantConc, &DepositionSpeed, &MassDeposed}) *fields = {};
}

TEST_F(GroundQuantities, Soil) {
  SoilDB.Data[1] = {}, SoilDB.Data[1].ns = 0.5F, SoilDB.Data[1].nfc = 0.3F, SoilDB.Data[1].nwilt = 0.1F;
  for (int kind = 2; kind <= 4; ++kind) SoilDB.Data[kind] = {}, SoilDB.Data[kind].versiegelung = kind - 1;
  for (int layer = 1; layer <= SoilLayers; ++layer) SoilType(4, 4, layer) = 1, SoilTemp(4, 4, layer) = 280.15 + layer;
  SoilType(4, 4, 2) = 2, SoilType(4, 4, 3) = 3, SoilType(4, 4, 4) = 4;
  SoilWater(4, 4, 1) = 0.2, RootAreaDensity(4, 4, 1) = 0.7, RootOwner(4, 4, 1) = 6, RootWaterUptake(4, 4, 1) = 1e-6;
  WriteSoilQDX("Pair", "", fsNormal);
  const ResultPair pair(SoilFolder + "/Pair");
  EXPECT_TRUE(pair.header.zZeroAtTop);
  EXPECT_EQ(pair.header.GridsK, 19);
  EXPECT_NEAR(std::accumulate(pair.header.sizedz.begin(), pair.header.sizedz.end(), 0.0), 5, 1e-5);
  ASSERT_EQ(pair.data.size(), 7u * 19 * 8 * 8);
  EXPECT_FLOAT_EQ(pair.At("Temperature", 4, 4, 1), 8);
  EXPECT_FLOAT_EQ(pair.At("Temperature", 4, 4, 19), 26);
  EXPECT_FLOAT_EQ(pair.At("Volumetic Water Content", 4, 4, 1), 0.2F);
  EXPECT_FLOAT_EQ(pair.At("Local RAD (normalized)", 4, 4, 1), 0.7F);
  EXPECT_EQ(pair.At("Local RAD Owner", 4, 4, 1), 6);
  EXPECT_FLOAT_EQ(pair.At("Root Water Uptake", 4, 4, 1), 0.9982F);
  const auto wetness = [&](int layer) {
    return std::vector{pair.At("Relative Soil Wetness related to sat", 4, 4, layer),
                       pair.At("Relative Soil Wetness related to av. field capacity", 4, 4, layer)};
  };
  EXPECT_THAT(wetness(1), ElementsAre(testing::FloatEq(40), testing::FloatEq(50)));
  EXPECT_THAT(wetness(2), ElementsAre(0, 0));      // sealed
  EXPECT_THAT(wetness(3), ElementsAre(100, 100));  // water
  EXPECT_THAT(wetness(4), ElementsAre(-1, -1));
}

// The same column as rows of text, in series that grow and in snapshots.
TEST_F(GroundQuantities, Receptors) {
  CellKind(4, 4, 5) = 2, AirCell(4, 4, 5) = 0;  // a bridge
  LADField(4, 4, 4) = 0.5, LeafTemp(4, 4, 4) = 300.15, AeroResistance(4, 4, 4) = 20, StomataRes(4, 4, 4) = 150;
  LeafVapourFlux(4, 4, 4) = 0.05, CO2Field(4, 4, 4) = 600, CO2SourceField(4, 4, 4) = -0.5;
  WindSpeed = 2, Z0Grid(4, 4) = 0.1, PressurePert(4, 4, 4) = -2, TKEField(4, 4, 4) = 0.5;
  SoilDB.Data[1] = {}, SoilDB.Data[2] = {}, SoilDB.Data[2].versiegelung = 1;
  SoilTemp(4, 4, 1) = 283.15, SoilWater(4, 4, 1) = 0.25, SoilHeatDiff(4, 4, 1) = 7e-7, SoilType(4, 4, 1) = 1;
  SoilType(4, 4, 2) = 2;

  CreateReceptorFiles();
  WriteAtmosphereReceptors(30), WriteSoilReceptors(30), WriteSurfaceReceptors(30);
  const auto lines = [&](const std::string& name) { return ReadTextLines(ReceptorsFolder + "/R1/" + name).value(); };

  const auto air = lines("ATM Run R1.1DT");
  ASSERT_EQ(air.size(), 2u + 6);
  EXPECT_THAT(air[0], StartsWith("# Receptor: R1 Time series Atmosphere created with "));
  EXPECT_EQ(air[2], "21.06.2018 12.00.00   30 1.00 (in terrain)");
  EXPECT_EQ(air[5],
            "21.06.2018 12.00.00   30 7.00 12.00 16.00 48.00 52.00 216.87 24.00 2.00 11.00 " +
                FixedText(1100 / CalcQSat(297.15), 2) +
                " 14.00000 28.78 0.00000 0.5000 0.00000 44.00 0.50 27.00 180.00 " +
                FixedText(1.29 * CalcLatentHeat(300.15) * 1e-4, 2) +
                " 150.00 774.000 -0.50 400.00 84.00 -2.00 0.00 0.00 0.0000 0.000 0.400 0.000 0.000 0.000 0.000 ");
  EXPECT_EQ(air[6], "21.06.2018 12.00.00   30 9.00 (in building)");
  const auto snapshot = lines("ATM 21.06.2018 12.00.00 Run R1.1DR");
  EXPECT_THAT(snapshot[0], StartsWith("# Receptor: R1 Atmosphere, created with"));
  EXPECT_EQ(std::vector(snapshot.begin() + 1, snapshot.end()), std::vector(air.begin() + 1, air.end()));

  const auto soil = lines("SOI Run R1.1DT");
  ASSERT_EQ(soil.size(), 2u + 19);
  EXPECT_EQ(soil[2], "21.06.2018 12.00.00   30 0.50 10.00000 0.25000 0.70000 ");
  EXPECT_EQ(soil[3], "21.06.2018 12.00.00   30 1.50 -273.15000 --- 0.00000 ");
  EXPECT_EQ(lines("SOI 21.06.2018 12.00.00 Run R1.1DR").size(), 2u + 19);

  EXPECT_EQ(lines("FLX Run R1.1DT").back(),
            "21.06.2018 12.00.00   30 0 20.00 2.00 7.00 15.00 36.00 23.00 31.00 32.00 33.00 10.00000 20.00000 150.00 "
            "63.00 53.00 -35.00 303.00 ");

  WriteSurfaceReceptors(1440);
  EXPECT_THAT(lines("FLX Run R1.1DT").back(), StartsWith("21.06.2018 12.00.00 1440 0 "));
  CreateReceptorFiles();  // a new run begins the series anew
  EXPECT_EQ(lines("FLX Run R1.1DT").size(), 2u);
}

// Degree hours count from the last snapshot on.
TEST_F(GroundQuantities, HoursAboveAndBelowTheSetPoints) {
  ReceptorList = {{"Hot/Cold", 5, 5}}, ModelTime = 3600;
  PotTemp(5, 5, 1) = 301.15, PotTemp(5, 5, 2) = 299.15, PotTemp(5, 5, 3) = 293.15;
  CreateReceptorFiles();
  WriteAtmosphereReceptors(60);
  const auto lines = ReadTextLines(ReceptorsFolder + "/Hot_Cold/ATM Run Hot_Cold.1DT").value();
  EXPECT_THAT(lines[2], testing::EndsWith(" 2.000 2.000 0.000 0.000 "));
  EXPECT_THAT(lines[3], testing::EndsWith(" 0.000 0.000 0.000 0.000 "));
  EXPECT_THAT(lines[4], testing::EndsWith(" 0.000 0.000 2.000 2.000 "));
}

}  // namespace
}  // namespace quorvel
