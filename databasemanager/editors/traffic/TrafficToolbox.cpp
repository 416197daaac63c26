#include "databasemanager/editors/traffic/TrafficToolbox.h"

#include <cmath>
#include <limits>
#include <optional>

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "databasemanager/views/PropertyEdit.h"
#include "windows/UserPort.h"
#include "windows/tables/Export.h"

namespace quorvel {

namespace {

using enum TrafficToolbox::Vehicle;
using enum TrafficToolbox::Species;

// The share of each hour in the traffic of a day, %, by street type.
// clang-format off
constexpr float DailyCycles[3][TrafficToolbox::Hours] = {
    {0.41, 0.34, 0.34, 0.45, 0.85, 3.17, 5.85, 6.38, 5.78, 6.04, 6.32, 6.11,
     5.86, 5.85, 6.09, 6.89, 7.11, 6.52, 6.16, 4.81, 3.60, 2.38, 1.44, 1.25},
    {0.41, 0.34, 0.25, 0.36, 0.76, 2.81, 7.47, 7.28, 5.51, 5.77, 5.87, 5.75,
     5.41, 5.58, 6.72, 8.24, 8.19, 6.52, 5.08, 3.91, 2.97, 2.11, 1.62, 1.07},
    {0.50, 0.43, 0.25, 0.36, 0.58, 3.62, 6.39, 6.56, 5.78, 5.77, 5.87, 5.66,
     5.50, 5.58, 5.91, 6.89, 7.56, 7.24, 6.61, 4.90, 3.24, 2.02, 1.62, 1.16}};
// clang-format on

constexpr std::array<float, Vehicles> UsualMix{88, 5, 2.5, 3, 1, 0.5};
constexpr float UsualFactors[SpeciesCount][Vehicles] = {
    {}, {0.004, 0.021, 0.01, 0.018, 0.052, 0}, {}, {0.352, 0.608, 0.719, 2.73, 2.862, 0.162}};

// What fills each column of the profile. Traffic emits no ozone.
constexpr std::optional<TrafficToolbox::Species> SpeciesOfColumn[] = {UserSpecies, NO, NO2, {}, PM10, PM25};

constexpr std::pair<const char*, TrafficToolbox::Vehicle> ShareKeys[] = {{"CARS", PC}, {"LDV", LDV}, {"HDV", HDV},
                                                                         {"MC", MC},   {"BUS", Bus}, {"COACH", Coach}};

bool Refuse(const char* message) {
  User().Tell(Severity::Error, message);
  return false;
}

// An empty cell counts as 0.
float NumberOfCell(const std::string& text) { return Trim(text).empty() ? 0 : NumberOfField(text); }

// A remark is stored with commas between its lines. Between double quotes a comma belongs to its line.
std::string LinesOfRemark(std::string remark) {
  for (std::size_t at = 0; at < remark.size(); ++at) {
    if (remark[at] == ',') remark[at] = '\n';
    const bool opensLine = remark[at] == '"' && (at == 0 || remark[at - 1] == '\n');
    if (const std::size_t closing = remark.find('"', at + 1); opensLine && closing != remark.npos) at = closing;
  }
  return remark;
}

// The number behind the last "@KEY=".
std::optional<double> ValueInRemark(const std::string& remark, const std::string& key) {
  const std::size_t at = remark.rfind("@" + key + "=");
  if (at == remark.npos) return {};
  const std::string_view rest = std::string_view(remark).substr(at + key.size() + 2);
  return ReadReal(rest.substr(0, rest.find(' ')));
}

}  // namespace

TrafficToolbox::TrafficToolbox() : Shares{"88.00", "5", "2.5", "3", "1", "0.5"} {
  for (int species = 0; species < SpeciesCount; ++species)
    for (int vehicle = 0; vehicle < Vehicles; ++vehicle)
      Factors[species][vehicle] = FixedText(UsualFactors[species][vehicle], 5);
}

std::string TrafficToolbox::HourLabel(int hour) { return IntText(hour) + "-" + IntText(hour + 1); }

void TrafficToolbox::Open(const tSource& source) {
  StreetType = 0;
  DTV = "8000";
  Lanes = "2";
  mix_ = UsualMix;
  Remark = LinesOfRemark(source.DataRec().remark);
  ReadTrafficFromRemark(source.DataRec().remark);
  UpdateDistribution();
  UpdateComposition();
  for (int hour = 0; hour < Hours; ++hour)
    for (int column = 0; column < Columns; ++column)
      Profile[hour][column] = FixedText(source.DataRec().emission[hour][column], 6);
  Calculated = {false, true, true, false, true, true};
}

void TrafficToolbox::ReadTrafficFromRemark(const std::string& remark) {
  if (const auto count = ValueInRemark(remark, "DTV"); count >= 1) DTV = FixedText(std::trunc(*count), 0);
  if (const auto lanes = ValueInRemark(remark, "LANES"); lanes >= 1) Lanes = FixedText(*lanes, 0);
  for (const auto& [key, vehicle] : ShareKeys)
    if (const auto share = ValueInRemark(remark, key); vehicle != PC && share >= 0)
      Shares[vehicle] = FixedText(*share, 3);
}

void TrafficToolbox::CopyTrafficToRemark() {
  if (!UpdateDistribution()) return;
  UpdateComposition();
  if (!Remark.empty() && !Remark.ends_with('\n')) Remark += '\n';
  const auto add = [&](const char* key, const std::string& text) {
    Remark.append("@").append(key).append("=").append(Trim(text)).append(" ");
  };
  add("DTV", DTV);
  add("LANES", Lanes);
  for (const auto& [key, vehicle] : ShareKeys) add(key, Shares[vehicle]);
}

bool TrafficToolbox::UpdateDistribution() {
  const std::string_view count = Trim(DTV);
  const bool hasThousands = count.size() > 4 && count[count.size() - 4] == '.';  // "12.000" must not count as 12
  const long double daily = hasThousands ? 0 : std::trunc(StrictReal(count).value_or(0));
  if (!(daily >= 1 && daily <= std::numeric_limits<int>::max())) return Refuse("Invalid traffic value DTV!");
  for (int hour = 0; hour < Hours; ++hour)
    traffic_[hour] = static_cast<int>(std::nearbyint(daily * DailyCycles[StreetType][hour] / 100));
  return true;
}

bool TrafficToolbox::UpdateComposition() {
  double cars = 100;
  for (int vehicle = LDV; vehicle < Vehicles; ++vehicle) {
    Shares[vehicle] = ReplaceAll(Shares[vehicle], ",", ".");  // or 2,5 would count as 2
    if (const float share = ReadFloat(Shares[vehicle]); share >= 0) mix_[vehicle] = share;
    cars -= mix_[vehicle];
  }
  constexpr double rounding = 0.001;
  const bool valid = cars >= -rounding;
  mix_[PC] = valid ? static_cast<float>(std::max(cars, 0.0)) : 10;
  Shares[PC] = valid ? FixedText(mix_[PC], 2) : "???";
  return valid || Refuse("The traffic composition adds up to more than 100% in Vehicle Categories");
}

float TrafficToolbox::Factor(Species species, int vehicle) const { return NumberOfCell(Factors[species][vehicle]); }

void TrafficToolbox::Calculate() {
  if (!UpdateDistribution() || !UpdateComposition()) return;
  const float lanes = ReadFloat(Lanes);
  if (lanes < 1) return User().Tell(Severity::Error, "The number of lanes must be larger than 0!");
  for (int column = 0; column < Columns; ++column) {
    const auto species = SpeciesOfColumn[column];
    if (species && !Calculated[column]) continue;
    double gramsPerKm = 0;
    for (int vehicle = 0; species && vehicle < Vehicles; ++vehicle)
      gramsPerKm += 0.01 * Factor(*species, vehicle) * mix_[vehicle];
    for (int hour = 0; hour < Hours; ++hour) {
      const auto rate = static_cast<float>(traffic_[hour] * gramsPerKm / 3.6);  // g/(km h) to µg/(m s)
      Profile[hour][column] = species ? FixedText(rate / lanes, 6) : "";
    }
  }
}

void TrafficToolbox::Derive(Species species, double fraction, Species from) {
  for (int vehicle = 0; vehicle < Vehicles; ++vehicle)
    Factors[species][vehicle] = FixedText(static_cast<float>(fraction * Factor(from, vehicle)), 5);
}

void TrafficToolbox::GenerateNO() {
  if (NO2Fraction < 0 || NO2Fraction > 1) return User().Tell(Severity::Error, "The NO2 fraction must be 0 to 1!");
  Derive(NO, 1 - NO2Fraction, NOx);
  Derive(NO2, NO2Fraction, NOx);
}

void TrafficToolbox::GeneratePMFraction() {
  if (PM25Fraction < 0 || PM25Fraction > 1) return User().Tell(Severity::Error, "The PM 2.5 fraction must be 0 to 1!");
  Derive(PM25, PM25Fraction, PM10);
}

void TrafficToolbox::Export(const tSource& source) const {
  const auto file = User().ChooseFile(
      {.purpose = FilePrompt::Save,
       .title = "Export Spread Sheet to File",
       .filter = "Excel DataSheet(s) (*.XLS);;Comma Seperated Values (*.CSV);;MS Word Document (*.DOC);;"
                 "Simple ASCII Text (*.TXT);;HTML File (*.HTML)",
       .extension = "XLS",
       .start = WithExtension(SafeFileName("Emission " + source.Description()), ".xls")});
  if (!file) return;
  Sheet sheet{"Emission", {{"Hour"}}};
  sheet.rows[0].insert(sheet.rows[0].end(), ColumnHeads.begin(), ColumnHeads.end());
  for (int hour = 0; hour < Hours; ++hour) {
    auto& row = sheet.rows.emplace_back(1, HourLabel(hour));
    for (const std::string& text : Profile[hour]) row.push_back(text.empty() ? Cell() : Cell(ReadReal(text), 6));
  }
  if (!ExportSheet(sheet, *file))
    User().Tell(Severity::Error,
                "Nothing was written: \"" + FileNameOf(*file) + "\" is none of the file types offered.");
}

void TrafficToolbox::Store(tSource& source) const {
  tEmissionData emission = source.DataRec().emission;
  for (int hour = 0; hour < Hours; ++hour)
    for (int column = 0; column < Columns; ++column) emission[hour][column] = NumberOfCell(Profile[hour][column]);
  source.UpdateEmissionData(emission);
  source.SetPropertyValue(source.Kind().Properties.IndexOf("Remark"), WithLastingQuotes(ReplaceAll(Remark, "\n", ",")));
}

}  // namespace quorvel
