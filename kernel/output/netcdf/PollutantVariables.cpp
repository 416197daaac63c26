#include <algorithm>
#include <array>
#include <string_view>

#include "common/text/Encoding.h"
#include "common/text/Strings.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/netcdf/Units.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/netcdf/Catalogue.h"

namespace quorvel {

namespace {

using namespace units;

// Every species has five variables, in the order of the pollutant pair.
constexpr int BlockSize = 5;
using Endings = std::array<const char*, BlockSize>;

constexpr tUnit BlockUnits[] = {UgPerM3, UgPerS, MmPerS, UgPerM2, Number};
constexpr Endings NameEndings{"Conc", "Source", "DeposVeloc", "TotalDeposedMass", "ReactionTerm"};
constexpr Endings LongEndings{"Concentration", "Source", "Deposition Velocity", "Total Deposed Mass", "Reaction Term"};

struct Block {
  tVarIdx first;
  std::string name, label;  // begin the names and the long names
  Endings endings = NameEndings, longEndings = LongEndings;
};

tCatalogue VariablesOf(const Block& block, const std::vector<tQuantity>& quantities) {
  tCatalogue list;
  for (int n = 0; n < BlockSize; ++n)
    list.push_back({{tVarIdx(block.first + n), block.name + block.endings[n], block.label + " " + block.longEndings[n],
                     BlockUnits[n]},
                    quantities.at(n)});
  return list;
}

// The species from NO on, then NO and NO2 together. Scripts know the irregular names.
tCatalogue FurtherSpecies() {
  const Block blocks[] = {
      {VAR_FIXED_INDEX_NO_CONC, "NO", "NO"},
      {VAR_FIXED_INDEX_NO2_CONC, "NO2", "NO2"},
      {VAR_FIXED_INDEX_O3_CONC, "Ozone", "Ozone", {"Conc", "Source", "DeposVelo", "TotalDeposMass", "ReactionTerm"}},
      {VAR_FIXED_INDEX_PM10_CONC, "PMCoarse", "PM10"},
      {VAR_FIXED_INDEX_PM2_5_CONC, "PM25", "PM2.5"},
      {VAR_FIXED_INDEX_ISOPRENE_CONC, "Isoprene", "Isoprene"},
      {VAR_FIXED_INDEX_C5H9O3_CONC,
       "C5H9O3",
       "C5H9O3",
       {"Conc", "Source", "DeposVelocs", "TotalDeposedMass", "ReactionTerm"}},
      {VAR_FIXED_INDEX_HO2_CONC, "HO2", "HO2"},
      {VAR_FIXED_INDEX_NOX_CONC,
       "NOx",
       "NOx",
       {"Conc", "Source", "DeposVeloc", "TotalDeposedMass", "DeposedConcRelatedToTime"},
       {"Concentration", "Source", "Deposition Velocity", "Total Deposed Mass",
        "Deposed Concentration Related to Time"}}};
  tCatalogue list;
  int species = SpNO;
  for (const Block& block : blocks)
    Append(list,
           VariablesOf(block, species <= MaxPollutants ? SpeciesQuantities(species++) : NitrogenOxideQuantities()));
  return list;
}

// --- The name of the user's pollutant --------------------------------------------------------------------------------

// Beyond ASCII the signs lie in two ranges, whose bytes begin with C2 and E2; all else counts as a letter.
bool CanBeginAName(std::string_view text) {
  const auto first = static_cast<unsigned char>(text.front());
  if (first >= 0x80) return text.starts_with("µ") || (first != 0xC2 && first != 0xE2);
  return first == '_' || (first >= '0' && first <= '9') || (first >= 'A' && first <= 'Z') ||
         (first >= 'a' && first <= 'z');
}

std::string ValidName(std::string name) {
  constexpr std::size_t MostBytes = 230;  // the library takes 256, with the ending
  for (char& c : name)
    if (c == '/' || c == 0x7F || static_cast<unsigned char>(c) < ' ') c = '_';
  if (!name.empty() && !CanBeginAName(name)) name.insert(0, "_");
  while (name.size() > MostBytes) name = FirstCharacters(name, CharacterCount(name) - 1);
  return name;
}

bool ClashesWith(const tCatalogue& list, const std::string& name) {
  return std::ranges::any_of(list, [&](const tOutputVariable& other) {
    return std::ranges::any_of(NameEndings, [&](const char* ending) { return other.variable.fName == name + ending; });
  });
}

}  // namespace

tCatalogue PollutantVariables(const tCatalogue& others) {
  const tCatalogue further = MultiplePollutants ? FurtherSpecies() : tCatalogue{};
  const std::string label = DecodeText(PollutantName[SpUser]).text;  // valid UTF-8, whatever it was
  std::string name = ValidName(label);
  if (ClashesWith(others, name) || ClashesWith(further, name)) name.insert(0, "User");

  tCatalogue list = VariablesOf({VAR_FIXED_INDEX_USER_CONC, name, label}, SpeciesQuantities(SpUser));
  Append(list, further);
  return list;
}

}  // namespace quorvel
