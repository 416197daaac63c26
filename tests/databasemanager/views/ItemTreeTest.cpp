#include <QTest>

#include "tests/databasemanager/support/Dragging.h"
#include "tests/databasemanager/support/Installed.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

// The texts of the nodes, with those below each in brackets.
std::string Outline(const std::vector<TreeNode>& nodes) {
  std::string outline;
  for (const TreeNode& node : nodes)
    outline +=
        (outline.empty() ? "" : ", ") + node.text + (node.children.empty() ? "" : "(" + Outline(node.children) + ")");
  return outline;
}

class Tree : public Installed {
 protected:
  tQuorDataItem& Wall(const char* id, const char* name, tQvCollectionNode node, const char* group = "") {
    tQuorDataItem& item = Add(qvWalls, id, node, group);
    item.SetDescription(name);
    database.NotifyClients();
    return item;
  }
  QTreeWidgetItem* RowOf(const char* text) { return view.findItems(text, Qt::MatchRecursive).value(0); }

  tQuorItemsCollection& walls = Kind(qvWalls);
  TQvDataItemTree view{database, qvWalls, {}};
  ItemTree& tree = view.Tree;
};

TEST_F(Tree, ShowsDatabasesGroupsAndItemsInOrder) {
  Wall("0009a", "a", qvSysNode);
  Wall("0009A", "c", qvSysNode, "Z");
  Wall("00010", "b", qvSysNode);
  Wall("00010", "d", qvSysNode, "B|C");
  EXPECT_EQ(Outline(tree.Roots()), "User Walls, System Walls(B(C([00010] d)), Z([0009A] c), [00010] b, [0009a] a)");
  Wall("00010", "e", qvExtraNode);
  tree.Show({.HideItemID = true, .SortByItemID = false});
  EXPECT_EQ(Outline(tree.Roots()), "Clipboard Walls(e), User Walls, System Walls(B(C(d)), Z(c), a, b)");
  tree.Show({.PackageMode = true, .HideItemID = true});
  EXPECT_EQ(Outline(tree.Roots()), "Walls-Package(e, a)");
}

TEST_F(Tree, MarksWhereAnItemLiesAndWhatIsWrongWithIt) {
  Add(qvMaterials, "000000", qvSysNode);
  database.SetCurrentProject(AddProject("Park", true));
  Wall("1", "", qvSysNode);
  Wall("1", "", qvUserNode);
  Set(Wall("2", "", qvUserNode), "Materials", "GONE");
  Wall("3", "", qvExtraNode);
  std::vector<Overlay> marks;
  for (const TreeNode& root : tree.Roots())
    for (const TreeNode& item : root.children) marks.push_back(item.overlay);
  EXPECT_THAT(marks, ElementsAre(Overlay::Clipboard, Overlay::Project, Overlay::Incomplete, Overlay::Hidden));
}

TEST_F(Tree, WhatIsAllowedForWhichSelection) {
  tQuorDataItem &fixed = Wall("1", "", qvSysNode), &hidden = Wall("2", "", qvSysNode),
                &own = Wall("2", "", qvUserNode, "A");
  const struct {
    tDisplayItem* selected;
    bool package, developer;
    const char* allowed;  // new Group, New item, cLone, Copy, delete (X) group, Delete item
  } cases[] = {{nullptr, false, false, ""},
               {&walls.SysItems(), false, false, ""},
               {&walls.SysItems(), false, true, "GN"},
               {&fixed, false, false, "C"},
               {&fixed, false, true, "NCD"},
               {&hidden, false, false, ""},
               {&walls.UserItems().GetGroup(0), false, false, "GNX"},
               {&own, false, false, "NLD"},
               {&own, true, false, "LD"}};
  for (const auto& c : cases) {
    database.SetDeveloperMode(c.developer);
    tree.Select(c.selected);
    tree.Show({.PackageMode = c.package});
    const bool answers[] = {tree.CanDataCreateGroup(),    tree.CanDataCreateNewItem(), tree.CanDataCreateUserClone(),
                            tree.CanDataCreateUserCopy(), tree.CanDataDeleteGroup(),   tree.CanDataDeleteItem()};
    std::string allowed;
    for (int n = 0; n < 6; ++n) allowed += answers[n] ? std::string(1, "GNLCXD"[n]) : "";
    EXPECT_EQ(allowed, c.allowed);
  }
}

TEST_F(Tree, ACopyHidesItsOriginalButCloneAndNewItemHideNothing) {
  tree.Select(&Wall("000000", "Brick", qvSysNode, "A"));
  tree.DataCreateUserCopy();
  tree.DataCreateUserClone();
  tree.DataCreateNewItem();
  EXPECT_THAT(Content(walls.UserItems()), ElementsAre("A:000000", "A:000001", "A:000002"));
  EXPECT_EQ(view.currentItem()->text(0), "[000002] ");
  EXPECT_TRUE(view.currentItem()->parent()->isExpanded());

  ScriptedUser user({"No", "Yes"});
  tree.DataDeleteItem();
  EXPECT_EQ(walls.UserItems().ItemCount(), 3);
  tree.DataDeleteItem();
  EXPECT_EQ(walls.UserItems().ItemCount(), 2);
  EXPECT_EQ(user.Seen[0], "Delete database-item \"[000002] \"?");
}

TEST_F(Tree, AGroupIsMadeRenamedInPlaceAndFilledByDragging) {
  tQuorDataItem& fixed = Wall("1", "Brick", qvSysNode);
  view.resize(400, 400);
  view.show();
  for (int n = 0; n < 3; ++n) {
    view.setCurrentItem(RowOf("User Walls"));
    tree.DataCreateGroup();
  }
  const auto dropOn = [&](const char* text) {
    return DragOnto(*view.viewport(), view.visualItemRect(RowOf(text)).center(), &fixed);
  };
  EXPECT_TRUE(dropOn("New Group(2)"));
  EXPECT_FALSE(dropOn("New Group"));

  view.EditSelectedGroup();
  auto* editor = view.findChild<QLineEdit*>();
  ASSERT_NE(editor, nullptr);
  QTest::keyClicks(editor, " a|\"b\"");
  QTest::keyClick(editor, Qt::Key_Return);
  ASSERT_TRUE(QTest::qWaitFor([&] { return RowOf("a-'b'") != nullptr; }));
  EXPECT_EQ(Outline({tree.Roots()[0]}), "User Walls(New Group, New Group(1), a-'b'([1] Brick))");
  EXPECT_TRUE(RowOf("a-'b'")->isExpanded());
  EXPECT_TRUE(RowOf("a-'b'")->isSelected());
  EXPECT_FALSE(RowOf("System Walls")->isExpanded());

  tree.DataDeleteGroup();
  EXPECT_THAT(Content(walls.UserItems()), ElementsAre(":1"));
}

}  // namespace
}  // namespace quorvel
