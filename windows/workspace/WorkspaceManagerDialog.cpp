#include "windows/workspace/WorkspaceManagerDialog.h"

#include "common/system/Paths.h"
#include "windows/Captions.h"
#include "windows/Theme.h"
#include "windows/UserPort.h"

namespace quorvel {

std::set<tpmfResult> TQvWorkspaceMgrForm::Execute(QWidget* owner, const tQvProject* preselected,
                                                  tQvWorkspace& workspace) {
  TQvWorkspaceMgrForm dialog(owner, preselected, workspace);
  if (dialog.Run()) workspace.NotifyClients();
  return dialog.editor_.fResults;
}

TQvWorkspaceMgrForm::TQvWorkspaceMgrForm(QWidget* owner, const tQvProject* preselected, tQvWorkspace& workspace)
    : Dialog("TQvWorkspaceMgrForm", "Manage Workspace", owner), workspace_(workspace), editor_(workspace, preselected) {
  path_ = Action("WorkspacePath", "", nullptr, [this] { editor_.ChangeWorkspace(); });
  A_ChangeWorkspace =
      Action("A_ChangeWorkspace", "Change Workspace...", "folder2-open", [this] { editor_.ChangeWorkspace(); });
  A_NewProject = Action("A_NewProject", "Create a new Project", "folder-plus", [this] { editor_.NewProject(); });
  A_ImportProject =
      Action("A_ImportProject", "Register folder as project", "folder-symlink", [this] { editor_.ImportProject(); });
  A_ApplyChanges = Action("A_ApplyChanges", "Apply Project settings", "check2", [this] { editor_.ApplyChanges(); });
  A_DeleteProject = Action("A_DeleteProject", "Delete Project", "trash", [this] { editor_.DeleteProject(); });
  A_ShowInExplorer =
      Action("A_ShowInExplorer", "Explore...", "box-arrow-up-right", [this] { editor_.ShowInExplorer(); });

  list_->setHeaderLabel("Available Projects");
  list_->setRootIsDecorated(false);
  // Queued: a refused choice is put back only when the list is through with the click.
  const auto select = [this] {
    editor_.Select(list_->indexOfTopLevelItem(list_->selectedItems().value(0)));
    Refresh();
  };
  connect(list_, &QTreeWidget::itemSelectionChanged, this, select, Qt::QueuedConnection);

  QSplitter* projects = Growing(Split(Qt::Horizontal, {list_, ProjectPanels()}));
  QWidget* head =
      Row({Stack({"Current Workspace:", WithRole("link", Button(path_))}), Spring(), Button(A_ChangeWorkspace)});
  SetContent({Stack({head, projects})},
             {{"A_Done", "Done"}, NoButton, {Button(A_NewProject), Button(A_ImportProject), Button(A_DeleteProject)}},
             {768, 513});
  // Not over its owner, which may be the slim start bar.
  move(screen()->availableGeometry().center() - rect().center());
  OnReject = [this] { return editor_.MayLeave(); };
  OnAccept = [this] {
    if (!editor_.MayLeave()) return false;
    KeepSettings([this] { workspace_.WritePath(); });
    return true;
  };
  A_ShowWorkspace();
  Refresh();
}

QAction* TQvWorkspaceMgrForm::Action(const char* name, const char* caption, const char* icon,
                                     std::function<void()> work) {
  return Command(name, caption, icon, [this, work] {
    Attempt(work);
    A_ShowWorkspace();
    Refresh();
  });
}

QWidget* TQvWorkspaceMgrForm::ProjectPanels() {
  const auto selected = [this] { return editor_.Selected() != nullptr; };
  const auto edit = [&](Form::Field& field) -> Item { return field.Updates().EnabledIf(selected); };
  const auto path = [=, this] { return selected() ? editor_.Selected()->AbsolutePath() : ""; };
  form_.OnUpdate = [this] {
    form_.Store();
    editor_.MarkChanged();
    Refresh();
  };
  const auto advice = [this] {
    return editor_.MayLeave() ? "" : "Apply the changes to go on; answer \"No\" there to drop them.";
  };
  WorkspaceEditor::Edits& edits = editor_.edits;
  return Column(
      {RollOut("Project Basedata", {{"Project Name:", edit(form_.Text("ProjectName", edits.name))},
                                    {"Project Description:"},
                                    {edit(form_.Text("ProjectDescription", edits.description))}}),
       RollOut("Project Folder", {{"Project home folder:", edit(form_.Text("ProjectFolder", edits.folder))},
                                  {WithRole("note", form_.ShownPath("ProjectPath", path))},
                                  {Button(A_ShowInExplorer)}}),
       RollOut("Project Database",
               {{edit(form_.Check("UseProjectDB", "Project uses a Project Database", edits.useProjectDB))},
                {Note("Using a Project Database will replace the global userdatabase with a local database stored in "
                      "the project home folder. ")}}),
       Stack({Row({Button(A_ApplyChanges)}), WithRole("note", form_.Shown("ApplyAdvice", advice))})});
}

void TQvWorkspaceMgrForm::A_ShowWorkspace() {
  const QSignalBlocker blocker(list_);
  list_->clear();
  for (const auto& project : editor_.Projects())
    (new QTreeWidgetItem(list_, {project->Name().c_str()}))->setIcon(0, Icon("folder2"));
}

void TQvWorkspaceMgrForm::Refresh() {
  const QSignalBlocker blocker(list_);
  list_->setCurrentItem(list_->topLevelItem(editor_.SelectedIndex()), 0, QItemSelectionModel::ClearAndSelect);
  constexpr int WidestPath = 500;
  SetCaption(path_, fontMetrics().elidedText(workspace_.Path().c_str(), Qt::ElideMiddle, WidestPath).toStdString());
  form_.Fill();
  const tQvProject* project = editor_.Selected();
  A_NewProject->setEnabled(workspace_.Valid());
  A_ImportProject->setEnabled(workspace_.Valid());
  A_ApplyChanges->setEnabled(!editor_.MayLeave());
  A_DeleteProject->setEnabled(project);
  A_ShowInExplorer->setEnabled(project && FolderExists(project->AbsolutePath()));
}

}  // namespace quorvel
