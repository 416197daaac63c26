#pragma once

#include <QWidget>
#include <optional>
#include <string>
#include <vector>

class QChartView;

namespace quorvel {

struct ChartPoint {
  double x = 0, y = 0;     // a point that is not finite is left out
  std::string label = {};  // stands on the bottom axis in place of x; the name of a slice
};

struct ChartSeries {
  enum Kind { Line, Bars, Pie } kind = Line;  // a pie stands alone and takes y for the size of a slice
  std::string title = {};
  std::vector<ChartPoint> points = {};
  std::optional<int> colour = {};  // 0x00BBGGRR; without one, the next of the chart's own
  bool rightAxis = false;
  bool marks = false;  // a cross on each point of a line
};

struct ChartAxis {
  std::string title = {};
  std::optional<double> minimum = {}, maximum = {};  // without them the axis follows the data
};

// What a chart shows, as plain data that logic makes and tests compare.
struct ChartContent {
  std::string title = {};
  std::vector<ChartSeries> series = {};
  ChartAxis bottom = {}, left = {}, right = {};
  enum Legend { NoLegend, LegendBelow, LegendRight } legend = NoLegend;
  std::string legendTitle = {};
};

// Lines on two vertical axes, bars, or a pie.
class Chart : public QWidget {
 public:
  Chart();
  void Show(ChartContent content);
  const ChartContent& Content() const { return content_; }
  void Paint(QPainter& painter, const QRectF& area);  // as it is shown, for a picture or a metafile

 private:
  QChartView* view_;
  ChartContent content_;
};

}  // namespace quorvel
