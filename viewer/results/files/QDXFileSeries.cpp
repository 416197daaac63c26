#include "viewer/results/files/QDXFileSeries.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

#include "common/system/DateTime.h"
#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

constexpr std::int64_t NoDate = std::numeric_limits<std::int64_t>::min();

std::string WithoutLast(std::size_t count, const std::string& text) {
  return text.substr(0, text.size() - std::min(text.size(), count));
}

bool NamesSpecialState(std::string_view text) {
  return std::ranges::any_of(std::array{"initialisation", "panic", "first flow field", "check"},
                             [&](const char* word) { return ContainsIgnoringCase(text, word); });
}

std::string WithoutFinalMarker(const std::string& prefix) {
  constexpr std::size_t markerAndSeparator = 8;
  return prefix.ends_with("(final)") ? WithoutLast(markerAndSeparator, prefix) : prefix;
}

std::vector<std::string> HeadersOfSeries(const std::string& folder, const std::string& baseID) {
  std::vector<std::string> paths = FilesWithExtension(folder, ".QDX");
  if (paths.empty()) paths = FilesWithExtension(folder, ".QDI");
  if (baseID.empty()) std::erase_if(paths, [](const std::string& path) { return NamesSpecialState(FileNameOf(path)); });
  if (paths.empty()) return {};

  const std::string prefix = WithoutFinalMarker(baseID.empty() ? WithoutStamp(FileNameOf(paths.front())) : baseID);
  std::erase_if(paths, [&](const std::string& path) {
    const std::string name = FileNameOf(path);
    return !StartsWithIgnoringCase(name, prefix) || NamesSpecialState(WithoutStamp(name.substr(prefix.size())));
  });
  return paths;
}

std::pair<std::int64_t, std::int64_t> TimeOrder(const TQDXFile& header) {
  return {header.CalendarSeconds(), header.TimeInfo.timevalue};
}

int IndexOf(const std::vector<TQDXFile>& headers, std::string TQDXFile::*field, const std::string& name) {
  const auto found = std::ranges::find(headers, name, field);
  return found == headers.end() ? -1 : static_cast<int>(found - headers.begin());
}

}  // namespace

std::string WithoutStamp(const std::string& name) { return WithoutLast(StampLength, name); }

bool ReadResultHeader(TQDXFile& header, const std::string& filename) {
  header = {};
  const std::string extension = ToUpper(ExtensionOf(filename));
  const int result = extension == ".QDX"   ? header.ReadFile(filename)
                     : extension == ".QDI" ? header.ImportQDIFile(filename)
                                           : -1;
  const bool usable =
      result >= 0 && header.GetLayerSize() > 0 && (header.DataPerVariable == 1 || header.DataPerVariable == 3);
  if (!usable) header = {};
  return usable;
}

int DateToDayNumber(std::string_view date) {
  const auto day = ReadDateTime(date);
  return day ? static_cast<int>(std::chrono::floor<std::chrono::days>(*day - MakeDateTime(1985, 1, 1)).count()) + 1 : 0;
}

void TQDXFileSeries::ClearSeries() { *this = {}; }

int TQDXFileSeries::ReadFolder(const std::string& folder, const std::string& baseID) {
  ClearSeries();
  rootfolder = folder;
  for (const std::string& path : HeadersOfSeries(folder, baseID)) ReadResultHeader(QDXFiles.emplace_back(), path);
  std::ranges::stable_sort(QDXFiles, {}, TimeOrder);
  Valid = !QDXFiles.empty();
  return Valid ? 0 : -1;
}

void TQDXFileSeries::ReadSeriesOf(const TQDXFile& header) {
  ClearSeries();
  rootfolder = FolderOf(header.InfoFilename);
  if (header.canBuiltTimeSeries) ReadFolder(FolderOf(header.InfoFilename), header.SimBaseID);
}

int TQDXFileSeries::GetQDXIndexinSeries(const TQDXFile& header) const {
  return IndexOf(QDXFiles, &TQDXFile::DataFilename, header.DataFilename);
}

int TQDXFileSeries::GetQDXIndexinSeriesbyInfoFile(const std::string& filename) const {
  return IndexOf(QDXFiles, &TQDXFile::InfoFilename, filename);
}

int TQDXFileSeries::GetMinTimeResolution() const {
  if (QDXFiles.size() == 1) return 60;
  std::int64_t smallest = 999999;
  for (std::size_t n = 1; n < QDXFiles.size(); ++n) {
    const auto [before, stampBefore] = TimeOrder(QDXFiles[n - 1]);
    const auto [after, stampAfter] = TimeOrder(QDXFiles[n]);
    if (before != NoDate) smallest = std::min(smallest, after - before);
    if (after == NoDate) smallest = std::min(smallest, stampAfter - stampBefore);
  }
  const std::int64_t seconds = smallest == 0 ? 3600 : std::clamp<std::int64_t>(smallest, 600, 7200);
  return static_cast<int>(RoundToWhole(static_cast<double>(seconds / 60) / 10)) * 10;
}

std::vector<std::string> TQDXFileSeries::GetDateList() const {
  std::vector<std::string> dates;
  for (const TQDXFile& header : QDXFiles)
    if (std::ranges::find(dates, header.simdate) == dates.end()) dates.push_back(header.simdate);
  return dates;
}

}  // namespace quorvel
