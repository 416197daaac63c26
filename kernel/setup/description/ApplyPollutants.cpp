#include <algorithm>
#include <array>
#include <string>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/objects/AirFilters.h"
#include "kernel/objects/CoolingDevices.h"
#include "kernel/setup/description/SectionAppliers.h"
#include "kernel/setup/description/SectionFields.h"

namespace quorvel {

namespace {

constexpr std::size_t LongestName = 80;

// Loads the database of installations and says how it went.
template <class Type>
bool LoadInstallations(tInstallationTypes<Type>& database, const std::string& kind, const std::string& path) {
  const bool loaded = database.LoadFromFile(path);
  if (loaded)
    PostLogLine("** [" + kind + "]: Loading definitions from database file " + path + ". OK. **");
  else
    PostLogLine("** [" + kind + "]: The database file " + path + " seems to be corrupted. **", fStError);
  return loaded;
}

}  // namespace

void ApplySourcesSection(const tSourcesSection& section) {
  PostLogLine("Reading SOURCES settings...");
  PollutantName[1] = FirstCharacters(section.fUserPolluName, LongestName);
  UserPollutantType = SourceNames.at(static_cast<std::size_t>(section.fUserPolluType));
  UserParticleDiameter = section.fUserPartDiameter;
  UserParticleDensity = section.fUserPartDensity;
  if (section.fUserPolluType == tSources::fCO2) UserPollutantIsCO2 = true;
  MultiplePollutants = section.fMultipleSources;
  PostLogLine(MultiplePollutants ? ".... Source Model: Multiple Pollutants" : ".... Source Model: Single Pollutant");
  ChemistryActive = section.fActiveChem;
  if (ChemistryActive) PostLogLine(".... Chemistry Model: Enabled");
  IsopreneActive = section.fIsoprene;
  if (IsopreneActive) {
    MultiplePollutants = SourcesActive = true;
    PostLogLine(".... Isoprene Model: Enabled");
  }
}

void ApplyBackgroundSection(const tBackgroundSection& section) {
  struct Species {
    const char* name;
    float background;
  };
  const std::array<Species, 6> species{{{" User defined source :  ", section.fUserSpec},
                                        {" NO background       :  ", section.fNO},
                                        {" NO2 background      :  ", section.fNO2},
                                        {" Ozone background    :  ", section.fO3},
                                        {" PM coarse background:  ", section.fPM_10},
                                        {" PM 2.5 background   :  ", section.fPM_2_5}}};
  PostLogLine("Reading POLLUTANT-BACKGROUND settings...");
  PostLogLine("Background concentration in ug/m3:");
  for (std::size_t s = 0; s < species.size(); ++s) {
    std::vector<double>& profile = PollutantBoundaryProfile[s + 1];  // no levels without an area
    std::fill_n(profile.begin(), std::min<std::size_t>(profile.size(), NZ + 1),
                double(species[s].background) / AirDensity);
    PostLogLine(species[s].name + FixedText(species[s].background, 5), fStSmall);
  }
  PostLogLine("----------------------------------");
}

void ApplyRuzazEduSection(const tRuzazEduSection& section) {
  static constexpr std::array materials{"Reference material", "Plaster A", "Plaster B", "Paving compound",
                                        "Averaged data"};
  PostLogLine("Reading RUZAZEDU settings...");
  RuzazeduActive = section.fUseRuzazEdu;
  PostLogLine(RuzazeduActive ? ".... Ruzazedu/ Absorbing Surfaces: enabled" : ".... Ruzazedu/ Absorbing Surfaces: OFF");
  RuzazeduMaterial = section.fRuzazeduMaterial;
  if (RuzazeduMaterial >= 1 && RuzazeduMaterial <= 5)
    PostLogLine(std::string(".... Material used: ") + materials[RuzazeduMaterial - 1]);
  else
    PostLogLine(".... Material used: ??? UNDEFINED TYPE", fStError);
}

void ApplyVellomarisSection(const tVellomarisSection& section, const std::string& descriptionFile) {
  VellomarActive = LoadInstallations(GetVLRDB(), "VELLOMAR", FileOfProject(section.fFileName, descriptionFile));
}

void ApplyCoolingDevSection(const tCoolingDevSection& section, const std::string& descriptionFile) {
  CoolingDevActive =
      LoadInstallations(GetCoolingDevDB(), "COOLINGDEVICE", FileOfProject(section.fFileName, descriptionFile));
}

}  // namespace quorvel
