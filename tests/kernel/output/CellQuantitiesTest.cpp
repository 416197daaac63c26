#include <array>
#include <cmath>

#include "kernel/model/Constants.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/plants/PlantModel.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

struct ExpectedValues {
  const char* variable;
  double air, leaves, building;
};

// An open cell, one inside a tree and one inside a house, in fields that all hold numbers of their own: a value that
// comes from the wrong field, in the wrong unit or without its rule for missing data shows.
class CellQuantities : public OutputWorld {
 protected:
  void SetUp() override {
    OutputWorld::SetUp();
    AddBuilding({2, 2, 2, 2}, 4);
    AddTree({6, 6, 6, 6}, 3, 3, 0.5);
    BuildingNrGrid(2, 2, 3) = 1;
    BuildingStates.resize(2), BuildingCount = 1;
    BuildingStates[1].orgBuildingNr = 17;

    UWind.Fill(3), VWind.Fill(4), WWind.Fill(12);
    U1D.assign(U1D.size(), 0), V1D.assign(V1D.size(), 6.5);
    PotTemp.Fill(303.15), PotTempAtOutput.Fill(302.15), TRefProfile.assign(TRefProfile.size(), 300.15);
    ModelTime = 5400, TSnapshotTime = 3600;
    SpecHumField.Fill(8);
    TKEField.Fill(0.5), DissipationField.Fill(0.02), KmVert.Fill(3), KmHor.Fill(2);
    TKE1D.assign(TKE1D.size(), 0.25), Eps1D.assign(Eps1D.size(), 0.01), Km1D.assign(Km1D.size(), 6);
    Deformation.Fill(0.1), PressurePert.Fill(-1.5), LwDivHeating.Fill(0.001);
    DirectSWTop = 800, DiffuseSWTop = 100;
    DirectSW.Fill(400), DiffuseSWFactor.Fill(0.5), ScatteredSW.Fill(7);
    for (int side = 0; side < 6; ++side) RadiationFields[side].Fill(10 + side), LWFluxes[side].Fill(300 + side);
    MeanRadTemp.Fill(313.15), MeanRadTemp(2, 2, 3) = Missing;
    LeafHeatFlux.Fill(0.2), LeafVapourFlux.Fill(0.1), LeafWater.Fill(0.25), LeafTemp.Fill(298.15);
    StomataRes.Fill(150), AeroResistance.Fill(20);
    CO2Field.Fill(600), CO2SourceField.Fill(-0.5);
    WindLoadLevel.Fill(9), WindLoadCumulative.Fill(99);
  }

  void ExpectIn(const std::string& pairFile, const std::vector<ExpectedValues>& expected) const {
    const ResultPair pair(pairFile);
    EXPECT_EQ(pair.header.numberVars, int(expected.size()));
    for (const auto& [variable, air, leaves, building] : expected) {
      const auto isNear = [](double value) {
        return testing::FloatNear(float(value), 1e-5F * std::abs(value) + 1e-5F);
      };
      EXPECT_THAT(pair.At(variable, 4, 4, 3), isNear(air)) << variable;
      EXPECT_THAT(pair.At(variable, 6, 6, 3), isNear(leaves)) << variable;
      EXPECT_THAT(pair.At(variable, 2, 2, 3), isNear(building)) << variable;
    }
  }

  const double humidity = 800 / CalcQSat(303.15);
};

TEST_F(CellQuantities, Atmosphere) {
  WriteAtmosphereQDX("Pair", "", fsNormal);
  const double mixing = 0.16 * std::pow(0.5, 1.5) / 0.02;
  ExpectIn(AtmosphereFolder + "/Pair", {{"Objects", 0, 12, 1},
                                        {"Flow u", 3, 3, 3},
                                        {"Flow v", 4, 4, 4},
                                        {"Flow w", 12, 12, 12},
                                        {"Wind Speed", 13, 13, 13},
                                        {"Wind Speed Change", 200, 200, 200},
                                        {"Wind Direction", 216.869898, 216.869898, 216.869898},
                                        {"Pressure Perturbation", -1.5, -1.5, 0},
                                        {"Potential Air Temperature", 30, 30, -999},
                                        {"Air Temperature Delta", 3, 3, -999},
                                        {"Air Temperature Change", 2, 2, 2},
                                        {"Spec. Humidity", 8, 8, 8},
                                        {"Relative Humidity", humidity, humidity, -999},
                                        {"TKE", 0.5, 0.5, 0.5},
                                        {"Dissipation", 0.02, 0.02, 0.02},
                                        {"Vertical Exchange Coef. Impuls", 3, 3, 3},
                                        {"Horizontal Exchange Coef. Impuls", 2, 2, 2},
                                        {"Vegetation LAD", 0, 0.5, 0},
                                        {"Direct Sw Radiation", 400, 400, 400},
                                        {"Diffuse Sw Radiation", 57, 57, 57},
                                        {"Reflected Sw Radiation", 29, 29, -999},
                                        {"Temperature Flux", -999, 0.4, -999},
                                        {"Vapour Flux", -999, 0.2, -999},
                                        {"Water on Leafes", -999, 250, -999},
                                        {"Leaf Temperature", -999, 25, -999},
                                        {"Local Mixing Length", mixing, mixing, 0},
                                        {"Mean Radiant Temp.", 40, 40, -999},
                                        {"TKE normalised 1D", 2, 2, 2},
                                        {"Dissipation normalised 1D", 2, 2, 2},
                                        {"Km normalised 1D", 0.5, 0.5, 0.5},
                                        {"TKE Mechanical Turbulence Prod.", 0.3, 0.3, 0.3},
                                        {"Stomata Resistance", -999, 150, -999},
                                        {"CO2", 774, 774, 774},
                                        {"CO2", 774, 774, 774},  // in ppm: below
                                        {"Plant CO2 Flux", 0, -1.29, 0},
                                        {"Div Rlw Temp change", 3.6, 3.6, 3.6},
                                        {"Building Number", -999, -999, 17}});
  const ResultPair pair(AtmosphereFolder + "/Pair");
  const float* ppm = &pair.data[pair.header.GetVariableStart(34)];
  EXPECT_NEAR(ppm[(2 * 8 + 3) * 8 + 3], 438, 2);  // 774 mg in a cubic metre of warm air
  EXPECT_EQ(ppm[(2 * 8 + 1) * 8 + 1], 0);         // in the building

  V1D.assign(V1D.size(), 0);
  WriteAtmosphereQDX("Calm", "", fsNormal);
  EXPECT_EQ(ResultPair(AtmosphereFolder + "/Calm").At("Wind Speed Change", 4, 4, 3), Missing);
}

// The fields of the spray follow when there is any.
TEST_F(CellQuantities, WaterSpray) {
  SprayActive = true;
  const std::array fields{&SpraySource, &SprayConc, &SprayEvaporation, &SprayCooling};
  for (int n = 0; n < 4; ++n) {
    fields[n]->Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
    fields[n]->Fill(n + 1);
  }
  WriteAtmosphereQDX("Pair", "", fsNormal);
  const ResultPair pair(AtmosphereFolder + "/Pair");
  EXPECT_EQ(pair.header.numberVars, 41);
  EXPECT_EQ(pair.At("Spray source", 4, 4, 3), 8e6);  // of the whole cell, µg/s
  EXPECT_EQ(pair.At("Spray concentration", 4, 4, 3), 2e6);
  EXPECT_EQ(pair.At("Spray evaporation (ug/", 4, 4, 3), 3e6);  // readers take the last bracket for the unit
  EXPECT_EQ(pair.At("Spray cooling", 4, 4, 3), 4);
  SprayActive = false;
  for (auto* field : fields) *field = {};
}

TEST_F(CellQuantities, Radiation) {
  ViewShedGrid.Fill({{0.4, 0.1, 0.2, 0.3}, 0.6});
  ViewShedGridDown.Fill({0.01, 0.9, 0.04, 0.05});
  std::vector<ExpectedValues> expected{{"Objects", 0, 12, 1},
                                       {"Q_sw Direct", 400, 400, 400},
                                       {"Q_sw Direct Relative", 0.5, 0.5, 0.5},
                                       {"Q_sw Diffuse", 57, 57, 57},
                                       {"Q_sw Reflected Upper Hemisphere", 15, 15, -999},
                                       {"Q_lw  Upper Hemisphere", 305, 305, -999},
                                       {"Q_sw Reflected Lower Hemisphere", 14, 14, -999},
                                       {"Q_lw  Lower Hemisphere", 304, 304, -999},
                                       {"ViewFactor Up Sky", 0.4, 0.4, -999},
                                       {"ViewFactor Up Buildings", 0.3, 0.3, -999},
                                       {"ViewFactor Up Vegetation", 0.2, 0.2, -999},
                                       {"ViewFactor Up Soil", 0.1, 0.1, -999},
                                       {"ViewFactor Down Sky", 0.01, 0.01, -999},
                                       {"ViewFactor Down Buildings", 0.05, 0.05, -999},
                                       {"ViewFactor Down Vegetation", 0.04, 0.04, -999},
                                       {"ViewFactor Down Soil", 0.9, 0.9, -999},
                                       {"Q_sw Diffuse without Sec Source", 50, 50, -999},
                                       {"Q_sw Diffuse Sec Source", 7, 7, -999},
                                       {"Q_sw Sum dir+dif+refl", 486, 486, 486}};
  WriteRadiationQDX("Pair", "", fsNormal);
  ExpectIn(RadiationFolder + "/Pair", expected);

  DirectSWTop = 0;  // at night two of them are 0, whatever the fields hold
  expected[2] = {"Q_sw Direct Relative", 0, 0, 0};
  expected[18] = {"Q_sw Sum dir+dif+refl", 0, 0, 0};
  WriteRadiationQDX("Pair", "", fsNormal);
  ExpectIn(RadiationFolder + "/Pair", expected);
}

// Outside the leaves there is no data, but three fluxes are 0 there.
TEST_F(CellQuantities, Vegetation) {
  PlantList[0].DBIndex = 5;
  WriteVegetationQDX("Pair", "", fsNormal);
  const double load = WindLoadLevel(6, 6, 3), sum = WindLoadCumulative(6, 6, 3), par = CalcPAR(6, 6, 3);
  EXPECT_GT(load, 0);  // has been brought up to date
  ExpectIn(VegetationFolder + "/Pair", {{"Objects", 0, 12, 1},
                                        {"Plant Index", -999, 0, -999},
                                        {"Plant Type ID", -999, 9005, -999},
                                        {"Flow u", 3, 3, 3},
                                        {"Flow v", 4, 4, 4},
                                        {"Flow w", 12, 12, 12},
                                        {"Wind Speed at Vegetation", -999, 13, -999},
                                        {"Wind Speed Change at Vegetation", -999, 200, -999},
                                        {"Wind Direction at Vegetation", -999, 216.869898, -999},
                                        {"Local Drag at Vegetation", -999, 10.90050, -999},
                                        {"Horizontal Drag at Vegetation", -999, load, -999},
                                        {"Horizontal Drag at Vegetation Vertical Sum", -999, sum, -999},
                                        {"Air Temperature at Vegetation", -999, 30, -999},
                                        {"Spec. Humidity at Vegetation", -999, 8, -999},
                                        {"Relative Humidity at Vegetation", -999, humidity, -999},
                                        {"TKE at Vegetation", -999, 0.5, -999},
                                        {"Vegetation LAD", 0, 0.5, 0},
                                        {"Direct Sw Radiation", -999, 400, -999},
                                        {"Diffuse Sw Radiation", -999, 57, -999},
                                        {"Reflected Sw Radiation", -999, 29, -999},
                                        {"Mean Radiant Temp.", -999, 40, -999},
                                        {"Temperature Flux", -999, 0.4, -999},
                                        {"Vapour Flux", -999, 0.2, -999},
                                        {"Water on Leafes", -999, 250, -999},
                                        {"Leaf Temperature", -999, 25, -999},
                                        {"Aerodynamic Resistance", -999, 20, -999},
                                        {"Stomata Resistance", -999, 150, -999},
                                        {"Plant CO2 Flux", 0, -1.29, 0},
                                        {"Plant Isoprene Flux", 0, 0, 0},
                                        {"PAR", 0, par, 0}});
}

TEST_F(CellQuantities, Pollutants) {
  NrPollutants = 9;
  PollutantName = {"", "Dust, fine", "NO", "NO2", "Ozone", "PMcoarse", "PM2.5", "Isoprene", "RO2", "HO2"};
  TotalSimTime = 7200;
  const auto fill = [](PerSpecies<Field3<double>>& fields, double factor) {
    for (int s = 1; s <= 9; ++s) fields[s].Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1), fields[s].Fill(s * factor);
  };
  fill(PollutantConc, 10), fill(EmissionRate, 0.5), fill(DepositionSpeed, 0.001), fill(MassDeposed, 36);
  fill(ReactionRate, -2);
  for (const bool isCO2 : {false, true}) {
    UserPollutantIsCO2 = isCO2;
    WritePollutantQDX("Pair", "", fsNormal);
    const ResultPair pair(PollutantsFolder + "/Pair");
    EXPECT_EQ(pair.header.numberVars, 63);
    EXPECT_EQ(pair.At("%z cart", 4, 4, 3), 5);
    EXPECT_EQ(pair.At("Pot. Temperature", 4, 4, 3), 303.15F);
    EXPECT_EQ(pair.At("Relative Humidity", 2, 2, 3), 0);
    EXPECT_FLOAT_EQ(pair.At("Dust; fine Concentration", 4, 4, 3), isCO2 ? 774000 : 12.9F);  // µg/m³
    EXPECT_FLOAT_EQ(pair.At("Ozone Concentration", 4, 4, 3), 51.6F);
    EXPECT_FLOAT_EQ(pair.At("Ozone Source", 4, 4, 3), 20.64F);  // of 8 m³
    EXPECT_FLOAT_EQ(pair.At("Ozone Deposition velocity", 4, 4, 3), 4);
    EXPECT_FLOAT_EQ(pair.At("Ozone Total Deposed Mass", 4, 4, 3), 144);
    EXPECT_FLOAT_EQ(pair.At("Ozone Reaction Term", 4, 4, 3), -8);
    EXPECT_FLOAT_EQ(pair.At("NOx Concentration", 4, 4, 3), 64.5F);
    EXPECT_FLOAT_EQ(pair.At("NOx Source", 4, 4, 3), 25.8F);
    EXPECT_FLOAT_EQ(pair.At("NOx Deposition velocity", 4, 4, 3), 2);  // of NO alone
    EXPECT_FLOAT_EQ(pair.At("NOx Total Deposed Mass", 4, 4, 3), 180);
    EXPECT_FLOAT_EQ(pair.At("NOx Depos. Conc. Rel. to Time", 4, 4, 3), 0.025F);
  }
  NrPollutants = 1, UserPollutantIsCO2 = false;
  WritePollutantQDX("Pair", "", fsNormal);
  EXPECT_EQ(ResultPair(PollutantsFolder + "/Pair").header.numberVars, 18);
  for (auto* fields : {&PollutantConc, &EmissionRate, &DepositionSpeed, &MassDeposed, &ReactionRate}) *fields = {};
}

// Before the first snapshot nothing has changed; a set written at time 0 moves the clock to 1 s.
TEST_F(CellQuantities, ChangeWithoutSnapshot) {
  ModelTime = TSnapshotTime = 0, PotTempAtOutput.Fill(0);
  WriteAtmosphereQDX("Pair", "", fsInitialisation);
  EXPECT_EQ(ResultPair(AtmosphereFolder + "/Pair").At("Air Temperature Change", 4, 4, 3), 0);
  EXPECT_EQ(ModelTime, 1);
}

}  // namespace
}  // namespace quorvel
