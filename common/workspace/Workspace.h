#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace quorvel {

class tQvWorkspace;

void CreateEmptyDatabaseFile(const std::string& filename);

// A project: a folder of the workspace with the description file project.infox.
class tQvProject {
 public:
  explicit tQvProject(const tQvWorkspace& owner) : fOwner(owner) {}

  const std::string& Name() const { return fName; }
  const std::string& Description() const { return fProjectDescription; }
  const std::string& FolderName() const { return fFolderName; }  // the project's key
  bool Persistent() const { return fPersistent; }                // folder and description file exist
  bool UseProjectDB() const;                                     // wants a project database, and it exists
  bool DatabaseExists() const;

  std::string AbsolutePath() const;
  std::string ProjectInfoFilename() const;
  std::string DatabaseFilename() const;

  void SetName(const std::string& value) { fName = value; }
  void SetDescription(const std::string& value) { fProjectDescription = value; }
  // Takes the first of value, "value 1", "value 2", ... that doesn't exist in the workspace yet. Separators become "_".
  void SetFolderName(const std::string& value);
  void SetUseProjectDB(bool value);  // makes the database of a persistent project when it is missing

  void LoadInfo();  // a missing or damaged file gives empty texts
  void SaveInfo();
  bool MakePersistent();  // makes folder, description file and, if wanted, database
  // Describes a persistent project anew and moves its folder. Raises std::runtime_error and changes nothing when there
  // is a folder of the new name already.
  void ApplyChanges(const std::string& newName, const std::string& newFolderName, const std::string& newDescription,
                    bool useProjectDB);

  bool Changed = false;  // edited in a dialog and not yet applied

 private:
  friend class tQvWorkspace;
  void CreateProjectDatabase() const;

  const tQvWorkspace& fOwner;
  std::string fFolderName, fName, fProjectDescription;
  bool fPersistent = false;
  bool fUseProjectDB = false;
};

// Somebody who wants to know when the list of projects or the workspace folder has changed.
struct tQvWorkspaceUpdateNotifier {
  std::function<void()> OnQvWorkspaceUpdateNotify;
};

// The folder that holds the user's projects. All programs share it: workspace.infox in the base-data folder names it.
class tQvWorkspace {
 public:
  tQvWorkspace();  // reads the current workspace and its projects
  tQvWorkspace(const tQvWorkspace&) = delete;
  tQvWorkspace& operator=(const tQvWorkspace&) = delete;

  const std::string& Path() const { return fPath; }  // empty when not set
  bool Valid() const;                                // the folder exists
  void SetPath(const std::string& folder);           // switches to another existing folder
  void Visit(const std::string& folder);             // the same for this process only
  void ReadPath();
  void WritePath() const;
  void ScanProjects();

  int Count() const { return static_cast<int>(fProjects.size()); }
  std::shared_ptr<tQvProject> GetProject(int index) const;  // none outside 0 to Count - 1
  int IndexOf(const tQvProject* project) const;
  int IndexOfFolderName(const std::string& name) const;  // exact; -1 if absent

  int AddProject(std::shared_ptr<tQvProject> project, bool persistent);  // returns its index
  // Takes over an existing project folder, copying it into the workspace when it lies elsewhere. A description that is
  // there is kept. Returns its index; -1 for one that is missing or holds the workspace. A copy that fails raises.
  int ImportProject(const std::string& sourceFolder);
  // Deletes description file and database, and the folder when nothing else is in it; of a link, only the link.
  void DeleteProject(const std::shared_ptr<tQvProject>& project);
  void ClearProjects() { fProjects.clear(); }  // from the list only
  void RemoveProject(int index);               // from the list only

  void RegisterNotify(tQvWorkspaceUpdateNotifier* notifier);
  void UnregisterNotify(tQvWorkspaceUpdateNotifier* notifier);
  void NotifyClients() const;

  int PreSelectedIndex() const { return fPreSelectedIndex; }  // -1 = none
  void SetPreSelectedIndex(int index);

  std::string fLastActiveProjectFolderName;  // also written by the programs; stored by WritePath

  static std::string Path_Sys_Basedata();
  static std::string Path_Sys_Userdata();
  static std::string Filename_WorkspaceInfo();
  static std::string Filename_SystemDB();
  static std::string Filename_UserDB();
  static std::string Filename_Config();  // settings of the running program
  static std::string DefaultWorkspacePath();

 private:
  std::vector<std::shared_ptr<tQvProject>> fProjects;
  std::vector<tQvWorkspaceUpdateNotifier*> fClients;
  std::string fPath;
  int fPreSelectedIndex = -1;
};

// The one workspace of the process, read at the first call.
tQvWorkspace& GetWorkspace();

}  // namespace quorvel
