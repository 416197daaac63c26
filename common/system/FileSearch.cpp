#include "common/system/FileSearch.h"

#include <wctype.h>

#include <algorithm>
#include <filesystem>

#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "common/text/Utf8.h"

namespace quorvel {

namespace fs = std::filesystem;

namespace {

// One letter for all cases of it: some have two small ones, as the Greek sigma. Where the system lacks its table of
// characters, A to Z alone have cases.
char32_t Letter(char32_t c) {
  if (c < 0x80) return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c;
  static const locale_t table = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return table ? towlower_l(towupper_l(c, table), table) : c;
}

// Takes the next character off a name that isn't empty. A byte that is no text stands for itself.
char32_t TakeCharacter(std::string_view& name) {
  if (const auto c = TakeUtf8(name)) return *c;
  const auto byte = static_cast<unsigned char>(name.front());
  name.remove_prefix(1);
  return 0x110000 + byte;  // beyond all characters
}

}  // namespace

bool IsSameName(std::string_view a, std::string_view b) {
  while (!a.empty() && !b.empty()) {
    const char32_t c = TakeCharacter(a), d = TakeCharacter(b);
    if (c != d && Letter(c) != Letter(d)) return false;
  }
  return a.empty() && b.empty();
}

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
