#include "hub/Programs.h"

#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "common/workspace/Installation.h"
#include "windows/UserPort.h"
#include "windows/process/Launcher.h"

namespace quorvel {
namespace {

std::string FileOf(const char* path) { return ExistingPath(GetInstallRoot() + "/" + path); }

}  // namespace

bool IsInstalled(const HubProgram& program) { return FileExists(FileOf(program.path)); }

void StartProgram(const HubProgram& program) {
  if (!IsInstalled(program))
    return User().Tell(Severity::Error,
                       "Can not find " + ReplaceAll(program.missing, "%1", program.path) + "in the system folder!");

  const Launch how = program.withoutTerminal ? Launch::Console : Launch::Detached;
  ProcessResult result = LaunchProcess(FileOf(program.path), {}, "", how);
  if (!result.started && program.withoutTerminal) result = LaunchProcess(FileOf(program.withoutTerminal));
  if (!result.started) User().Tell(Severity::Error, result.failure);
}

}  // namespace quorvel
