#include "tests/viewer/shell/mapcontrol/MapControlFixture.h"

namespace quorvel {
namespace {

class SpecialPages : public MapControl {
 protected:
  void SetUp() override {
    Open(false);
    const TSpecialDefinitions items[] = {{.Name = "Houses", .ID = TSpecialDefinitions::GroupID, .ItemType = itGroup},
                                         {.Name = "House", .ID = 1, .group = "Houses", .Visible = true},
                                         {.Name = "Tree", .ID = 11, .Visible = true}};
    legend.SetItems(items);
    Refill();
  }
  std::string Names() const {
    std::string names;
    for (const auto& item : legend.Items()) names += item.Name + (item.Visible ? "+" : "-");
    return names;
  }
  void Select(int line) { Get<QListWidget>("cb_Specials").setCurrentRow(line); }

  TSpeciallayerLegend& legend = map.Speciallayer.legend;
};

TEST_F(SpecialPages, ItemsAreMovedHiddenAndDeleted) {
  EXPECT_FALSE(Get<QWidget>("bt_DeleteSLDItem").isEnabled());
  Select(2);
  Click("bt_MoveSLDItemDown");
  Click("bt_MoveSLDItemUp");
  map.Speciallayer.Data(4, 4) = 1;
  Get<QAction>("mnHideUnused").trigger();
  EXPECT_EQ(Names(), "Houses-Tree-House+");

  const ScriptedUser user({"No", "Yes"});
  Select(0);
  Click("bt_DeleteSLDItem");
  Click("bt_DeleteSLDItem");
  EXPECT_EQ(user.Seen[0], "Do you really want to delete special \"Houses\" ?");
  Get<QListWidget>("cb_Specials").item(0)->setCheckState(Qt::Checked);
  EXPECT_EQ(Names(), "Tree+House+");
}

TEST_F(SpecialPages, TheStyleDialogFollowsTheTypeAndCancelDropsANewItem) {
  InNextDialog(
      [] {
        Control<QComboBox>("cb_ItemType").setCurrentIndex(itGroup);
        EXPECT_TRUE(Control<QWidget>("rol_2D").isHidden() && !Control<QWidget>("e_ID").isEnabled());
      },
      QDialogButtonBox::Cancel);
  Click("bt_NewSLDItem");
  EXPECT_EQ(legend.NrItems, 3);
  EXPECT_FALSE(MapChanged);

  Select(1);
  InNextDialog(
      [] {
        Control<QCheckBox>("cb_Drawoutline").click();
        EXPECT_TRUE(!Control<QWidget>("E_outlineWidth").isEnabled() &&
                    Control<QWidget>("e_Outline3dWidth").isEnabled());
        Control<QComboBox>("cb_FillStyle").setCurrentIndex(6);
        Control<QSlider>("tb_Alpha").setValue(40);
      },
      QDialogButtonBox::Ok);
  Click("bt_EditSLDItem");
  EXPECT_EQ(legend.SpecialDefinitions[1], (TSpecialDefinitions{.Name = "House",
                                                               .ID = 1,
                                                               .group = "Houses",
                                                               .DrawingStyle = 6,
                                                               .Drawoutline = false,
                                                               .transparency3D = 0.4f,
                                                               .Visible = true}));
}

TEST_F(SpecialPages, ASavedSetComesBackAndANewOneDoesNotOverwriteIt) {
  const std::string name = home / "Trees 27.12.2026", file = name + ".SLDX";
  const ScriptedUser user({home / "old.sld", name, "Cancel", file, home.Write("letter.SLDX", "Dear Sir")});
  Click("bt_SaveSLDas");
  EXPECT_TRUE(user.Seen.back().starts_with("Old style .SLD files"));
  Click("bt_SaveSLDas");
  EXPECT_EQ(Text("l_SLDSet"), "Trees 27.12.2026.SLDX");
  Click("bt_NewSLD");
  EXPECT_FALSE(Get<QWidget>("tx_nospecials").isHidden());
  Click("btSaveSLDFile");  // asks for a name
  Click("bt_OpenSLD");
  EXPECT_EQ(Names(), "Tree+Houses+House+");  // reading puts what has no group first

  Click("bt_OpenSLD");
  EXPECT_TRUE(user.Seen.back().starts_with("Cannot read"));
  EXPECT_EQ(legend.NrItems, 3);
  EXPECT_EQ(legend.spec_name, file);
}

TEST_F(SpecialPages, AMapCannotChooseWhichFileIsOverwritten) {
  const std::string set = home / "mine.sldx", thesis = home.Write("thesis.odt", "precious");
  legend.WriteSLDFile(set);
  legend.NrItems = 1;
  const ScriptedUser user({"Cancel", "Cancel", "Cancel", "Cancel"});
  for (const std::string& named : {thesis, home / "missing.sldx", std::string("mine.sldx"), std::string("/dev/zero")}) {
    legend.spec_name = named;
    Click("btSaveSLDFile");
  }
  EXPECT_EQ(home.Read("thesis.odt"), "precious");
  legend.spec_name = set;
  Click("btSaveSLDFile");
  EXPECT_EQ(ReadDefinitionFile(set)->size(), 1u);
}

TEST_F(SpecialPages, TheDefaultsAndTheSimulationsSetReplaceTheItems) {
  Click("bt_SetSimSLDX");
  EXPECT_EQ(silentUser.Seen, std::vector<std::string>{"There is no context sensitive preset available at the moment!"});
  legend.WriteSLDFile(SpecialsDir + "/quorvel.sldx");
  legend.NrItems = 2;
  legend.WriteSLDFile(SimSLDXFile = home / "run.SLDX");
  Click("bt_quorvelSLD");
  EXPECT_EQ(legend.NrItems, 3);
  EXPECT_EQ(Text("l_SLDSet"), "quorvel.sldx");
  Click("bt_SetSimSLDX");
  EXPECT_EQ(legend.NrItems, 2);
  EXPECT_EQ(Text("l_SLDSet"), "run.SLDX");
}

}  // namespace
}  // namespace quorvel
