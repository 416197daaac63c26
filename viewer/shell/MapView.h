#pragma once

#include <QtWidgets>
#include <functional>

#include "viewer/shell/MapCursor.h"
#include "windows/Layout.h"

namespace quorvel {

// The page on its desk. It shows MapBitmap, so that scrolling and repainting never draw the map, and passes the mouse
// to the map's cursor.
class MapView : public QScrollArea {
 public:
  explicit MapView(MapCursor& cursor);

  void screenimagePaint();  // after MapBitmap has changed
  QWidget* Page() const { return screenimage; }

  bool ShowCursorRect = false;
  std::function<void()> OnCursorChange = [] {};
  std::function<void(QPoint screenPosition)> OnMenu = [](QPoint) {};

 private:
  bool eventFilter(QObject* watched, QEvent* event) override;
  void wheelEvent(QWheelEvent* event) override { event->accept(); }  // the wheel is for moving through scenes
  void ResizePage();
  void PaintPage(const QRect& area);
  void screenimageMouseMove(const QMouseEvent& event);
  void screenimageMouseDown(const QMouseEvent& event);
  void ShowCursor();

  MapCursor& cursor_;
  QWidget* screenimage = Named("screenimage", new QWidget);
  QRect cursorRect_;  // in pixels; empty while none is shown
};

}  // namespace quorvel
