#pragma once

#include <string>

#include "windows/Dialog.h"

namespace quorvel {

// Shows how far a load or save has come, and keeps the history of all of them.
class TQvSplashScreen : public ToolWindow {
 public:
  explicit TQvSplashScreen(QWidget* owner);

  // Repaints, but lets no input of the user through. Does nothing while the window is hidden.
  void ShowProgress(int total, int done, const std::string& text);

 private:
  QPlainTextEdit* memo_ = TextView("Memo1");
  QLabel* Label1 = Label("Label1");
  QProgressBar* ProgressBar1 = Named("ProgressBar1", new QProgressBar);
  QDeadlineTimer nextPaint_;
};

}  // namespace quorvel
