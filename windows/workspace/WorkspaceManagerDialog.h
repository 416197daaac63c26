#pragma once

#include "windows/Form.h"
#include "windows/workspace/WorkspaceEditor.h"

namespace quorvel {

// Switches the workspace folder and creates, registers, edits and deletes its projects.
class TQvWorkspaceMgrForm : public Dialog {
 public:
  // Returns what was changed.
  static std::set<tpmfResult> Execute(QWidget* owner, const tQvProject* preselected = nullptr,
                                      tQvWorkspace& workspace = GetWorkspace());

 private:
  TQvWorkspaceMgrForm(QWidget* owner, const tQvProject* preselected, tQvWorkspace& workspace);
  QAction* Action(const char* name, const char* caption, const char* icon, std::function<void()> work);
  QWidget* ProjectPanels();
  void A_ShowWorkspace();
  void Refresh();

  tQvWorkspace& workspace_;
  WorkspaceEditor editor_;
  Form form_;
  QTreeWidget* list_ = Named("ProjectList", new QTreeWidget);
  QAction *path_, *A_ChangeWorkspace, *A_NewProject, *A_ImportProject, *A_ApplyChanges, *A_DeleteProject,
      *A_ShowInExplorer;
};

}  // namespace quorvel
