#include <gmock/gmock.h>

#include "tests/viewer/document/support/DamagedFiles.h"
#include "viewer/base/ValueStream.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/files/MapFormat.h"
#include "viewer/document/files/Records.h"

namespace quorvel {
namespace {

// A 3D map of 3 x 2 x 2 cells. Each line holds values for the versions from the first number on, up to the second one
// if there is one: T and F, integers, floats with a point, and texts. "3x" repeats the rest of the line.
const char* const OldMap = R"(
141 : Head Sub 1 Line 1 0 255 65280
100 149 : 10x 255 7 Item T
151 : 10
150 151 : 10x T 7 255 3 1 0 T F 0 0 1 1 0.5 Item
152 : 10x T 7 255 3 1 0 T F 0 0 1 1 0.5 Item 0
100 : T T Specials 1 2 set.sld   T T 1 2 Wind 0.5 m/s 4 255 T
109 : T
131 : F
109 : 1 9000 2.0 T T F 10 1 5
100 : F F none 1 2 3 4 5 6 T
107 : T 0.0 9.0 3.0 255 F
110 : 1 2 T 5 1 K 2 T F T 1 0 1 2 3 4 5
120 : T Symbols F T -1.0 50.0 255 2 0.5 4 %
130 : 30.0 9.0 T F Sun 10.0 255 0
100 : Title Subtitle Left Right 1
101 : F
105 : Arial
100 : Heat °C T 1.0 2.0 -5.0 F 3 7 1 2 F
101 : F
132 : T
145 : T
100 : 0 0
131 : 50 50
100 : 2.0 3.0 5.0 6.0 East North
121 : 1.0 2.0
131 : 90 110
100 : 0 T 3 2 0 T 10.0 20.0 F T F
131 : 60 70
100 : 0.0 0 0 1 T unused T 0 F
101 : 0 0.0 0.0 0.0   0.0 0 0   T T   F F F 0.0 0.0 F 0 0.0   0.0 0 0   0 0 0 0
106 : F T 20.0 F
153 : legend
143 : F 255
133 : F F 10.0 20.0 1.0 2.0 3.0 F 0.25 30.0 0 0 0 0 0 F F F F F F
108 : 2x 255 0 0 1.5 T
108 : 8x 255 0 0 0.0 F
108 : T Levels K F F T 0
111 : F
108 : 0 0 1 2 3 4 5 6
100 : T T T F
107 : T
120 : T
100 : cells
100 : 1.0 a 2.0 b 3.0 c   4.0 d 5.0 e
144 : lastX lastY
102 : 2 T 1.0 2.0 3.0 4.0 5.0 6.0 7.0 8.0 9.0 10.0 11.0 12.0 F
134 : T
134 : 12x 1.0 2.0 3.0
140 : T T 2 1 0 2 8.5   3 0 0 0 1.0   0 0 0 3 1.0   -1   Walls °C T 1.0 2.0 -7.0 F 3 7 1 2 F T T
142 : T
102 : 0.5 1.5
)";

void WriteValue(TWriter& writer, const QString& word) {
  bool isInteger = false, isFloat = false;
  const int integer = word.toInt(&isInteger);
  const double real = word.toDouble(&isFloat);
  if (word == "T" || word == "F") return writer.WriteBoolean(word == "T");
  isInteger ? writer.WriteInteger(integer) : isFloat ? writer.WriteFloat(real) : writer.WriteString(word.toStdString());
}

void WriteCells(TWriter& writer, int version) {
  for (int cell = 0; cell < 6; ++cell) {
    for (int layer = 1; layer <= (version >= 120 ? 6 : version >= 107 ? 5 : 4); ++layer) {
      writer.WriteFloat(10 * layer + cell);
      if (layer == 2 && version > 153) writer.WriteBoolean(cell == 5);
    }
  }
}

std::string OldFile(int version) {
  std::string bytes(2533, '\0');
  bytes[0] = bytes[12] = 1, bytes[8] = 2;
  bytes.replace(48, 4, "\x03Old").replace(48 + 51, 1, "\x02").replace(48 + 53 + 24, 7, "\x01\x02\x03\x03Sky");
  TWriter writer([&](std::string_view piece) { bytes += piece; });
  writer.WriteInteger(version);
  for (const QString& line : QString(OldMap).split('\n', Qt::SkipEmptyParts)) {
    const QStringList range = line.section(" : ", 0, 0).split(' ');
    if (version < range[0].toInt() || version > range.value(1, "999").toInt()) continue;
    QStringList words = line.section(" : ", 1).split(' ', Qt::SkipEmptyParts);
    if (words[0] == "cells") {
      WriteCells(writer, version);
    } else if (words[0] == "legend") {
      RecordStream stream(writer);
      TMap2D other;
      Transfer(stream, other.Datalayer.Legend);
    } else {
      const bool repeated = words[0][0].isDigit() && words[0].endsWith('x');
      for (int times = repeated ? words.takeFirst().chopped(1).toInt() : 1; times > 0; --times)
        for (const QString& word : words) WriteValue(writer, word);
    }
  }
  writer.Flush();
  return bytes;
}

class OldMaps : public testing::Test {
 protected:
  ~OldMaps() override { GlobalMap.reset(); }
  std::string File(int version) { return folder.Write("old.VSM", OldFile(version)); }

  TemporaryFolder folder;
};

TEST_F(OldMaps, EveryVersionIsReadToItsEnd) {
  for (int version = 100; version <= 154; ++version) {
    SCOPED_TRACE(version);
    TVistrelMap& map = SampleMap(2, 5, 0);
    ASSERT_TRUE(LoadOldMap(map, File(version), false));
    ASSERT_TRUE(ArraysFitTheGrid(map));
    EXPECT_EQ(std::tuple(map.Datalayer.Data(2, 0), map.Vectorlayer.Data2(0, 1), map.Maplayout.yspacing[1]),
              std::tuple(12, 43, 5));
    EXPECT_EQ(map.Symbollayer.hasData(), version >= 120);
    EXPECT_EQ(map.Maplayout.NorthArrow.Show, version >= 130);
    EXPECT_EQ(map.MapDescriptionLines, version > 140);
    EXPECT_EQ(map.Speciallayer.legend.SpecialDefinitions[9].Color3D, version < 150 ? 255 : 3);
    ASSERT_EQ(map.is3DMode, version > 101);
    EXPECT_TRUE(!map.is3DMode || map.Maplayout3D.zspacing[1] == 1.5);
    EXPECT_EQ(ExtractConnection.FilenameA, "");
  }
}

TEST_F(OldMaps, TheLastVersionBringsEveryGroup) {
  TVistrelMap& map = FreshMap();
  LoadOldMap(map, File(154), false);
  const TMapLayout& layout = map.Maplayout;
  EXPECT_EQ(layout.PlotArea, (TMapRect{1, 0, 2, 1}));
  EXPECT_EQ(std::tuple(map.DataPalette.name, map.DataPalette.nrColors), std::tuple("Old", 2));
  EXPECT_EQ(map.DataPalette.Colors[1], (TPalentry{1, 2, 3, "Sky"}));
  EXPECT_EQ(std::tuple(layout.Maintitle.caption, layout.ylabels[2], layout.ViewFrame.y1, layout.NorthArrow.ArrowSize),
            std::tuple("Title", "lastY", 70, 0.5));
  EXPECT_EQ(std::tuple(map.Particlelayer.NrParticles, map.Particle3D.NrParticles2Use), std::tuple(5000, 5000));
  EXPECT_EQ(std::tuple(map.Speciallayer.Mask(2, 1), map.Contourlayer.contourlines.widthNegative), std::tuple(1, 5));
  EXPECT_EQ(std::tuple(map.Datalayer3D.Data(1, 0, 1), map.Datalayer3D.Legend.Title), std::tuple(8, "Heat"));
  EXPECT_THAT(map.FacadeLayer3D.Data(2, 1, 0), testing::ElementsAre(-7, -7, 8.5));
  EXPECT_EQ(map.IsoSurfaceLayer3D.settings.viewport, (TViewport3D{1, 3, 2, 4, 5, 6}));
  EXPECT_EQ(map.IsoSurfaceLayer3D.legend.VisibleSurfaces().size(), 2u);
}

TEST_F(OldMaps, NothingOfTheMapBeforeStays) {
  PalettesDir = folder.Path();
  FreshMap().DataPalette.WritePalettetoXFile(PalettesDir + "/Default.COLX", "");
  for (const int version : {100, 110, 130, 154}) {
    const auto loaded = [&](TVistrelMap& before) {
      LoadOldMap(before, File(version), false);
      return std::pair(Listing(before).all, UnsavedSettings(before));
    };
    const auto first = loaded(FreshMap());
    for (const int z : {0, 3}) {
      ChangeUnsavedSettings(SampleMap(6, 3, z, 1));
      const auto next = loaded(*GlobalMap);
      EXPECT_THAT(next.first, testing::ElementsAreArray(first.first)) << version << " after " << z;
      EXPECT_EQ(next.second, first.second) << version << " after " << z;
    }
  }
}

TEST_F(OldMaps, AStyleLeavesTheContentAlone) {
  for (const int z : {0, 3}) {
    TVistrelMap& map = SampleMap(2, 5, z);
    const Listing before(map);
    ASSERT_TRUE(LoadOldMap(map, File(154), true));
    EXPECT_EQ(Listing(map).own, before.own);
    EXPECT_EQ(std::tuple(map.is3DMode, map.Maplayout.GlobalFontname, map.FacadeLayer3D.Legend.numbercolors),
              std::tuple(z > 0, "Arial", 7));
  }
}

TEST_F(OldMaps, PreviewsBeginWithVersion141) {
  const TPreviewMap early = *ReadOldMapPreview(File(140)), late = *ReadOldMapPreview(File(141));
  EXPECT_EQ(std::tuple(early.maintitle, early.picture.pixel(5, 5)), std::tuple("(old format)", qRgb(255, 255, 255)));
  EXPECT_EQ(std::tuple(late.subtitle, late.Mapdescription.at(0), late.picture.pixel(1, 0)),
            std::tuple("Sub", "Line", qRgb(0, 255, 0)));
}

TEST_F(OldMaps, DamagedOnesLeaveAUsableMap) { ExpectDamageToBeSurvived(OldFile(154), 2500, ".VSM"); }

}  // namespace
}  // namespace quorvel
