#include <gmock/gmock.h>

#include <QBuffer>
#include <QSvgGenerator>
#include <QXmlStreamReader>

#include "tests/viewer/map2d/support/TestPage.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

class DataLayer : public testing::Test, protected TestPage {
 protected:
  void UseStepsOfOne() {
    legend.autoscale = false;
    legend.firstvalueLegend = 0;
  }

  TDatalayerLegend& legend = data.Legend;
};

TEST_F(DataLayer, ValuesFallIntoSteps) {
  UseStepsOfOne();
  const std::tuple<float, int, float> cases[] = {{0.5, 10, 0.5}, {3.25, 13, 0.25}, {42, 19, 0}, {-5, 10, 0},
                                                 {9.5, 19, 0},   {1e38f, 19, 0},   {NAN, 10, 0}};
  for (const float step : {1.f, 0.f, -2.f}) {
    legend.Stepsize = step;
    for (const auto& [value, index, fraction] : cases) {
      EXPECT_EQ(legend.QueryColorbyValue(value).index, index) << value;
      EXPECT_EQ(legend.QueryColorbyValue(value).fraction, fraction) << value;
    }
  }
  legend.invertLegendColors = true;
  EXPECT_EQ(legend.QueryColorbyValue(0.5).index, 19);
  legend.numbercolors = 0;
  EXPECT_EQ(legend.QueryColorbyValue(7).index, 10);
}

TEST_F(DataLayer, MixedColoursRunSteadilyInBothDirections) {
  UseStepsOfOne();
  legend.multicolor = true;
  for (int half = 0; half <= 18; ++half) {
    legend.invertLegendColors = false;
    EXPECT_EQ(GreenOf(legend.GetBrushColor(half / 2.f)), 20 + half);
    legend.invertLegendColors = true;
    EXPECT_EQ(GreenOf(legend.GetBrushColor(half / 2.f)), 38 - half);
  }
}

TEST_F(DataLayer, TheRangeLeavesOutObstaclesAndMissingValues) {
  data.Data.Fill(20'000);
  SetRows(data.Data, {{10'000, 30'000, -999, NAN, 5}});
  special.Data(4, 0) = 2;
  data.FindMinMax();
  EXPECT_EQ(std::tuple(legend.firstvalueLegend, legend.Stepsize, data.MaxValue), std::tuple(10'000, 2000, 30'000));
  data.Data.Fill(-999);
  data.FindMinMax();
  EXPECT_EQ(std::tuple(legend.DataMinvalue, legend.DataMaxvalue, legend.Stepsize), std::tuple(9999, -1111, 1));
  special.Data.Fill(-5000);
  special.FindMinMax();
  EXPECT_EQ(special.MaxValue, -5000);
}

TEST_F(DataLayer, RowZeroIsOnTopWhereverTheOriginIs) {
  UseStepsOfOne();
  SetRows(data.Data, {{1, 2, -999, NAN, 3}, {0, 0, 0, 0, 0}, {7, 0, 0, 0, 9}});
  for (const bool originAtTop : {false, true}) {
    layout.OriginAtTop = originAtTop;
    Draw([&] { data.DrawLayer(); });
    EXPECT_EQ(std::tuple(InCell(0, 0), InCell(4, 0), InCell(0, 2)), std::tuple(Entry(11), Entry(13), Entry(17)));
    EXPECT_EQ(std::tuple(InCell(2, 0), InCell(3, 0)), std::tuple(clWhite, clWhite));
  }
}

TEST_F(DataLayer, CellsOutsideThePlotAreaAreAbsentOrGrey) {
  layout.SetDisplayArea(1, 0, 4, 2);
  Draw([&] { data.DrawLayer(); });
  EXPECT_EQ(InCell(0, 1), clWhite);
  layout.Drawgray = true;
  Draw([&] { data.DrawLayer(); });
  EXPECT_EQ(InCell(0, 1), MakeColor(26, 26, 26));
}

TEST_F(DataLayer, TransparentCellsAreCombinedWithThePage) {
  layout.DrawTransparent = true;
  data.Data(1, 0) = -999;
  Draw([&] {
    layout.mycanvas->Mark(Cell(0, 0) | Cell(1, 0), 0x0F0F0F);
    data.DrawLayer();
  });
  EXPECT_EQ(std::tuple(InCell(0, 0), InCell(1, 0), InCell(2, 0)),
            std::tuple(Entry(10) & 0x0F0F0F, 0x0F0F0F, Entry(10)));
}

TEST_F(DataLayer, TheLegendShowsItsStepsOrItsClasses) {
  legend.Position = {2250, 500};
  const auto boxOfRow = [&](int row) { return At(2300, 500 + 40 + 30 + 50 * row + 20); };
  legend.invertLegendColors = true;
  legend.nameDataUnit = std::string(40, 'W');
  Draw([&] { legend.Plot(false); });
  EXPECT_EQ(std::tuple(boxOfRow(0), boxOfRow(9), boxOfRow(10)), std::tuple(Entry(19), Entry(10), clWhite));
  EXPECT_EQ(legend.Position.y2, 570 + 500 + 20 + 40 + 70);
  EXPECT_LT(Ink({2200, 400, 700, 900}).right(), MapPageWidth - 50);

  legend.classifieddata = legend.multicolor = true;
  legend.Classification.DataClass = {{"low", 0, 1}, {"high", 1, 2}};
  Draw([&] { legend.Plot(false); });
  EXPECT_EQ(std::tuple(boxOfRow(1), boxOfRow(5)), std::tuple(Entry(18), clWhite));
  EXPECT_FALSE(legend.multicolor);
  EXPECT_EQ(legend.GetBrushColor(1), Entry(1));
}

TEST_F(DataLayer, TheLegendNamesTheBoundsOfEachStepOrItsClasses) {
  legend.autoscale = false;
  legend.firstvalueLegend = 20;
  legend.Stepsize = 0.5;
  legend.numbercolors = 4;
  legend.nrdigits = 1;
  legend.ShowMinMaxData = false;
  legend.Title = "T";
  legend.nameDataUnit = "K";
  const auto texts = [&] {
    QBuffer file;
    QSvgGenerator page;  // keeps texts as texts
    page.setOutputDevice(&file);
    page.setSize({MapPageWidth, MapPageHeight});
    (PageCanvas(layout, page), legend.Plot(false));

    std::vector<std::string> found;
    for (QXmlStreamReader svg(file.data()); !svg.atEnd(); svg.readNext())
      if (svg.isStartElement() && svg.name() == u"text")
        found.push_back(svg.readElementText().simplified().toStdString());
    return found;
  };
  EXPECT_THAT(texts(), ElementsAre("T", "below 20.5 K", "20.5 to 21.0 K", "21.0 to 21.5 K", "above 21.5 K"));
  EXPECT_EQ(std::tuple(legend.GetStepColor(20.4f), legend.GetStepColor(20.6f), legend.GetStepColor(21.6f)),
            std::tuple(Entry(10), Entry(11), Entry(13)));
  legend.multicolor = true;
  EXPECT_THAT(texts(), ElementsAre("T", "< 20.0 K", "20.5 K", "21.0 K", "> 21.5 K"));
  legend.classifieddata = true;
  legend.Classification.DataClass = {{"low", 0, 1}, {"high", 1, 2}};
  EXPECT_THAT(texts(), ElementsAre("T", "low", "high", "All other values"));
}

}  // namespace
}  // namespace quorvel
