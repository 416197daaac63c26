#include "windows/UserPort.h"

#include <filesystem>

#include "common/system/Paths.h"

namespace quorvel {

bool MayWriteInstead(const std::string& chosen, const std::string& file) {
  std::error_code ignored;
  const bool asked = file == chosen && std::filesystem::exists(chosen, ignored);  // in this very letter case
  if (asked || !FileExists(file)) return true;
  return Confirmed("File " + file + " exists. Overwrite ?");
}

}  // namespace quorvel
