#include "viewer/shell/tools/PETClasses.h"

#include <algorithm>
#include <cmath>

#include "common/text/Numbers.h"

namespace quorvel {

namespace {

const std::string Dashes(66, '-');

using Columns = std::vector<const TPETClassStatistics*>;

std::string Joined(const Columns& columns, const std::string& separator, const auto& text) {
  std::string line;
  for (const TPETClassStatistics* column : columns) line += (line.empty() ? "" : separator) + text(*column);
  return line;
}

// What both reports have in common, with one value or two in each place.
void AddFigures(const Columns& columns, const std::string& classHeading, std::vector<std::string>& lines) {
  const auto figure = [&](const char* name, float TPETClassStatistics::*value) {
    lines.push_back(name +
                    Joined(columns, std::string(22, ' '), [=](const auto& s) { return FixedText(s.*value, 3); }));
  };
  lines.push_back("Valid cells: " +
                  Joined(columns, std::string(22, ' '), [](const auto& s) { return IntText(s.validCells); }));
  figure("PET min:   ", &TPETClassStatistics::minimum);
  figure("PET max:   ", &TPETClassStatistics::maximum);
  figure("PET average:   ", &TPETClassStatistics::mean);
  lines.insert(lines.end(), {Dashes, classHeading});
  for (int n = 0; n < PETClassCount; ++n) {
    const std::string frequencies =
        Joined(columns, " | ", [=](const auto& s) { return FixedText(s.percentages[n], 2) + "%"; });
    const std::string points = Joined(columns, " | ", [=](const auto& s) { return FixedText(s.points[n], 2); });
    lines.push_back(std::string(":: ") + PETClassNames[n] + " Weight: " + FixedText(PETClassWeights[n], 2) +
                    " Frequency: " + frequencies + "  Points: " + points);
  }
  lines.push_back(Dashes);
  lines.push_back(":: Points Sum:   " +
                  Joined(columns, " | ", [](const auto& s) { return FixedText(s.pointsSum, 2); }));
}

bool IsMissing(const TVistrelMap& map, float value) {
  return value == map.Datalayer.Legend.NoDataID || std::isnan(value);
}

}  // namespace

int ClassifyPET(double value) {
  for (int n = 0; n < PETClassCount; ++n)
    if (PETClassBounds[n] <= value && value < PETClassBounds[n + 1]) return n;
  return -1;
}

TPETClassStatistics AnalysePETClasses(TVistrelMap& map, LayerCode source) {
  const Field2<float>& grid = *map.Grid2D(source);
  TPETClassStatistics result{.totalCells = map.Maplayout.x_grids * map.Maplayout.y_grids};
  double sum = 0;
  for (int i = 0; i < map.Maplayout.x_grids; ++i)
    for (int j = 0; j < map.Maplayout.y_grids; ++j) {
      const float value = grid(i, j);
      if (IsObstacleCode(map.Speciallayer.Data(i, j)) || IsMissing(map, value)) continue;
      ++result.validCells;
      if (const int n = ClassifyPET(value); n >= 0) ++result.counts[n];
      result.minimum = std::min(result.minimum, value);
      result.maximum = std::max(result.maximum, value);
      sum += value;
    }
  if (result.validCells == 0) return result;

  result.mean = static_cast<float>(sum / result.validCells);
  for (int n = 0; n < PETClassCount; ++n) {
    result.percentages[n] = static_cast<float>(100.0 * result.counts[n] / result.validCells);
    result.points[n] = result.percentages[n] * PETClassWeights[n];
    result.pointsSum += result.points[n];
  }
  return result;
}

void WritePETClassesToSpecials(TVistrelMap& map, LayerCode source) {
  const Field2<float>& grid = *map.Grid2D(source);
  for (int i = 0; i < map.Maplayout.x_grids; ++i)
    for (int j = 0; j < map.Maplayout.y_grids; ++j)
      if (float& code = map.Speciallayer.Data(i, j); !IsObstacleCode(code))
        code = FirstPETClassCode + (IsMissing(map, grid(i, j)) ? -1 : ClassifyPET(grid(i, j)));
}

std::vector<std::string> SingleScenarioReport(const TPETClassStatistics& scenario, const std::string& title) {
  std::vector<std::string> lines{Dashes, "   Frondel PET Analysis: Single Scenario", "Title: " + title, Dashes};
  AddFigures({&scenario}, "Class analysis            ", lines);
  return lines;
}

std::vector<std::string> ComparisonReport(const TPETClassStatistics& reference, const TPETClassStatistics& scenario) {
  std::vector<std::string> lines{Dashes, "   Frondel PET Analysis: Scenario Comparion ", Dashes,
                                 "               Reference                     Scenario  "};
  AddFigures({&reference, &scenario}, "Class analysis            Reference | Scenario", lines);
  lines.push_back(":: Points Difference Scenario-Reference:   " +
                  FixedText(scenario.pointsSum - reference.pointsSum, 3));
  return lines;
}

}  // namespace quorvel
