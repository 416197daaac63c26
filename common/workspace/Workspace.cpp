#include "common/workspace/Workspace.h"

namespace quorvel {

// PENDING
bool tQvProject::UseProjectDB() const { return {}; }
bool tQvProject::DatabaseExists() const { return {}; }
std::string tQvProject::AbsolutePath() const { return {}; }
std::string tQvProject::ProjectInfoFilename() const { return {}; }
std::string tQvProject::DatabaseFilename() const { return {}; }
void tQvProject::SetFolderName(const std::string&) {}
void tQvProject::SetUseProjectDB(bool) {}
void tQvProject::LoadInfo() {}
void tQvProject::SaveInfo() {}
bool tQvProject::MakePersistent() { return {}; }
void tQvProject::CreateProjectDatabase() const {}
tQvWorkspace::tQvWorkspace() {}
bool tQvWorkspace::Valid() const { return {}; }
void tQvWorkspace::SetPath(const std::string&) {}
void tQvWorkspace::ReadPath() {}
void tQvWorkspace::WritePath() const {}
void tQvWorkspace::ScanProjects() {}
std::shared_ptr<tQvProject> tQvWorkspace::GetProject(int) const { return {}; }
int tQvWorkspace::IndexOf(const tQvProject*) const { return {}; }
int tQvWorkspace::IndexOfFolderName(const std::string&) const { return {}; }
int tQvWorkspace::AddProject(std::shared_ptr<tQvProject>, bool) { return {}; }
int tQvWorkspace::ImportProject(const std::string&) { return {}; }
void tQvWorkspace::DeleteProject(const std::shared_ptr<tQvProject>&) {}
void tQvWorkspace::ApplyChanges(tQvProject&, const std::string&, const std::string&, const std::string&, bool) {}
void tQvWorkspace::RemoveProject(int) {}
void tQvWorkspace::RegisterNotify(tQvWorkspaceUpdateNotifier*) {}
void tQvWorkspace::UnregisterNotify(tQvWorkspaceUpdateNotifier*) {}
void tQvWorkspace::NotifyClients() const {}
void tQvWorkspace::SetPreSelectedIndex(int) {}
std::string tQvWorkspace::Path_Sys_Basedata() { return {}; }
std::string tQvWorkspace::Path_Sys_Userdata() { return {}; }
std::string tQvWorkspace::Filename_WorkspaceInfo() { return {}; }
std::string tQvWorkspace::Filename_SystemDB() { return {}; }
std::string tQvWorkspace::Filename_UserDB() { return {}; }
std::string tQvWorkspace::Filename_Config() { return {}; }
std::string tQvWorkspace::DefaultWorkspacePath() { return {}; }
tQvWorkspace& GetWorkspace() {
  static tQvWorkspace workspace;
  return workspace;
}

}  // namespace quorvel
