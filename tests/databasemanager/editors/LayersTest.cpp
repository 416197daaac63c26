#include <QTest>

#include "databasemanager/editors/ItemEditors.h"
#include "databasemanager/editors/LayerDialog.h"
#include "databasemanager/editors/ProfileDrawing.h"
#include "databasemanager/editors/SectionDrawings.h"
#include "databasemanager/editors/SelectDialogs.h"
#include "tests/databasemanager/support/Dragging.h"
#include "tests/databasemanager/support/Installed.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::IsSupersetOf;
using Layers = Installed;
constexpr auto Ok = QDialogButtonBox::Ok, Cancel = QDialogButtonBox::Cancel;

PanelRect RectOf(const PanelDrawing& drawing, int layer) {
  return std::ranges::find(drawing.boxes, layer, &PanelBox::layer)->rect;
}

std::vector<std::string> Texts(const PanelDrawing& drawing) {
  std::vector<std::string> texts;
  for (const PanelLabel& label : drawing.labels) texts.push_back(label.text);
  return texts;
}

bool DragOntoLayer(const char* panelName, int layer, tQuorDataItem& item) {
  auto& panel = static_cast<LayerPanel&>(Control<QWidget>(panelName));
  const PanelRect rect = RectOf(panel.Drawing(), layer);
  return DragOnto(panel, {rect.MiddleX(), rect.MiddleY()}, &item);
}

void Leave(QLineEdit& edit) {
  QFocusEvent leave(QEvent::FocusOut, Qt::TabFocusReason);
  QApplication::sendEvent(&edit, &leave);
}

void Enter(const char* field, const char* keys) {
  auto& edit = Control<QLineEdit>(field);
  edit.selectAll();
  QTest::keyClicks(&edit, keys);
  Leave(edit);
}

void Paste(const char* field, const char* text) {
  auto& edit = Control<QLineEdit>(field);
  edit.selectAll();
  edit.insert(text);
  Leave(edit);
}

void Choose(const char* text) {
  auto& tree = Control<QTreeWidget>("QvDataItemTree1");
  tree.setCurrentItem(tree.findItems(text, Qt::MatchRecursive | Qt::MatchContains).value(0));
}

TEST_F(Layers, AProfileIsDrawnToScale) {
  auto& profile = Add<tProfile>(qvProfiles, "P");
  const PanelDrawing drawing = DrawProfile({320, 400, 14}, profile, -1, 3);
  std::vector<int> heights;
  for (int layer = 0; layer < 7; ++layer) heights.push_back(RectOf(drawing, layer).Height());
  EXPECT_THAT(heights, ElementsAre(20, 21, 20, 20, 40, 39, 40));
  EXPECT_EQ(RectOf(drawing, 6).Bottom, 200);
  EXPECT_EQ(RectOf(drawing, 13).Bottom, 393);
  EXPECT_EQ(RectOf(drawing, 14).Top, 283);
  EXPECT_EQ(RectOf(drawing, 18).Bottom, 374);
  EXPECT_EQ(drawing.LayerAt(60, 110), -1);  // the thin layers in the overview
  EXPECT_EQ(drawing.LayerAt(60, 392), 13);
  EXPECT_THAT(Texts(drawing), IsSupersetOf({"1cm", "10cm", "450cm", "[??]", "Drop a Soil to assign"}));

  for (const int height : {371, 150})
    for (const PanelBox& box : DrawProfile({320, height, 14}, profile).boxes)
      EXPECT_TRUE(box.rect.Height() > 0 && box.rect.Bottom <= height) << height << " " << box.layer;
  EXPECT_TRUE(DrawProfile({320, 15, 14}, profile).boxes.empty());
}

TEST_F(Layers, ASectionSharesItsWidthByThickness) {
  auto& wall = Add<tWall>(qvWalls, "W");
  Add(qvMaterials, "000000").SetDescription("A name of more than 25 characters");
  const auto widths = [&](const char* thicknesses) {
    Set(wall, "ThicknessLayers", thicknesses);
    const PanelDrawing drawing = DrawWall({632, 300, 10}, wall);
    return std::array{RectOf(drawing, 0).Width(), RectOf(drawing, 1).Width(), RectOf(drawing, 2).Width()};
  };
  EXPECT_THAT(widths("0,0,0"), ElementsAre(200, 198, 200));
  EXPECT_THAT(widths("0.0001,0.0001,1"), ElementsAre(12, 10, 576));
  EXPECT_THAT(widths("0.1,0.3,0.1"), ElementsAre(120, 358, 120));
  EXPECT_THAT(
      Texts(DrawWall({632, 300, 10}, wall)),
      IsSupersetOf({"10.00 cm", "30.00 cm", "50.00 cm", "A name of more than 25 ch", "Calc.  Transmission:0.0000"}));
  EXPECT_THAT(Texts(DrawSubstrate({632, 300, 10}, Add<tGreening>(qvGreenings, "G"))),
              IsSupersetOf({"10cm", "30cm", "[??]"}));
}

TEST_F(Layers, ASoilFillsTheEmptyLayersBelow) {
  tQuorDataItem &a = Add(qvSoils, "00000A"), &b = Add(qvSoils, "00000B");
  auto& profile = Add<tProfile>(qvProfiles, "P");
  InNextDialog(
      [&] {
        EXPECT_TRUE(DragOntoLayer("QvProfilePanel1", 11, b));
        EXPECT_TRUE(DragOntoLayer("QvProfilePanel1", 0, a));
        EXPECT_TRUE(DragOntoLayer("QvProfilePanel1", 4, b));
        EXPECT_FALSE(DragOntoLayer("QvProfilePanel1", 5, profile));
        auto& panel = static_cast<LayerPanel&>(Control<QWidget>("QvProfilePanel1"));
        const PanelRect deep = RectOf(panel.Drawing(), 12);
        EXPECT_EQ(panel.grab().toImage().pixelColor(deep.Left + 3, deep.Top + 3).blue(), b.Color() >> 16);
        Control<QCheckBox>("cbAutoColor").click();
      },
      Ok);
  EditLayers(database, profile);
  std::string layers;
  for (int n = 0; n < 19; ++n) layers += profile.GetSubItemID(n).back();
  EXPECT_EQ(layers, "AAAABAAAAAABBBBBBBB");
  EXPECT_EQ(profile.Color(), a.Color());
}

TEST_F(Layers, AMaterialBringsItsThicknessOnlyToAnEmptyLayer) {
  tQuorDataItem &brick = Add(qvMaterials, "0BRICK"), &foil = Add(qvMaterials, "00FOIL"), &wall = Add(qvWalls, "W");
  Set(brick, "DefaultThickness", 0.24f);
  Set(foil, "DefaultThickness", 0.0f);
  InNextDialog(
      [&] {
        DragOntoLayer("QvWallPanel1", 0, brick);
        DragOntoLayer("QvWallPanel1", 0, foil);
        DragOntoLayer("QvWallPanel1", 1, foil);
        EXPECT_EQ(Control<QLineEdit>("LabeledEdit1").text(), "0.24000");
        Enter("LabeledEdit3", "0");
        EXPECT_EQ(Control<QLineEdit>("LabeledEdit3").text(), "0.01");
        Enter("LabeledEdit3", "0,125x");
        Paste("LabeledEdit1", "0,3 ");
      },
      Ok);
  EditLayers(database, wall);
  EXPECT_EQ(Text(wall, "Materials"), "00FOIL,00FOIL,000000");
  EXPECT_EQ(Text(wall, "ThicknessLayers"), "0.30000,0.01000,0.12500");
}

TEST_F(Layers, AGreeningTakesOnlyWhatWasEdited) {
  tQuorDataItem &plant = Add(qvPlants, "0SEDUM"), &soil = Add(qvSoils, "00SOIL");
  auto& greening = Add<tGreening>(qvGreenings, "G");
  Set(greening, "LAI", 1.2345678f);
  Set(greening, "AirGap", 0.004f);
  ScriptedUser user;
  InNextDialog(
      [&] {
        EXPECT_EQ(Control<QLineEdit>("edAirGap").text(), "0.004");
        Control<QCheckBox>("cbHasSubstrate").click();
        DragOntoLayer("QvFacadePlantPanel1", 0, plant);
        DragOntoLayer("QvGreeningPanel1", 2, soil);
        Enter("edLeafAngleDistribution", "1,5");
        Enter("edSubAlbedo", "2");
        Enter("edPlantThickness", ".5");
      },
      Ok);
  EditLayers(database, greening);
  const tGreeningDataRec& data = greening.DataRec();
  EXPECT_TRUE(data.hasSubstrate);
  EXPECT_THAT(
      (std::array{data.LAI, data.AirGap, data.LeafAngleDistribution, data.SubstrateAlbedo, data.SimplePlantThickness}),
      ElementsAre(1.2345678f, 0.004f, 1, 0.5f, 0.5f));
  EXPECT_EQ(data.SimplePlantID + " " + Text(greening, "SoilID") + " " + Text(greening, "ThicknessLayers"),
            "0SEDUM 000000,000000,00SOIL 0.10,0.10,0.10");
  EXPECT_EQ(greening.Color(), 0x008000);
  EXPECT_THAT(user.Seen, ElementsAre("Error: Leaf Angle Distribution must be between 0 and 1.",
                                     "Error: Substrate Albedo must be between 0 and 1."));
}

TEST_F(Layers, CancelAndReadOnlyLeaveNoTrace) {
  tQuorDataItem &soil = Add(qvSoils, "S"), &material = Add(qvMaterials, "M"), &plant = Add(qvPlants, "P");
  const std::tuple<tQvCollectionID, const char*, tQuorDataItem*> cases[] = {
      {qvProfiles, "QvProfilePanel1", &soil},
      {qvWalls, "QvWallPanel1", &material},
      {qvGreenings, "QvFacadePlantPanel1", &plant}};
  for (const auto& c : cases)
    for (const tQvCollectionNode node : {qvUserNode, qvSysNode}) {
      tQuorDataItem& item = Add(std::get<0>(c), "X", node);
      item.SetColor(0x123456);
      item.Changed = false;
      const auto before = item.BearClone();
      InNextDialog(
          [&] {
            DragOntoLayer(std::get<1>(c), 0, *std::get<2>(c));
            EXPECT_EQ(item.Changed, node == qvUserNode);
            EXPECT_EQ(Control<QDialogButtonBox>("buttons").button(Ok)->isEnabled(), node == qvUserNode);
          },
          Cancel);
      EditLayers(database, item);
      EXPECT_FALSE(item.Changed);
      for (int pix = 0; pix < std::ssize(item.Kind().Properties); ++pix)
        EXPECT_TRUE(item.GetPropertyValue(pix) == before->GetPropertyValue(pix)) << item.Kind().Properties[pix].TagName;
    }
}

TEST_F(Layers, AnItemIsPickedFromATree) {
  Add(qvMaterials, "0GLASS", qvSysNode, "Glazing").SetColor(0xFFEEDD);
  Add(qvSoils, "00PEAT");
  Add(qvPlants, "000IVY");
  tQuorDataItem& screen = Add(qvSingleWalls, "S");
  InNextDialog(
      [] {
        Choose("Glazing");
        EXPECT_FALSE(Control<QDialogButtonBox>("buttons").button(Ok)->isEnabled());
        Choose("GLASS");
      },
      Ok);
  EditProperty(database, screen, 2);
  EXPECT_EQ(Text(screen, "Material"), "0GLASS");
  EXPECT_EQ(screen.Color(), 0xFFEEDD);

  auto& greening = Add<tGreening>(qvGreenings, "G");
  const auto run = [&](auto editor) {
    LayerSession session(greening, false);
    editor(database, session);
    return Text(greening, "SimplePlantID") + " " + Text(greening, "SoilID") + " " + Text(greening, "HasSubstrate");
  };
  InNextDialog([] { Choose("IVY"); }, Ok);
  EXPECT_EQ(run(EditSimplePlant), "000IVY 000000,000000,000000 0");
  InNextDialog([] { Choose("PEAT"); }, Ok);
  EXPECT_EQ(run(EditSoil), "000IVY 00PEAT,00PEAT,00PEAT 1");
  QTimer::singleShot(0, [] { Click("btRemove"); });
  run(EditSoil);
  EXPECT_FALSE(greening.DataRec().hasSubstrate);
}

}  // namespace
}  // namespace quorvel
