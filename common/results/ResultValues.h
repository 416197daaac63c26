#pragma once

#include <string>
#include <vector>

#include "common/results/QDXFile.h"

namespace quorvel {

// A result read whole: header and data file.
class ResultValues {
 public:
  explicit ResultValues(const TQDXFile& header);

  const TQDXFile& Header() const { return header_; }

  // The values of a variable by its name without the unit: i fastest, then j, then k. Null when it isn't there.
  const float* Variable(const std::string& name) const;

 private:
  TQDXFile header_;
  std::vector<float> values_;
};

}  // namespace quorvel
