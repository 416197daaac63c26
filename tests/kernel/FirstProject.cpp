#include "tests/kernel/FirstProject.h"

#include <filesystem>

#include "common/system/Files.h"
#include "tests/kernel/DatabaseFile.h"

namespace quorvel {

std::map<std::string, std::string> FirstProjectFiles() {
  const auto root = std::filesystem::path(ShippedDatabase()).parent_path().parent_path().parent_path();
  const std::string page = ReadFileBytes(root / "docs/FirstProject.md").value(), between = "`\n\n```xml\n";
  std::map<std::string, std::string> files;
  for (std::size_t at = page.find(between); at != page.npos; at = page.find(between, at + 1)) {
    const std::size_t name = page.rfind('`', at - 1) + 1, text = at + between.size();
    files[page.substr(name, at - name)] = page.substr(text, page.find("```", text) - text);
  }
  return files;
}

}  // namespace quorvel
