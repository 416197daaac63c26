#include "tests/kernel/FirstProject.h"

#include <filesystem>

#include "common/system/Files.h"
#include "tests/kernel/DatabaseFile.h"

namespace quorvel {

namespace {

std::string Page(const char* name) {
  const auto root = std::filesystem::path(ShippedDatabase()).parent_path().parent_path().parent_path();
  return ReadFileBytes(root / "docs" / name).value();
}

}  // namespace

std::map<std::string, std::string> FirstProjectFiles() {
  const std::string page = Page("FirstProject.md"), between = "`\n\n```xml\n";
  std::map<std::string, std::string> files;
  for (std::size_t at = page.find(between); at != page.npos; at = page.find(between, at + 1)) {
    const std::size_t name = page.rfind('`', at - 1) + 1, text = at + between.size();
    files[page.substr(name, at - name)] = page.substr(text, page.find("```", text) - text);
  }
  return files;
}

std::string SingleWallDesign() {
  const std::string page = Page("ProjectFiles.md"), end = "</GreeningDB>\n";
  const std::size_t start = page.find("    <modelGeometry3D>");
  return page.substr(start, page.find(end, start) + end.size() - start);
}

}  // namespace quorvel
