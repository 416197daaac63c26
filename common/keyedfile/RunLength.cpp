#include "common/keyedfile/RunLength.h"

#include "common/keyedfile/TagText.h"
#include "common/text/Numbers.h"

namespace quorvel {

static constexpr std::size_t PixelLength = 6;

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
