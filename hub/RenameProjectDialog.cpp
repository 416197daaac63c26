#include "hub/RenameProjectDialog.h"

#include "windows/Form.h"

namespace quorvel {

std::string TdlgRenameProject::Execute(const std::string& oldname) {
  std::string newname;
  Form form;
  const Items content{Stack({"Rename project", WithRole("strong", Label("l_oldname", oldname.c_str())), "to",
                             form.Text("e_newname", newname)})};
  form.RunDialog("TdlgRenameProject", "Rename project", content);
  return newname;
}

void RenameLastActiveProject(tQvWorkspace& workspace) {
  const auto project = workspace.GetProject(workspace.IndexOfFolderName(workspace.fLastActiveProjectFolderName));
  if (!project)
    return User().Tell(Severity::Information,
                       "No project is active. Please select one in \"Manage Projects and Workspaces\".");
  const std::string oldName = project->Name(), newName = TdlgRenameProject::Execute(oldName);
  if (newName.empty()) return;
  project->LoadInfo();  // another program may have changed the rest of it
  project->SetName(newName);
  if (!Attempt([&] { project->SaveInfo(); })) project->SetName(oldName);
  workspace.NotifyClients();
}

}  // namespace quorvel
