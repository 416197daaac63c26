#pragma once

#include <array>
#include <string>
#include <vector>

#include "viewer/document/VistrelMap.h"

namespace quorvel {

// How people feel a physiological equivalent temperature (PET). Class n reaches from bound n to below bound n + 1, °C.
inline constexpr int PETClassCount = LastPETClassCode - FirstPETClassCode + 1;
inline constexpr std::array<float, PETClassCount + 1> PETClassBounds{-999, 4, 8, 13, 18, 23, 29, 35, 41, 999};
inline constexpr std::array<float, PETClassCount> PETClassWeights{0, 0.5f, 0.75f, 0.9f, 1, 0.9f, 0.75f, 0.5f, 0};
inline constexpr std::array<const char*, PETClassCount> PETClassNames{
    "Very Cold    ", "Cold         ", "Cool         ", "Slightly Cool", "Comfortable  ",
    "Slightly Warm", "Warm         ", "Hot          ", "Very Hot     "};

struct TPETClassStatistics {
  std::array<int, PETClassCount> counts = {};
  std::array<float, PETClassCount> percentages = {};  // of the valid cells
  std::array<float, PETClassCount> points = {};       // percentage times weight
  int totalCells = 0;
  int validCells = 0;  // open ground with data
  float pointsSum = 0;
  float mean = 0, minimum = 99999, maximum = -99999;
};

int ClassifyPET(double value);  // -1 outside the bounds

// The source is lcData, lcHelper1 or lcHelper2.
TPETClassStatistics AnalysePETClasses(TVistrelMap& map, LayerCode source);
// Open ground gets the special code 20 + its class, 19 without one.
void WritePETClassesToSpecials(TVistrelMap& map, LayerCode source);

std::vector<std::string> SingleScenarioReport(const TPETClassStatistics& scenario, const std::string& title);
std::vector<std::string> ComparisonReport(const TPETClassStatistics& reference, const TPETClassStatistics& scenario);

}  // namespace quorvel
