#include <gmock/gmock.h>

#include "tests/viewer/map2d/support/TestPage.h"
#include "viewer/base/ViewerGlobals.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::FloatEq;

TMapLayout Measured(int x, int y, float size) {
  TMapLayout layout;
  layout.ResetMapLayout(x, y, size, size);
  layout.SetMapHelperGeometry();
  layout.SetupDimensions();
  return layout;
}

TEST(Layout, TheCoreReachesOneStepIntoTheMargin) {
  const TMapLayout layout = Measured(100, 100, 1);
  EXPECT_EQ(layout.MapHelperGeometry, (TMapRect{250, 100, 2050, 1750}));
  EXPECT_EQ(layout.MapCore, (TMapRect{374, 149, 1925, 1700}));
}

TEST(Layout, EveryExtentStaysInItsRoom) {
  for (const float size : {0.f, -1.f, 1e-9f, 200.f, 1e7f, NAN}) {
    const TMapLayout layout = Measured(100, 100, size);
    EXPECT_TRUE(layout.MapHelperGeometry.Contains(layout.MapCore.x1, layout.MapCore.y1)) << size;
    EXPECT_TRUE(layout.MapHelperGeometry.Contains(layout.MapCore.x2, layout.MapCore.y2)) << size;
    EXPECT_GE(layout.MapCore.y2 - layout.MapCore.y1, 1550) << size;
  }
}

TEST(Layout, DistancesLeadToTheCentresOfUnevenCells) {
  TMapLayout layout = Measured(3, 3, 1);
  layout.xspacing = layout.yspacing = {0.4f, 0.4f, 2, 0};
  layout.SetupDimensions();
  EXPECT_THAT(std::span(layout.DistOrigin_xm).first(3), ElementsAre(FloatEq(0.2f), FloatEq(0.6f), FloatEq(1.8f)));
  EXPECT_THAT(std::span(layout.DistOrigin_ym).first(3), ElementsAre(FloatEq(2.6f), FloatEq(2.2f), FloatEq(1)));
  layout.OriginAtTop = true;
  layout.SetupDimensions();
  EXPECT_FLOAT_EQ(layout.DistOrigin_ym[2], 1.8f);
}

TEST(Layout, FindsTheCellUnderAPointUpToTheCoresEdge) {
  const TMapLayout layout = Measured(47, 31, 1.3f);
  const TMapRect& core = layout.MapCore;
  EXPECT_EQ(layout.FindGridbyPixel(layout._xc[40], layout._yc[2]), (TMapPoint{40, 2}));
  EXPECT_EQ(layout.FindGridbyPixel(core.x2, core.y2), (TMapPoint{46, 30}));
  EXPECT_EQ(layout.FindGridbyPixel(core.x2 + 1, core.y1), NoCell);
  EXPECT_EQ(layout.FindGridbyUnit(1.3f, 1.31f), (TMapPoint{0, 1}));
  EXPECT_EQ(layout.FindGridbyUnit(1, -0.1f), NoCell);
}

TEST(Layout, ResetLabelsColumnsFromTheLeftAndRowsFromTheBottom) {
  const TMapLayout layout = Measured(3, 2, 2);
  EXPECT_THAT(layout.xlabels, ElementsAre("0.00", "2.00", "4.00", ""));
  EXPECT_THAT(layout.ylabels, ElementsAre("4.00", "2.00", "0.00"));
}

TEST(Layout, BothAxesHaveALongTickAtEveryLabelOfAFineGrid) {
  TestPage page;
  TMapLayout& layout = page.layout;
  layout.ResetMapLayout(40, 30, 0.3f, 0.1f);
  layout.XAxisStyle.labelFreq = 3;
  layout.YAxisStyle.labelFreq = 0.5;
  page.Draw([&] { layout.LabelXAxis(), layout.LabelYAxis(); });
  const auto marked = [&](int x, int y) { return !page.Ink({x - 1, y - 1, 3, 3}).isEmpty(); };
  for (int i = 0; i <= 40; ++i) EXPECT_EQ(marked(layout._xup[i], layout.MapCore.y2 + 20), i % 10 == 0) << i;
  for (int j = 0; j <= 30; ++j) EXPECT_EQ(marked(layout.MapCore.x1 - 20, layout._yup[j]), j % 5 == 0) << j;
}

TEST(Texts, WrapAtBreakPointsAndLeaveAPathWhole) {
  EXPECT_THAT(WrapText("one two three", 7), ElementsAre("one two", "three"));
  EXPECT_THAT(WrapText("long-wave flux", 7), ElementsAre("long-", "wave", "flux"));
  EXPECT_THAT(WrapText("a\\b c d\\", 3), ElementsAre("a", "b c", "d", ""));
  EXPECT_THAT(WrapText("in /a/very/long/path now", 5), ElementsAre("in", "/a/very/long/path", "now"));
  EXPECT_THAT(WrapText("°°° °", 5), ElementsAre("°°° °"));
}

TEST(Texts, MacrosAreReplacedAndAllElseStays) {
  TMapLayout layout;
  const std::string title = "Wind %n";
  layout.DataLegendTitle = &title;
  layout.figureNumber = "2a";
  MapFileName = "/maps/park.VSMX";
  EXPECT_EQ(layout.ExpandTextMacros("%N: %LD (%f, %F) %n"), "Figure 2a: Wind %n (park.VSMX, /maps/park.VSMX) 2a");
  EXPECT_EQ(layout.ExpandTextMacros("50 % of %Lx, %%n, 7%"), "50 % of %Lx, %%n, 7%");
  layout.language = TMapLayout::German;
  EXPECT_EQ(layout.ExpandTextMacros("%N"), "Abbildung 2a");
}

TEST(Texts, CoordinatesAreSplitAsOnTopographicMaps) {
  EXPECT_EQ(SplitCoordinateLabel(5403045).first, "54");
  EXPECT_EQ(SplitCoordinateLabel(5403045).second, "03,045");
  EXPECT_EQ(SplitCoordinateLabel(99999.7).second, "99,999");
}

TEST(Primitives, AnglesAndTurns) {
  for (const auto& [x, y, angle] : {std::array{-1, 0, 180}, {0, -2, 270}, {1, -1, 315}, {0, 0, 0}, {-1, 1, 135}})
    EXPECT_FLOAT_EQ(VectorAngle(x, y), angle);
  float x = 0, y = 0;
  RotateAndTilt(1, 0, 0, 90, 0, x, y);
  EXPECT_NEAR(x, 0, 1e-6);
  EXPECT_NEAR(y, -1, 1e-6);
}

TEST(Primitives, TheNorthArrowTurnsAgainstTheMapsRotation) {
  TestPage page;
  TMapNorthArrow& arrow = page.layout.NorthArrow;
  arrow.mapRotation = 90;
  page.Draw([&] { arrow.Draw(*page.layout.mycanvas); });
  EXPECT_EQ(page.At(2500 - 90, 1800), clBlack);
  EXPECT_EQ(page.At(2500, 1800 - 70), clSilver);
}

TEST(Canvas, CellsMeetWithoutSeamsAtEveryZoom) {
  TestPage page;
  page.layout.PixelUnitFixed = 101.3f;
  page.data.Data(2, 1) = 1;
  page.Measure();
  for (const double zoom : {0.83, 2.5, 7.3}) {
    QImage picture(QSize(MapPageWidth, MapPageHeight) / zoom, QImage::Format_RGB32);
    picture.fill(Qt::white);
    picture.setDevicePixelRatio(zoom < 1 ? 2 : 1);
    (PageCanvas(page.layout, picture), page.data.DrawLayer());
    const TMapRect& core = page.layout.MapCore;
    std::set<TColor> colors;
    for (int x = core.x1 / zoom + 2; x < core.x2 / zoom - 2; ++x)
      for (int y = core.y1 / zoom + 2; y < core.y2 / zoom - 2; ++y) colors.insert(FromRgb(picture.pixel(x, y)));
    EXPECT_THAT(colors, ElementsAre(page.Entry(10), page.Entry(19))) << zoom;
  }
}

TEST(Layout, LongLabelsAndFootnotesLeaveTheirNeighboursRoom) {
  TestPage page;
  TMapLayout& layout = page.layout;
  layout.YAxisStyle = {.labelFreq = 1, .Origin = 5703045, .labeloffset = 120, .name = ""};
  layout.bodytext1.caption = layout.bodytext2.caption = std::string(100, 'M');
  page.Draw([&] { layout.LabelYAxis(), layout.DrawMapFootnote(); });
  const int titleRight = layout.MapCore.x1 - 180;
  EXPECT_NEAR(page.Ink({0, 0, layout.MapCore.x1, 2000}).left(), titleRight + 10, 8);
  EXPECT_TRUE(page.Ink({MapPageWidth / 2 - 15, 2010, 30, 80}).isEmpty());
  EXPECT_FALSE(page.Ink({MapPageWidth / 2 - 50, 2010, 30, 80}).isEmpty());
}

TEST(Canvas, ATextStaysInItsRoom) {
  TestPage page;
  page.Draw([&] { page.layout.mycanvas->TextOut(100, 100, std::string(60, 'M'), 300); });
  EXPECT_NEAR(page.Ink({0, 50, 2000, 150}).right(), 400, 3);
}

}  // namespace
}  // namespace quorvel
