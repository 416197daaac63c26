#include "common/system/Paths.h"

#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <system_error>

#include "common/system/FileSearch.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace fs = std::filesystem;

namespace {

std::string HomeFolder() {
  if (const char* home = std::getenv("HOME"); home && *home) return home;
  const passwd* user = getpwuid(getuid());
  return user ? user->pw_dir : "/";
}

bool BeginsWithDrive(std::string_view path) {
  return path.size() >= 2 && std::isalpha(static_cast<unsigned char>(path[0])) && path[1] == ':' &&
         (path.size() == 2 || path[2] == '/');
}

// The entry of a folder that has this name in another letter case; of several the first by name.
std::string EntryIgnoringCase(const fs::path& folder, const std::string& name) {
  std::string found;
  std::error_code error;
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    const std::string other = entry->path().filename().string();
    if (IsSameName(other, name) && (found.empty() || other < found)) found = other;
  }
  return found;
}

bool Exists(const fs::path& path) {
  std::error_code error;
  return fs::exists(path, error);
}

}  // namespace

std::string PathFromText(std::string_view text) {
  std::string path = ReplaceAll(text, "\\", "/");
  if (BeginsWithDrive(path)) path = HomeFolder() + path.substr(2);
  while (path.size() > 1 && path.ends_with('/')) path.pop_back();
  return path;
}

std::string PathInFolder(const std::string& folder, std::string_view text) {
  const std::string path = PathFromText(text);
  const fs::path whole = path.starts_with('/') || folder.empty() ? fs::path(path) : fs::path(folder) / path;
  std::string normal = whole.lexically_normal().string();
  while (normal.size() > 1 && normal.ends_with('/')) normal.pop_back();
  return normal;
}

std::string AbsolutePath(std::string_view text) {
  return text.empty() ? "" : PathInFolder(fs::current_path().string(), text);
}

std::string ExistingPath(const std::string& path) {
  if (path.empty() || Exists(path)) return path;
  const fs::path whole(path);
  const fs::path folder = whole.has_parent_path() && whole.parent_path() != whole
                              ? fs::path(ExistingPath(whole.parent_path().string()))
                              : fs::path();
  const std::string entry = EntryIgnoringCase(folder.empty() ? "." : folder, whole.filename().string());
  return entry.empty() ? path : (folder / entry).string();
}

bool FileExists(const std::string& path) {
  std::error_code error;
  const fs::path existing = ExistingPath(path);
  return fs::exists(existing, error) && !fs::is_directory(existing, error);
}

bool FolderExists(const std::string& path) {
  std::error_code error;
  return fs::is_directory(ExistingPath(path), error);
}

std::string FolderOf(std::string_view path) { return fs::path(path).parent_path().string(); }
std::string FileNameOf(std::string_view path) { return fs::path(path).filename().string(); }
std::string ExtensionOf(std::string_view path) { return fs::path(path).extension().string(); }

std::string WithExtension(std::string_view path, std::string_view extension) {
  return fs::path(path).replace_extension(extension).string();
}

std::string SafeFileName(std::string_view text) {
  std::string name(text);
  const auto unsafe = [](char c) {
    return c == '/' || c == '\\' || c == ':' || static_cast<unsigned char>(c) < ' ' || c == 127;
  };
  std::replace_if(name.begin(), name.end(), unsafe, '_');
  return name.find_first_not_of('.') == name.npos ? "_" : name;
}

}  // namespace quorvel
