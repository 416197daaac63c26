#include <QTest>
#include <random>

#include "common/workspace/Installation.h"
#include "databasemanager/shell/MainForm.h"
#include "databasemanager/shell/SingleInstance.h"
#include "tests/databasemanager/support/Installed.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/Environment.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Armarium = Installed;

QStringList Titles(const TMainform& main) {
  QStringList titles;
  for (const QMdiSubWindow* window : main.findChild<QMdiArea*>()->subWindowList()) titles << window->windowTitle();
  return titles;
}

QWidget& WindowOf(const TMainform& main, const QString& title) {
  return *main.findChild<QMdiArea*>()->subWindowList().at(Titles(main).indexOf(title));
}

TQvDataItemTree& TreeOf(const QWidget& window) {
  return static_cast<TQvDataItemTree&>(Control<QTreeWidget>(window, "QvDataItemTree1"));
}

QTreeWidgetItem* RowOf(const QWidget& window, const char* text) {
  return TreeOf(window).findItems(text, Qt::MatchRecursive | Qt::MatchContains).value(0);
}

void Press(const QWidget& window, const char* command) {
  Control<QAction>(window, command).trigger();
  QApplication::processEvents();
}

TEST_F(Armarium, AMaterialIsCopiedChangedAndSaved) {
  LoadShippedDatabase();
  ScriptedUser user({"0x0000FF", "Cancel", root / "materials.qdb", "Yes"});
  TMainform main(workspace);
  main.show();
  QWidget& window = WindowOf(main, "Materials");
  const auto text = [&](const char* label) { return TextOf(window, label); };
  EXPECT_FALSE(Control<QAction>(main, "A_SaveDatabase").isEnabled());
  root.Write(UserFile, DataFile(Element("MATERIAL", "EDITOR")));  // by another program
  Press(main, "A_ReloadDatabase");
  EXPECT_NE(RowOf(window, "EDITOR"), nullptr);
  TreeOf(window).setCurrentItem(RowOf(window, "Stone"));
  EXPECT_EQ(text("stDescription"), "This defines the group \"Stone\"");
  TreeOf(window).setCurrentItem(RowOf(window, "Granite"));
  EXPECT_EQ(text("pnItemRemark"), " System Item. Cannot be edited");
  for (const char* button : {"lItemID", "lItemName", "shItemColor", "btTools"})
    EXPECT_FALSE(Control<QToolButton>(window, button).isEnabled());

  Press(window, "A_ItemCreateUserCopy");
  EXPECT_TRUE(Control<QAction>(main, "A_SaveDatabase").isEnabled());
  EXPECT_EQ(text("StatusBar1"), "Data loaded from file: " + root / UserFile + "*");
  Click(window, "shItemColor");
  InNextDialog([] { Type(Control<QLineEdit>("MaskEdit1"), "Red granite"); }, QDialogButtonBox::Ok);
  Click(window, "lItemName");
  auto& list = Control<QTableWidget>(window, "QvItemPropertyList1");
  list.setCurrentItem(list.findItems("Reflection", Qt::MatchExactly).at(0));
  InNextDialog([] { Type(Control<QLineEdit>("MaskEdit1"), "0.77"); }, QDialogButtonBox::Ok);
  QTest::keyClick(&list, Qt::Key_Return);

  EXPECT_FALSE(main.close());
  Press(window, "A_SaveDataAs");
  EXPECT_EQ(user.LastPrompt.title, "Save User Materials as...");
  EXPECT_TRUE(main.close());
  for (const char* file : {UserFile, "materials.qdb"})
    EXPECT_THAT(root.Read(file), AllOf(HasSubstr(Tag("ID", "GRANIT") + Tag("Description", "Red granite")),
                                       HasSubstr(Tag("Reflection", "0.77000")), HasSubstr(Tag("Color", "255"))));
}

TEST_F(Armarium, ACaptionThatIsBeingTypedIsNotLost) {
  ScriptedUser user({"Yes"});
  TMainform main(workspace);
  main.show();
  main.activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&main));
  QWidget& window = WindowOf(main, "Greening");
  const auto type = [&](const char* caption) {
    auto* editor = qobject_cast<QLineEdit*>(QApplication::focusWidget());
    ASSERT_NE(editor, nullptr);
    QTest::keyClicks(editor, caption);
  };
  const auto click = [&](QWidget& button) {  // through the window, which moves the focus as it does for a user
    QTest::mouseClick(main.windowHandle(), Qt::LeftButton, {}, button.mapTo(&main, button.rect().center()));
  };
  TreeOf(window).setCurrentItem(RowOf(window, "User"));
  click(Control<QToolButton>(window, "A_GroupNew"));
  type("Roofs");
  click(Control<QToolButton>(window, "A_ItemNew"));
  ASSERT_NE(RowOf(window, "Roofs"), nullptr);

  main.QvDatabase1.SaveData();
  TreeOf(window).setCurrentItem(RowOf(window, "Roofs"));
  TreeOf(window).EditSelectedGroup();
  type("Walls");
  EXPECT_TRUE(main.close());
  EXPECT_THAT(root.Read(UserFile), HasSubstr(Tag("Group", "Walls")));
}

TEST_F(Armarium, TheSettingsChooseTheWindowsAndOutlastTheProgram) {
  root.Write("sys.basedata/Program.cfx",
             DataFile(Element("Armarium-Settings", "", Tag("OpenSoils", "0") + Tag("OpenPlants2D", "0")), "SETTINGS"));
  LoadShippedDatabase();
  ScriptedUser user;
  TMainform main(workspace);
  main.show();
  EXPECT_EQ(Titles(main).join(" ").toStdString(), "Profiles Materials Walls Sources Single-Walls Greening");
  InNextDialog(
      [] {
        Control<QCheckBox>("CheckBox1").click();
        Control<QWidget>("CheckListBox1").findChild<QCheckBox*>()->click();
      },
      QDialogButtonBox::Ok);
  Press(main, "A_Settings");
  EXPECT_EQ(Titles(main).mid(6).join(" "), "Soils");
  EXPECT_EQ(RowOf(WindowOf(main, "Materials"), "Granite")->text(0), "Granite");

  main.close();
  EXPECT_THAT(root.Read("sys.basedata/Program.cfx"),
              HasSubstr(Tag("OpenSingleWalls", "1") + Tag("OpenLocations", "1") + Tag("ShowDatabaseIDs", "0")));
  EXPECT_TRUE(ReadSettings().OpenSoils);
  EXPECT_FALSE(ReadSettings().OpenPlants2D);
}

TEST_F(Armarium, TheAboutBoxTellsTheVersion) {
  const TMainform main(workspace);
  std::string version;
  InNextDialog(
      [&] {
        version = Control<QTreeWidget>("ListBox1")
                      .findItems("ProductVersion:", Qt::MatchExactly)
                      .at(0)
                      ->text(1)
                      .toStdString();
      },
      QDialogButtonBox::Ok);
  Press(main, "A_ShowAboutBox");
  EXPECT_EQ(version, GetVersionText());
}

TEST_F(Armarium, TheProjectBoxShowsWhatIsInUse) {
  AddProject("Park", true);
  workspace.fLastActiveProjectFolderName = "Park";
  ScriptedUser user({"Cancel"});
  TMainform main(workspace);
  auto& box = Control<QComboBox>(main, "QvProjectsBox1");
  main.QvDatabase1.GetDataCollection(qvSoils)->UserItems().BearItem();
  QTest::keyClick(&box, Qt::Key_Up);
  AddProject("Street", false);
  EXPECT_EQ(box.currentText(), "Park");
  EXPECT_EQ(box.count(), 3);
}

TEST_F(Armarium, ADamagedDatabaseIsReportedOnceAtTheStart) {
  root.Write(UserFile, "spoilt");
  AddProject("Street", false);
  for (const char* project : {"Street", ""}) {
    workspace.fLastActiveProjectFolderName = project;
    ScriptedUser user;
    const TMainform main(workspace);
    EXPECT_THAT(user.Seen, ElementsAre(HasSubstr(UserFile)));
  }
}

TEST_F(Armarium, TheSplashScreenCountsOnlyWhileItIsShown) {
  TQvSplashScreen splash(nullptr);
  splash.ShowProgress(2, 1, "unseen");
  splash.show();
  for (const auto& [total, done, percent] : {std::tuple{0, 5, 0}, {3, 2, 67}, {8, 1, 12}}) {
    splash.ShowProgress(total, done, "loading");
    EXPECT_EQ(Control<QProgressBar>(splash, "ProgressBar1").value(), percent);
  }
  EXPECT_EQ(Control<QPlainTextEdit>(splash, "Memo1").toPlainText(), "loading");
}

TEST_F(Armarium, ASecondStartCallsTheFirst) {
  const ScopedVariable place("XDG_RUNTIME_DIR", root.Path());
  {
    SingleInstance first;
    bool called = false;
    first.OnSecondStart = [&] { called = true; };
    EXPECT_TRUE(first.IsFirst());
    EXPECT_FALSE(SingleInstance().IsFirst());
    EXPECT_TRUE(QTest::qWaitFor([&] { return called; }));
  }
  EXPECT_TRUE(SingleInstance().IsFirst());
}

class AgreeingUser : public ScriptedUser {
  Answer Ask(const std::string&, Answers) override { return Answer::Yes; }
  std::optional<std::string> ChooseFile(const FilePrompt&) override { return File; }

 public:
  std::string File;
};

void Collect(const std::vector<TreeNode>& nodes, std::vector<tDisplayItem*>& objects) {
  for (const TreeNode& node : nodes) {
    objects.push_back(node.object.Get());
    Collect(node.children, objects);
  }
}

// Worth most under the sanitizers.
TEST_F(Armarium, RandomCommandsLeaveTheDataSound) {
  for (const tKind& kind : Kinds())
    for (const char* group : {"", "A", "A|A", "A|B"})
      Add(kind.ID, Kind(kind.ID).SysItems().SuggestUniqueID(), qvSysNode, group);
  database.SaveData();
  AgreeingUser user;
  user.File = root.Write("other.qdb", root.Read(SystemFile));
  TMainform main(workspace);
  main.show();
  Press(main, "A_WindowNewMaterials");
  const auto windows = main.findChild<QMdiArea*>()->subWindowList();

  std::mt19937 random(41);
  const auto anyOf = [&](const auto& list) { return list[random() % std::size(list)]; };
  const auto anyObject = [&](QWidget* window) {
    std::vector<tDisplayItem*> objects;
    Collect(TreeOf(*window).Tree.Roots(), objects);
    return anyOf(objects);
  };
  constexpr const char* treeCommands[] = {
      "A_GroupNew",   "A_GroupDelete",        "A_ItemNew",          "A_ItemCreateUserClone",
      "A_ItemDelete", "A_ItemCreateUserCopy", "A_TogglePackageMode"};
  constexpr const char* fileCommands[] = {"A_SaveDatabase",   "A_ReloadDatabase", "A_OpenClipboard",
                                          "A_CloseClipboard", "A_ImportUserDB",   "A_SaveAsPackage"};
  for (int step = 0; step < 1500; ++step) {
    QWidget* window = anyOf(std::array{windows[2], windows.back(), anyOf(windows)});
    ItemTree& tree = TreeOf(*window).Tree;
    tree.Select(anyObject(window));
    tree.Show(tree.Shown());
    const int dice = random() % 100;
    if (dice < 50)
      Control<QAction>(*window, anyOf(treeCommands)).trigger();
    else if (dice < 80)
      tree.Drop(anyObject(anyOf(std::array<QWidget*, 2>{window, windows[2]})), tree.Selected());
    else if (dice < 95)
      tree.GroupEdited(tree.Selected(), anyOf(std::array{"A", "B", "", "New Group"}));
    else if (dice < 97)
      main.QvDatabase1.SetDeveloperMode(!DeveloperMode);
    else
      Press(main, anyOf(fileCommands));
    for (const tQvCollectionNode node : AllNodes) {
      const tQuorDataItems& items = tree.Collection().Node(node);
      for (int n = 0; n < items.ItemCount(); ++n) ASSERT_EQ(items.ItemIndexOfID(items.GetItem(n).ID()), n) << step;
    }
  }
  EXPECT_THAT(user.Seen, ElementsAre());

  main.QvDatabase1.SaveData();
  database.LoadData();
  for (const tKind& kind : Kinds())
    EXPECT_EQ(Content(Kind(kind.ID).UserItems()), Content(main.QvDatabase1.GetDataCollection(kind.ID)->UserItems()));
}

}  // namespace
}  // namespace quorvel
