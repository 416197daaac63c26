#include "databasemanager/shell/FileCommands.h"
#include "databasemanager/shell/ProjectSelection.h"
#include "tests/databasemanager/support/Installed.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

class UnsavedChanges : public Installed {
 protected:
  std::shared_ptr<tQvProject> EditInProject(const char* name, bool ownDatabase) {
    auto project = AddProject(name, ownDatabase);
    projects.Select(workspace.Count() - 1);
    Add(qvSoils, "EDITED");
    return project;
  }

  ProjectSelection projects{database, workspace};
  tQuorDataItems& soils = Kind(qvSoils).UserItems();
};

TEST_F(UnsavedChanges, ClosingNamesAndSavesAllOfThem) {
  EXPECT_TRUE(MayClose(database));
  for (const tQvCollectionNode node : AllNodes) Add(qvSoils, "EDITED", node);
  ScriptedUser user({"Cancel", "No", "Yes", "Cancel", "Yes", root / "no folder/clip.qdb", "Yes", root / "clip.qdb"});
  EXPECT_FALSE(MayClose(database));
  EXPECT_TRUE(MayClose(database));
  EXPECT_EQ(
      user.Seen[0],
      "You have unsaved changes in\n\nUser-Data\nSystem-Data\nClipboard-Data\n\nDo you want to save your changes?");
  EXPECT_EQ(root.Read(UserFile), "");
  EXPECT_FALSE(MayClose(database));
  EXPECT_FALSE(MayClose(database));
  EXPECT_TRUE(MayClose(database));
  for (const char* file : {UserFile, SystemFile, "clip.qdb"}) EXPECT_THAT(root.Read(file), HasSubstr("EDITED"));
}

TEST_F(UnsavedChanges, AnExportOverADatabaseInUseLeavesItsItemsUnsaved) {
  Add(qvSoils, "SYSTEM", qvSysNode);
  Add(qvSoils, "00MINE");
  database.SaveData();
  Add(qvSoils, "PASTED", qvExtraNode);
  ScriptedUser user({root / SystemFile, "Yes", root / UserFile, "Yes"});
  SaveUserDB(database);
  EXPECT_TRUE(MayClose(database));
  EXPECT_THAT(root.Read(SystemFile), HasSubstr("SYSTEM"));
  EXPECT_THAT(root.Read(UserFile), HasSubstr("00MINE"));
}

TEST_F(UnsavedChanges, AFileOfAnotherLetterCaseIsNotReplacedUnasked) {
  Add(qvSoils, "THEIRS");
  const std::string typed = root / "Office.qdb";
  const ScriptedUser user({root / "office.qdb", typed, "No", typed, "No", typed, "No", typed, "No"});
  SaveUserDB(database);
  soils.KillItem(0);
  SaveUserDB(database);
  SaveClipboardData(database);
  SaveAsPackage(database, AllKinds(), "Save as Package...");
  SaveDataAs(database, soils, "Save User Soils as...");
  EXPECT_THAT(root.Read("office.qdb"), HasSubstr("THEIRS"));
}

TEST_F(UnsavedChanges, ChoosingAProjectLeavesTheFileThatAllProgramsShare) {
  AddProject("Park", true);
  projects.Select(0);
  EXPECT_EQ(workspace.fLastActiveProjectFolderName, "Park");
  EXPECT_EQ(tQvWorkspace().fLastActiveProjectFolderName, "");
}

TEST_F(UnsavedChanges, ImportsAskFirstAndRefuseWrongFiles) {
  Add(qvSoils, "EDITED");
  Add(qvSoils, "EDITED", qvExtraNode);
  const std::string letter = root.Write("letter.qdb", "Dear sir"),
                    good = root.Write("good.qdb", DataFile(Element("SOIL", "1")));
  ScriptedUser user({letter, letter, good, "No", good, "Cancel", "Cancel", "No", good, "Yes", good, "No"});
  EXPECT_THROW(ImportUserDB(database), std::runtime_error);
  EXPECT_THROW(OpenClipboard(database), std::runtime_error);
  ImportUserDB(database);
  OpenClipboard(database);
  CloseClipboard(database);
  ReloadDatabase(database);
  EXPECT_THAT(Content(soils), ElementsAre(":EDITED"));
  EXPECT_THAT(Content(Kind(qvSoils).AdditionalItems()), ElementsAre(":EDITED"));

  ImportUserDB(database);
  OpenClipboard(database);
  EXPECT_THAT(user.Seen, testing::Contains(HasSubstr("Items that would go: 1.")));
  EXPECT_THAT(Content(soils), ElementsAre(":000001"));
  EXPECT_TRUE(database.DataChanged(qvUserNode));
  CloseClipboard(database);
  EXPECT_THAT(Content(Kind(qvSoils).AdditionalItems()), IsEmpty());
}

TEST_F(UnsavedChanges, SwitchingTheProject) {
  ScriptedUser user({"Cancel", "Yes", "Yes"});
  const auto park = EditInProject("Park", true);
  projects.Select(0);
  projects.Select(-1);
  EXPECT_EQ(projects.SelectedIndex(), 0);

  root.Write("Workspace/Park/projectdatabase.qdb", "spoilt");
  projects.Select(-1);
  EXPECT_EQ(projects.SelectedIndex(), 0);

  CreateEmptyDatabaseFile(park->DatabaseFilename());
  projects.Select(-1);
  EXPECT_THAT(Content(soils), IsEmpty());
  workspace.fLastActiveProjectFolderName = "Park";
  projects.SelectLastActive();
  EXPECT_THAT(Content(soils), ElementsAre(":EDITED"));
}

TEST_F(UnsavedChanges, TheUsersDatabaseOutlivesAProject) {
  ScriptedUser user;
  workspace.DeleteProject(EditInProject("Street", false));
  EXPECT_EQ(database.CurrentProject(), nullptr);
  EXPECT_THAT(Content(soils), ElementsAre(":EDITED"));
}

TEST_F(UnsavedChanges, AProjectIsLeftBehindInAnotherWorkspace) {
  ScriptedUser user({"Yes"});
  EditInProject("Park", true);
  CreateFolder(root / "Other");
  workspace.SetPath(root / "Other");
  projects.FollowProjectDatabase();
  EXPECT_THAT(user.Seen, ElementsAre("You have changed the current custom database in\n\"" + root.Path() +
                                     "/Workspace/Park/projectdatabase.qdb\"\nSave changes before switching?"));
  EXPECT_THAT(root.Read("Workspace/Park/projectdatabase.qdb"), HasSubstr("EDITED"));
  EXPECT_THAT(Content(soils), IsEmpty());
}

TEST_F(UnsavedChanges, AProjectsFolderIsRenamed) {
  ScriptedUser user({"Yes", "Yes", root / "rescued.qdb"});
  const auto park = EditInProject("Park", true);
  park->ApplyChanges("Garden", "Garden", "", true);
  projects.FollowProjectDatabase();
  EXPECT_THAT(Content(soils), ElementsAre(":EDITED"));
  EXPECT_EQ(soils.Caption(), "Garden Soils");

  Add(qvSoils, "SECOND");
  park->ApplyChanges("Yard", "Yard", "", false);  // its own file is neither where it was nor in use any more
  projects.FollowProjectDatabase();
  EXPECT_THAT(root.Read("rescued.qdb"), HasSubstr("SECOND"));
  EXPECT_THAT(root.Read(UserFile), Not(HasSubstr("SECOND")));
}

}  // namespace
}  // namespace quorvel
