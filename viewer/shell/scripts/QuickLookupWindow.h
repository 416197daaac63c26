#pragma once

#include "windows/Dialog.h"

namespace quorvel {

// Help on the text macros of maps and on the commands of map scripts.
class TfrmQuicklookup : public ToolWindow {
 public:
  explicit TfrmQuicklookup(QWidget* owner = nullptr);
  void ShowScriptCommands();

 private:
  QTabWidget* pages_;
};

}  // namespace quorvel
