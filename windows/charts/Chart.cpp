#include "windows/charts/Chart.h"

#include <QAreaSeries>
#include <QCategoryAxis>
#include <QChartView>
#include <QLegendMarker>
#include <QLineSeries>
#include <QPieSeries>
#include <QtWidgets>
#include <cmath>
#include <map>

#include "windows/Theme.h"

namespace quorvel {
namespace {

constexpr double BarWidth = 0.95;  // of the distance to the next bar
constexpr std::size_t MostAxisLabels = 8;

// The chart library reads all its texts as markup.
QString Plain(const std::string& text) { return QString::fromStdString(text).toHtmlEscaped(); }

QColor OwnColour(std::size_t index) {
  constexpr std::array colours{0x3B7DC4, 0xE07B39, 0x4C9F70, 0xC94F5D, 0x8A6BBE, 0xD4A72C, 0x3FA7B5, 0x8C949E};
  return QColor(QRgb(colours[index % colours.size()]));
}

bool IsFinite(const ChartPoint& point) { return std::isfinite(point.x) && std::isfinite(point.y); }

struct Span {
  double low = INFINITY, high = -INFINITY;
  void Take(double value) { low = std::min(low, value), high = std::max(high, value); }
};

// Bars are drawn as the area under their outline: the library's own can't share a scale of numbers with a line.
QList<QPointF> BarOutline(const QList<QPointF>& tops) {
  const double distance = tops.size() > 1 ? (tops.last().x() - tops.first().x()) / (tops.size() - 1) : 1;
  QList<QPointF> outline;
  for (const QPointF& top : tops) {
    const double left = top.x() - distance * BarWidth / 2, right = top.x() + distance * BarWidth / 2;
    outline << QPointF(left, 0) << QPointF(left, top.y()) << QPointF(right, top.y()) << QPointF(right, 0);
  }
  return outline;
}

QList<QPointF> Corners(const ChartSeries& series) {
  QList<QPointF> points;
  for (const ChartPoint& point : series.points)
    if (IsFinite(point)) points << QPointF(point.x, point.y);
  return series.kind == ChartSeries::Bars ? BarOutline(points) : points;
}

QImage Cross(const QColor& colour) {
  QImage image(18, 18, QImage::Format_ARGB32_Premultiplied);
  image.fill(Qt::transparent);
  QPainter painter(&image);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(QPen(colour, 3));
  painter.drawLines({QLineF(1, 1, 17, 17), QLineF(1, 17, 17, 1)});
  return image;
}

QAbstractSeries* Drawn(const ChartSeries& series, const QList<QPointF>& corners, const QColor& colour) {
  auto* line = new QLineSeries;
  line->replace(corners);
  line->setPen(QPen(colour, 2));
  if (series.marks) {
    line->setLightMarker(Cross(colour));
    line->setMarkerSize(9);
  }
  if (series.kind == ChartSeries::Line) return line;
  auto* area = new QAreaSeries(line);
  line->setParent(area);
  area->setPen(QPen(Qt::transparent));
  area->setBrush(colour);
  return area;
}

// An axis with the labels of the points, as many as there is room for; none when they have no labels.
QValueAxis* LabelledAxis(const std::vector<ChartSeries>& allSeries) {
  std::map<double, std::string> labels;
  for (const ChartSeries& series : allSeries)
    for (const ChartPoint& point : series.points)
      if (std::isfinite(point.x) && !point.label.empty()) labels.emplace(point.x, point.label);
  if (labels.empty()) return nullptr;
  auto* axis = new QCategoryAxis;
  axis->setLabelsPosition(QCategoryAxis::AxisLabelsPositionOnValue);
  axis->setStartValue(labels.begin()->first - 1);
  const std::size_t step = (labels.size() + MostAxisLabels - 1) / MostAxisLabels;
  for (std::size_t index = 0; const auto& [x, label] : labels) {
    // The library drops a label that it has seen before, such as the same hour of the next day.
    if (index % step == 0) axis->append(Plain(label) + QString("<!--%1-->").arg(index), x);
    ++index;
  }
  return axis;
}

// The distance of round ticks: 1, 2 or 5 times a power of ten.
double TickDistance(double range) {
  const double rough = range / 8, power = std::pow(10, std::floor(std::log10(rough)));
  return power * (rough <= power ? 1 : rough <= 2 * power ? 2 : rough <= 5 * power ? 5 : 10);
}

void Scale(QValueAxis* axis, const ChartAxis& wanted, Span data, bool roundEnds) {
  if (data.low > data.high) data = {0, 1};
  double low = wanted.minimum.value_or(data.low), high = wanted.maximum.value_or(data.high);
  if (!std::isfinite(high - low)) low = data.low, high = data.high;
  if (high - low <= 1e-9 * std::abs(low)) {
    const double room = std::max(1.0, std::abs(low) / 100);
    high = low + room;
    if (!wanted.minimum) low -= room;
  }
  const double tick = TickDistance(high - low);
  if (roundEnds && !wanted.minimum) low = std::floor(low / tick) * tick;
  if (roundEnds && !wanted.maximum) high = std::ceil(high / tick) * tick;
  axis->setRange(low, high);
  axis->setTickAnchor(std::ceil(low / tick) * tick);
  axis->setTickInterval(tick);
  axis->setTickType(QValueAxis::TicksDynamic);
  const int decimals = std::max(0, static_cast<int>(-std::floor(std::log10(tick))));
  axis->setLabelFormat(decimals > 6 || tick > 1e6 ? "%.4g" : QString("%.%1f").arg(decimals));
}

QValueAxis* AddAxis(QChart& chart, QValueAxis* axis, Qt::Alignment side, const ChartAxis& wanted) {
  const QPalette palette = QApplication::palette();
  chart.addAxis(axis, side);
  axis->setTitleText(Plain(wanted.title));
  axis->setTitleFont(QApplication::font());
  axis->setTitleBrush(palette.text());
  axis->setLabelsFont(QApplication::font());
  axis->setLabelsBrush(palette.placeholderText());
  axis->setTruncateLabels(false);
  axis->setLinePenColor(palette.mid().color());
  axis->setGridLineColor(palette.mid().color());
  axis->setGridLineVisible(side == Qt::AlignLeft);
  return axis;
}

void AddLinesAndBars(QChart& chart, const ChartContent& content) {
  QValueAxis* labelled = LabelledAxis(content.series);
  QValueAxis* bottom = AddAxis(chart, labelled ? labelled : new QValueAxis, Qt::AlignBottom, content.bottom);
  const std::array vertical{AddAxis(chart, new QValueAxis, Qt::AlignLeft, content.left),
                            AddAxis(chart, new QValueAxis, Qt::AlignRight, content.right)};
  Span across;
  std::array<Span, 2> upwards;
  for (std::size_t index = 0; const ChartSeries& series : content.series) {
    const QList<QPointF> corners = Corners(series);
    for (const QPointF& corner : corners) across.Take(corner.x()), upwards[series.rightAxis].Take(corner.y());
    QAbstractSeries* drawn = Drawn(series, corners, series.colour ? ToQColor(*series.colour) : OwnColour(index++));
    drawn->setName(Plain(series.title));
    chart.addSeries(drawn);
    drawn->attachAxis(bottom);
    drawn->attachAxis(vertical[series.rightAxis]);
  }
  Scale(bottom, content.bottom, across, false);
  Scale(vertical[0], content.left, upwards[0], true);
  Scale(vertical[1], content.right, upwards[1], true);
  vertical[1]->setVisible(std::ranges::any_of(content.series, &ChartSeries::rightAxis));
  vertical[0]->setVisible(content.series.empty() || !std::ranges::all_of(content.series, &ChartSeries::rightAxis));
}

void AddPie(QChart& chart, const ChartSeries& series) {
  auto* pie = new QPieSeries;
  pie->setPieSize(0.9);
  chart.addSeries(pie);
  for (std::size_t index = 0; const ChartPoint& point : series.points) {
    QPieSlice* slice = pie->append(Plain(point.label), IsFinite(point) ? std::max(0.0, point.y) : 0);
    slice->setColor(OwnColour(index++));
    slice->setBorderColor(QApplication::palette().base().color());
  }
}

// The library's legend has no title: ours is a first entry without a sign.
void AddLegendTitle(QChart& chart, const std::string& title) {
  auto* entry = new QLineSeries;
  entry->setName("<b>" + Plain(title) + "</b>");
  chart.addSeries(entry);
  QLegendMarker* sign = chart.legend()->markers(entry).first();
  sign->setPen(QPen(Qt::transparent));
  sign->setBrush(Qt::transparent);
}

QChart* MakeChart(const ChartContent& content) {
  const QPalette palette = QApplication::palette();
  QFont titleFont = QApplication::font();
  titleFont.setWeight(QFont::DemiBold);
  auto* chart = new QChart;
  chart->setTitle(Plain(content.title));
  chart->setTitleFont(titleFont);
  chart->setTitleBrush(palette.text());
  chart->setBackgroundBrush(palette.base());
  chart->setBackgroundRoundness(0);
  chart->setMargins({6, 6, 12, 6});
  chart->layout()->setContentsMargins(0, 0, 0, 0);
  chart->legend()->setVisible(content.legend != ChartContent::NoLegend);
  chart->legend()->setAlignment(content.legend == ChartContent::LegendRight ? Qt::AlignRight : Qt::AlignBottom);
  chart->legend()->setFont(QApplication::font());
  chart->legend()->setLabelBrush(palette.text());
  if (!content.legendTitle.empty()) AddLegendTitle(*chart, content.legendTitle);
  if (!content.series.empty() && content.series.front().kind == ChartSeries::Pie)
    AddPie(*chart, content.series.front());
  else
    AddLinesAndBars(*chart, content);
  return chart;
}

}  // namespace

Chart::Chart() : view_(new QChartView(MakeChart({}))) {
  view_->setRenderHint(QPainter::Antialiasing);
  view_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins({});
  layout->addWidget(view_);
  setMinimumSize(260, 180);
  setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void Chart::Show(ChartContent content) {
  content_ = std::move(content);
  const std::unique_ptr<QChart> old(view_->chart());
  view_->setChart(MakeChart(content_));
}

void Chart::Paint(QPainter& painter, const QRectF& area) {
  QCoreApplication::sendPostedEvents();  // the library lays a new chart out later
  view_->render(&painter, area);
}

}  // namespace quorvel
