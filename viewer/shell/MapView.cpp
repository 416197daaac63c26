#include "viewer/shell/MapView.h"

#include "viewer/base/MapBitmap.h"
#include "viewer/shell/MapPicture.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

constexpr int DeskMargin = 8;

// The strip of the desk around the page, with the page's shadow on it.
class Desk : public QWidget {
  void paintEvent(QPaintEvent*) override {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(0, 0, 0, 6));
    for (int inset = 3; inset < DeskMargin; ++inset)  // each layer darkens those below it
      painter.drawRoundedRect(rect().adjusted(inset, inset + 2, -inset, 2 - inset), DeskMargin - inset,
                              DeskMargin - inset);
  }
};

// Of the whole length, the share that lies before the middle of the view.
double Middle(const QScrollBar& bar) { return (bar.value() + bar.pageStep() / 2.0) / (bar.maximum() + bar.pageStep()); }

void SetMiddle(QScrollBar& bar, double share) {
  bar.setValue(qRound(share * (bar.maximum() + bar.pageStep()) - bar.pageStep() / 2.0));
}

}  // namespace

MapView::MapView(MapCursor& cursor) : cursor_(cursor) {
  WithRole("desk", Named("ScrollBox1", this));
  setAlignment(Qt::AlignCenter);
  setBackgroundRole(QPalette::Dark);
  setWidget(new Desk);
  screenimage->setParent(widget());
  screenimage->setGeometry(QRect(QPoint(DeskMargin, DeskMargin), QSize()));
  screenimage->setMouseTracking(true);
  screenimage->setAttribute(Qt::WA_OpaquePaintEvent);
  screenimage->installEventFilter(this);
}

void MapView::screenimagePaint() {
  if (Page()->size() != MapPictureSize()) ResizePage();
  Page()->update();
  ShowCursor();
}

// What is in the middle of the view stays there.
void MapView::ResizePage() {
  const double across = Middle(*horizontalScrollBar()), down = Middle(*verticalScrollBar());
  Page()->resize(MapPictureSize());
  widget()->setFixedSize(MapPictureSize() + 2 * QSize(DeskMargin, DeskMargin));
  if (!isVisible()) return;
  SetMiddle(*horizontalScrollBar(), across);
  SetMiddle(*verticalScrollBar(), down);
}

bool MapView::eventFilter(QObject* watched, QEvent* event) {
  if (watched != Page()) return QScrollArea::eventFilter(watched, event);
  switch (event->type()) {
    case QEvent::Paint:
      PaintPage(static_cast<QPaintEvent*>(event)->rect());
      return true;
    case QEvent::MouseMove:
      screenimageMouseMove(*static_cast<QMouseEvent*>(event));
      break;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
      Attempt([&] { screenimageMouseDown(*static_cast<QMouseEvent*>(event)); });
      break;
    default:
      break;
  }
  return QScrollArea::eventFilter(watched, event);
}

void MapView::PaintPage(const QRect& area) {
  QPainter painter(Page());
  painter.fillRect(area, Qt::white);
  painter.drawImage(0, 0, MapBitmap);
  if (cursorRect_.isEmpty()) return;
  painter.setCompositionMode(QPainter::CompositionMode_Difference);
  painter.setPen(Qt::white);
  painter.drawRect(cursorRect_.adjusted(0, 0, -1, -1));
}

void MapView::screenimageMouseMove(const QMouseEvent& event) {
  cursor_.MoveTo((event.position() * ZoomFactor).toPoint());
  ShowCursor();
}

void MapView::screenimageMouseDown(const QMouseEvent& event) {
  screenimageMouseMove(event);
  if (!cursor_.CursorCell) return;
  if (event.button() == Qt::LeftButton) cursor_.ToggleMaskPoint();
  if (event.button() == Qt::RightButton) OnMenu(event.globalPosition().toPoint());
}

void MapView::ShowCursor() {
  const auto cell = cursor_.CellRectangle();
  Page()->setCursor(cell ? Qt::CrossCursor : Qt::ArrowCursor);
  const QRect next = cell && ShowCursorRect ? QRect(cell->topLeft() / ZoomFactor, cell->size() / ZoomFactor) : QRect();
  if (next != cursorRect_) Page()->update(QRegion(std::exchange(cursorRect_, next)) + next);
  OnCursorChange();
}

}  // namespace quorvel
