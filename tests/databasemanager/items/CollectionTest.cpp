#include "tests/databasemanager/support/Installed.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Nodes : public Installed {
 protected:
  tQuorDataItem& Soil(const std::string& id, tQvCollectionNode node, const std::string& group = "") {
    return Add(qvSoils, id, node, group);
  }
  static tQuorDataItemGroup& Group(tQuorDataItems& node, const char* path) {
    return dynamic_cast<tQuorDataItemGroup&>(node.GroupOfString(path));
  }

  tQuorItemsCollection& soils = Kind(qvSoils);
  tQuorDataItems &system = soils.SysItems(), &user = soils.UserItems(), &clipboard = soils.AdditionalItems();
};

TEST_F(Nodes, ClipboardHidesUserHidesSystem) {
  tQuorDataItem& hidden = Soil("0000AB", qvSysNode);
  Soil("000002", qvSysNode);
  const tQuorDataItem& own = Soil("000002", qvUserNode, "own");
  const tQuorDataItem& second = Soil("000002", qvUserNode);
  const tQuorDataItem& foreign = Soil("0000ab", qvExtraNode);
  EXPECT_EQ(soils.ItemOfID("AB"), &foreign);
  EXPECT_EQ(soils.ItemOfID("0000027"), &own);
  EXPECT_EQ(soils.ItemOfID(""), nullptr);
  EXPECT_EQ(hidden.State(), edis_Hidden);
  EXPECT_EQ(second.State(), edis_Hidden);
  EXPECT_THAT(Content(soils.Package()), ElementsAre(":0000ab", "own:000002"));

  hidden.SetID("0000CD");
  EXPECT_EQ(hidden.State(), edis_OK);
  EXPECT_THAT(Content(soils.Package()), ElementsAre(":0000ab", "own:000002", ":0000CD"));
  user.KillItem(0);
  EXPECT_EQ(second.State(), edis_OK);
  EXPECT_EQ(soils.Package().GroupCount(), 0);
}

TEST_F(Nodes, ANewIdentifierHidesNothing) {
  std::vector<std::string> ids;
  for (int n = 0; n < 213; ++n) Soil(ids.emplace_back(user.SuggestUniqueID()), AllNodes[n % 3]);
  EXPECT_THAT((std::array{ids[0], ids[10], ids[35], ids[36], ids[71], ids[210], ids[211], ids[212]}),
              ElementsAre("000000", "00000A", "00000Z", "00001Z", "0001ZZ", "ZZZZZZ", "000010", "000011"));
}

TEST_F(Nodes, HandlesKnowWhenTheirObjectIsGone) {
  const Handle item(&Soil("1", qvUserNode, "A"));
  const Handle group(&Group(user, "A"));
  soils.Package();  // still refers to the item
  user.KillItem(0);
  EXPECT_EQ(item.Get(), nullptr);
  EXPECT_NE(group.Get(), nullptr);
  user.CloseData();
  EXPECT_EQ(group.Get(), nullptr);
}

TEST_F(Nodes, RemovingAGroupLiftsTheItemsOfItsWholeBranch) {
  for (const char* path : {"Top|A", "Top|A|B", "Top|A|C|D", "Top|AB", "Top|\"A\" E"}) Soil("1", qvUserNode, path);
  Group(user, "Top").KillGroup("A");
  EXPECT_THAT(Content(user), ElementsAre("Top:1", "Top:1", "Top:1", "Top|AB:1", "Top:1"));
  EXPECT_EQ(Group(user, "Top").GroupCount(), 1);
}

TEST_F(Nodes, ADamagedPathEndsAtAReasonableLevel) {
  std::string path = "Top";
  for (int level = 0; level < 150'000; ++level) path += "|A";
  Soil("1", qvUserNode, path);
  EXPECT_EQ(&user.GroupOfString(path), &user.GroupOfString(path + "|B"));
  EXPECT_EQ(Text(user.GetItem(0), "Group"), path);
}

TEST_F(Nodes, Renaming) {
  Soil("1", qvUserNode, "A");
  Soil("2", qvUserNode, "A|Sub");
  Soil("3", qvUserNode, "C|Sub");
  tQuorDataItemGroup& group = Group(user, "A");
  group.Rename("A").Rename("");
  EXPECT_THAT(Content(user), ElementsAre("A:1", "A|Sub:2", "C|Sub:3"));
  EXPECT_EQ(&group.Rename("B"), &group);
  EXPECT_THAT(Content(user), ElementsAre("B:1", "B|Sub:2", "C|Sub:3"));
  EXPECT_EQ(group.Rename("C").GroupCount(), 1);
  EXPECT_THAT(Content(user), ElementsAre("C:1", "C|Sub:2", "C|Sub:3"));
  EXPECT_EQ(user.GroupCount(), 1);
}

TEST_F(Nodes, WhatMayBeDroppedWhere) {
  const tQuorDataItem &fixed = Soil("1", qvSysNode, "S"), &own = Soil("2", qvUserNode, "A");
  const tQuorDataItem &twin = Soil("2", qvExtraNode, "C"), &material = Add(qvMaterials, "9");
  const tQuorDataItemGroup &a = Group(user, "A"), &b = Group(user, "A|B"), &inner = Group(user, "A|B|A");
  const struct {
    const tDisplayItem &object, &target;
    bool accepted;
  } cases[] = {{fixed, user, true},
               {fixed, a, true},
               {fixed, clipboard, true},
               {fixed, Group(clipboard, "C"), false},
               {own, system, false},
               {own, a, false},
               {own, inner, true},
               {own, fixed, false},
               {twin, user, false},
               {twin, a, false},
               {material, user, false},
               {a, user, false},
               {b, user, true},
               {b, a, false},
               {a, a, false},
               {a, inner, false},
               {inner, a, true},
               {system, user, false},
               {own, soils.Package(), false}};
  for (const auto& c : cases)
    EXPECT_EQ(c.target.DragAccept(c.object), c.accepted) << c.object.Caption() << " on " << c.target.Caption();
  DeveloperMode = true;
  EXPECT_TRUE(system.DragAccept(own));
}

TEST_F(Nodes, ADropOnAnotherNodeCopiesAtEveryLevel) {
  Soil("1", qvSysNode, "A");
  Soil("2", qvSysNode, "A|B");
  Soil("3", qvSysNode, "A|B");
  Soil("3", qvExtraNode);
  system.MarkSaved();
  clipboard.DragDrop(Group(system, "A"));
  Group(user, "Mine").DragDrop(system.GetItem(1));
  EXPECT_THAT(Content(clipboard), ElementsAre(":3", "A:1", "A|B:2"));
  EXPECT_THAT(Content(user), ElementsAre("Mine:2"));
  EXPECT_FALSE(system.Changed());

  DeveloperMode = true;
  Soil("4", qvUserNode, "Mine");
  Group(system, "A").DragDrop(Group(user, "Mine"));
  EXPECT_THAT(Content(system), ElementsAre("A:1", "A|B:2", "A|B:3", "A|Mine:4"));
  EXPECT_THAT(Content(user), ElementsAre("Mine:2", "Mine:4"));
}

TEST_F(Nodes, ADropInTheSameNodeMoves) {
  Soil("1", qvUserNode, "A|A");
  Soil("2", qvUserNode, "A|A|A");
  user.DragDrop(Group(user, "A|A"));
  EXPECT_THAT(Content(user), ElementsAre("A:1", "A|A:2"));
  user.DragDrop(user.GetItem(1));
  EXPECT_THAT(Content(user), ElementsAre("A:1", ":2"));
}

TEST_F(Nodes, RestrictingKeepsWhatTheChosenItemsUse) {
  Set(Add(qvGreenings, "000001"), "SoilID", "7,7,8");
  Add(qvGreenings, "000002");
  for (const char* id : {"000007", "000008", "000009"}) Soil(id, qvSysNode);
  Soil("000008", qvUserNode);
  Kind(qvGreenings).RestrictToIDs({"1"});
  EXPECT_THAT(Content(Kind(qvGreenings).UserItems()), ElementsAre(":000001"));
  EXPECT_THAT(Content(system), ElementsAre(":000007"));
  EXPECT_THAT(Content(user), ElementsAre(":000008"));
  soils.RestrictToIDs({});
  EXPECT_THAT(Content(soils.Package()), IsEmpty());
}

}  // namespace
}  // namespace quorvel
