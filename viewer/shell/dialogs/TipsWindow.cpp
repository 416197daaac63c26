#include "viewer/shell/dialogs/TipsWindow.h"

namespace quorvel {

Tassistent::Tassistent(QWidget* mainWindow) : ToolWindow("Tassistent", "Tips", mainWindow) {
  constexpr int Gap = 10;
  SetContent({Row({Picture("lightbulb", 32), WithRole("heading", Label("topic", "Tips"))})});
  adjustSize();
  move(mainWindow->mapToGlobal(QPoint(Gap, mainWindow->height() - height() - Gap)));
}

}  // namespace quorvel
