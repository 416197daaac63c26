#include "hub/Programs.h"

#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "common/workspace/Installation.h"
#include "windows/UserPort.h"
#include "windows/process/Launcher.h"

namespace quorvel {

void StartProgram(const HubProgram& program) {
  const auto installed = [](const char* path) { return ExistingPath(GetInstallRoot() + "/" + path); };
  const std::string file = installed(program.path);
  if (!FileExists(file))
    return User().Tell(Severity::Error,
                       "Can not find " + ReplaceAll(program.missing, "%1", program.path) + "in the system folder!");

  ProcessResult result = LaunchProcess(file, {}, "", program.withoutTerminal ? Launch::Console : Launch::Detached);
  if (!result.started && program.withoutTerminal) result = LaunchProcess(installed(program.withoutTerminal));
  if (!result.started) User().Tell(Severity::Error, result.failure);
}

}  // namespace quorvel
