#pragma once

#include "common/system/Field.h"

namespace quorvel {

struct Mean {
  double sum = 0;
  int count = 0;

  void Add(double value) { sum += value, ++count; }
  void Add(const Mean& other) { sum += other.sum, count += other.count; }
  double ValueOr(double none) const { return count > 0 ? sum / count : none; }
};

// Mean surface value (level 0) of the columns whose ground lies open; with AverageInflowOnly of those at the borders
// where the wind comes in, if there are any. Without open ground `previous` stays.
double MeanSurfaceValue(const Field3<double>& field, double previous);

}  // namespace quorvel
