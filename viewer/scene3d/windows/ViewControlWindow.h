#pragma once

#include "viewer/scene3d/Camera.h"
#include "windows/Dialog.h"

namespace quorvel {

// Moves the camera for as long as one of its buttons is held down.
class TFrmViewControl : public ToolWindow {
 public:
  explicit TFrmViewControl(QWidget* owner);

 private:
  QToolButton* Held(const char* name, const char* caption, void (TCamera::*move)(float), float step);

  QTimer* MoveTimer = Named("MoveTimer", new QTimer(this));
  std::function<void()> heldMove_;
};

}  // namespace quorvel
