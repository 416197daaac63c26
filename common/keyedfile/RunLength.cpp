#include "common/keyedfile/RunLength.h"

#include <algorithm>

#include "common/text/Numbers.h"

namespace quorvel {

namespace {

constexpr std::size_t PixelLength = 6;

std::string_view TakeToken(std::string_view& text) {
  text.remove_prefix(std::min(text.find_first_not_of(" ,|"), text.size()));
  const std::string_view token = text.substr(0, text.find_first_of(" ,|"));
  text.remove_prefix(token.size());
  return token;
}

}  // namespace

std::string RunLengthEncodeRow(std::string_view row) {
  std::string pairs;
  while (!row.empty()) {
    const std::string_view pixel = row.substr(0, PixelLength);
    int count = 0;
    for (; row.starts_with(pixel) && !row.empty(); ++count) row.remove_prefix(pixel.size());
    pairs.append(" ").append(std::to_string(count)).append(" ").append(pixel);
  }
  return pairs;
}

std::string RunLengthDecodeRow(std::string_view row, int width) {
  std::string pixels;
  for (std::string_view count = TakeToken(row); !count.empty(); count = TakeToken(row)) {
    const std::string_view pixel = TakeToken(row);
    if (pixel.empty()) break;
    for (int n = ReadInt(count); n > 0 && pixels.size() < PixelLength * width; --n) pixels += pixel;
  }
  return pixels;
}

}  // namespace quorvel
