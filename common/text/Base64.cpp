#include "common/text/Base64.h"

#include <algorithm>
#include <cstdint>

namespace quorvel {

namespace {

constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string EncodeBase64(std::string_view bytes) {
  std::string text;
  int inLine = 0;
  while (!bytes.empty()) {
    const std::size_t count = std::min<std::size_t>(bytes.size(), 3);
    std::uint32_t group = 0;
    for (std::size_t n = 0; n < 3; ++n) group = group << 8 | (n < count ? static_cast<unsigned char>(bytes[n]) : 0);
    for (std::size_t n = 0; n < 4; ++n) text += n <= count ? Alphabet[group >> (18 - 6 * n) & 63] : '=';
    bytes.remove_prefix(count);
    if ((inLine += 4) == 76) text += '\n', inLine = 0;
  }
  return text;
}

std::string DecodeBase64(std::string_view text) {
  std::string bytes;
  std::uint32_t bits = 0;
  int count = 0;
  for (const char c : text) {
    const std::size_t value = Alphabet.find(c);
    if (value == Alphabet.npos) continue;
    bits = bits << 6 | static_cast<std::uint32_t>(value);
    if ((count += 6) >= 8) bytes += static_cast<char>(bits >> (count -= 8));
  }
  return bytes;
}

}  // namespace quorvel
