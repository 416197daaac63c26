#pragma once

#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace quorvel {

// The quantities of a result pair, by their texts.
template <class Quantity>
class PairQuantities {
 public:
  explicit PairQuantities(std::vector<Quantity> quantities) : quantities_(std::move(quantities)) {}

  const Quantity& operator()(const std::string& text) const {
    const auto found = std::ranges::find(quantities_, text, &Quantity::text);
    if (found == quantities_.end()) throw std::logic_error("no result pair holds " + text);
    return *found;
  }

 private:
  std::vector<Quantity> quantities_;
};

}  // namespace quorvel
