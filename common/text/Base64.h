#pragma once

#include <string>
#include <string_view>

namespace quorvel {

// Bytes as letters, with a line end after every 76 characters. Decoding skips what doesn't belong to the alphabet.
std::string EncodeBase64(std::string_view bytes);
std::string DecodeBase64(std::string_view text);

}  // namespace quorvel
