// Says where the results of a run lie and what they tell of its last hour: warm and cool spots, wind, receptors.
// Usage: RunFigures RESULTS, the output folder of a simulation.
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "common/results/QDXFile.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Lists.h"
#include "common/text/Numbers.h"

namespace quorvel {
namespace {

constexpr float NoData = -999;

// A result of the ground: one layer, every variable by its name.
class GroundResult {
 public:
  explicit GroundResult(const TQDXFile& header) : header_(header) {
    if (const auto bytes = ReadFileBytes(header.DataFilename)) {
      values_.resize(bytes->size() / sizeof(float));
      std::memcpy(values_.data(), bytes->data(), values_.size() * sizeof(float));
    }
  }

  const float* Variable(const std::string& name) const {
    // A name ends with the blank that stands before its unit.
    const auto found = std::find(header_.nameVars.begin(), header_.nameVars.end(), name + " ");
    if (found == header_.nameVars.end()) return nullptr;
    const std::int64_t start = header_.GetVariableStart(static_cast<int>(found - header_.nameVars.begin()) + 1);
    return start + header_.GetLayerSize() <= std::int64_t(values_.size()) ? values_.data() + start : nullptr;
  }

  // Least and largest value between the buildings, with their places.
  void Print(const char* what, const std::string& name, const char* unit, const char* lowest, const char* highest) {
    const float* values = Variable(name);
    const float* buildings = Variable("Building Height");
    if (!values || !buildings) return;
    std::optional<int> low, high;
    for (int n = 0; n < header_.GridsI * header_.GridsJ; ++n) {
      if (buildings[n] > 0 || values[n] == NoData) continue;
      if (!low || values[n] < values[*low]) low = n;
      if (!high || values[n] > values[*high]) high = n;
    }
    if (!low) return;
    std::printf("  %-12s %s %.1f %s at %s, %s %.1f %s at %s\n", what, lowest, values[*low], unit, Place(*low).c_str(),
                highest, values[*high], unit, Place(*high).c_str());
  }

 private:
  std::string Place(int n) const {
    const auto centre = [](const std::vector<float>& sizes, int cell) {
      double edge = 0;
      for (int before = 0; before < cell; ++before) edge += sizes[before];
      return FixedText(edge + sizes[cell] / 2, 0);
    };
    return "x " + centre(header_.sizedx, n % header_.GridsI) + " m, y " + centre(header_.sizedy, n / header_.GridsI) +
           " m";
  }

  TQDXFile header_;
  std::vector<float> values_;
};

std::optional<TQDXFile> LatestResult(const std::string& folder) {
  std::optional<TQDXFile> latest;
  if (!FolderExists(folder)) return latest;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    TQDXFile header;
    if (entry.path().extension() == ".QDX" && header.ReadFile(entry.path().string()) == 0 &&
        (!latest || header.CalendarSeconds() > latest->CalendarSeconds()))
      latest = header;
  }
  return latest;
}

// The last time of a receptor's air, at its lowest level.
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
      if (next.size() >= 3 && (row.empty() || next[2] != row[2])) row = next;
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
  GroundResult ground(*header);
  ground.Print("Air", "T Air Rudida", "°C", "coolest", "warmest");
  ground.Print("Surface", "T Surface", "°C", "coolest", "warmest");
  ground.Print("Wind", "Wind Speed Rudida", "m/s", "calmest", "strongest");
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
