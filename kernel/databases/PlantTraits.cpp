#include "kernel/databases/PlantTraits.h"

#include <chrono>

namespace quorvel {

using namespace std::chrono;

namespace {

DateTime MiddleOf(year_month month, seconds timeOfDay) {
  const unsigned days = static_cast<unsigned>((month / last).day());
  return sys_days(month / day(days / 2)) + timeOfDay;
}

double DaysBetween(DateTime a, DateTime b) { return static_cast<double>(floor<days>(abs(a - b)).count()); }

float FactorOf(const tSeasonProfile& profile, year_month month, bool southern) {
  const unsigned january = static_cast<unsigned>(month.month()) - 1;
  return profile[(january + (southern ? 6 : 0)) % 12];
}

}  // namespace

float SeasonFactor(const tSeasonProfile& profile, DateTime aDT, bool Southern) {
  const auto today = floor<days>(aDT);
  const seconds timeOfDay = floor<seconds>(aDT - today);
  const year_month_day date(today);
  const year_month month = date.year() / date.month();
  const auto distance = [&](year_month other) { return DaysBetween(aDT, MiddleOf(other, timeOfDay)); };

  const year_month before = month - months(1), after = month + months(1);
  const year_month neighbour = distance(before) < distance(after) ? before : after;
  const double span = DaysBetween(MiddleOf(month, timeOfDay), MiddleOf(neighbour, timeOfDay));
  return static_cast<float>(FactorOf(profile, month, Southern) * (1 - distance(month) / span) +
                            FactorOf(profile, neighbour, Southern) * (1 - distance(neighbour) / span));
}

bool CheckLeaves(float& albedo, float& transmittance, tSeasonProfile& season, double lowestFactor,
                 const std::function<void(const std::string&)>& report) {
  bool valid = true;
  const auto require = [&](bool condition, float& value, float repaired, const std::string& problem) {
    if (condition) return;
    value = repaired;
    report(problem);
    valid = false;
  };
  require(albedo <= 0.9, albedo, 0.9f, "high albedo value. Fixed to 0.9");
  require(albedo >= 0.1, albedo, 0.1f, "low albedo value. Fixed to 0.1");
  require(transmittance > 0 && transmittance <= 1, transmittance, 0.3f, "transmission value. Fixed to 0.3");
  for (std::size_t month = 0; month < season.size(); ++month)
    require(season[month] >= lowestFactor && season[month] <= 1, season[month], 1,
            "Season Profile for month " + std::to_string(month) + ". Fixed to 1");
  return valid;
}

std::string LeafGeometryText(tLeafGeometry geometry) {
  switch (geometry) {
    case LT_GRASS:
      return "(Grass)";
    case LT_DECIDUOUS:
      return "(Deciduous)";
    case LT_CONIFER:
      return "(Conifer)";
  }
  return {};
}

}  // namespace quorvel
