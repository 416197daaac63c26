#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "common/workspace/Workspace.h"

namespace quorvel {

enum tpmfResult { pmfNone, pmfWorkspaceChanged, pmfProjectChanged };

// What the workspace manager does, without its controls: the listed projects, the selected one and its edits.
class WorkspaceEditor {
 public:
  struct Edits {
    std::string name, description, folder;
    bool useProjectDB = false;
  };

  WorkspaceEditor(tQvWorkspace& workspace, const tQvProject* preselected);
  ~WorkspaceEditor();

  // Those of the workspace, then a new one that is not applied yet.
  std::vector<std::shared_ptr<tQvProject>> Projects() const;
  const tQvProject* Selected() const { return fSelectedProject.get(); }
  int SelectedIndex() const;  // -1 for none

  void MarkChanged();
  bool MayLeave() const { return !fSelectedProject || !fSelectedProject->Changed; }
  void Select(int index);  // does nothing while the selection may not be left

  void ChangeWorkspace();
  void NewProject();
  void ImportProject();
  void ApplyChanges();
  void DeleteProject();
  void ShowInExplorer() const;

  Edits edits;
  std::set<tpmfResult> fResults{pmfNone};

 private:
  void Show(std::shared_ptr<tQvProject> project);
  bool SelectedIsNew() const { return fSelectedProject && workspace_.IndexOf(Selected()) < 0; }
  void CreateSelected();
  void UpdateSelected();

  tQvWorkspace& workspace_;
  std::shared_ptr<tQvProject> fSelectedProject;
};

}  // namespace quorvel
