#pragma once

#include <string>

namespace quorvel {

// Offers the palettes of a folder by their colours, beside the mouse. Gives the chosen file; empty when there is none.
struct TdlgSelectPalette {
  static std::string execute(const std::string& folder, const std::string& actPalette);
};

}  // namespace quorvel
