#pragma once

#include "windows/Form.h"

namespace quorvel {

// Puts a dialog to the right of the mouse and so much of its height above it, as far as the screen allows.
void PlaceAtMouse(QWidget& dialog, int pixelsRight, double shareAbove);

// Form::RunDialog for a dialog that stands above the mouse. True when it has been stored.
bool RunAboveMouse(
    Form& form, const char* name, const char* title, const Items& content,
    const std::function<void()>& afterFill = [] {});

}  // namespace quorvel
