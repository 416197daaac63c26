#pragma once

#include "windows/Layout.h"

namespace quorvel {

// The button "Operations..." with the menus of the mask tool.
QToolButton* MaskOperationsButton();

}  // namespace quorvel
