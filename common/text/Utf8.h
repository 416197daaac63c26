#pragma once

#include <optional>
#include <string_view>

namespace quorvel {

// Takes the next character off a text that isn't empty; nothing when it doesn't begin with valid UTF-8.
std::optional<char32_t> TakeUtf8(std::string_view& text);

}  // namespace quorvel
