#pragma once

#include <array>

#ifdef __SSE__
#include <immintrin.h>

#include <cstdint>
#endif

namespace quorvel {

// As many numbers of single precision as the processor computes at once. Each gets what it would get alone, so that
// results don't depend on how many they are.
#ifdef __AVX2__
inline constexpr int Lanes = 8;
#else
inline constexpr int Lanes = 4;
#endif
using Floats [[gnu::vector_size(Lanes * sizeof(float))]] = float;

using UnalignedFloats [[gnu::vector_size(Lanes * sizeof(float)), gnu::aligned(alignof(float))]] = float;
inline Floats Load(const float* from) { return *reinterpret_cast<const UnalignedFloats*>(from); }
inline void Store(float* to, Floats values) { *reinterpret_cast<UnalignedFloats*>(to) = values; }

// Flags beside such numbers: `(flags & bit) != 0 ? a : b` chooses for each by itself.
using Flags [[gnu::vector_size(sizeof(Floats))]] = std::int32_t;
inline Flags Load(const std::uint8_t* from) {
#ifdef __AVX2__
  return Flags(_mm256_cvtepu8_epi32(_mm_loadu_si64(from)));  // the same; the compiler would load them one by one
#else
  Flags flags;
  for (int n = 0; n < Lanes; ++n) flags[n] = from[n];
  return flags;
#endif
}

inline Floats AllLanes(float value) { return value - Floats{}; }

inline Floats PositivePart(Floats values) {
#ifdef __AVX2__
  return _mm256_max_ps(values, Floats{});  // the same; the compiler would take two steps
#else
  return values > 0 ? values : Floats{};
#endif
}

// A square of numbers, which Turn mirrors at its diagonal within the registers: rows become columns.
using FloatSquare = std::array<Floats, Lanes>;

[[gnu::always_inline]] inline void Turn(FloatSquare& rows) {
  // The first or the second halves of two vectors, zipped, in every group of four.
#ifdef __AVX2__
  const auto first = [](Floats a, Floats b) { return __builtin_shufflevector(a, b, 0, 8, 1, 9, 4, 12, 5, 13); };
  const auto second = [](Floats a, Floats b) { return __builtin_shufflevector(a, b, 2, 10, 3, 11, 6, 14, 7, 15); };
  for (int n = 0; n < 4; ++n) {  // the two quarters off the diagonal change places
    const Floats upper = rows[n], lower = rows[n + 4];
    rows[n] = __builtin_shufflevector(upper, lower, 0, 1, 2, 3, 8, 9, 10, 11);
    rows[n + 4] = __builtin_shufflevector(upper, lower, 4, 5, 6, 7, 12, 13, 14, 15);
  }
#else
  const auto first = [](Floats a, Floats b) { return __builtin_shufflevector(a, b, 0, 4, 1, 5); };
  const auto second = [](Floats a, Floats b) { return __builtin_shufflevector(a, b, 2, 6, 3, 7); };
#endif
  for (int n = 0; n < Lanes; n += 4) {
    const Floats a = first(rows[n], rows[n + 2]), b = first(rows[n + 1], rows[n + 3]);
    const Floats c = second(rows[n], rows[n + 2]), d = second(rows[n + 1], rows[n + 3]);
    rows[n] = first(a, b), rows[n + 1] = second(a, b), rows[n + 2] = first(c, d), rows[n + 3] = second(c, d);
  }
}

// While it lives, its thread takes results below 1e-38 as 0. A change fades into such numbers along every line, and
// many processors take a hundred times as long for them.
class TinyFloatsAsZero {
#ifdef __SSE__
 public:
  TinyFloatsAsZero() { _MM_SET_FLUSH_ZERO_MODE(_MM_FLUSH_ZERO_ON); }
  ~TinyFloatsAsZero() { _MM_SET_FLUSH_ZERO_MODE(before_); }

 private:
  unsigned before_ = _MM_GET_FLUSH_ZERO_MODE();
#endif
};

}  // namespace quorvel
