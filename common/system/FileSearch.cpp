#include "common/system/FileSearch.h"

#include <algorithm>
#include <filesystem>

#include "common/system/Paths.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace fs = std::filesystem;

bool HasExtension(std::string_view path, std::string_view extension) {
  return EqualsIgnoringCase(ExtensionOf(path), extension);
}

std::vector<std::string> FilesWithExtension(const std::string& folder, std::string_view extension) {
  std::vector<std::string> paths;
  std::error_code error;
  for (fs::directory_iterator entry(ExistingPath(folder), error), end; !error && entry != end; entry.increment(error))
    if (HasExtension(entry->path().string(), extension)) paths.push_back(entry->path().string());
  std::ranges::sort(paths);
  return paths;
}

bool IsSameFile(const std::string& a, const std::string& b) {
  std::error_code missing;
  return a == b || fs::equivalent(ExistingPath(a), ExistingPath(b), missing);
}

bool IsRegularFile(const std::string& path) {
  std::error_code missing;
  return fs::is_regular_file(ExistingPath(path), missing);
}

}  // namespace quorvel
