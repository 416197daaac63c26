#include "tests/viewer/base/Bytes.h"
#include "tests/viewer/results/support/ViewerTest.h"
#include "tests/windows/support/Controls.h"
#include "viewer/results/import/GetDataDlg.h"
#include "viewer/results/import/SolarAccessImport.h"

namespace quorvel {
namespace {

class Import : public ViewerTest {
 protected:
  Import() {
    FreshMap(3, 2, 2);
    GlobalMap->Datalayer.Data.Fill(10);
  }
  void Read(const std::string& content, ImportRequest request) {
    request.fileA = home.Write("a.dat", content);
    ReadDataFile2Layer(request);
  }
  std::string SolarHeader(int type) {
    return home.Write("sun.SI", "#\n" + std::to_string(type) +
                                    "\n#\n3  {= x}\n2\n#\n 1.00000000000000E+0001\n#\n0\n8\n#\nSun\n#\nHours\n#\nh\n#\n"
                                    "01.07.2025\n#\n12:00\n#\n15\n");
  }
  const Rows untouched{{10, 10, 10}, {10, 10, 10}};
};

TEST_F(Import, EveryFormatBecomesTheSameMap) {
  const std::pair<ImportFormat, std::string> cases[] = {{BinaryInteger, Bytes<int>({1, 2, 3, 4, 5, -6})},
                                                        {BinaryFloat, Bytes<float>({1, 2, 3, 4, 5, -6})},
                                                        {TextColumn, "1\r\n 2\r\n3.0\r\n4\r\n5\r\n-6\r\n\r\n \r\n"},
                                                        {TextFixedWidth, " 1 2 3 rest\n 4 5-6\n"},
                                                        {TextFixedWidth, "  1  2\n  3\n  4  5\n -6\n"},
                                                        {TextFixedWidth, "  1.0  2.0  3.0\n  4.0  5.0 -6.0\n"},
                                                        {TextTable,
                                                         "x y value\n3 2\n\n  0  1  1\n\n1\t1\t2 a b c d e f g h i j k "
                                                         "l m\n2 1 3\n0 0 4\n1 0 5\n2 0 -6\n-1 0 7\n1e30 0 7\n"}};
  for (const auto& [format, content] : cases) {
    Read(content, {.format = format});
    EXPECT_EQ(Shown(), (Rows{{1, 2, 3}, {4, 5, -6}})) << content;
  }
}

// In columns of 2, 3.33 and 5 m and rows of 1 and 4 m: centres, and upper edges, as the export rounds them.
TEST_F(Import, MetresLieInTheCellThatHoldsThem) {
  TMapLayout& layout = GlobalMap->Maplayout;
  layout.xspacing = {2, 3.333f, 5, 5};
  layout.yspacing = {4, 1, 1};
  layout.XAxisStyle.Origin = 100;
  for (const char* table :
       {"101 3 1\n103.67 3 2\n107.83 3 3\n101 0.5 4\n103.67 .5 5\n107.83 0.5 6\n",
        "102 5 1\n105.34 5 2\n110.33 5 3\n102 1 4\n105.34 1 5\n110.33 1 6\n99.9 1 7\n101 5.1 7\n"}) {
    Read(table, {.format = TextTable, .realCoordinates = true});
    EXPECT_EQ(Shown(), (Rows{{1, 2, 3}, {4, 5, 6}})) << table;
  }
}

TEST_F(Import, AWrongOrShortFileChangesNothing) {
  const struct {
    ImportFormat format;
    std::string content;
    const char* reason;
  } cases[] = {{BinaryFloat, Bytes<float>({1, 2, 3, 4, 5}), "fewer values"},
               {TextColumn, "1\n2\n3\n", "fewer values"},
               {TextColumn, "T\n1\n2\n3\n4\n5\n6\n", "Line 1: \"T\""},
               {TextColumn, "1\n20,5\n3\n4\n5\n6\n", "Line 2: \"20,5\""},
               {TextFixedWidth, " 1 2 3\n 4", "fewer values"},
               {TextFixedWidth, " 1 2 3\n 4NA 6", "Line 2: \"NA\""},
               {TextFixedWidth, " 10.25 11.50 12.75\n 13.00 14.25 15.50\n", "Line 1: \"11.50 12.75\" follows"},
               {TextTable, "1\n2\n", "no line"},
               {TextTable, "x y T\n0 0 1\n1 0 NA\n", "Line 3: \"1 0 NA\""},
               {TextTable, "0 0 1\n1,5 0 2\n", "Line 2"}};
  for (const auto& [format, content, reason] : cases)
    EXPECT_THAT([&] { Read(content, {.format = format}); },
                testing::ThrowsMessage<std::runtime_error>(HasSubstr(reason)))
        << content;
  EXPECT_EQ(Shown(), untouched);
  GlobalMap->Vectorlayer.Data.Fill(10);
  EXPECT_THROW(Read(Bytes<int>({1, 2, 3, 4, 5, 6}), {.destination = ToVectorXY, .fileB = home / "none"}),
               std::runtime_error);
  EXPECT_EQ(Shown(GlobalMap->Vectorlayer.Data), untouched);
}

TEST_F(Import, MergesAndFilters) {
  const std::string values = Bytes<float>({1, 2, -1000, 4, 5, 6});
  GlobalMap->Datalayer.Data(0, 0) = 0;
  Read(values, {.format = BinaryFloat, .merge = MergeIfZero});
  EXPECT_EQ(Shown(), (Rows{{1, 10, 10}, {10, 10, 10}}));
  Read(values, {.format = BinaryFloat, .merge = MergeDifference, .filter = true, .filteredToSpecial = true});
  EXPECT_EQ(Shown(), (Rows{{0, 8, -999}, {6, 5, 4}}));
  EXPECT_EQ(Shown(GlobalMap->Speciallayer.Data), (Rows{{0, 0, -1000}, {0, 0, 0}}));
}

TEST_F(Import, TheDialogReadsBothComponents) {
  const auto steps = [&] {
    EXPECT_FALSE(Control<QPushButton>("b_go").isEnabled());
    EXPECT_EQ(Control<QComboBox>("C_fileformat").count(), 5);
    Type(Control<QLineEdit>("e_filea"), home.Write("u", Bytes<int>({1, 2, 3, 4, 5, 6})).c_str());
    Type(Control<QLineEdit>("E_fileB"), home.Write("v", Bytes<int>({6, 5, 4, 3, 2, 1})).c_str());
  };
  InNextDialog(steps, QDialogButtonBox::Ok);
  EXPECT_TRUE(TGetDataDlg::Execute(ToVectorXY));
  EXPECT_EQ(Shown(GlobalMap->Vectorlayer.Data)[0][0], 1);
  EXPECT_EQ(Shown(GlobalMap->Vectorlayer.Data2)[0][0], 6);
  EXPECT_EQ(GlobalMap->Maplayout.bodytext1.caption, "Import from " + home / "u" + " / " + home / "v");
}

TEST_F(Import, SolarAccessChangesTheMapOnlyWhenItIsWholeAndWanted) {
  const ScriptedUser asked({"No", "Yes", "Yes", "Yes"});
  WriteFloats(home / "sun.SD", {1, 2, -901, 4, 5});
  EXPECT_FALSE(ImportSolarAccessFile(SolarHeader(2)));
  EXPECT_FALSE(ImportSolarAccessFile(SolarHeader(1)));
  EXPECT_EQ(asked.Seen.back(), "Error in data file " + home / "sun.SD" + ": Wrong file size");
  EXPECT_FALSE(ConvertSolarAccessPointFile(SolarHeader(1), true, true));
  EXPECT_THAT(asked.Seen.back(), HasSubstr("Wrong file type"));
  EXPECT_EQ(Shown(), untouched);
  EXPECT_EQ(GlobalMap->Maplayout.xspacing.size(), 4u);

  WriteFloats(home / "sun.SD", {1, 2, -901, 4, 5, 6});
  EXPECT_FALSE(ImportSolarAccessFile(home.Write("other.SI", "nonsense")));
  EXPECT_THAT(asked.Seen.back(), HasSubstr("other.SI: Wrong file type"));
  GlobalMap->Vectorlayer.Data.Fill(3);
  GlobalMap->WMFlayer.WMFName = GlobalMap->Maplayout.bodytext2.caption = "of the map before";
  EXPECT_TRUE(ImportSolarAccessFile(SolarHeader(1)));
  EXPECT_EQ(GlobalMap->WMFlayer.WMFName + GlobalMap->Maplayout.bodytext2.caption, TMapLayout().bodytext2.caption);
  EXPECT_EQ(GlobalMap->Vectorlayer.Data(0, 0), 0) << "the wind of the map before";
  EXPECT_EQ(Shown(), (Rows{{1, 2, -995}, {4, 5, 6}}));
  EXPECT_EQ(Shown(GlobalMap->Speciallayer.Data)[0][2], -901);
  EXPECT_EQ(GlobalMap->Maplayout.xspacing[2], 10);
  EXPECT_EQ(GlobalMap->Maplayout.subtitle.caption, "01.07.2025  12:00");
}

TEST_F(Import, TheDayOfAPointBeginsAtTheBottom) {
  std::vector<float> values(365 * 144);
  values[2 * 144 + 1] = 7;
  WriteFloats(home / "sun.SD", values);
  ASSERT_TRUE(ConvertSolarAccessPointFile(SolarHeader(2), true, false));
  EXPECT_EQ(Shown()[142][2], 7);
  EXPECT_EQ(GlobalMap->Maplayout.ylabels[138], " 1.00");

  Load(ResultPair().Write(home.Path()));
  Cut(PlaneXY, 0);
  EXPECT_EQ(GlobalMap->Datalayer.Legend.NoDataID, -999) << "an extraction doesn't inherit the diagram's style";
  EXPECT_EQ(GlobalMap->Maplayout.YAxisStyle.Scale, 1);
  EXPECT_TRUE(GlobalMap->Maplayout.NorthArrow.Show);
  EXPECT_FALSE(GlobalMap->Speciallayer.legend.Visible);
}

}  // namespace
}  // namespace quorvel
