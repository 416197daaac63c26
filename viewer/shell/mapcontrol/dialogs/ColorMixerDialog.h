#pragma once

#include <string>

#include "viewer/map2d/palette/Palette.h"

namespace quorvel {

// The window of the colour mixer. Colours that have been changed stay so, also after "Cancel".
struct TFarbdialog {
  static void Execute(const char* TitlefirstLeg, const char* Title2ndLeg, const std::string& ColorsBaseDir,
                      TColorpalette& palette);
};

}  // namespace quorvel
