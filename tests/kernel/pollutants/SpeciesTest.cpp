#include <gmock/gmock.h>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/Species.h"
#include "tests/kernel/ModelWorld.h"
#include "tests/kernel/PollutantWorld.h"

namespace quorvel {
namespace {

using testing::HasSubstr;
using testing::Not;

struct Species : testing::Test {
  Species() {
    EmptyWorld(6, 6, 6, 2);
    AddSource(SteadySource("0000S1", 1, 1, 100), 3, 3);
  }
  static std::string StartWith(const std::string& type) {
    UserPollutantType = type;
    return StartPollutants();
  }
};

TEST_F(Species, KnownByTheFirstLettersOfTheirNames) {
  const struct {
    const char *type, *message;
    bool isGas;
  } cases[] = {{"PM10", "PM  (Particulate Matter)", false}, {"NOX", "NO (Nitrogen oxide)", true},
               {"no2", "NO2 (Nitrogen dioxide)", true},     {"CO", "CO (Carbon-Monoxide)", true},
               {"SPRAY", "Water Spray (simple)", false},    {"H2O2", "H2O2 (Hydrogen peroxide)", true}};
  for (const auto& c : cases) {
    EXPECT_THAT(StartWith(c.type), HasSubstr(std::string("Identified Source Type: ") + c.message));
    EXPECT_EQ(PollutantIsGas[1], c.isGas);
    EXPECT_EQ(SettlingVelocity[1] > 0, !c.isGas);
    EXPECT_TRUE(SourcesActive);
  }
}

TEST_F(Species, PropertiesInTheLog) {
  PollutantName[1] = "Traffic";
  UserParticleDiameter = 20;
  PollutantBoundaryProfile[1].assign(10, 10 / AirDensity);
  EXPECT_THAT(StartWith("PM"), HasSubstr("Given Name: Traffic\n"
                                         "Type of source: Particle\n"
                                         "Particle Diameter (µm)       :20.00\n"
                                         "Particle Density (g/cm3)     :1.00\n"
                                         "Settling Velocity (cm/h)     :4358.67\n"
                                         "Diffusion Coefficient (cm2/s):0.0000\n"));
  const std::string ozone = StartWith("O3");
  EXPECT_THAT(ozone, HasSubstr("Schmitt-Number               :0.66\n"
                               "Transfer resistance soils    :150.00\n"
                               "Mesophyll transfer resistance:0.01\n"
                               "O3 background concentration (µg/m3): 10.00\n"));
  EXPECT_THAT(ozone, Not(HasSubstr("Particle Diameter")));
}

TEST_F(Species, NineWithMultiplePollutants) {
  MultiplePollutants = true;
  EXPECT_THAT(StartWith("PM"), HasSubstr("Given Name: Ozone"));
  EXPECT_EQ(NrPollutants, 9);
  EXPECT_EQ(ParticleDiameter[SpPMCoarse], 3.75);
  EXPECT_EQ(PollutantShortName[SpRO2], "RO2");
  EXPECT_TRUE(PollutantConc[SpHO2].IsSized());
}

// CO2 goes through the CO2 transport: it keeps its emissions, but needs no deposition.
TEST_F(Species, CO2IsLeftToItsOwnModel) {
  EXPECT_THAT(StartWith("co2"), HasSubstr("-> Plant CO2 system will be used   \n"));
  EXPECT_TRUE(UserPollutantIsCO2 && SourcesActive);
  EXPECT_GT(EmissionRate[1](3, 3, 1), 0);
  EXPECT_FALSE(MassDeposed[1].IsSized());
}

TEST_F(Species, WhatCannotBeComputedDisablesAllSources) {
  const struct {
    const char* type;
    double diameter;
    int special;
    const char* message;
  } cases[] = {{"XY", 10, 0,
                "** Error: Cannot identify the type of source            **\n"
                "**        Valid types are PM,CO,CO2,SO2,O3,NO,NO2,H2O2,NH3 and C5H8 **\n"},
               {"PM", 0, 0, "** Error: Particle diameter must be above 0 **\n"},
               {"SPRAY", -1, 1, "** Error: Particle diameter must be above 0 **\n"},
               {"NO", 0, 2, "** Error: Particle diameter must be above 0 **\n"}};  // droplets of a spray source
  for (const auto& c : cases) {
    ResetDatabases();
    tSourceDataRec source = SteadySource("0000S1", 1, 5, 100);
    source.SpecialID = c.special;
    AddSource(source, 4, 4);
    UserParticleDiameter = c.diameter;
    EXPECT_THAT(StartWith(c.type),
                HasSubstr(std::string(c.message) + "**        --- Disabling all sources ---                 **\n"));
    EXPECT_FALSE(SourcesActive || SprayActive);
    UpdateSourceEmissions("13:00:00");
    EXPECT_FALSE(SourcesActive || EmissionRate[1].IsSized());
  }
}

}  // namespace
}  // namespace quorvel
