#pragma once

namespace quorvel {

using TColor = int;  // 0x00BBGGRR, as files and settings hold it

constexpr TColor MakeColor(int red, int green, int blue) { return red | green << 8 | blue << 16; }
constexpr int RedOf(TColor color) { return color & 0xFF; }
constexpr int GreenOf(TColor color) { return color >> 8 & 0xFF; }
constexpr int BlueOf(TColor color) { return color >> 16 & 0xFF; }

}  // namespace quorvel
