// Says where the results of a run lie and what they tell of its last hour: warm and cool spots, wind, receptors.
// Usage: RunFigures RESULTS, the output folder of a simulation.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "common/results/ResultValues.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Lists.h"
#include "common/text/Numbers.h"

namespace quorvel {
namespace {

constexpr float NoData = -999;

std::string Place(const TQDXFile& header, int n) {
  const auto centre = [](const std::vector<float>& sizes, int cell) {
    double edge = 0;
    for (int before = 0; before < cell; ++before) edge += sizes[before];
    return FixedText(edge + sizes[cell] / 2, 0);
  };
  return "x " + centre(header.sizedx, n % header.GridsI) + " m, y " + centre(header.sizedy, n / header.GridsI) + " m";
}

// Least and largest value between the buildings, with their places.
void PrintRange(const ResultValues& ground, const char* what, const std::string& name, const char* unit,
                const char* lowest, const char* highest) {
  const TQDXFile& header = ground.Header();
  const float* values = ground.Variable(name);
  const float* buildings = ground.Variable("Building Height");
  if (!values || !buildings) return;
  std::optional<int> low, high;
  for (int n = 0; n < header.GridsI * header.GridsJ; ++n) {
    if (buildings[n] > 0 || values[n] == NoData) continue;
    if (!low || values[n] < values[*low]) low = n;
    if (!high || values[n] > values[*high]) high = n;
  }
  if (!low) return;
  std::printf("  %-12s %s %.1f %s at %s, %s %.1f %s at %s\n", what, lowest, values[*low], unit,
              Place(header, *low).c_str(), highest, values[*high], unit, Place(header, *high).c_str());
}

// The result that was written last: an earlier run may have gone on for longer.
std::optional<TQDXFile> LatestResult(const std::string& folder) {
  std::optional<TQDXFile> latest;
  std::filesystem::file_time_type written;
  if (!FolderExists(folder)) return latest;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    TQDXFile header;
    if (entry.path().extension() != ".QDX" || (latest && entry.last_write_time() < written)) continue;
    if (header.ReadFile(entry.path().string()) != 0) continue;
    latest = header, written = entry.last_write_time();
  }
  return latest;
}

// The last time of a receptor's air, at the height of people: its highest level up to 2 m, else its lowest.
void PrintReceptor(const std::filesystem::path& folder) {
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    const std::string name = entry.path().filename().string();
    if (!name.starts_with("ATM ") || !name.ends_with(".1DT")) continue;
    const auto lines = ReadTextLines(entry.path().string());
    if (!lines || lines->size() < 3) continue;
    const auto words = [](const std::string& line) {
      std::vector<std::string> found;
      std::size_t at = 0;
      while ((at = line.find_first_not_of(" #\t", at)) != std::string::npos) {
        const std::size_t end = std::min(line.find_first_of(" \t", at), line.size());
        found.push_back(line.substr(at, end - at));
        at = end;
      }
      return found;
    };
    const std::vector<std::string> columns = words((*lines)[1]);
    std::vector<std::string> row;
    for (std::size_t n = 2; n < lines->size(); ++n) {
      std::vector<std::string> next = words((*lines)[n]);
      if (next.size() >= 4 && (row.empty() || next[2] != row[2] || ReadReal(next[3]) <= 2)) row = next;
    }
    const auto value = [&](const char* column) {
      const std::size_t at = std::find(columns.begin(), columns.end(), column) - columns.begin();
      return at < row.size() ? ReadReal(row[at]) : NoData;
    };
    std::printf("  %-12s wind %.1f m/s, air %.1f °C, mean radiant temperature %.1f °C\n", folder.filename().c_str(),
                value("wSpeed"), value("T"), value("Tmrt"));
  }
}

int Run(const std::string& results) {
  const std::optional<TQDXFile> header = LatestResult(results + "/surface");
  if (!header) {
    std::fprintf(stderr, "RunFigures: no results in %s\n", results.c_str());
    return 1;
  }
  std::printf("\nThe results lie in %s\n", results.c_str());
  std::printf("On %s at %s, between the buildings:\n", header->simdate.c_str(), header->simtime.c_str());
  const ResultValues ground(*header);
  PrintRange(ground, "Air", "T Air Rudida", "°C", "coolest", "warmest");
  PrintRange(ground, "Surface", "T Surface", "°C", "coolest", "warmest");
  PrintRange(ground, "Wind", "Wind Speed Rudida", "m/s", "calmest", "strongest");
  if (FolderExists(results + "/receptors"))
    for (const auto& entry : std::filesystem::directory_iterator(results + "/receptors"))
      if (entry.is_directory()) PrintReceptor(entry.path());
  return 0;
}

}  // namespace
}  // namespace quorvel

int main(int count, char** arguments) {
  if (count != 2) {
    std::fprintf(stderr, "Usage: RunFigures RESULTS, the output folder of a simulation\n");
    return 2;
  }
  return quorvel::Run(quorvel::AbsolutePath(arguments[1]));
}
