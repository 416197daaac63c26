#include "databasemanager/shell/SplashScreen.h"

#include "common/text/Numbers.h"

namespace quorvel {

TQvSplashScreen::TQvSplashScreen(QWidget* owner) : ToolWindow("TQvSplashScreen", "Quorvel Database System....", owner) {
  setAttribute(Qt::WA_ShowWithoutActivating);
  ProgressBar1->setRange(0, 100);
  ProgressBar1->setTextVisible(false);
  SetContent(
      {Stack({Row({Picture("database", 40), WithRole("heading", "Database System")}), memo_, Label1, ProgressBar1})},
      {NoButton, NoButton}, {400, 260});
}

// A file reports each of its items with the same text: a line and a repaint for each would take longer than the work.
void TQvSplashScreen::ShowProgress(int total, int done, const std::string& text) {
  if (!isVisible()) return;
  if (Label1->text() != text.c_str()) memo_->appendPlainText(text.c_str());
  Label1->setText(text.c_str());
  ProgressBar1->setValue(total < 1 ? 0 : static_cast<int>(RoundToWhole(100.0 * done / total)));
  if (!nextPaint_.hasExpired()) return;
  QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
  nextPaint_.setRemainingTime(40);
}

}  // namespace quorvel
