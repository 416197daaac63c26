#include "common/text/Utf8.h"

namespace quorvel {

std::optional<char32_t> TakeUtf8(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text.front());
  const std::size_t length = first < 0x80   ? 1
                             : first < 0xC2 ? 0
                             : first < 0xE0 ? 2
                             : first < 0xF0 ? 3
                             : first < 0xF5 ? 4
                                            : 0;
  if (length == 0 || text.size() < length) return {};
  char32_t c = length == 1 ? first : first & (0x7F >> length);
  for (std::size_t n = 1; n < length; ++n) {
    if ((text[n] & 0xC0) != 0x80) return {};
    c = c << 6 | (text[n] & 0x3F);
  }
  const bool overlong = (length == 3 && c < 0x800) || (length == 4 && c < 0x10000);
  if (overlong || (c >= 0xD800 && c < 0xE000) || c > 0x10FFFF) return {};
  text.remove_prefix(length);
  return c;
}

}  // namespace quorvel
