#include <gmock/gmock.h>

#include "tests/common/TemporaryFolder.h"
#include "tests/viewer/map2d/support/TestPage.h"
#include "tests/windows/support/ProjectFolders.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using Items = std::vector<TSpecialDefinitions>;

TSpecialDefinitions Item(int id, const std::string& name, const std::string& group = "") {
  return {.Color = id, .Name = name, .ID = id, .group = group, .Visible = true};
}

class SpecialLayer : public testing::Test, protected TestPage {
 protected:
  std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const TSpecialDefinitions& item : legend.Items()) names.push_back(item.Name);
    return names;
  }
  std::string File(const Items& items) {
    WriteDefinitionFile(folder / "set.SLDX", "", items, ItemTypes::LeftOut);
    return folder / "set.SLDX";
  }

  TSpeciallayerLegend& legend = special.legend;
  TemporaryFolder folder;
};

TEST_F(SpecialLayer, EveryFieldComesBackFromAFile) {
  const TSpecialDefinitions item{1, 2, "Tür", 3, "", 4, 5, itNormalItem, false, false, 6, 7, 8, 9, 2, 0.25f, true};
  legend.SetItems(Items{item});
  legend.WriteSLDFile(folder / "a.SLDX");
  legend.DeleteSLDInfo();
  ASSERT_TRUE(legend.ReadSLDFile(folder / "a.SLDX", false));
  EXPECT_FALSE(legend.ReadSLDFile(folder.Write("b.SLDX", "<Header>\xFF"), false));
  EXPECT_THAT(legend.Items(), ElementsAre(item));
}

TEST_F(SpecialLayer, AppendingGroupsEachNameOnceAndDropsRepeatedCodes) {
  legend.ReadSLDFile(File({Item(1, "oak", "Trees"), Item(2, "loose"), Item(0, "zero"), Item(3, "clay", "Soils")}),
                     false);
  legend.WriteSLDFile(folder / "with headers.SLDX");
  legend.ReadSLDFile(folder / "with headers.SLDX", true);
  legend.ReadSLDFile(File({Item(4, "elm", "Trees")}), true);
  EXPECT_THAT(Names(), ElementsAre("loose", "Trees", "oak", "elm", "Soils", "clay"));
  EXPECT_EQ(legend.GetHeight(), 10 + 4 * 50 + 2 * 60);
  EXPECT_EQ(legend.QueryColorbyValue(-999, false), clNone);
}

TEST_F(SpecialLayer, TheTableNeverOverflows) {
  Items many;
  for (int n = 1; n <= 250; ++n) many.push_back(Item(n, "item"));
  legend.ReadSLDFile(File(many), false);
  EXPECT_EQ(legend.NrItems, 200);
  EXPECT_EQ(legend.BearNewLegendItem(), 200);
  EXPECT_EQ(legend.BearNewLegendItem(), -1);
  for (TSpecialDefinitions& item : legend.Items()) item.group = std::to_string(item.ID);
  legend.GenerateGroups();
  EXPECT_EQ(legend.NrItems, 201);
}

TEST_F(SpecialLayer, ReadsTheTenRecordsOfAnOldFile) {
  std::string bytes(300, '\0');
  bytes.replace(30, 9, "\x01\x02\x03\x00\x04Gr\xFCn", 9);
  bytes.replace(55, 5, "\x07\x00\x00\x00\x01", 5);
  ASSERT_TRUE(legend.ReadOLDSLDFile(folder.Write("a.SLD", bytes)));
  EXPECT_THROW(legend.ReadOLDSLDFile(folder.Write("b.SLD", bytes.substr(1))), std::runtime_error);
  EXPECT_THAT(Names(), ElementsAre("Grün"));
  EXPECT_EQ(legend.QueryColorbyValue(7, true), 0x030201);
}

TEST_F(SpecialLayer, TheLastVisibleItemColoursAndTheFirstNames) {
  Items items{Item(5, "first"), Item(5, "second"), Item(5, "hidden"), Item(0, "nothing")};
  items[2].Visible = false;
  legend.SetItems(items);
  EXPECT_EQ(legend.QuerySLDIndexByValue(5), 1);
  EXPECT_EQ(legend.QuerySLDIndexByValue(0), -1);
  EXPECT_EQ(legend.QuerySpecialName(5), "first");
  EXPECT_EQ(legend.QuerySpecialName(5.5), "???");
}

TEST_F(SpecialLayer, DrawsBlocksWithOutlinesHatchesAndMaskMarks) {
  Items items{Item(1, "solid"), Item(2, "hatched")};
  items[0].OutlineColor = clRed;
  items[0].OutlineWidth = 4;
  items[1].DrawingStyle = 1;
  items[1].Drawoutline = false;
  legend.SetItems(items);
  legend.showMask = true;
  SetRows(special.Data, {{1, 1, 0, 0, 1}, {1, 0, 0, 2, 0}, {0, 9, 0, 0, 0}});
  special.Mask(2, 2) = 1;
  layout.SetDisplayArea(0, 0, 3, 2);
  Draw([&] { special.DrawLayer(); });

  EXPECT_EQ(InCell(0, 1), 1);
  for (const auto& [dx, dy] : {std::pair{50, 0}, {0, 50}}) EXPECT_EQ(InCell(0, 0, dx, dy), 1) << "inside the block";
  for (const auto& [dx, dy] : {std::pair{50, 0}, {0, 50}, {0, -50}}) EXPECT_EQ(InCell(1, 0, dx, dy), clRed);
  EXPECT_EQ(InCell(0, 1, -50, 0), clRed);
  EXPECT_TRUE(Ink(Cell(1, 2).adjusted(5, 5, -5, -5)).isEmpty()) << "a code without an item";
  EXPECT_TRUE(Ink(Cell(4, 0)).isEmpty()) << "outside the plot area";
  EXPECT_EQ(Ink(Cell(2, 2)), Cell(2, 2));
  std::set<TColor> down;
  for (int dy = -20; dy < 20; ++dy) down.insert(InCell(3, 1, 0, dy));
  EXPECT_THAT(down, ElementsAre(2, clWhite));
}

TEST_F(SpecialLayer, TheShippedSetsKnowTheKernelsCodes) {
  ASSERT_TRUE(legend.ReadSLDFile(ShippedData("sys.vistrel/specials/quorvel.sldx"), false));
  for (const int code : {1, 2, 3, 4, 11, 12, 13, 14, 15, 101, 102})
    EXPECT_GE(legend.QuerySLDIndexByValue(code), 0) << code;
  for (const int code : {4, 11, 12, 13, 14, 15}) {
    EXPECT_NE(legend.QueryStyleByValue(code), int(FillStyle::Solid)) << "the values below must show: " << code;
    EXPECT_TRUE(legend.Items()[legend.QuerySLDIndexByValue(code)].Drawoutline)
        << "pale hatching alone hides a crown: " << code;
  }
  for (const std::string set : {"SolarAccessXY", "SolarAccessPoint"}) {
    ASSERT_TRUE(legend.ReadSLDFile(ShippedData("sys.vistrel/specials/" + set + ".sldx"), false));
    EXPECT_EQ(legend.QuerySLDIndexByValue(-997), 8) << "the import switches items by their places";
    EXPECT_EQ(legend.QuerySLDIndexByValue(-994), 9);
  }
}

}  // namespace
}  // namespace quorvel
