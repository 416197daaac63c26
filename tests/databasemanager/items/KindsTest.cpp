#include "databasemanager/items/kinds/Greenings.h"
#include "databasemanager/items/kinds/Plants.h"
#include "databasemanager/items/kinds/Soils.h"
#include "databasemanager/items/kinds/Sources.h"
#include "databasemanager/items/kinds/Walls.h"
#include "tests/databasemanager/support/Installed.h"

namespace quorvel {
namespace {

using ItemKinds = Installed;

TEST(Fields, StandInTheOrderOfTheProperties) {
  const auto check = [](const auto& fields, tQuorPropertyDescriptions properties, std::size_t count) {
    ASSERT_EQ(properties.size(), count);
    ASSERT_EQ(fields.size(), count);
    for (std::size_t n = 0; n < count; ++n) EXPECT_EQ(fields[n].Tag, properties[n].TagName);
  };
  check(SoilFields(), SoilProperties, 15);
  check(ProfileFields(), ProfileProperties, 12);
  check(MaterialFields(), MaterialProperties, 13);
  check(WallFields(), WallProperties, 15);
  check(SingleWallFields(), SingleWallProperties, 7);
  check(PlantFields(), PlantProperties, 15);
  check(Plant3DFields(), Plant3DProperties, 65);
  check(PlantLFields(), PlantLProperties, 10);
  check(SourceFields(), SourceProperties, 14);
  check(GreeningFields(), GreeningProperties, 18);
}

TEST_F(ItemKinds, ValuesComeBackByTheRulesOfTheirKind) {
  const std::string zeros8 = ",0.00000,0.00000,0.00000,0.00000,0.00000,0.00000,0.00000,0.00000";
  const struct {
    tQvCollectionID kind;
    const char* tag;
    tPropertyValue written;
    std::string read;
  } cases[] = {
      {qvSoils, "ID", "1234567", "123456"},
      {qvSoils, "ns", "0.25", "0.25000"},
      {qvMaterials, "Description", std::string(100, 'x'), std::string(80, 'x')},
      {qvProfiles, "Irrigated", 0.5f, "1"},
      {qvWalls, "CanBeGreened", -1, "0"},
      {qvGreenings, "HasSubstrate", -1, "1"},
      {qvWalls, "Materials", "A1,B22,ABCDEFG,surplus", "0000A1,000B22,ABCDEF"},
      {qvWalls, "ThicknessLayers", "0.1", "0.10000,0.50000,0.50000"},
      {qvWalls, "ThicknessSum", 7.0f, "1.50000"},
      {qvSingleWalls, "Material", "12", "12"},
      {qvGreenings, "ThicknessLayers", "0.1,0.125,0.004", "0.10,0.125,0.004"},
      {qvPlants, "LAD-Profile", "0.1,0.2", "0.10000,0.20000" + zeros8},
      {qvPlants, "LAD-Profile", "0.1 \"0.2\"", "0.10000,0.20000" + zeros8},
      {qvPlants3D, "TropismVector", "1,2,3", "1.000000,2.000000,3.000000"},
      {qvPlants3D, "TropismVector", "1,2", "0.000000,0.000000,0.000000"},
      {qvPlants3D, "SegmentRemovallist", "4, 17", "4,17"},
      {qvPlants3D, "Rules_Variable", "V", ""},
  };
  for (const auto& c : cases) {
    tQuorDataItem& item = Add(c.kind, "A");
    Set(item, c.tag, c.written);
    EXPECT_EQ(Text(item, c.tag), c.read) << c.tag;
  }
}

TEST_F(ItemKinds, OnlyADifferentValueIsAChange) {
  const struct {
    tQvCollectionID kind;
    const char* tag;
    tPropertyValue value;
    bool changes;
  } cases[] = {{qvMaterials, "Density", 1500.0f, false},
               {qvMaterials, "Density", 1501.0f, true},
               {qvMaterials, "no such tag", 1, false},
               {qvWalls, "ThicknessLayers", "0.5,0.5,0.5", false},
               {qvSources, "Emissionprofile_NO", "1,2,3", false},
               {qvPlants3D, "Season-Profile", "0,0,0,0,0,0,0,0,0,0,0", false}};
  for (const auto& c : cases) {
    tQuorDataItem& item = Add(c.kind, "A");
    item.Changed = false;
    Set(item, c.tag, c.value);
    EXPECT_EQ(item.Changed, c.changes) << c.tag;
  }
  EXPECT_THROW(Set(Add(qvSoils, "A"), "ns", "wet"), std::invalid_argument);
}

TEST_F(ItemKinds, ShowTheirValuesAsTexts) {
  tQuorDataItem &soil = Add(qvSoils, "A"), &tree = Add(qvPlants3D, "A"), &wall = Add(qvWalls, "A");
  Set(soil, "versiegelung", 2);
  EXPECT_EQ(soil.GetDataString(0), "");
  EXPECT_EQ(soil.GetDataString(2), "Water body (deep)");
  Set(soil, "versiegelung", 9);
  EXPECT_EQ(soil.GetDataString(2), "(9)");
  EXPECT_EQ(tree.GetDataString(5), "0.10000");
  EXPECT_EQ(tree.GetDataString(17), "11x11x10 Float-Matrix");
  EXPECT_EQ(wall.GetDataString(12), "False");
}

TEST_F(ItemKinds, Colours) {
  tQuorDataItem &soil = Add(qvSoils, "A"), &material = Add(qvMaterials, "A"), &plant = Add(qvPlants, "A");
  soil.Changed = false;
  const int colour = soil.Color();
  EXPECT_NE(colour, 0);
  EXPECT_EQ(soil.Color(), colour);
  EXPECT_TRUE(soil.Changed);
  EXPECT_EQ(material.ColorRGBA(), 0xFF000000);
  plant.SetColor(255);
  EXPECT_EQ(plant.Color(), 0x008000);
  EXPECT_EQ(Text(plant, "Color"), "255");
}

TEST_F(ItemKinds, AProfileIsCompleteWhenARunFindsAllItsSoils) {
  auto& profile = Add<tProfile>(qvProfiles, "P");
  EXPECT_EQ(profile.GetSubItemID(14), "000000");
  EXPECT_EQ(profile.GetSubItemID(15), "");
  EXPECT_EQ(profile.State(), edis_MissingElement);
  Add(qvSoils, "000000", qvSysNode);
  EXPECT_EQ(profile.State(), edis_OK);

  Set(profile, "soilprofil", "12,ab");
  EXPECT_EQ(profile.GetSubItemID(1), "0000ab");
  EXPECT_EQ(profile.GetSubItem(1), nullptr);
  EXPECT_EQ(profile.State(), edis_MissingElement);
  const tQuorDataItem& soil = Add(qvSoils, "0000AB");
  EXPECT_EQ(profile.GetSubItem(1), &soil);
}

TEST_F(ItemKinds, AWallTransmitsAsItsDensestMaterial) {
  auto& wall = Add<tWall>(qvWalls, "W");
  auto& screen = Add<tSingleWall>(qvSingleWalls, "S");
  Set(wall, "Materials", "1,2,3");
  Set(screen, "Material", "1");
  wall.SetColor(0x123456);
  EXPECT_EQ(wall.Transmission(), 1);
  tQuorDataItem& glass = Add(qvMaterials, "000001");
  Set(glass, "Transmission", 0.5f);
  Set(Add(qvMaterials, "000003"), "Transmission", 0.8f);
  EXPECT_EQ(wall.Transmission(), 0.5f);
  EXPECT_EQ(wall.ColorRGBA(), 0x80123456);
  EXPECT_EQ(screen.GetSubItem(7), &glass);
  EXPECT_EQ(screen.State(), edis_OK);
}

TEST_F(ItemKinds, RulesKeepTheirBrackets) {
  auto& tree = Add<tPlant3D>(qvPlants3D, "T");
  Set(tree, "NrRules", 2);
  Set(tree, "Rules_Replacement", "F[+F]@,X#F");
  Set(tree, "Rules_isConditional", "1,0");
  Set(tree, "Rules_Condition", "(none),ignored");
  Set(tree, "Rules_Remark", "one only");
  EXPECT_EQ(tree.DataRec().Rules[0].Replacement, "F[+F]<");
  EXPECT_EQ(tree.DataRec().Rules[1].Replacement, "X>F");
  EXPECT_EQ(tree.DataRec().Rules[0].condition, "");
  EXPECT_EQ(Text(tree, "Rules_Replacement"), "F[+F]@,X#F");
  EXPECT_EQ(Text(tree, "Rules_Condition"), "(none),(none)");
  EXPECT_EQ(Text(tree, "Rules_Remark"), "one only,");
}

TEST_F(ItemKinds, ACloneSharesNothingThatCanChange) {
  auto& tree = Add<tPlant3D>(qvPlants3D, "T");
  TLADMatrixDyn leaves(11, 11, 10);
  leaves(4, 3, 2) = 0.5f;
  Set(tree, "LAD-Profile", leaves);
  Set(tree, "NrRules", 1);
  const auto clone = tree.BearClone();
  Set(*clone, "Rules_Variable", "X");
  Set(*clone, "xy_cells", 5);
  EXPECT_EQ(Text(tree, "Rules_Variable"), "F");
  EXPECT_TRUE(Value(tree, "LAD-Profile") == tPropertyValue(leaves));
  leaves.Resize(5, 5, 10);
  EXPECT_TRUE(Value(*clone, "LAD-Profile") == tPropertyValue(leaves));

  tQuorDataItem& wall = Add(qvWalls, "W", qvExtraNode);
  Set(wall, "Photo", std::make_shared<const TBitmap>(TBitmap{1, 1, {0xABCDEF}}));
  const tQuorDataItem& copy = Kind(qvWalls).CreateUserCopy(wall);
  Kind(qvWalls).AdditionalItems().KillItem(0);
  EXPECT_EQ(std::get<tPicture>(Value(copy, "Photo"))->Pixel(0, 0), 0xABCDEFu);
}

}  // namespace
}  // namespace quorvel
