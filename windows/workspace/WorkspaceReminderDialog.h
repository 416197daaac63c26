#pragma once

#include "common/workspace/Workspace.h"

namespace quorvel {

// Says that there is no workspace folder and leads to the workspace manager.
struct TQvWorkspaceReminderForm {
  // Returns when the folder exists, which it may from the start.
  static void ShowWhileMissing(tQvWorkspace& workspace = GetWorkspace());
};

}  // namespace quorvel
