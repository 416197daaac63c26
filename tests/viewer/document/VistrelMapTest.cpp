#include <gmock/gmock.h>

#include <QClipboard>
#include <QMimeData>

#include "tests/common/TemporaryFolder.h"
#include "tests/viewer/document/support/SampleMap.h"
#include "viewer/map2d/metafile/MetafilePicture.h"
#include "viewer/map2d/page/Canvas.h"

namespace quorvel {
namespace {

// 5 x 3 cells, of which the upper right one is red and all others are blue.
class VistrelMap : public testing::Test {
 protected:
  VistrelMap() {
    map.DataPalette.Colors[10] = {0, 0, 255};
    map.DataPalette.Colors[19] = {255, 0, 0};
    map.SetData(lcData, 4, 0, 1);
  }
  ~VistrelMap() override { GlobalMap.reset(); }

  TColor InCell(const QImage& page, int i, int j) const {
    const double scale = double(page.width()) / MapPageWidth;
    return FromRgb(page.pixel(map.Maplayout._xc[i] * scale, map.Maplayout._yc[j] * scale));
  }
  void ExpectTheMap(const QImage& page) const {
    EXPECT_EQ(std::tuple(InCell(page, 4, 0), InCell(page, 4, 2), InCell(page, 0, 0)),
              std::tuple(clRed, 0xFF0000, 0xFF0000));
  }

  TVistrelMap& map = FreshMap(5, 3, 10);
  QImage picture{580, 420, QImage::Format_RGB32};
};

TEST_F(VistrelMap, LayerCodesNameTheirArraysAndSizingKeepsTheValues) {
  for (int code = 0; code <= 21; ++code) {
    map.SetData(code, 5, 3, code);
    for (const auto& [i, j] : {std::pair{-1, 0}, {6, 0}, {0, 4}}) map.SetData(code, i, j, 7);
  }
  MapGridsX = 9;
  map.SizeArrays();
  map.ClearData(lcContour);
  EXPECT_THAT((std::array{map.Datalayer.Data(5, 3), map.Speciallayer.Data(5, 3), map.Vectorlayer.Data(5, 3),
                          map.Vectorlayer.Data2(5, 3), map.Contourlayer.Data(5, 3), map.Symbollayer.Data(5, 3),
                          map.Datalayer.HelperData1.Data(5, 3), map.Datalayer.HelperData2.Data(5, 3)}),
              testing::ElementsAre(1, 2, 3, 4, 0, 6, 7, 8));
  EXPECT_EQ(map.Datalayer.HelperData2.Data.SizeI(), 10);
  EXPECT_FALSE(map.Particle3D.Data.IsSized());
}

TEST_F(VistrelMap, VisibleLegendsAreStackedAroundTheMiddleOfTheCore) {
  map.Datalayer.Legend.numbercolors = 6;
  map.Datalayer.Legend.ShowMinMaxData = false;
  map.Symbollayer.legend.Visible = true;
  map.PlotOn(picture);
  const int top = (map.Maplayout.MapCore.y1 + map.Maplayout.MapCore.y2) / 2 - (300 + 150 + 400) / 2 + 50;
  EXPECT_EQ(std::tuple(map.Datalayer.Legend.Position.x1, map.Datalayer.Legend.Position.y1), std::tuple(2250, top));
  EXPECT_EQ(map.Symbollayer.legend.Position.y1, top + 450);
  EXPECT_EQ(map.Vectorlayer.Legend.Position, TArea2D{});
}

TEST_F(VistrelMap, TheKeyOfAnIsoSurfaceGoesWithIt) {
  MapGridsZ = 2;
  map.SetDefault3Dmap(5, 3, 2, 1, 1, 1);
  TIsoSurfaceLayerLegend& legend = map.IsoSurfaceLayer3D.legend;
  legend.Visible = legend.AddSurface();
  for (const float value : {0, 20}) {
    map.SetData(lcIsoSurface, 4, 2, 1, value);
    map.PlotOn(picture);
    EXPECT_EQ(legend.Position != TArea2D{}, value != 0);
  }
}

TEST_F(VistrelMap, LegendsThatAreTooTallShrinkBetweenTitleAndNorthArrow) {
  TSpeciallayerLegend& special = map.Speciallayer.legend;
  std::vector items(40, TSpecialDefinitions{.Color = clFuchsia, .Visible = true});
  items.back().DrawingStyle = int(FillStyle::Cross);  // unscaled it would lie below the page
  special.SetItems(items);
  special.Visible = true;
  map.Datalayer.Legend.Title = "A\\title\\of\\five\\lines";
  QImage page(MapPageWidth, MapPageHeight, QImage::Format_RGB32);
  map.PlotOn(page);
  const TArea2D &upper = map.Datalayer.Legend.Position, &lower = special.Position;
  EXPECT_GT(upper.y1, 200) << "the subtitle's place";
  EXPECT_GT(lower.y1, upper.y2 + 20);
  EXPECT_NEAR(lower.y2, map.Maplayout.NorthArrow.Bounds().y1 - 30, 10);

  const auto hasItemColor = [&](int y) {
    for (int x = lower.x1 + 5; x < lower.x1 + 30; ++x)
      if (FromRgb(page.pixel(x, y)) == clFuchsia) return true;
    return false;
  };
  EXPECT_TRUE(hasItemColor(lower.y2 - 14));
  EXPECT_FALSE(hasItemColor(lower.y2 + 10));
}

TEST_F(VistrelMap, SpecialCellsLieOverTheDataAndSymbolsOverBoth) {
  map.Speciallayer.legend.SetItems(std::array{TSpecialDefinitions{.Color = clFuchsia, .ID = 1, .Visible = true}});
  map.Symbollayer.Data.Fill(-999);
  map.Symbollayer.Visible = true;
  for (const int i : {1, 2}) map.SetData(lcSpecial, i, 1, 1);
  map.SetData(lcSymbol, 2, 1, 100);
  map.PlotOn(picture);
  ExpectTheMap(picture);
  EXPECT_EQ(std::tuple(InCell(picture, 1, 1), InCell(picture, 2, 1)), std::tuple(clFuchsia, clBlack));
  EXPECT_EQ(map.Maplayout.mycanvas, nullptr);
}

TEST_F(VistrelMap, TheExtensionChoosesTheKindOfMetafile) {
  const TemporaryFolder folder;
  for (const auto& [name, start] : {std::pair{"a.Wmf", "\xD7\xCD"}, {"a.emf", "\x01"}, {"a", "\x01"}}) {
    map.maptoWMF(folder / name);
    EXPECT_TRUE(folder.Read(name).starts_with(start)) << name;
    picture.fill(Qt::white);
    QPainter painter(&picture);
    LoadMetafile(folder / name)->Draw(painter, picture.rect());
    ExpectTheMap(picture);
  }
  EXPECT_THROW(map.maptoWMF(folder / "missing/a.emf"), std::runtime_error);
}

TEST_F(VistrelMap, TheClipboardGetsAMetafileAndAPicture) {
  map.maptoCLP();
  EXPECT_TRUE(QGuiApplication::clipboard()->mimeData()->data("image/x-wmf").startsWith("\xD7\xCD"));
  ExpectTheMap(QGuiApplication::clipboard()->image());
}

TEST_F(VistrelMap, PrintsAtAShareOfTheLargestSizeThatFits) {
  for (const auto& [percent, width] : {std::pair{100, 580}, {50, 290}, {0, 580}}) {
    QImage sheet(900, 420, QImage::Format_RGB32);
    sheet.fill(Qt::white);
    map.printmap(sheet, percent);
    ExpectTheMap(sheet.copy(0, 0, width, 420));
  }
}

}  // namespace
}  // namespace quorvel
