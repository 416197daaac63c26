#include <gmock/gmock.h>

#include <QTest>

#include "common/system/Paths.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/EmptyInstallation.h"
#include "tests/windows/support/ScriptedUser.h"
#include "windows/workspace/WorkspaceManagerDialog.h"
#include "windows/workspace/WorkspaceReminderDialog.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class WorkspaceDialogs : public testing::Test {
 protected:
  std::shared_ptr<tQvProject> AddProject(const std::string& name) {
    workspace.SetPath(root / "Workspace");
    CreateFolder(root / ("Workspace/" + name));
    return workspace.GetProject(workspace.ImportProject(root / ("Workspace/" + name)));
  }

  EmptyInstallation root;
  tQvWorkspace workspace;
};

TEST_F(WorkspaceDialogs, NewProjectExistsOnlyOnceItIsApplied) {
  AddProject("Old");
  ScriptedUser user({"No", "Yes", "Cancel", "Yes"});
  WorkspaceEditor editor(workspace, nullptr);
  editor.NewProject();
  editor.NewProject();
  editor.Select(0);
  EXPECT_EQ(editor.Projects().size(), 2u);
  EXPECT_EQ(editor.SelectedIndex(), 1);
  editor.ApplyChanges();
  EXPECT_EQ(editor.Projects().size(), 1u);

  editor.NewProject();
  editor.edits = {"Park", "Trees", "old", true};
  editor.ApplyChanges();
  EXPECT_EQ(user.Seen.back(),
            "The project-folder \"old\" of your project \"Park\" already exists. Please provide an unique name.");
  editor.edits.folder = "../Park";
  editor.ApplyChanges();
  EXPECT_FALSE(editor.MayLeave());
  editor.ApplyChanges();
  EXPECT_TRUE(editor.MayLeave());
  EXPECT_EQ(workspace.Count(), 2);
  EXPECT_TRUE(FileExists(root / "Workspace/.._Park/projectdatabase.qdb"));
  EXPECT_FALSE(FolderExists(root / "Workspace/New Project"));
}

TEST_F(WorkspaceDialogs, DeletingAsksAndLeavesTheUsersFiles) {
  const auto project = AddProject("A");
  AddProject("B");
  project->SetUseProjectDB(true);
  root.Write("Workspace/A/area.INX", "mine");
  ScriptedUser user({"No", "Yes", "Yes"});
  WorkspaceEditor editor(workspace, project.get());
  editor.DeleteProject();
  EXPECT_THAT(user.Seen.back(), HasSubstr("Its database \"" + project->DatabaseFilename() + "\" is deleted too."));
  EXPECT_TRUE(FileExists(project->ProjectInfoFilename()));
  editor.DeleteProject();
  EXPECT_FALSE(FileExists(project->ProjectInfoFilename()));
  EXPECT_EQ(root.Read("Workspace/A/area.INX"), "mine");
  editor.DeleteProject();
  EXPECT_EQ(user.Seen.back(), "Do you really want to delete your project \"B\"?");
  EXPECT_FALSE(FolderExists(root / "Workspace/B"));
  EXPECT_EQ(editor.Selected(), nullptr);
}

TEST_F(WorkspaceDialogs, RegistersAFolderFromElsewhereAndChangesTheWorkspace) {
  AddProject("A");
  CreateFolder(root / "Outside");
  ScriptedUser user({root / "Outside", root / "Workspace", root / "Outside"});
  WorkspaceEditor editor(workspace, nullptr);
  editor.ImportProject();
  EXPECT_EQ(editor.edits.name, "Outside");
  EXPECT_TRUE(FileExists(root / "Workspace/Outside/project.infox"));
  editor.ChangeWorkspace();
  EXPECT_THAT(editor.fResults, ElementsAre(pmfNone));
  editor.ChangeWorkspace();
  EXPECT_THAT(editor.fResults, ElementsAre(pmfNone, pmfWorkspaceChanged, pmfProjectChanged));
  EXPECT_TRUE(editor.Projects().empty());
}

TEST_F(WorkspaceDialogs, AnEditedProjectHoldsSelectionAndDialogUntilItIsApplied) {
  const auto project = AddProject("A");
  AddProject("B");
  ScriptedUser user({"Yes"});
  const auto steps = [] {
    auto& list = Control<QTreeWidget>("ProjectList");
    const auto clickRow = [&](int row) {
      QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, list.visualItemRect(list.topLevelItem(row)).center());
      QCoreApplication::processEvents();
    };
    Type(Control<QLineEdit>("ProjectName"), "Yard");
    Type(Control<QLineEdit>("ProjectFolder"), "Moved");
    clickRow(1);
    EXPECT_TRUE(list.topLevelItem(0)->isSelected());
    EXPECT_FALSE(list.window()->close());
    Click("A_Done");
    Control<QAction>("A_ApplyChanges").trigger();
    EXPECT_EQ(list.topLevelItem(0)->text(0), "Yard");
    clickRow(1);
    EXPECT_EQ(Control<QLineEdit>("ProjectName").text(), "B");
  };
  InNextDialog(steps, QDialogButtonBox::Ok);
  TQvWorkspaceMgrForm::Execute(nullptr, project.get(), workspace);
  EXPECT_TRUE(FileExists(root / "Workspace/Moved/project.infox"));
  EXPECT_EQ(tQvWorkspace().fLastActiveProjectFolderName, "B");
}

TEST_F(WorkspaceDialogs, ReminderReturnsUntilThereIsAWorkspace) {
  ScriptedUser user({"Cancel", root / "Workspace"});
  QStringList dialogs;
  QTimer person;
  QObject::connect(&person, &QTimer::timeout, [&] {
    QWidget* dialog = QApplication::activeModalWidget();
    if (!dialog) return;
    dialogs << dialog->windowTitle();
    if (auto* change = dialog->findChild<QAction*>("A_ChangeWorkspace"))
      change->trigger();
    else
      EXPECT_FALSE(dialog->close());
    Control<QDialogButtonBox>("buttons").button(QDialogButtonBox::Ok)->click();
  });
  person.start(1);
  TQvWorkspaceReminderForm::ShowWhileMissing(workspace);
  EXPECT_EQ(dialogs, QStringList({"Missing Workspace", "Manage Workspace", "Missing Workspace", "Manage Workspace"}));
  EXPECT_TRUE(tQvWorkspace().Valid());
}

}  // namespace
}  // namespace quorvel
