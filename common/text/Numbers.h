#pragma once

#include <cmath>
#include <cstdlib>
#include <string>
#include <string_view>

namespace quorvel {

// Lenient reading of numbers: leading blanks and tabs are skipped, reading stops at the first character that doesn't
// belong to the number, and what was read so far counts: "12abc" is 12, "" and "abc" are 0. A number too large for the
// type gives its nearest limit. `complete` tells whether the whole text was a number.
int ReadInt(std::string_view text, bool* complete = nullptr);  // also hexadecimal, after "$" or "0x"
double ReadReal(std::string_view text, bool* complete = nullptr);
float ReadFloat(std::string_view text);

// A number in fixed-point notation with "." as separator, right-aligned in a field of at least `width` characters.
std::string FixedText(double value, int decimals, int width = 0);
std::string IntText(long long value, int width = 0);
// The shortest form with up to 15 digits: 0.25, 1000, 1E20, 1.5E-7.
std::string GeneralText(double value);

// The nearest whole number; a half goes to the even neighbour.
inline double RoundToWhole(double value) { return std::nearbyint(value); }
// The same at a decimal position: -6 keeps six decimals, 2 rounds to hundreds.
inline double RoundToDigit(double value, int digit) {
  double scale = 1;
  for (int n = std::abs(digit); n > 0; --n) scale *= 10;
  return digit < 0 ? RoundToWhole(value * scale) / scale : RoundToWhole(value / scale) * scale;
}

}  // namespace quorvel
