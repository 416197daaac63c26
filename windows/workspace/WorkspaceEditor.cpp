#include "windows/workspace/WorkspaceEditor.h"

#include <filesystem>
#include <stdexcept>
#include <system_error>

#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

std::string Quoted(const std::string& text) { return '"' + text + '"'; }

std::string FolderOfProject(const std::string& folder, const std::string& name) {
  return "The project-folder " + Quoted(folder) + " of your project " + Quoted(name);
}

void OpenFolder(const std::string& path) {
  if (!User().Open(path)) User().Tell(Severity::Error, "No file browser could be opened for " + Quoted(path) + ".");
}

}  // namespace

WorkspaceEditor::WorkspaceEditor(tQvWorkspace& workspace, const tQvProject* preselected) : workspace_(workspace) {
  Show(workspace.GetProject(workspace.IndexOf(preselected)));
}

WorkspaceEditor::~WorkspaceEditor() {
  if (fSelectedProject) fSelectedProject->Changed = false;
}

std::vector<std::shared_ptr<tQvProject>> WorkspaceEditor::Projects() const {
  std::vector<std::shared_ptr<tQvProject>> projects;
  for (int index = 0; index < workspace_.Count(); ++index) projects.push_back(workspace_.GetProject(index));
  if (SelectedIsNew()) projects.push_back(fSelectedProject);
  return projects;
}

int WorkspaceEditor::SelectedIndex() const {
  return SelectedIsNew() ? workspace_.Count() : workspace_.IndexOf(Selected());
}

void WorkspaceEditor::MarkChanged() {
  if (fSelectedProject) fSelectedProject->Changed = true;
}

void WorkspaceEditor::Select(int index) {
  if (MayLeave() && index != SelectedIndex()) Show(workspace_.GetProject(index));
}

void WorkspaceEditor::Show(std::shared_ptr<tQvProject> project) {
  fSelectedProject = project;
  edits = {};
  if (!project) return;
  if (FileExists(project->ProjectInfoFilename())) project->LoadInfo();  // another program may have changed it
  edits = {project->Name(), project->Description(), project->FolderName(), project->UseProjectDB()};
  project->Changed = false;
  if (!SelectedIsNew()) workspace_.fLastActiveProjectFolderName = project->FolderName();
}

void WorkspaceEditor::ChangeWorkspace() {
  if (!MayLeave()) return;
  const auto folder = User().ChooseFile(
      {.purpose = FilePrompt::Folder, .title = "Select your Workspace-Directory:", .start = workspace_.Path()});
  if (!folder || *folder == workspace_.Path()) return;
  Show(nullptr);
  workspace_.SetPath(*folder);
  fResults.insert({pmfWorkspaceChanged, pmfProjectChanged});
}

void WorkspaceEditor::NewProject() {
  if (!MayLeave()) return;
  const auto project = std::make_shared<tQvProject>(workspace_);
  project->SetFolderName("New Project");
  project->SetName(project->FolderName());
  Show(project);
  MarkChanged();
}

void WorkspaceEditor::ImportProject() {
  if (!MayLeave()) return;
  const auto folder = User().ChooseFile({.purpose = FilePrompt::Folder,
                                         .title = "Locate your exsisting Project:",
                                         .start = workspace_.Path(),
                                         .newFolders = false});
  if (!folder) return;
  const int index = workspace_.ImportProject(*folder);
  if (index < 0) throw std::runtime_error("The folder " + Quoted(*folder) + " could not be taken into the workspace.");
  Show(workspace_.GetProject(index));
}

void WorkspaceEditor::ApplyChanges() {
  if (MayLeave()) return;
  if (Trim(edits.folder).empty()) edits.folder = fSelectedProject->FolderName();
  SelectedIsNew() ? CreateSelected() : UpdateSelected();
}

void WorkspaceEditor::CreateSelected() {
  const std::string folder = SafeFileName(edits.folder);
  const Answer answer = User().Ask(
      "Do you want to create the project-folder " + Quoted(folder) + " for your project " + Quoted(edits.name) + "?",
      Answers::YesNoCancel);
  if (answer == Answer::No) Show(nullptr);
  if (answer != Answer::Yes) return;
  if (FolderExists(workspace_.Path() + "/" + folder)) {
    User().Tell(Severity::Error,
                FolderOfProject(folder, edits.name) + " already exists. Please provide an unique name.");
    return;
  }
  fSelectedProject->SetName(edits.name);
  fSelectedProject->SetFolderName(folder);
  fSelectedProject->SetDescription(edits.description);
  fSelectedProject->SetUseProjectDB(edits.useProjectDB);
  workspace_.AddProject(fSelectedProject, true);
  Show(fSelectedProject);
}

void WorkspaceEditor::UpdateSelected() {
  const Answer answer =
      User().Ask("Apply changes made to project " + Quoted(fSelectedProject->Name()) + "?", Answers::YesNoCancel);
  if (answer == Answer::No) fSelectedProject->Changed = false;
  if (answer != Answer::Yes) return;
  fSelectedProject->ApplyChanges(edits.name, edits.folder, edits.description, edits.useProjectDB);
  Show(fSelectedProject);
}

void WorkspaceEditor::DeleteProject() {
  const std::shared_ptr<tQvProject> project = fSelectedProject;
  if (!project) return;
  std::string question = "Do you really want to delete your project " + Quoted(project->Name()) + "?";
  const bool isLink = std::filesystem::is_symlink(project->AbsolutePath());  // what it leads to stays
  if (!SelectedIsNew() && !isLink && project->DatabaseExists())
    question += "\nIts database " + Quoted(project->DatabaseFilename()) + " is deleted too.";
  if (!Confirmed(question, Answers::YesNoCancel)) return;
  try {
    // A project that was never applied owns no files, whatever has appeared under its folder name since.
    if (!SelectedIsNew()) workspace_.DeleteProject(project);
  } catch (const std::system_error&) {
    const std::string offer =
        FolderOfProject(project->FolderName(), project->Name()) + " is not empty\nOpen in Explorer?";
    if (Confirmed(offer)) OpenFolder(project->AbsolutePath());
  }
  if (workspace_.fLastActiveProjectFolderName == project->FolderName()) workspace_.fLastActiveProjectFolderName.clear();
  Show(workspace_.GetProject(0));
}

void WorkspaceEditor::ShowInExplorer() const {
  if (fSelectedProject) OpenFolder(fSelectedProject->AbsolutePath());
}

}  // namespace quorvel
