#include "viewer/results/filemap/DatafilemapGraphics.h"

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "viewer/base/ViewerGlobals.h"
#include "windows/Layout.h"
#include "windows/Theme.h"

namespace quorvel {

namespace {

constexpr int MapWidth = 300, DayHeight = 65;
constexpr int Space1HourX = 24, SlotStep = 4, BoxPerHour = 20, BoxHeight = 10;
constexpr int FirstRow = 27, SecondRow = 41, BoxInset = 2;

QFont Sized(QFont font, int pixels, bool bold = false) {
  font.setPixelSize(pixels);
  font.setBold(bold);
  return font;
}

void WriteAt(QPainter& painter, int left, int top, const QString& text) {
  painter.drawText(left, top + painter.fontMetrics().ascent(), text);
}

// A triangle that points into the box from one of its sides.
void PlotMarker(QPainter& painter, const QRect& box, int side, int tip) {
  painter.setPen(Qt::red);
  painter.setBrush(Qt::red);
  painter.drawPolygon(QPolygon({{side, box.top()}, {tip, box.center().y()}, {side, box.bottom()}}));
}

void SetText(QLabel* label, const std::string& text) {
  if (label) label->setText(QString::fromStdString(text));
}

}  // namespace

TDatafilemapGraphics::TDatafilemapGraphics(Tdatafilemap& map) : DFM(map), mnPopUp(Named("mnPopUp", new QMenu(this))) {
  setObjectName("imgFileMatrix");
  Colorpalette.ReadPalettefromXFile(ColorsDir + "/applications/vistrel/quorfiles.COLX");
  mn_ClearSeries = AddMenuItem("mn_ClearSeries", "Clear time series", [this] { DFM.Cleartimeframes(); });
  mn_SetSeriesMax =
      AddMenuItem("mn_SetSeriesMax", "Set time series to whole range", [this] { DFM.SetMaxSelectionRange(); });
  mnPopUp->addSeparator();
  mn_SetSeriesStart =
      AddMenuItem("mn_SetSeriesStart", "Set time series start", [this] { DFM.SetSeriesStart(thisSelection); });
  mn_SetSeriesEnd = AddMenuItem("mn_SetSeriesEnd", "Set time series end", [this] { DFM.SetSeriesEnd(thisSelection); });
  PlotFilemap();
}

QAction* TDatafilemapGraphics::AddMenuItem(const char* name, const char* caption, std::function<void()> work) {
  QAction* item = Command(name, caption, nullptr, [=, this] {
    work();
    PlotFilemap();
    OnChange();
  });
  item->setParent(mnPopUp);
  mnPopUp->addAction(item);
  return item;
}

void TDatafilemapGraphics::PlotFilemap() {
  setFixedSize(MapWidth, DayHeight * std::max(DFM.nrDays, 1));
  UpdateLabels();
  update();
}

void TDatafilemapGraphics::UpdateLabels() {
  const int count = DFM.CountSelections();
  SetText(Selectionlabel, count > 1    ? "(" + IntText(count) + " Files selected)"
                          : count == 1 ? FileNameOf(DFM.GetFilenameofSelection())
                                       : "(No File selected)");
  const bool series = DFM.hasTimeFrame();
  SetText(StartSeriesLabel, series ? FileNameOf(DFM.GetFilenameStartSelection()) : "(No time series selected)");
  SetText(EndSeriesLabel, series ? FileNameOf(DFM.GetFilenameEndSelection()) : "");
}

QRect TDatafilemapGraphics::BoxOf(TtimeSlice slice, int resolution) {
  const int left = Space1HourX * (slice.hour % 12) + SlotStep * slice.minuteIndex + BoxInset;
  const int top = DayHeight * slice.day + (slice.hour < 12 ? FirstRow : SecondRow) + BoxInset;
  return {left, top, static_cast<int>(RoundToWhole(resolution / 60.0 * BoxPerHour)), BoxHeight};
}

TtimeSlice TDatafilemapGraphics::SliceAt(QPoint point) const {
  const int day = point.y() / DayHeight;
  if (day >= DFM.nrDays) return {};
  TtimeSlice hit;
  for (const TtimeSlice slice : DFM.ShownSlices(day)) {
    const bool covers = DFM.Slot(slice).state & HoldsFile || !(DFM.Slot(hit).state & HoldsFile);
    if (covers && BoxOf(slice, DFM.resolution).adjusted(0, 0, 1, 1).contains(point)) hit = slice;
  }
  return hit;
}

void TDatafilemapGraphics::paintEvent(QPaintEvent* event) {
  QPainter painter(this);
  painter.fillRect(rect(), palette().base());
  if (DFM.nrDays < 0) {
    painter.setFont(Sized(font(), 13));
    painter.setPen(palette().placeholderText().color());
    painter.drawText(rect().adjusted(10, 0, 0, 0), Qt::AlignVCenter, "No files available or no Time Series found");
  }
  for (int day = 0; day < DFM.nrDays; ++day)
    if (event->rect().intersects({0, DayHeight * day, MapWidth, DayHeight + 1})) Plotday(painter, day);
}

void TDatafilemapGraphics::Plotday(QPainter& painter, int day) const {
  painter.setPen(palette().mid().color());
  if (day > 0) painter.drawLine(0, DayHeight * day, MapWidth, DayHeight * day);
  painter.setPen(palette().text().color());
  painter.setFont(Sized(font(), 11, true));
  WriteAt(painter, BoxInset, DayHeight * day + 2, QString::fromStdString(DFM.FileMatrixInfo[day].date));
  painter.setFont(Sized(font(), 9));
  for (const TtimeSlice slice : DFM.ShownSlices(day)) PlotTimeSlice(painter, slice);
}

QColor TDatafilemapGraphics::FileColour(bool highlighted) const {
  if (Colorpalette.Selectcolor(DFM.FileTypedisplayed, 0) == 0)
    return highlighted ? QColor(193, 193, 255) : QColor(128, 128, 255);
  return ToQColor(Colorpalette.Selectcolor(DFM.FileTypedisplayed, highlighted ? 10 : 0));
}

void TDatafilemapGraphics::PlotTimeSlice(QPainter& painter, TtimeSlice slice) const {
  const int state = DFM.Slot(slice).state;
  const QRect box = BoxOf(slice, DFM.resolution);
  if (DFM.InTimeFrame(slice)) painter.fillRect(box.translated(2, 2), QColor(255, 0, 128));

  const QColor colour = state & HoldsFile ? FileColour(state & Highlighted) : palette().mid().color();
  painter.setPen(state & Selected ? QColor(Qt::red) : colour);
  painter.setBrush(colour);
  painter.drawRect(box.adjusted(0, 0, -1, -1));
  if (state & SeriesStart) PlotMarker(painter, box, box.left() - 1, box.left() + 4);
  if (state & SeriesEnd) PlotMarker(painter, box, box.right() + 1, box.right() - 4);

  if (slice.minuteIndex != 0 || slice.hour % 2 != 0) return;
  painter.setPen(palette().placeholderText().color());
  WriteAt(painter, box.left() - 1, slice.hour < 12 ? box.top() - 12 : box.bottom() + 2,
          QString::asprintf("%02d:00", slice.hour));
}

void TDatafilemapGraphics::mousePressEvent(QMouseEvent* event) {
  thisSelection = SliceAt(event->pos());
  if (event->button() == Qt::LeftButton) DFM.Select(thisSelection, event->modifiers() & Qt::ShiftModifier);
  if (event->button() == Qt::RightButton) OpenMenu(event->globalPosition().toPoint());
  PlotFilemap();
  OnChange();
}

void TDatafilemapGraphics::mouseDoubleClickEvent(QMouseEvent* event) {
  if (event->button() == Qt::LeftButton) OnDoubleClick(SliceAt(event->pos()));
}

void TDatafilemapGraphics::OpenMenu(QPoint position) {
  const int here = DFM.GetIndexfromTimeslice(thisSelection);
  const int start = DFM.GetIndexStartSelection(), end = DFM.GetIndexEndSelection();
  const bool offered = DFM.AllowSelectTimeSeries && DFM.CanChoose(thisSelection);
  const auto caption = [&](int present, const char* which) {
    return QString("%1 Time Series %2 to %3")
        .arg(present >= 0 ? "Move" : "Set", which, QString::fromStdString(DFM.TimeSlice2Text(thisSelection)));
  };
  if (!DFM.AllowSelectionAndTimeSeries) DFM.ClearSelections();
  mn_ClearSeries->setEnabled(DFM.hasTimeFrame());
  mn_SetSeriesMax->setEnabled(DFM.AllowSelectTimeSeries);
  mn_SetSeriesStart->setText(offered ? caption(start, "Start") : "Set Time Serie Start...");
  mn_SetSeriesStart->setEnabled(offered && (end < 0 || end >= here));
  mn_SetSeriesEnd->setText(offered ? caption(end, "End") : "Set Time Series End...");
  mn_SetSeriesEnd->setEnabled(offered && start <= here);
  mnPopUp->popup(position);
}

}  // namespace quorvel
