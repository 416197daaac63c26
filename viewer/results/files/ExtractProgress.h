#pragma once

#include <functional>
#include <optional>
#include <string>

namespace quorvel {

// Where the reading of results shows how far it is: the label and the bar of the data navigator, while there is one.
inline std::function<void(const std::string& text, std::optional<int> percent)> ExtractProgressDisplay;

inline void ShowExtractStatus(const std::string& text) {
  if (ExtractProgressDisplay) ExtractProgressDisplay(text, std::nullopt);
}

inline void ShowExtractProgress(const std::string& text, int percent) {
  if (ExtractProgressDisplay) ExtractProgressDisplay(text, percent);
}

}  // namespace quorvel
