#pragma once

#include <string>

namespace quorvel {

// Start of a line in an inventory of the log: the number has at least three digits.
inline std::string InventoryNumber(int n) {
  const std::string digits = std::to_string(n);
  return "     #" + std::string(digits.size() < 3 ? 3 - digits.size() : 0, '0') + digits;
}

}  // namespace quorvel
