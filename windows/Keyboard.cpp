#include "windows/Keyboard.h"

#include <QtWidgets>

namespace quorvel {
namespace {

class EscapeOnly : public QObject {
 public:
  EscapeOnly() { qApp->installEventFilter(this); }
  bool pressed = false;

 private:
  bool eventFilter(QObject*, QEvent* event) override {
    if (event->type() == QEvent::KeyPress) pressed |= static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape;
    if (event->type() == QEvent::Close) event->ignore();
    return event->isInputEvent() || event->type() == QEvent::Close || event->type() == QEvent::Shortcut;
  }
};

}  // namespace

bool EscapeWasPressed() {
  EscapeOnly escape;
  QApplication::processEvents();
  return escape.pressed;
}

}  // namespace quorvel
