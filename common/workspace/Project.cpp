#include <filesystem>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "common/workspace/Workspace.h"

namespace quorvel {

namespace {

// Also by a link that leads nowhere.
bool Taken(const std::string& path) {
  return FileExists(path) || FolderExists(path) || std::filesystem::is_symlink(path);
}

}  // namespace

void CreateEmptyDatabaseFile(const std::string& filename) {
  TDataXInfo info;
  info.ContentInfo = "DATA";
  info.Version = 1;
  info.Remark = "Quor-Data";
  TDataXStorage file;
  file.SetDataXFileMetadata(info);
  file.InitXFileWriter(filename);
  file.FinalizeXDataFile();
}

std::string tQvProject::AbsolutePath() const { return fOwner.Path() + "/" + fFolderName; }
std::string tQvProject::ProjectInfoFilename() const { return AbsolutePath() + "/project.infox"; }
std::string tQvProject::DatabaseFilename() const { return AbsolutePath() + "/projectdatabase.qdb"; }
bool tQvProject::DatabaseExists() const { return FileExists(DatabaseFilename()); }
bool tQvProject::UseProjectDB() const { return fUseProjectDB && DatabaseExists(); }

void tQvProject::SetFolderName(const std::string& value) {
  const std::string name = SafeFileName(value);
  fFolderName = name;
  for (int n = 1; Taken(AbsolutePath()); ++n) fFolderName = name + " " + std::to_string(n);
}

void tQvProject::SetUseProjectDB(bool value) {
  fUseProjectDB = value;
  if (fUseProjectDB && fPersistent) CreateProjectDatabase();
}

void tQvProject::CreateProjectDatabase() const {
  if (!DatabaseExists()) CreateEmptyDatabaseFile(DatabaseFilename());
}

void tQvProject::LoadInfo() {
  TDataXStorage file;
  file.InitXFileReader(ProjectInfoFilename());
  file.Collectelements("project_description");
  fName = file.GetTagValueAsString(0, "name", "");
  fProjectDescription = file.GetTagValueAsString(0, "description", "");
  fUseProjectDB = file.GetTagValueAsBool(0, "useProjectDB", false);
  fPersistent = true;
}

void tQvProject::SaveInfo() {
  TDataXInfo info;
  info.ContentInfo = "infoX Quorvel Project Description File";
  info.Version = 0;
  TDataXStorage file;
  file.SetDataXFileMetadata(info);
  file.InitXFileWriter(ExistingPath(ProjectInfoFilename()));
  file.InitNewElement("project_description");
  file.AddTagAsString("name", fName);
  file.AddTagAsString("description", fProjectDescription);
  file.AddTagAsBool("useProjectDB", fUseProjectDB);
  file.FinalizeElement();
  file.FinalizeXDataFile();
  fPersistent = true;
}

bool tQvProject::MakePersistent() {
  CreateFolder(AbsolutePath());
  SaveInfo();
  if (fUseProjectDB) CreateProjectDatabase();
  return true;
}

void tQvProject::ApplyChanges(const std::string& newName, const std::string& newFolderName,
                              const std::string& newDescription, bool useProjectDB) {
  const std::string folderName = SafeFileName(newFolderName);
  if (!IsSameName(folderName, fFolderName)) {
    const std::string target = fOwner.Path() + "/" + folderName;
    if (Taken(target)) throw std::runtime_error("There is a folder \"" + folderName + "\" in the workspace already.");
    std::filesystem::rename(AbsolutePath(), target);
    fFolderName = folderName;
  }
  fName = newName;
  SetUseProjectDB(useProjectDB);
  fProjectDescription = newDescription;
  SaveInfo();
  fOwner.NotifyClients();
}

}  // namespace quorvel
