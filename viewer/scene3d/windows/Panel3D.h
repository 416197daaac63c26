#pragma once

#include <QtWidgets>

#include "viewer/scene3d/render/Navigation.h"
#include "viewer/scene3d/render/Picking.h"

namespace quorvel {

// Shows the rendered 3D view inside the frame of the page, whose picture is its parent.
// The mouse picks; with Ctrl it looks around, with Shift it moves, and so the wheel zooms. A drag on the page around
// the view that ends with Shift turns the camera.
class Panel3D : public QWidget {
 public:
  explicit Panel3D(QWidget* page);

  void ShowRendered();

  bool KeyboardNavigation = false;  // for keys anywhere in its window, unless a text is being typed
  std::function<void(const PickReadOut&)> OnPick;
  std::function<void(const std::string& place, const std::string& angles)> OnKeyStep;

 private:
  void paintEvent(QPaintEvent*) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent*) override {}  // not for the page
  void wheelEvent(QWheelEvent* event) override;
  void leaveEvent(QEvent*) override { mouse_.Restart(); }
  bool eventFilter(QObject* receiver, QEvent* event) override;

  void Pick(QPoint position);
  bool HandleKey(const QKeyEvent& event);
  bool HandlePageEvent(QEvent& event);

  MouseNavigation mouse_;
  int wheelTravel_ = 0;  // a touchpad sends a step in many small parts
};

}  // namespace quorvel
