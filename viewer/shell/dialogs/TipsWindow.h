#pragma once

#include "windows/Dialog.h"

namespace quorvel {

// A small window for tips, just above the lower edge of the main window. No command has a tip for it yet.
class Tassistent : public ToolWindow {
 public:
  explicit Tassistent(QWidget* mainWindow);
  void HideTip() { hide(); }
};

}  // namespace quorvel
