#include "kernel/pollutants/Species.h"

#include <algorithm>
#include <string>

#include "common/database/DataID.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"
#include "kernel/pollutants/Particles.h"
#include "kernel/pollutants/Pollutants.h"

namespace quorvel {

PerSpecies<double> ParticleDiameter, ParticleDensity;
PerSpecies<bool> PollutantIsGas;
PerSpecies<double> DiffusionCoefficient, SchmidtNumber;
PerSpecies<double> DiffusivityRatio, HenryConstant, SoilTransferResistance, MesophyllResistance;

namespace {

enum class Phase { Gas, Particle, Droplet };

// A kind of pollutant is known by the first letters of its short name: "PM10" and "NOX" are valid, too.
struct Kind {
  const char* prefix;
  double diffusivityRatio, henry, reactivity;
  Phase phase;
  const char* message;
};
constexpr Kind Kinds[] = {
    {"PM", 1, 0, 0, Phase::Particle, "PM  (Particulate Matter)"},
    {"SPRAY", 1, 0, 0, Phase::Droplet, "Water Spray (simple)"},
    {"SO2", 1.89, 100000, 0, Phase::Gas, "SO2 (Sulfur dioxide)"},
    {"CO", 1.205, 9.5e-4, 0, Phase::Gas, "CO (Carbon-Monoxide)"},
    {"O3", 1.63, 0.01, 1, Phase::Gas, "O3 (Ozone)"},
    {"NO2", 1.6, 0.01, 0.1, Phase::Gas, "NO2 (Nitrogen dioxide)"},
    {"NO", 1.29, 0.002, 0, Phase::Gas, "NO (Nitrogen oxide)"},
    {"H2O2", 1.37, 100000, 1, Phase::Gas, "H2O2 (Hydrogen peroxide)"},
    {"NH3", 0.97, 20000, 0, Phase::Gas, "NH3 (Ammonia)"},
    {"C5H8", 1.98, 0.028, 0.1, Phase::Gas, "C5H8 (Isoprene)"},
    {"RO2", 1.98, 0.028, 0.1, Phase::Gas, "RO2 (Isoprene OH Reaction Product)"},
    {"HO2", 1.37, 9000, 1, Phase::Gas, "HO2 (Hydroperoxyl)"},
};

bool IsCO2(const std::string& shortName) { return StartsWithIgnoringCase(shortName, "CO2"); }

const Kind* FindKind(const std::string& shortName) {
  const auto* kind = std::find_if(std::begin(Kinds), std::end(Kinds),
                                  [&](const Kind& k) { return StartsWithIgnoringCase(shortName, k.prefix); });
  return kind == std::end(Kinds) || IsCO2(shortName) ? nullptr : kind;
}

void SetGasProperties(int s, const Kind& kind) {
  SettlingVelocity[s] = 0;
  DiffusionCoefficient[s] = DiffusivityH2O / kind.diffusivityRatio;
  SoilTransferResistance[s] = 1 / (kind.henry * 1e-5 / 150 + kind.reactivity / 150);
  MesophyllResistance[s] = 1 / (kind.henry * 3.3e-4 + kind.reactivity * 100);
}

void SetParticleProperties(int s, const Kind& kind) {
  const double density = kind.phase == Phase::Droplet ? WaterDensity : ParticleDensity[s] * 1000;
  SettlingVelocity[s] = CalcSettlingVelocity(ParticleDiameter[s], density);
  DiffusionCoefficient[s] = CalcBrownianDiffusivity(ParticleDiameter[s]);
  SoilTransferResistance[s] = MesophyllResistance[s] = 0;
}

void LogProperties(int s) {
  const auto log = [](const std::string& label, double value, int decimals, int width) {
    PostLogLine(label + FixedText(value, decimals, width), fStSmall);
  };
  PostLogLine(FirstCharacters("Given Name: " + PollutantName[s], 92));
  PostLogLine(std::string("Type of source: ") + (PollutantIsGas[s] ? "Gas" : "Particle"));
  if (!PollutantIsGas[s]) {
    log("Particle Diameter (µm)       :", ParticleDiameter[s], 2, 1);
    log("Particle Density (g/cm3)     :", ParticleDensity[s], 2, 1);
  }
  log("Settling Velocity (cm/h)     :", SettlingVelocity[s] * 360000, 2, 1);
  log("Diffusion Coefficient (cm2/s):", DiffusionCoefficient[s] * 10000, 4, 1);
  log("Schmitt-Number               :", SchmidtNumber[s], 2, 2);
  log("Transfer resistance soils    :", SoilTransferResistance[s], 2, 2);
  log("Mesophyll transfer resistance:", MesophyllResistance[s], 2, 2);
  log(FirstCharacters(PollutantShortName[s] + " background concentration (µg/m3): ", 45),
      PollutantBoundaryProfile[s][0] * AirDensity, 2, 2);
  PostLogLine("*");
}

// Says why nothing can be emitted in this run, and sees to it.
void DisableSources(const char* reason) {
  PostLogLine(reason, fStError);
  PostLogLine("**        --- Disabling all sources ---                 **", fStError);
  SourcesDisabled = true;
  SourcesActive = false;
}

struct FixedSpecies {
  int species;
  const char *name, *shortName;
  double diameter = 0, density = 0;  // of particles
};
constexpr FixedSpecies SpeciesOfChemistry[] = {
    {SpNO, "NO", "NO"},
    {SpNO2, "NO2", "NO2"},
    {SpO3, "Ozone", "O3"},
    {SpPMCoarse, "PMcoarse", "PM", 3.75, 1},
    {SpPM25, "PM2.5", "PM", 0.75, 1},
    {SpIsoprene, "Isoprene", "C5H8"},
    {SpRO2, "C5H9O3", "RO2"},
    {SpHO2, "HO2", "HO2"},
};

void InitSpecies(int s, const std::string& shortName, double diameter, double density) {
  PollutantShortName[s] = shortName;
  ParticleDiameter[s] = diameter, ParticleDensity[s] = density;
  InitSourceModelSettings(s);
  InitPollutantBoundaryProfile(s);
}

}  // namespace

bool CheckParticleDiameter(int s) {
  if (ParticleDiameter[s] > 0) return true;
  DisableSources("** Error: Particle diameter must be above 0 **");
  return false;
}

void InitSourceModelSettings(int s) {
  PostLogLine("*");
  PostLogLine("Source Model Settings : --------------------------------");
  if (s == SpUser && IsCO2(PollutantShortName[s])) {
    UserPollutantIsCO2 = true;
    PostLogLine("Identified Source Type: CO2  (Carbon dioxide)");
    PostLogLine("-> Plant CO2 system will be used   ");
    return;
  }
  const Kind* kind = FindKind(PollutantShortName[s]);
  if (!kind) {
    PostLogLine("** Error: Cannot identify the type of source            **", fStError);
    return DisableSources("**        Valid types are PM,CO,CO2,SO2,O3,NO,NO2,H2O2,NH3 and C5H8 **");
  }
  PostLogLine(std::string("Identified Source Type: ") + kind->message);
  PollutantIsGas[s] = kind->phase == Phase::Gas;
  if (!PollutantIsGas[s] && !CheckParticleDiameter(s)) return;

  DiffusivityRatio[s] = kind->diffusivityRatio;
  HenryConstant[s] = kind->henry;
  PollutantIsGas[s] ? SetGasProperties(s, *kind) : SetParticleProperties(s, *kind);
  SchmidtNumber[s] = KinViscosity / DiffusionCoefficient[s];
  LogProperties(s);
}

void InitPollutants() {
  SourcesDisabled = false;
  AllocatePollutantArrays();
  InitSpecies(SpUser, UserPollutantType, UserParticleDiameter, UserParticleDensity);
  NrPollutants = MultiplePollutants ? MaxPollutants : 1;
  if (MultiplePollutants)
    for (const FixedSpecies& fixed : SpeciesOfChemistry) {
      PollutantName[fixed.species] = fixed.name;
      InitSpecies(fixed.species, fixed.shortName, fixed.diameter, fixed.density);
    }
  UpdateAirFilterObjects();
}

}  // namespace quorvel
