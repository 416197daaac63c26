#pragma once

#include <bit>
#include <cstdint>

namespace quorvel {

// Exponential and logarithm for loops over many values: made of plain arithmetic, so that the compiler computes several
// at once, with the same bits on every processor. As exact as those of the C++ library but for the last place or two.

// For |x| below 700.
inline double VectorExp(double x) {
  // x = n·ln 2 + r; adding the large number rounds n to a whole one and leaves it in the lowest bits.
  constexpr double rounding = 0x1.8p52, ln2High = 0x1.62e42fefap-1, ln2Low = 0x1.cf79abc9e3b3ap-40;
  const double shifted = x * 1.4426950408889634 + rounding;
  const double n = shifted - rounding;
  const double r = (x - n * ln2High) - n * ln2Low, q = r * r;
  // Taylor's series, even and odd terms side by side.
  const double even =
      1 + q * (1. / 2 + q * (1. / 24 + q * (1. / 720 + q * (1. / 40320 + q * (1. / 3628800 + q * (1. / 479001600))))));
  const double odd =
      1 +
      q * (1. / 6 + q * (1. / 120 + q * (1. / 5040 + q * (1. / 362880 + q * (1. / 39916800 + q * (1. / 6227020800))))));
  return (even + r * odd) * std::bit_cast<double>((std::bit_cast<std::uint64_t>(shifted) << 52) + 0x3ff0000000000000);
}

// For positive normal numbers.
inline double VectorLog(double x) {
  // x = 2^n·m with m around 1, from √½ to √2.
  constexpr std::uint64_t one = 0x3ff0000000000000, rootOfHalf = 0x3fe6a09e667f3bcd;
  const std::uint64_t bits = std::bit_cast<std::uint64_t>(x), biased = (bits + (one - rootOfHalf)) >> 52;
  const double n = std::bit_cast<double>(biased | 0x4330000000000000) - (0x1p52 + 1023);
  const double m = std::bit_cast<double>(bits - (biased << 52) + one);
  // ln m = 2·(s + s³/3 + s⁵/5 + ...), every other term side by side.
  const double s = (m - 1) / (m + 1), q = s * s, p = q * q;
  const double even = 1 + p * (1. / 5 + p * (1. / 9 + p * (1. / 13 + p * (1. / 17))));
  const double odd = 1. / 3 + p * (1. / 7 + p * (1. / 11 + p * (1. / 15 + p * (1. / 19))));
  return n * 0.6931471805599453 + 2 * s * (even + q * odd);
}

// The same in single precision, twice as many at once.
inline float VectorLog(float x) {
  constexpr std::uint32_t one = 0x3f800000, rootOfHalf = 0x3f3504f3;
  const std::uint32_t bits = std::bit_cast<std::uint32_t>(x), biased = (bits + (one - rootOfHalf)) >> 23;
  const auto n = static_cast<float>(static_cast<std::int32_t>(biased) - 127);
  const float m = std::bit_cast<float>(bits - (biased << 23) + one);
  const float s = (m - 1) / (m + 1), q = s * s;
  return n * 0.69314718F + s * (2 + q * (2.F / 3 + q * (2.F / 5 + q * (2.F / 7))));
}

}  // namespace quorvel
