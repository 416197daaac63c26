#include "viewer/shell/mapcontrol/dialogs/AtMouse.h"

namespace quorvel {

void PlaceAtMouse(QWidget& dialog, int pixelsRight, double shareAbove) {
  const QRect screen = dialog.screen()->availableGeometry();
  QPoint corner = QCursor::pos() + QPoint(pixelsRight, -shareAbove * dialog.height());
  if (corner.y() + dialog.height() > screen.bottom()) corner.setY(screen.bottom() + 1 - dialog.height() - 50);
  dialog.move(std::min(corner.x(), screen.right() - dialog.width()), std::max(corner.y(), screen.top() + 20));
}

bool RunAboveMouse(Form& form, const char* name, const char* title, const Items& content,
                   const std::function<void()>& afterFill) {
  Dialog dialog(name, title);
  dialog.SetContent(content);
  dialog.OnAccept = [&] {
    form.Store();
    return true;
  };
  form.Fill();
  afterFill();
  if (auto* first = dialog.findChildren<QLineEdit*>().value(0); first && first->isEnabled())
    first->selectAll();  // it has the focus: typing replaces its number
  dialog.adjustSize();
  PlaceAtMouse(dialog, 50, 1);
  return dialog.Run();
}

}  // namespace quorvel
