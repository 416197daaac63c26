#pragma once

#include "windows/Dialog.h"

namespace quorvel {

// Tells the user that a window takes its time to open. It is shown from Execute on, until it is hidden or gone.
class TfrmPleaseWait : public ToolWindow {
 public:
  TfrmPleaseWait();
  void Execute(const std::string& aTitle, const std::string& adescr1, const std::string& adescr2);

 private:
  QLabel *l_text = Label("l_text", "Please wait..."), *l_task1 = Label("l_task1"), *l_task2 = Label("l_task2");
};

}  // namespace quorvel
