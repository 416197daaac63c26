#pragma once

#include <cstddef>

namespace quorvel {

// Asks for `count` values that will be needed soon, where the processor can't foresee it. Changes no result.
template <class T>
[[gnu::always_inline]] inline void Prefetch(const T* values, std::size_t count = 1) {
  constexpr std::size_t CacheLine = 64;
  for (std::size_t byte = 0; byte < count * sizeof(T); byte += CacheLine)
    __builtin_prefetch(reinterpret_cast<const char*>(values) + byte);
  asm volatile("");  // or the compiler drops a loop that does nothing else
}

}  // namespace quorvel
