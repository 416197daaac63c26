#pragma once

#include <optional>
#include <string_view>

#include "common/text/Numbers.h"

namespace quorvel {

// A number as ReadInt and ReadReal take it, but nothing unless the whole text is one.

inline std::optional<int> StrictInt(std::string_view text) {
  bool complete = false;
  const int number = ReadInt(text, &complete);
  return complete ? std::optional(number) : std::nullopt;
}

inline std::optional<double> StrictReal(std::string_view text) {
  bool complete = false;
  const double number = ReadReal(text, &complete);
  return complete ? std::optional(number) : std::nullopt;
}

}  // namespace quorvel
