#include <map>
#include <random>
#include <set>
#include <sstream>

#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/netcdf/NetCDFFile.h"
#include "kernel/output/netcdf/Catalogue.h"
#include "kernel/output/netcdf/NetCDFOutput.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/radiation/ViewFactors.h"
#include "tests/kernel/House.h"
#include "tests/kernel/PollutantWorld.h"
#include "tests/kernel/output/OutputWorld.h"

namespace quorvel {
namespace {

// The names that NetCDF files have for the variables of a pair, in its order; "-" where they lack one.
struct Topic {
  void (*write)(const std::string&, const std::string&, tSimFileState);
  const std::string& folder;
  std::string names;
};

std::string SpeciesNames() {
  std::string names;
  for (const std::string s : {"Dust", "NO", "NO2", "Ozone", "PMCoarse", "PM25", "Isoprene", "C5H9O3", "HO2", "NOx"})
    names += s + "Conc " + s + "Source " + s + "DeposVeloc " + s + "TotalDeposedMass " + s + "ReactionTerm ";
  names = ReplaceAll(names, "OzoneDeposVeloc OzoneTotalDeposedMass", "OzoneDeposVelo OzoneTotalDeposMass");
  names = ReplaceAll(names, "C5H9O3DeposVeloc", "C5H9O3DeposVelocs");
  return ReplaceAll(names, "NOxReactionTerm", "NOxDeposedConcRelatedToTime");
}

const Topic Topics[] = {
    {WriteAtmosphereQDX, AtmosphereFolder,
     "Objects U V W WindSpd WindSpdChange WindDir PressPert T TDelta TChange SpecHum RelHum TKE Dissipation "
     "VertExchCoefImp HorExchCoefImp LAD QSWDir QSWDiff QSWRefl TFluxAtVeg VapourFluxAtVeg WaterOnLeaves LeafTemp "
     "LocalMixLength TMRT TKENorm1D DissipationNorm1D KmNorm1D TKEMechTurbProd StomataResistance CO2mg CO2ppm "
     "PlantCO2Flux DivRlwTempChange BuildingNumber SpraySource SprayConc SprayEvapo SprayCooling"},
    {WriteSurfaceQDX, SurfaceFolder,
     "GridIndex SoilProfileType ZTopo Inclination Exposition ShadowFlag TSurf TSurfDiff TSurfChange QSurf UVSurf "
     "SensHeatFlux ExchCoeffHeat LatentHeatFlux SoilHeatFlux - QSWDirHor QSWDiffHor QSWReflRecHor LambertFact QLWEmit "
     "QLWBudget QLWSumAllFluxes WaterFlux SkyViewFactor BuildingHeight Albedo DeposSpeed MassDeposed ZNodeRudida "
     "ZRudida TAirRudida QAirRudida TMRTRudida WindSpdRudida MassRudida Receptors"},
    {WriteSoilQDX, SoilFolder,
     "SoilTemp SoilVolWaterContent RelSoilWetnessRelToSat RelSoilWetnessRelToFieldCap LocalRADNorm LocalRADOwner "
     "RootWaterUptake"},
    {WriteRadiationQDX, RadiationFolder,
     "- QSWDir QSWDirRelative QSWDiff QSWDirReflUpper QLWReflUpper QSWDirReflLower QLWReflLower SVFUpSky SVFUpBuild "
     "SVFUpVeg SVFUpSoil SVFDownSky SVFDownBuild SVFDownVeg SVFDownSoil"},
    {WriteVegetationQDX, VegetationFolder,
     "- PlantIndex PlantTypeID U V W WindSpdAtVeg WindSpdChangeAtVeg WindDirAtVeg LocalDragAtVeg HorizDragAtVeg "
     "HorizDragAtVegVertSum AirTempAtVeg SpecHumAtVeg RelHumAtVeg TKEAtVeg LAD QSWDirAtVeg QSWDiffAtVeg QSWReflAtVeg "
     "TMRTAtVeg TFluxAtVeg VapourFluxAtVeg WaterOnLeaves LeafTemp AerodynamicResistance StomataResistance PlantCO2Flux "
     "PlantIsopreneFlux PAR"},
    {WritePollutantQDX, PollutantsFolder,
     "- - U V W WindSpd WindSpdChange WindDir - SpecHum - VertExchCoefImp HorExchCoefImp " + SpeciesNames()},
    {WriteBuildingQDX, BuildingsDynamicFolder,
     "- WallTempNode1Outside WallTempNode2 WallTempNode3 WallTempNode4 WallTempNode5 WallTempNode6 WallTempNode7Inside "
     "BuildingSumQFlux WallLWEmitted WallWindSpdInFrontOfFacade WallAirTempInFrontOfFacade WallSWReceived "
     "WallSWDirAbsorbed WallLWIncoming WallSWReflected WallSHTransCoeffOutside WallLWEnergyBalance - - "
     "BuildingTempInside BuildingSWReflected BuildingLWEmit GreeningTLeaves GreeningTAirCanopy GreeningQAirCanopy "
     "GreeningLWEmit GreeningWindSpdInFront GreeningTAirFront GreeningSWReceived GreeningLWIncoming "
     "GreeningSWReflected GreeningTranspirationFlux GreeningStomataResistance GreeningWaterAccessFactor "
     "SubstrateTempNode1Outside SubstrateTempNode2 SubstrateTempNode3 SubstrateTempNode4 SubstrateTempNode5 "
     "SubstrateTempNode6 SubstrateTempNode7Inside SubstrateQSurface SubstrateQFluxSurface SubstrateLWEmit "
     "SubstrateWindSpdFront SubstrateTAirFront SubstrateSWReceived SubstrateSWDirAbsorbed SubstrateLWIncoming "
     "SubstrateSWReflected"}};

const std::set<std::string> OnlyInAir{"U", "V", "W", "WindSpd", "WindSpdChange", "WindDir", "PressPert", "SpecHum"};
const std::set<std::string> InGrams{"SpraySource", "SprayConc", "SprayEvapo"};

// Every field gets values of its own, so that no two variables can be taken for one another.
class Scrambler {
 public:
  template <class... Fields>
  void operator()(Fields&... fields) {
    (Scramble(fields), ...);
  }

 private:
  double Next() { return std::uniform_real_distribution(0.1, 0.9)(random_); }
  template <class T>
  void Scramble(Field2<T>& field) {
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j) field(i, j) += Next();
  }
  template <class T>
  void Scramble(Field3<T>& field) {
    if (!field.IsSized()) return;  // not every species is emitted or reacts
    for (int i = 1; i <= NX; ++i)
      for (int j = 1; j <= NY; ++j)
        for (int k = 0; k <= NZ; ++k) Scramble(field(i, j, k));
  }
  void Scramble(tViewshed& view) { (*this)(view.Sky, view.Building, view.Vegetation, view.Soil); }
  void Scramble(std::floating_point auto& value) { value += Next(); }

  std::mt19937 random_;
};

class NetCDFAndPairs : public OutputWorld {
 protected:
  // A green house in the sun, a tree, nine species and spray.
  void SetUp() override {
    BuildHouse({{{Brick(), 0.1f}, {Insulation(), 0.1f}, {Concrete(), 0.1f}}});
    GreenHouse(Greening(1.5f, 0.1f));
    SetWeather({.sun = 600, .diffuse = 100});
    StepHouse(5, 60);
    AddTree({2, 2, 2, 3}, 2, 3, 1.2);
    MultiplePollutants = ChemistryActive = true, PollutantName[SpUser] = "Dust";
    AddSource(SteadySource("SOURCE", 1, 1, 5), 1, 1);
    StartPollutants();
    SprayActive = GreeningsPresent = true;
    AllocateWaterSprayArrays();
    ScrambleFields();
    ModelTime = TotalSimTime = 600, IncludeNestingGrids = true;
    SimOutputFolder = folder.Path();
    LogOf([] { SetupOutputFolders(); });
  }

  static void ScrambleFields() {
    Scrambler scramble;
    scramble(UWind, VWind, WWind, PressurePert, PotTemp, SpecHumField, TKEField, DissipationField, KmVert, KmHor);
    scramble(KhVert, Deformation, LwDivHeating, CO2Field, CO2SourceField, SensHeatFlux, LatHeatFlux, SoilHeatFlux);
    scramble(DirectSW, ScatteredSW, MeanRadTemp, LWEmitted, LWBudget, LambertFactor, SurfAlbedo, SurfaceInclination);
    scramble(ViewShedGrid, ViewShedGridDown, WaterFlux, SoilTemp, SoilWater, RootAreaDensity, RootWaterUptake);
    scramble(LeafTemp, LeafWater, LeafHeatFlux, LeafVapourFlux, StomataRes, AeroResistance);
    scramble(SpraySource, SprayConc, SprayEvaporation, SprayCooling);
    for (const auto half : {ViewUp, ViewDown}) scramble(RadiationFields[half], LWFluxes[half]);
    for (int s = 1; s <= MaxPollutants; ++s)
      scramble(PollutantConc[s], EmissionRate[s], DepositionSpeed[s], MassDeposed[s], ReactionRate[s]);
  }

  // The number of cells in which a variable is not what its pair holds.
  static int Differences(const NetCDFFile& file, const std::string& name, const ResultPair& pair, int variable,
                         int face) {
    const std::vector<float> values = file.Read(file.VariableID(name));
    EXPECT_EQ(std::ssize(values), NX * NY * pair.header.GridsK) << name;
    int differences = 0;
    for (int n = 0; n < std::ssize(values); ++n) {
      const float ofPair =
          pair.data.at(pair.header.GetVariableStart(variable) + n * pair.header.DataPerVariable + face);
      if (OnlyInAir.contains(name) && !AirCell(n % NX + 1, n / NX % NY + 1, n / (NX * NY) + 1))
        differences += values[n] != -999;
      else if (InGrams.contains(name))
        differences += !(std::abs(values[n] * 1e6 / ofPair - 1) < 1e-6);
      else
        differences += values[n] != ofPair;
    }
    return differences;
  }
};

TEST_F(NetCDFAndPairs, HoldTheSameNumbers) {
  WriteNetCDFAllData("One", "");
  WriteNetCDFAllDataInOneFile("All", "", fsNormal);
  ReleaseNetCDFWriter();
  std::set<std::string> notCompared;
  for (const tOutputVariable& entry : setupFullOutputVarList()) notCompared.insert(entry.variable.fName);
  EXPECT_EQ(notCompared.size(), 314u);

  for (const std::string mode : {"One", "All"}) {
    const NetCDFFile file(NetCDFFolder + "/" + mode + ".nc", NetCDFFile::ReadOnly);
    for (const Topic& topic : Topics) {
      topic.write("Pair", "", fsNormal);
      const ResultPair pair(topic.folder + "/Pair");
      std::istringstream names(topic.names);
      std::string stem;
      for (int variable = 1; names >> stem; ++variable)
        for (int face = 0; face < pair.header.DataPerVariable && stem != "-"; ++face) {
          const std::string name = pair.header.DataPerVariable == 1 ? stem : "XYZ"[face] + ("Fac_" + stem);
          EXPECT_EQ(Differences(file, name, pair, variable, face), 0) << name << " in " << mode;
          notCompared.erase(name);
        }
    }
  }
  EXPECT_THAT(notCompared, testing::ElementsAre("DEMOffset", "XFac_WallShadingFlag", "YFac_WallShadingFlag",
                                                "ZFac_WallShadingFlag"));
}

TEST_F(NetCDFAndPairs, EveryIndexOccursOnceAndGroupsFollowTheRun) {
  const tCatalogue list = setupFullOutputVarList();
  std::map<int, std::string> byIndex;
  for (const tOutputVariable& entry : list) byIndex[entry.variable.fVarIdx] = entry.variable.fName;
  EXPECT_EQ(byIndex.size(), 314u);
  const struct {
    int position, index;
    const char* name;
  } cases[] = {{4, 328, "DEMOffset"},
               {93, 294, "PAR"},
               {143, 173, "YFac_WallShadingFlag"},
               {241, 117, "SoilTemp"},
               {261, 68, "SpraySource"},
               {265, 308, "DustConc"},
               {314, 116, "NOxDeposedConcRelatedToTime"}};
  for (const auto& [position, index, name] : cases) {
    EXPECT_EQ(list.at(position - 1).variable.fName, name);
    EXPECT_EQ(byIndex[index], name);
  }

  SourcesActive = SprayActive = false;
  EXPECT_EQ(setupFullOutputVarList().size(), 260u);
  GreeningsPresent = false;
  EXPECT_EQ(setupFullOutputVarList().size(), 176u);
  SourcesActive = true, MultiplePollutants = false;
  EXPECT_EQ(setupFullOutputVarList().size(), 181u);
}

TEST_F(NetCDFAndPairs, TheLibraryTakesEveryNameOfThePollutant) {
  const struct {
    std::string given, name;
  } cases[] = {{"NO", "UserNO"},
               {"Spray", "UserSpray"},
               {"(a/b\t)", "_(a_b_)"},
               {"", ""},
               {"\xC4ther", "Äther"},
               {"°x", "_°x"},
               {ReplaceAll(std::string(80, 'x'), "x", "塵"), ReplaceAll(std::string(76, 'x'), "x", "塵")}};
  for (const auto& [given, name] : cases) {
    PollutantName[SpUser] = given;
    ASSERT_EQ(LogOf([] { WriteNetCDFAllData("One", ""); }), "") << given;
    const NetCDFFile file(NetCDFFolder + "/One.nc", NetCDFFile::ReadOnly);
    const std::string longName = file.GetText(file.VariableID(name + "Source"), "long_name");
    EXPECT_EQ(longName, (name == "Äther" ? name : given) + " Source");
  }
}

}  // namespace
}  // namespace quorvel
