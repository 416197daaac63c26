#include "windows/UserPort.h"

#include <filesystem>

#include "common/system/Files.h"
#include "common/system/Paths.h"

namespace quorvel {

bool MayReplace(const std::string& file) {
  return !FileExists(file) || Confirmed("File " + file + " exists. Overwrite ?");
}

bool MayWriteInstead(const std::string& chosen, const std::string& file) {
  std::error_code ignored;
  const bool asked = file == chosen && std::filesystem::exists(chosen, ignored);  // in this very letter case
  return asked || MayReplace(file);
}

void KeepSettings(const std::function<void()>& write) {
  try {
    write();
  } catch (const std::system_error& error) {
    if (IsWriteProtection(error)) return;
    User().Tell(Severity::Error, std::string("The settings can't be kept for the next start.\n") + error.what());
  }
}

}  // namespace quorvel
