#include "viewer/shell/MapView.h"

#include "viewer/base/MapBitmap.h"
#include "viewer/shell/MapPicture.h"
#include "windows/Layout.h"
#include "windows/UserPort.h"

namespace quorvel {

MapView::MapView(MapCursor& cursor) : cursor_(cursor) {
  WithRole("desk", Named("ScrollBox1", this));
  setAlignment(Qt::AlignCenter);
  setBackgroundRole(QPalette::Dark);
  auto* page = Named("screenimage", new QWidget);
  page->setMouseTracking(true);
  page->setAttribute(Qt::WA_OpaquePaintEvent);
  setWidget(page);  // which makes this its event filter
}

void MapView::screenimagePaint() {
  Page()->setFixedSize(MapPictureSize());
  Page()->update();
  ShowCursor();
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
