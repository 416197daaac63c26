#include <QTest>

#include "common/system/Paths.h"
#include "tests/viewer/shell/mapcontrol/MapControlFixture.h"
#include "viewer/shell/mapcontrol/dialogs/ColorMixer.h"
#include "viewer/shell/mapcontrol/dialogs/PaletteDialog.h"

namespace quorvel {
namespace {

using enum ColorPlace::Area;
const TPalentry Empty{255, 255, 255, "[empty]"}, Red{255, 0, 0, "red"}, Blue{0, 0, 255, "blue"};

class Mixing : public testing::Test {
 protected:
  Mixing() {
    palette.Colors.fill(Empty);
    ColorMixer::LoeschenMischtopf();
  }
  ViewerHome home;
  TColorpalette palette;
  ColorMixer mixer{ColorsDir, palette};
};

TEST_F(Mixing, AGradientBuildsOnItsRoundedSteps) {
  palette.Colors[2] = Red;
  palette.Colors[6] = palette.Colors[7] = Blue;
  for (const int withoutGap : {0, 6, 7}) {
    mixer.Select({Sets, withoutGap});
    EXPECT_FALSE(mixer.GradientEnd());
  }
  mixer.Select({Sets, 2});
  mixer.GenerateGradient();
  EXPECT_EQ(palette.Colors[3], (TPalentry{191, 0, 64, " R191G000B064"}));
  EXPECT_EQ(palette.Colors[5], (TPalentry{63, 0, 192, " R063G000B192"}));
}

TEST_F(Mixing, ColoursMoveOrAreCopiedByTheRulesOfTheirPlaces) {
  palette.Colors[3] = Red;
  mixer.Drop({Sets, 3}, {Sets, 12}, false);
  mixer.Drop({Sets, 12}, {Sets, 13}, true);
  EXPECT_EQ(std::tuple(palette.Colors[3], palette.Colors[12], palette.Colors[13]), std::tuple(Empty, Red, Red));
  EXPECT_EQ(palette.nrColors, 14);
  EXPECT_FALSE(mixer.Accepts({Sets, 12}, {Sets, 13}));
  EXPECT_FALSE(mixer.Accepts({Collection, 0}, {Sets, 0}));  // it has none yet

  ColorMixer::Mixtopf = {10, 200, 30, "unnamed color"};
  mixer.Drop({Mixer}, {Collection, 40}, true);
  mixer.Drop({Mixer}, {Sets, 12}, false);
  EXPECT_EQ(mixer.globalColorPot.Colors[0].Colorname + palette.Colors[12].Colorname, " R10G200B30 R010G200B030");
  EXPECT_EQ(ColorMixer::Mixtopf.Green, 255);

  mixer.Select({Collection, 0});
  mixer.MoveToSet(0);
  EXPECT_EQ(std::pair(palette.Colors[0].Green, palette.Colors[1]), std::pair(200, Empty));

  const ScriptedUser user;
  mixer.globalColorPot.nrColors = 100;
  mixer.Drop({Sets, 13}, {Collection, 100}, false);
  EXPECT_EQ(user.Seen, std::vector<std::string>{"Sorry, the color pot is full!"});
  EXPECT_EQ(palette.Colors[13], Red);
}

TEST_F(Mixing, NoFileIsSpoiledByTheCollection) {
  const std::string oldText = "Old\r\n1\r\nRGB\r\n001 002 003 Dark\r\n";
  mixer.OpenCollection(home.Write("old.COL", oldText));
  EXPECT_THROW(mixer.OpenCollection(home.Write("letter.COLX", "Dear Sir")), std::runtime_error);
  mixer.Confirm();
  EXPECT_EQ(home.Read("old.COL"), oldText);
  EXPECT_EQ(home.Read("letter.COLX"), "Dear Sir");
  ASSERT_TRUE(palette.ReadPalettefromXFile(home / "old.COLX"));
  EXPECT_EQ(palette.Colors[0].Colorname, "Dark");
}

TEST_F(Mixing, OnlyThePaletteItselfIsReplacedUnasked) {
  palette.nrColors = 3;
  const std::string mine = home / "mine.COLX", own = PalettesDir + "/Default.COLX";
  for (const std::string& file : {mine, own}) palette.WritePalettetoXFile(file, "");
  const std::string before = home.Read("mine.COLX");
  home.Write("letter.COLX", "Dear Sir");
  palette.nrColors = 5;
  ScriptedUser user({"Cancel", "Cancel", "Cancel"});
  for (const char* named : {"letter.COLX", "mine.COL", "elsewhere/Default.COLX"}) {
    palette.name = home / named;
    mixer.SavePalette();
  }
  EXPECT_EQ(home.Read("letter.COLX") + home.Read("mine.COLX"), "Dear Sir" + before);
  palette.name = mine;
  mixer.SavePalette();
  ASSERT_TRUE(palette.ReadPalettefromXFile(own));
  EXPECT_EQ(palette.nrColors, 3);
  ASSERT_TRUE(palette.ReadPalettefromXFile(mine));
  EXPECT_EQ(palette.nrColors, 5);
}

void Drag(QWidget& from, QWidget& onto, int y) {
  const QPoint end = from.mapFromGlobal(onto.mapToGlobal(QPoint(20, y)));
  QTest::mousePress(&from, Qt::LeftButton);
  QMouseEvent move(QEvent::MouseMove, end, from.mapToGlobal(end), Qt::NoButton, Qt::LeftButton, {});
  QApplication::sendEvent(&from, &move);
  QTest::mouseRelease(&from, Qt::LeftButton, {}, end);
}

TEST_F(MapControl, APaletteMixedSavedAndChosenAgainColoursTheMap) {
  Open(false);
  const ScriptedUser user({"OK"});
  InNextDialog(
      [] {
        Control<QAbstractButton>("Neu1").click();
        auto& set = Control<QWidget>("leg1image");
        for (const int y : {12, set.height() - 1}) {  // below the last row is still the last row
          Control<QSlider>("se_redvalue").setValue(10);
          Control<QSlider>("se_bluevalue").setValue(y);
          Drag(Control<QWidget>("Mixtopffeld"), set, y);
        }
        Type(Control<QLineEdit>("e_aktPalRemark"), "Mine");
        Control<QAbstractButton>("Palettespeichern").click();
      },
      QDialogButtonBox::Cancel);
  Click("btEditDalayerColors");
  EXPECT_TRUE(FileExists(PalettesDir + "/NEW.COLX"));
  EXPECT_EQ(std::pair(map.DataPalette.Colors[9].Red, map.DataPalette.Colors[10]), std::pair(10, Empty));

  map.DataPalette.Colors.fill(Red);
  InNextDialog([] { EXPECT_EQ(Control<QListWidget>("lb_palettelist").currentItem()->text(), "Mine"); },
               QDialogButtonBox::Ok);
  Click("btSelectDatalayerPalette");
  map.Datalayer.Legend.firstcolor = 0;
  map.Datalayer.Data(0, 0) = 5;  // all others have the lowest value, and so the first colour
  QImage page(725, 525, QImage::Format_RGB32);
  map.PlotOn(page);
  const TMapRect core = layout.MapCore;
  EXPECT_EQ(page.pixel((core.x1 + core.x2) / 8, (core.y1 + core.y2) / 8), qRgb(10, 255, 12));
}

TEST_F(Mixing, AFolderWithoutPalettesOffersNone) {
  InNextDialog([] { EXPECT_EQ(Control<QListWidget>("lb_palettelist").item(0)->text(), "No palette found"); },
               QDialogButtonBox::Ok);
  EXPECT_EQ(TdlgSelectPalette::execute(PalettesDir, ""), "");
}

}  // namespace
}  // namespace quorvel
