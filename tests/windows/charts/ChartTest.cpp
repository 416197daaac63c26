#include <gtest/gtest.h>

#include <QTest>
#include <QtWidgets>
#include <cmath>

#include "windows/charts/Chart.h"

namespace quorvel {
namespace {

QImage Picture(const ChartContent& content) {
  Chart chart;
  chart.resize(600, 400);
  chart.show();
  EXPECT_TRUE(QTest::qWaitForWindowExposed(&chart));
  chart.Show(content);
  QImage image(chart.size(), QImage::Format_RGB32);
  QPainter painter(&image);
  chart.Paint(painter, image.rect());
  return image;
}

// The rows of a column of the picture that have the colour.
std::vector<int> Rows(const QImage& image, int x, QColor colour) {
  std::vector<int> rows;
  for (int y = 0; y < image.height(); ++y)
    if (image.pixelColor(x, y) == colour) rows.push_back(y);
  return rows;
}

TEST(Chart, BarsAndLinesShareTheirScales) {
  const QImage image = Picture({.title = "bars",
                                .series = {{ChartSeries::Bars, "bars", {{5, 10}, {15, 40}}, 0x0000FF},
                                           {ChartSeries::Line, "line", {{0, 10}, {NAN, 1}, {20, 10}}, 0xFF0000}},
                                .left = {"N", 0, 50}});
  const auto low = Rows(image, 170, Qt::red), high = Rows(image, 450, Qt::red), line = Rows(image, 450, Qt::blue);
  ASSERT_FALSE(low.empty() || high.empty() || line.empty());
  EXPECT_NEAR(static_cast<double>(high.size()) / low.size(), 4, 0.2);
  EXPECT_NEAR(line.front(), low.front(), 3);
}

TEST(Chart, RightAxisHasItsOwnScale) {
  const QImage image =
      Picture({.title = "lines",
               .series = {{ChartSeries::Line, "a <b>", {{0, 1, "10:00"}, {30, 1, "11:00"}, {60, 1, "10:00"}}, 0x0000FF},
                          {ChartSeries::Line, "b", {{0, 500}, {60, 500}}, 0xFF0000, true, true}},
               .left = {"°C", 0, 2},
               .right = {"W", 0, 4000},
               .legend = ChartContent::LegendRight,
               .legendTitle = "Legend"});
  const auto left = Rows(image, 200, Qt::red), right = Rows(image, 200, Qt::blue);
  ASSERT_FALSE(left.empty() || right.empty());
  EXPECT_LT(left.front(), right.front());
}

TEST(Chart, SlicesOfAPieFollowTheirShares) {
  const QImage image =
      Picture({.title = "pie", .series = {{ChartSeries::Pie, "", {{0, 75, "Cars"}, {0, 25, "Buses"}}}}});
  EXPECT_EQ(image.pixel(360, 150), image.pixel(240, 280));
  EXPECT_NE(image.pixel(360, 150), image.pixel(240, 150));
}

}  // namespace
}  // namespace quorvel
