#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

namespace quorvel {

// Numbers as binary files hold them: `size` bytes of each, the lowest first.
inline std::string LittleEndian(int size, std::initializer_list<std::int64_t> numbers) {
  std::string bytes;
  for (const std::int64_t number : numbers)
    for (int n = 0; n < size; ++n) bytes += static_cast<char>(number >> 8 * n);
  return bytes;
}

inline std::string Words(std::initializer_list<std::int64_t> numbers) { return LittleEndian(2, numbers); }
inline std::string Longs(std::initializer_list<std::int64_t> numbers) { return LittleEndian(4, numbers); }

}  // namespace quorvel
