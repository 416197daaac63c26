#include "common/workspace/Workspace.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <system_error>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Host.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "common/workspace/Installation.h"

namespace quorvel {

namespace fs = std::filesystem;

namespace {

// A folder and all that hold it, by their true paths.
std::vector<fs::path> FoldersUpFrom(const std::string& folder) {
  std::vector<fs::path> folders{fs::canonical(folder)};
  while (folders.back().has_relative_path()) folders.push_back(folders.back().parent_path());
  return folders;
}

// Copies a folder with all that is in it, and what its links lead to, so that the user owns the copy and may write to
// it. Links that lead nowhere stay out, and those to the folders that are open: they would hold themselves. Of what
// lies behind links, which may be a whole disk, the user gets what he may read.
void CopyFolder(const fs::path& from, const fs::path& to, std::vector<fs::path>& open, bool behindLink = false) {
  const fs::path place = fs::canonical(from);
  if (std::ranges::count(open, place) > 0) return;
  open.push_back(place);
  fs::create_directory(to, from);
  fs::permissions(to, fs::perms::owner_all, fs::perm_options::add);
  for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
    const bool linked = behindLink || entry.is_symlink();
    if (linked && faccessat(AT_FDCWD, entry.path().c_str(), R_OK, AT_EACCESS) != 0) continue;
    const fs::path copy = to / entry.path().filename();
    if (entry.is_directory()) {
      CopyFolder(entry.path(), copy, open, linked);
    } else if (entry.is_regular_file()) {
      fs::copy_file(entry.path(), copy);
      fs::permissions(copy, fs::perms::owner_write, fs::perm_options::add);
    }
  }
  open.pop_back();
}

bool LiesIn(const std::string& path, const std::string& folder) { return (path + "/").starts_with(folder + "/"); }

// A workspace inside the installation is named from the program's folder, so that a copy of both works in its own.
std::string PointerTo(const std::string& path) {
  const std::string root = GetInstallRoot();
  return LiesIn(path, root) ? ReplaceAll("./.." + path.substr(root.size()), "/", "\\") : path;
}

}  // namespace

std::string tQvWorkspace::Path_Sys_Basedata() { return GetSysBasedataFolder(); }
std::string tQvWorkspace::Path_Sys_Userdata() { return GetSysUserdataFolder(); }
std::string tQvWorkspace::Filename_WorkspaceInfo() { return Path_Sys_Basedata() + "/workspace.infox"; }
std::string tQvWorkspace::Filename_SystemDB() { return Path_Sys_Basedata() + "/database.qdb"; }
std::string tQvWorkspace::Filename_UserDB() { return Path_Sys_Userdata() + "/userdatabase.qdb"; }
std::string tQvWorkspace::Filename_Config() {
  return Path_Sys_Basedata() + "/" + WithExtension(FileNameOf(ProgramFile()), ".cfx");
}
std::string tQvWorkspace::DefaultWorkspacePath() { return GetInstallRoot() + "/Workspace"; }

tQvWorkspace& GetWorkspace() {
  static tQvWorkspace workspace;
  return workspace;
}

tQvWorkspace::tQvWorkspace() {
  ReadPath();
  ScanProjects();
}

void tQvWorkspace::ReadPath() {
  fPath.clear();
  fLastActiveProjectFolderName.clear();
  TDataXStorage file;
  if (file.InitXFileReader(Filename_WorkspaceInfo()) != 1) return;
  file.Collectelements("current_workspace");
  const std::string path = file.GetTagValueAsString(0, "absolute_path", DefaultWorkspacePath());
  fPath = ExistingPath(PathInFolder(FolderOf(ProgramFile()), path));
  fLastActiveProjectFolderName = file.GetTagValueAsString(0, "last_active", "");
}

void tQvWorkspace::WritePath() const {
  if (!Valid()) return;
  TDataXInfo info;
  info.ContentInfo = "workspacepointer";
  info.Version = 0;
  TDataXStorage file;
  file.SetDataXFileMetadata(info);
  file.InitXFileWriter(Filename_WorkspaceInfo());
  file.InitNewElement("current_workspace");
  file.AddTagAsString("absolute_path", PointerTo(fPath));
  file.AddTagAsString("last_active", fLastActiveProjectFolderName);
  file.FinalizeElement();
  file.FinalizeXDataFile();
}

bool tQvWorkspace::Valid() const { return !fPath.empty() && FolderExists(fPath); }

void tQvWorkspace::Visit(const std::string& folder) {
  fPath = folder;
  fLastActiveProjectFolderName.clear();
  ScanProjects();
}

void tQvWorkspace::SetPath(const std::string& folder) {
  const std::string path = ExistingPath(AbsolutePath(folder));
  if (path == fPath || !FolderExists(path)) return;
  Visit(path);
  try {
    WritePath();
  } catch (const std::system_error& error) {  // an installation that this user may not write to is still of use
    if (!IsWriteProtection(error))
      ShowMessage(std::string("The workspace can't be kept for the next start: ") + error.what());
  }
  NotifyClients();
}

void tQvWorkspace::ScanProjects() {
  if (!Valid()) return;
  ClearProjects();
  std::error_code error;
  for (fs::directory_iterator entry(fPath, error), end; !error && entry != end; entry.increment(error)) {
    auto project = std::make_shared<tQvProject>(*this);
    project->fFolderName = entry->path().filename().string();
    if (!FileExists(project->ProjectInfoFilename())) continue;
    project->LoadInfo();
    fProjects.push_back(std::move(project));
  }
  std::sort(fProjects.begin(), fProjects.end(),
            [](const auto& a, const auto& b) { return a->FolderName() < b->FolderName(); });
}

std::shared_ptr<tQvProject> tQvWorkspace::GetProject(int index) const {
  return index >= 0 && index < Count() ? fProjects[index] : nullptr;
}

int tQvWorkspace::IndexOf(const tQvProject* project) const {
  const auto found =
      std::find_if(fProjects.begin(), fProjects.end(), [&](const auto& p) { return p.get() == project; });
  return found == fProjects.end() ? -1 : static_cast<int>(found - fProjects.begin());
}

int tQvWorkspace::IndexOfFolderName(const std::string& name) const {
  const auto found =
      std::find_if(fProjects.begin(), fProjects.end(), [&](const auto& p) { return p->FolderName() == name; });
  return found == fProjects.end() ? -1 : static_cast<int>(found - fProjects.begin());
}

int tQvWorkspace::AddProject(std::shared_ptr<tQvProject> project, bool persistent) {
  if (persistent) project->MakePersistent();
  fProjects.push_back(std::move(project));
  NotifyClients();
  return Count() - 1;
}

int tQvWorkspace::ImportProject(const std::string& sourceFolder) {
  const std::string source = ExistingPath(AbsolutePath(sourceFolder));
  if (!Valid() || !FolderExists(source)) return -1;
  std::vector<fs::path> open = FoldersUpFrom(fPath);
  if (std::ranges::count(open, fs::canonical(source)) > 0) return -1;
  auto project = std::make_shared<tQvProject>(*this);
  project->fFolderName = FileNameOf(source);
  if (!IsSameFile(FolderOf(source), fPath)) {
    project->SetFolderName(FileNameOf(source));
    open.push_back(open.front() / project->FolderName());
    try {
      CopyFolder(source, project->AbsolutePath(), open);
    } catch (...) {
      fs::remove_all(project->AbsolutePath());
      throw;
    }
  }
  if (FileExists(project->ProjectInfoFilename())) {
    project->LoadInfo();
  } else {
    project->SetName(project->FolderName());
    project->SetDescription("Imported Project");
    project->MakePersistent();
  }
  const int listed = IndexOfFolderName(project->FolderName());
  if (listed < 0) return AddProject(std::move(project), false);
  fProjects[listed] = std::move(project);
  NotifyClients();
  return listed;
}

void tQvWorkspace::DeleteProject(const std::shared_ptr<tQvProject>& project) {
  const std::shared_ptr<tQvProject> kept = project;  // the list may hold the last reference
  RemoveProject(IndexOf(kept.get()));
  if (fs::is_symlink(kept->AbsolutePath())) {
    fs::remove(kept->AbsolutePath());
  } else {
    fs::remove(ExistingPath(kept->ProjectInfoFilename()));
    fs::remove(ExistingPath(kept->DatabaseFilename()));
    if (FolderExists(kept->AbsolutePath()) && fs::is_empty(kept->AbsolutePath())) fs::remove(kept->AbsolutePath());
  }
  NotifyClients();
}

void tQvWorkspace::RemoveProject(int index) {
  if (index >= 0 && index < Count()) fProjects.erase(fProjects.begin() + index);
}

void tQvWorkspace::RegisterNotify(tQvWorkspaceUpdateNotifier* notifier) {
  if (std::find(fClients.begin(), fClients.end(), notifier) == fClients.end()) fClients.push_back(notifier);
}

void tQvWorkspace::UnregisterNotify(tQvWorkspaceUpdateNotifier* notifier) { std::erase(fClients, notifier); }

void tQvWorkspace::NotifyClients() const {
  const auto clients = fClients;  // a handler may unregister itself
  for (const tQvWorkspaceUpdateNotifier* client : clients) client->OnQvWorkspaceUpdateNotify();
}

void tQvWorkspace::SetPreSelectedIndex(int index) {
  if (index >= 0 && index < Count()) fPreSelectedIndex = index;
}

}  // namespace quorvel
