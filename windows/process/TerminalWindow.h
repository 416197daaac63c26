#pragma once

#include "windows/Dialog.h"
#include "windows/process/Launcher.h"

namespace quorvel {

// Lets the user follow what a long console job prints. Its owner must be the modal dialog that is open, if any.
class TfrmTerminal : public ToolWindow {
 public:
  explicit TfrmTerminal(QWidget* owner = nullptr);

  // Shows the window and returns when the program has ended. After a failure the window stays open with the reason.
  ProcessResult ExecTerminal(const std::string& program, const std::vector<std::string>& arguments,
                             const std::string& folder, bool CloseOnfinished);

 private:
  void AddLine(const std::string& line);

  QPlainTextEdit* Memo = TextView("Memo");
  QPushButton* btclose = nullptr;
  bool running_ = false;
};

}  // namespace quorvel
