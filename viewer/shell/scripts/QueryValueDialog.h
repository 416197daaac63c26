#pragma once

#include <optional>
#include <string>

namespace quorvel {

struct TdlgQueryValue {
  // Asks for a number. The text counts after "OK" and after the close button; one that is no number gives the
  // proposal. Esc gives nothing: it is the only way out of a script that asks on and on.
  static std::optional<float> Execute(const std::string& title, const std::string& description, float proposal);
};

}  // namespace quorvel
