#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Files.h"
#include "common/system/Host.h"
#include "common/workspace/Workspace.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// An installation of its own with a workspace of two projects, "north" and "south".
class Workspace : public testing::Test {
 protected:
  Workspace() {
    SetProgramFile(folder / "suite/win64/Quorvel4");
    CreateFolder(folder / "suite/sys.basedata");
    CreateFolder(folder / "suite/win64");
    WriteProject("ws/north", "North Park");
    WriteProject("ws/south", "South Park");
    CreateFolder(folder / "ws/other");
    Point(".\\..\\..\\WS");
  }
  ~Workspace() override { SetProgramFile(""); }

  void Point(const std::string& path) {
    folder.Write("suite/sys.basedata/workspace.infox",
                 File("<current_workspace>\n<absolute_path> " + path +
                      " </absolute_path>\n<last_active> south </last_active>\n</current_workspace>\n"));
  }
  void WriteProject(const std::string& path, const std::string& name) {
    CreateFolder(folder / path);
    folder.Write(path + "/project.infox", File("<project_description>\n<name> " + name +
                                               " </name>\n<description> old </description>\n"
                                               "<useProjectDB> 1 </useProjectDB>\n</project_description>\n"));
  }
  static std::string File(const std::string& elements) {
    return "<QUORVEL_Datafile>\n<Header>\n<filetype>x</filetype>\n<version>0</version>\n</Header>\n" + elements +
           "</QUORVEL_Datafile>\n";
  }
  static std::vector<std::string> Names(const tQvWorkspace& workspace) {
    std::vector<std::string> names;
    for (int n = 0; n < workspace.Count(); ++n) names.push_back(workspace.GetProject(n)->Name());
    return names;
  }

  TemporaryFolder folder;
};

TEST_F(Workspace, ReadsPointerAndProjects) {
  tQvWorkspace workspace;
  EXPECT_EQ(workspace.Path(), folder / "ws");
  EXPECT_EQ(workspace.fLastActiveProjectFolderName, "south");
  EXPECT_THAT(Names(workspace), ElementsAre("North Park", "South Park"));
  EXPECT_EQ(workspace.IndexOfFolderName("south"), 1);
  EXPECT_EQ(workspace.IndexOfFolderName("South"), -1);
  EXPECT_EQ(workspace.GetProject(2), nullptr);
  EXPECT_FALSE(workspace.GetProject(0)->UseProjectDB());  // wanted, but the file is missing
  EXPECT_EQ(workspace.Filename_Config(), folder / "suite/sys.basedata/Quorvel4.cfx");

  folder.Write("suite/sys.basedata/workspace.infox", File(""));
  EXPECT_EQ(tQvWorkspace().Path(), folder / "suite/Workspace");
  std::filesystem::remove(folder / "suite/sys.basedata/workspace.infox");
  EXPECT_FALSE(tQvWorkspace().Valid());
}

TEST_F(Workspace, SwitchingIsRememberedAndTold) {
  WriteProject("second/a", "A");
  tQvWorkspace workspace;
  int told = 0;
  tQvWorkspaceUpdateNotifier notifier{[&] { ++told; }};
  workspace.RegisterNotify(&notifier);
  workspace.RegisterNotify(&notifier);
  workspace.SetPath(folder / "ws");
  workspace.SetPath(folder / "missing");
  workspace.SetPath("");  // not the current folder
  EXPECT_EQ(told, 0);
  workspace.SetPath(folder / "second");
  EXPECT_EQ(told, 1);
  workspace.UnregisterNotify(&notifier);
  workspace.NotifyClients();
  EXPECT_EQ(told, 1);
  EXPECT_THAT(Names(tQvWorkspace()), ElementsAre("A"));
}

TEST_F(Workspace, MovesWithItsInstallation) {
  CreateFolder(folder / "suite/Workspace");
  tQvWorkspace().SetPath(folder / "suite/Workspace");
  std::filesystem::rename(folder / "suite", folder / "copy");
  SetProgramFile(folder / "copy/win32/Hubstead");
  EXPECT_EQ(tQvWorkspace().Path(), folder / "copy/Workspace");
}

TEST_F(Workspace, SwitchesWhereTheInstallationCannotBeWritten) {
  tQvWorkspace workspace;
  std::filesystem::remove_all(folder / "suite/sys.basedata");
  std::string message;
  SetMessageReceiver([&](const std::string& text) { message = text; });
  CreateFolder(folder / "second");
  workspace.SetPath(folder / "second");
  SetMessageReceiver({});
  EXPECT_EQ(workspace.Path(), folder / "second");
  EXPECT_THAT(message, HasSubstr("workspace.infox"));
}

TEST_F(Workspace, CreatesAndDeletesProjects) {
  tQvWorkspace workspace;
  const auto project = std::make_shared<tQvProject>(workspace);
  project->SetFolderName("north");
  EXPECT_EQ(project->FolderName(), "north 1");
  project->SetFolderName("east/2");
  project->SetName("East");
  project->SetUseProjectDB(true);
  EXPECT_EQ(workspace.AddProject(project, true), 2);
  EXPECT_TRUE(project->UseProjectDB());
  const TDataXInfo info = TDataXStorage().GetDataXFileMetadata(folder / "ws/east_2/projectdatabase.qdb");
  EXPECT_EQ(info.ContentInfo + info.Remark, "DATAQuor-Data");
  EXPECT_THAT(Names(tQvWorkspace()), ElementsAre("East", "North Park", "South Park"));

  workspace.DeleteProject(project);
  EXPECT_FALSE(std::filesystem::exists(folder / "ws/east_2"));
  folder.Write("ws/north/area.inx", "x");
  workspace.DeleteProject(workspace.GetProject(0));
  EXPECT_THAT(Names(workspace), ElementsAre("South Park"));
  EXPECT_EQ(folder.Read("ws/north/area.inx"), "x");  // the user's files stay
  EXPECT_FALSE(std::filesystem::exists(folder / "ws/north/project.infox"));
}

TEST_F(Workspace, RenamingNeverMovesOneProjectIntoAnother) {
  tQvWorkspace workspace;
  const auto north = workspace.GetProject(0);
  EXPECT_THROW(north->ApplyChanges("New", "SOUTH", "new", false), std::runtime_error);
  EXPECT_EQ(north->Name() + north->FolderName(), "North Parknorth");
  north->ApplyChanges("New", "far\\north", "new", false);
  EXPECT_EQ(north->FolderName(), "far_north");
  EXPECT_THAT(Names(tQvWorkspace()), ElementsAre("New", "South Park"));
  EXPECT_THAT(folder.Read("ws/far_north/project.infox"), HasSubstr("<description> new </description>"));
}

TEST_F(Workspace, ImportsFolders) {
  tQvWorkspace workspace;
  EXPECT_EQ(workspace.ImportProject(folder / "ws/other"), 2);  // lies in the workspace already
  EXPECT_THAT(folder.Read("ws/other/project.infox"), HasSubstr("<description> Imported Project </description>"));

  CreateFolder(folder / "elsewhere/south/sub");
  folder.Write("elsewhere/south/sub/area.inx", "x");
  EXPECT_EQ(workspace.ImportProject(folder / "elsewhere/south"), 3);
  EXPECT_EQ(folder.Read("ws/south 1/sub/area.inx"), "x");  // beside the project of the same name
  EXPECT_EQ(workspace.ImportProject(folder / "missing"), -1);
  EXPECT_EQ(workspace.ImportProject(""), -1);
  EXPECT_EQ(workspace.ImportProject(folder.Path()), -1);  // holds the workspace itself
  const std::string described = folder.Read("ws/south 1/project.infox");
  workspace.GetProject(3)->SetName("not saved");
  EXPECT_EQ(workspace.ImportProject(folder / "ws/south 1"), 3);  // keeps its description
  EXPECT_EQ(folder.Read("ws/south 1/project.infox"), described);
  EXPECT_EQ(workspace.GetProject(3)->Name(), "south 1");
  EXPECT_EQ(workspace.Count(), 4);
}

TEST_F(Workspace, AnImportedProjectIsTheUsersOwnWhateverItsLinks) {
  namespace fs = std::filesystem;
  WriteProject("archive/yard", "Yard");
  CreateFolder(folder / "archive/photos/2026");
  folder.Write("archive/photos/2026/a.png", "picture");
  const std::pair<const char*, std::string> links[] = {{"photos", "../photos"},                // outside
                                                       {"photo.png", "../photos/2026/a.png"},  // a file
                                                       {"gone", "nowhere"},                    // leads nowhere
                                                       {"self", "."},                          // holds itself
                                                       {"all", ".."},                          // holds it, too
                                                       {"everything", folder.Path()},          // holds the workspace
                                                       {"old place", folder / "ws/yard"}};     // where the copy will be
  for (const auto& [name, target] : links) fs::create_symlink(target, folder / "archive/yard/" + name);
  fs::create_symlink("yard", folder / "archive/yard link");
  fs::permissions(folder / "archive/yard/project.infox", fs::perms::owner_read);
  fs::permissions(folder / "archive/yard", fs::perms::owner_read | fs::perms::owner_exec);

  tQvWorkspace workspace;
  for (const char* name : {"yard", "yard link"}) {
    const auto project = workspace.GetProject(workspace.ImportProject(folder / "archive" + ("/" + std::string(name))));
    ASSERT_TRUE(project) << name;
    const std::string copy = folder / "ws/" + name;
    EXPECT_FALSE(fs::is_symlink(copy) || fs::is_symlink(copy + "/photos"));
    EXPECT_EQ(ReadFileBytes(copy + "/photos/2026/a.png"), "picture");
    EXPECT_EQ(ReadFileBytes(copy + "/photo.png"), "picture");
    for (const char* left : {"gone", "self", "everything", "old place", "all/yard"})
      EXPECT_FALSE(fs::exists(copy + "/" + left)) << left;
    EXPECT_EQ(fs::status(copy).permissions() & fs::perms::owner_all, fs::perms::owner_all);
    EXPECT_NE(fs::status(copy + "/project.infox").permissions() & fs::perms::owner_write, fs::perms::none);
    workspace.DeleteProject(project);
    EXPECT_TRUE(fs::exists(folder / "archive/yard/project.infox"));
    fs::remove_all(copy);
  }
  fs::permissions(folder / "archive/yard", fs::perms::owner_all);
}

TEST_F(Workspace, ALinkedDiskNeedNotBeReadableAsAWhole) {
  namespace fs = std::filesystem;
  WriteProject("archive/yard", "Yard");
  CreateFolder(folder / "disk/lost+found");
  folder.Write("disk/a.png", "picture");
  fs::create_symlink("../../disk", folder / "archive/yard/disk");
  fs::permissions(folder / "disk/lost+found", fs::perms::none);
  for (const std::string& open : {folder.Path(), folder / "ws"}) fs::permissions(open, fs::perms::all);

  tQvWorkspace workspace;
  const uid_t user = geteuid(), nobody = 65534;
  ASSERT_EQ(seteuid(user == 0 ? nobody : user), 0);  // root may read everything
  EXPECT_NO_THROW(workspace.ImportProject(folder / "archive/yard"));
  ASSERT_EQ(seteuid(user), 0);
  EXPECT_EQ(ReadFileBytes(folder / "ws/yard/disk/a.png"), "picture");
  EXPECT_FALSE(fs::exists(folder / "ws/yard/disk/lost+found"));
}

TEST_F(Workspace, OfALinkedProjectOnlyTheLinkIsDeleted) {
  namespace fs = std::filesystem;
  WriteProject("archive/yard", "Yard");
  fs::create_symlink(folder / "archive/yard", folder / "ws/yard");
  fs::create_symlink("/", folder / "ws/root");
  tQvWorkspace workspace;
  for (const std::string& tooMuch : {std::string("/"), folder / "ws", folder / "ws/root"})
    EXPECT_EQ(workspace.ImportProject(tooMuch), -1) << tooMuch;
  workspace.DeleteProject(workspace.GetProject(workspace.IndexOfFolderName("yard")));
  EXPECT_FALSE(fs::is_symlink(folder / "ws/yard"));
  EXPECT_TRUE(fs::exists(folder / "archive/yard/project.infox"));
}

}  // namespace
}  // namespace quorvel
