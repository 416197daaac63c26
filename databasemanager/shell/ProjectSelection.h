#pragma once

#include <functional>
#include <memory>

#include "databasemanager/items/Database.h"

namespace quorvel {

// Chooses the current project, and with it what the user nodes hold. It follows the workspace, and asks before a switch
// would drop changes. What fails is shown.
class ProjectSelection {
 public:
  ProjectSelection(TQvDatabase& database, tQvWorkspace& workspace);
  ProjectSelection(const ProjectSelection&) = delete;
  ~ProjectSelection();

  const tQvWorkspace& Workspace() const { return workspace_; }
  int SelectedIndex() const;  // in the workspace; -1 for no project
  void Select(int index);     // unless the user cancels, or his changes cannot be saved
  void SelectLastActive();

  // After the workspace manager, which may have moved the project's database or switched it on or off.
  void FollowProjectDatabase();

  std::function<void()> OnChange = [] {};  // of the list or the selection; also after a refused one

 private:
  bool MaySwitch();
  bool SaveToOwnFile();
  void UpdateProjects();
  void OfferToSaveCustomData();

  TQvDatabase& database_;
  tQvWorkspace& workspace_;
  tQvWorkspaceUpdateNotifier notifier_;
};

}  // namespace quorvel
