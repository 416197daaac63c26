#include "windows/SavePrompt.h"

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"

namespace quorvel {

std::optional<std::string> ChooseFileToSave(const FilePrompt& prompt) {
  const auto chosen = User().ChooseFile(prompt);
  if (!chosen) return std::nullopt;
  const std::string extension = "." + prompt.extension;  // "Backup 27.12.2026" has none yet
  const std::string file = ExistingPath(HasExtension(*chosen, extension) ? *chosen : *chosen + extension);
  return MayWriteInstead(*chosen, file) ? std::optional(file) : std::nullopt;
}

}  // namespace quorvel
