#pragma once

#include <string>

#include "common/workspace/Workspace.h"

namespace quorvel {

struct TdlgRenameProject {
  // The new name as it was typed; empty after "Cancel".
  static std::string Execute(const std::string& oldname);
};

// Asks for another display name of the project that was active last. Its folder stays.
void RenameLastActiveProject(tQvWorkspace& workspace);

}  // namespace quorvel
