#include "databasemanager/shell/ProjectSelection.h"

#include "common/system/Paths.h"
#include "databasemanager/shell/FileCommands.h"
#include "windows/UserPort.h"

namespace quorvel {

ProjectSelection::ProjectSelection(TQvDatabase& database, tQvWorkspace& workspace)
    : database_(database), workspace_(workspace), notifier_{[this] { UpdateProjects(); }} {
  workspace_.RegisterNotify(&notifier_);
}

ProjectSelection::~ProjectSelection() { workspace_.UnregisterNotify(&notifier_); }

int ProjectSelection::SelectedIndex() const { return workspace_.IndexOf(database_.CurrentProject().get()); }

void ProjectSelection::Select(int index) {
  const std::shared_ptr<tQvProject> project = workspace_.GetProject(index);
  if (project == database_.CurrentProject() || MaySwitch()) {
    workspace_.fLastActiveProjectFolderName = project ? project->FolderName() : "";
    Attempt([&] { database_.SetCurrentProject(project); });
  }
  OnChange();
}

void ProjectSelection::SelectLastActive() {
  Select(workspace_.IndexOfFolderName(workspace_.fLastActiveProjectFolderName));
}

bool ProjectSelection::MaySwitch() {
  if (!database_.CustomDataSaveNeeded()) return true;
  const Answer answer =
      User().Ask("Do you want to save the changes made to the project-database?", Answers::YesNoCancel);
  return answer == Answer::Yes ? SaveToOwnFile() : answer == Answer::No;
}

bool ProjectSelection::SaveToOwnFile() {
  bool saved = false;
  Attempt([&] { saved = database_.SaveCustomData(); });
  return saved;
}

// The selected project may be gone: deleted, or left behind in another workspace.
void ProjectSelection::UpdateProjects() {
  if (database_.CurrentProject() && SelectedIndex() < 0) {
    database_.ForgetProject();
    workspace_.fLastActiveProjectFolderName.clear();
    if (const std::string loaded = database_.CurrentCustomDataFilename(); loaded != database_.CustomDataFilename()) {
      if (FolderExists(FolderOf(loaded))) OfferToSaveCustomData();
      Attempt([&] { database_.LoadCustomData(); });
    }
  }
  OnChange();
}

void ProjectSelection::FollowProjectDatabase() {
  if (database_.CustomDataReloadNeeded()) {
    OfferToSaveCustomData();
    Attempt([&] { database_.LoadCustomData(); });
  } else {
    database_.NameUserNodes();
    database_.NotifyClients();
  }
}

// The switch has happened and cannot be refused: what can't go into its own file may go into another.
void ProjectSelection::OfferToSaveCustomData() {
  const std::string question = "You have changed the current custom database in\n\"" +
                               database_.CurrentCustomDataFilename() + "\"\nSave changes before switching?";
  if (!database_.CustomDataSaveNeeded() || !Confirmed(question)) return;
  bool settled = SaveToOwnFile();
  while (!settled) settled = Attempt([&] { SaveUserDB(database_); });
}

}  // namespace quorvel
