#include "windows/workspace/WorkspaceReminderDialog.h"

#include "windows/workspace/WorkspaceManagerDialog.h"

namespace quorvel {

void TQvWorkspaceReminderForm::ShowWhileMissing(tQvWorkspace& workspace) {
  while (!workspace.Valid()) {
    Dialog reminder("TQvWorkspaceReminderForm", "Missing Workspace");
    reminder.setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
    reminder.SetContent({Row({Picture("folder2-open", 40),
                              Paragraph("Quorvel needs a central place to store the model files.    Please define a "
                                        "Workspace where the projects and files are located...")})},
                        {.cancel = NoButton}, {488, 104});
    reminder.OnReject = [] { return false; };
    reminder.Run();
    TQvWorkspaceMgrForm::Execute(nullptr, nullptr, workspace);
  }
}

}  // namespace quorvel
