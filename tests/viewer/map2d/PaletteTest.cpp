#include <gtest/gtest.h>

#include "tests/common/TemporaryFolder.h"
#include "tests/windows/support/ProjectFolders.h"
#include "viewer/map2d/palette/Palette.h"

namespace quorvel {
namespace {

std::string PaletteFile(const std::string& elements) {
  return "<QUORVEL_Datafile>\n<Header>\n<filetype>colx</filetype>\n<version>1</version>\n</Header>\n" + elements +
         "</QUORVEL_Datafile>\n";
}

TEST(Palette, ShadesMixesAndStaysInItsTable) {
  TColorpalette palette;
  palette.Colors[1] = {1, 3, 255};
  palette.Colors[100] = {230, 10, 0};
  EXPECT_EQ(palette.Selectcolor(100, 40), MakeColor(255, 50, 40));
  EXPECT_EQ(palette.Selectcolor(100, 40, true), MakeColor(110, 110, 110));
  EXPECT_EQ(palette.SelectcolorMC(0, 0.5, 0), MakeColor(0, 2, 128));
  EXPECT_EQ(palette.SelectcolorMC(INT_MAX, 0.5, 0), MakeColor(230, 10, 0));
  EXPECT_EQ(palette.Selectcolor(-7, 0), clBlack);
  EXPECT_EQ(RGB2ColorName(7, 42, 255), " R007G042B255");
}

TEST(Palette, ComesBackFromItsFile) {
  const TemporaryFolder folder;
  TColorpalette written, read;
  written.Remark = "Warm";
  written.nrColors = 2;
  written.Colors[1] = {1, 2, 3, "Grün"};
  written.WritePalettetoXFile(folder / "warm.COLX", "");
  ASSERT_TRUE(read.ReadPalettefromXFile(folder / "warm.COLX"));
  EXPECT_EQ(read.Colors, written.Colors);
  EXPECT_EQ(std::tie(read.nrColors, read.Remark, read.name), std::tuple(2, "Warm", folder / "warm.COLX"));
  EXPECT_FALSE(read.ReadPalettefromXFile(folder.Write("other.COLX", "\x01 no palette")));
  EXPECT_EQ(read.Remark, "Warm");
}

TEST(Palette, FillsGapsOfAFileAndTakesAHundredColours) {
  const TemporaryFolder folder;
  std::string entries;
  for (int n = 0; n < 150; ++n) entries += "<colorentry>\n<red>7</red>\n<blue>9</blue>\n</colorentry>\n";
  TColorpalette palette;
  palette.ReadPalettefromXFile(folder.Write("long.COLX", PaletteFile(entries)));
  EXPECT_EQ(palette.nrColors, 100);
  EXPECT_EQ(palette.Colors[99], (TPalentry{7, 255, 9}));
  EXPECT_EQ(palette.Remark, "Loaded from " + folder / "long.COLX");

  for (int n = 0; n < 120; ++n) folder.Write(std::to_string(n) + ".colx", PaletteFile(""));
  palette.CreateColorInventory(folder.Path());
  EXPECT_EQ(palette.palettelistNrEntries(), 100);
  EXPECT_EQ(palette.palettelist[0].info, folder / "0.colx");
}

TEST(Palette, ReadsOldTextsAndRefusesDamagedOnes) {
  const TemporaryFolder folder;
  TColorpalette palette;
  ASSERT_TRUE(palette.OLD_LoadPalettefromFile(folder.Write("a.COL", "Old\r\n1\r\nRGB64\r\n063   0 032 Sky\r\n")));
  for (const char* damaged :
       {"x\r\nmany\r\n", "x\r\n2\r\nRGB\r\n001 002 003\r\n", "x\r\n1\r\nRGB\r\n001 abc 003\r\n", ""})
    EXPECT_THROW(palette.OLD_LoadPalettefromFile(folder.Write("b.COL", damaged)), std::runtime_error) << damaged;
  EXPECT_EQ(palette.Colors[0], (TPalentry{255, 0, 129, "Sky"}));
  EXPECT_FALSE(palette.OLD_LoadPalettefromFile(folder.Write("c.COL", "None\r\n0\r\n")));
  EXPECT_EQ(palette.nrColors, 0);
}

// Readers who see no hues, and printers without them, still get the order of the values.
TEST(Palette, TheShippedScalesRunEvenlyInLightness) {
  TColorpalette palette;
  palette.CreateColorInventory(ShippedData("sys.colors/palettes"));
  ASSERT_GE(palette.palettelistNrEntries(), 17);
  for (const PaletteListEntry& file : std::vector(palette.palettelist)) {
    ASSERT_TRUE(palette.ReadPalettefromXFile(file.filename));
    ASSERT_EQ(palette.nrColors, 20) << file.filename;
    if (file.info.starts_with("Categories")) continue;  // no scale
    const auto grey = [&](int n) { return RedOf(palette.Selectcolor(n, 0, true)); };
    const bool fine = file.info.starts_with("20 steps");  // one scale instead of two
    const bool diverging = file.info.starts_with("Differences") || file.info == "20 steps: blue to red";
    const int first = fine ? 0 : 10, middle = diverging ? (first + 19) / 2 : 19;
    const int direction = SignOf(grey(11) - grey(10)) * (fine && diverging ? -1 : 1);
    for (int n = first; n < 19; ++n) {
      if (n == middle) continue;
      EXPECT_GT((grey(n + 1) - grey(n)) * (n > middle ? -direction : direction), fine ? 4 : 5) << file.filename << n;
    }
  }
}

}  // namespace
}  // namespace quorvel
