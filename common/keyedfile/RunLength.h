#pragma once

#include <string>
#include <string_view>

namespace quorvel {

// A row of pixels, each of 6 hexadecimal digits, as pairs of a count and a pixel: " 4 FFFFFF".
std::string RunLengthEncodeRow(std::string_view row);
std::string RunLengthDecodeRow(std::string_view row, int width);  // at most `width` pixels

}  // namespace quorvel
