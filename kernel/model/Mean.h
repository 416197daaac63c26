#pragma once

namespace quorvel {

// The mean of the values that are added one by one.
struct Mean {
  double sum = 0;
  int count = 0;

  void Add(double value) { sum += value, ++count; }
  void Add(const Mean& other) { sum += other.sum, count += other.count; }
  double ValueOr(double none) const { return count > 0 ? sum / count : none; }
};

}  // namespace quorvel
