#pragma once

#include <QPoint>
#include <optional>
#include <string>

namespace quorvel {

// Keys, mouse and wheel move the camera of Scene(). Each step ends with ShowCameraMove.

void ShowCameraMove();  // in the main window's fields and in the view; particles stay where they are

// Arrows and W, A, S, D walk; Q and Y rise and sink. With Shift alone the arrows look around and the letters run.
// False for a key that does nothing.
bool Navigate3DByKey(int key, Qt::KeyboardModifiers modifiers);

void ZoomIn3DView();
void ZoomOut3DView();

// The two lines that tell where the viewer is.
std::string ViewerPlaceText();
std::string ViewerAnglesText();

// Follows the mouse, in pixels of the screen.
class MouseNavigation {
 public:
  enum Mode { Look, Move };

  void Handle3DMouseMove(QPoint position, Mode mode);  // the first position only starts it
  void Restart(std::optional<QPoint> position = {}) { last_ = position; }

  // A drag turns the camera when it ends.
  void Begin3DMouseDrag(QPoint position) { dragStart_ = position; }
  void End3DMouseDrag(QPoint position);

 private:
  std::optional<QPoint> last_;
  QPoint dragStart_;
};

}  // namespace quorvel
