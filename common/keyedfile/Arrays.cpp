#include "common/keyedfile/Arrays.h"

namespace quorvel {

std::int32_t TextField3::NumberOf(std::string_view text) {
  const auto [known, isNew] = numbers_.try_emplace(std::string(text), static_cast<std::int32_t>(texts_.size()));
  if (isNew) texts_.emplace_back(text);
  return known->second;
}

}  // namespace quorvel
