#pragma once

#include "viewer/shell/MainForm.h"
#include "windows/Layout.h"

namespace quorvel {

// The pages of the ribbon that hold nothing but commands.
Items MapTab(TQuor_mainform& window);
Items DataTab(TQuor_mainform& window, QWidget* calculator);
Items GraphTab(TQuor_mainform& window);

// A hint "short|long" shows its first part at the mouse and its second in the status line.
QAction* Hinted(const QString& hint, QAction* command);

}  // namespace quorvel
