#pragma once

#include "windows/Dialog.h"

namespace quorvel {

// The model area from above, with the footprints of its buildings and the place and heading of the camera.
class TfrmOverViewMap : public ToolWindow {
 public:
  explicit TfrmOverViewMap(QWidget* owner);

  void mapdraw(bool rebuild);  // the footprints are those of the last rebuild

 private:
  void showEvent(QShowEvent* event) override;

  class Plan;
  Plan* mappanel;
};

}  // namespace quorvel
