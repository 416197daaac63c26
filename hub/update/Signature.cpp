#include "hub/update/Signature.h"

#include "common/text/Strings.h"
#include "windows/process/Launcher.h"

namespace quorvel {

bool IsSignedBy(const std::string& file, const std::string& publisher, const std::string& rootsFile,
                const std::stop_token& stop) {
  const std::string hash = ToUpper(ReplaceAll(publisher, ":", ""));
  if (hash.size() != 64 || hash.find_first_not_of("0123456789ABCDEF") != std::string::npos) return false;
  // Only the exit code counts: the output quotes the signer, who can make it say anything.
  const std::vector<std::string> arguments{"verify",         "-CAfile", rootsFile, "-require-leaf-hash",
                                           "sha256:" + hash, "-in",     file};
  return LaunchProcess("osslsigncode", arguments, "", Launch::Wait, [&](bool& abort) { abort = stop.stop_requested(); })
      .Succeeded();
}

}  // namespace quorvel
