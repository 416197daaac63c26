#include "common/results/ResultValues.h"

#include <algorithm>
#include <cstring>

#include "common/system/Files.h"

namespace quorvel {

ResultValues::ResultValues(const TQDXFile& header) : header_(header) {
  const auto bytes = ReadFileBytes(header.DataFilename);
  if (!bytes) return;
  values_.resize(bytes->size() / sizeof(float));
  std::memcpy(values_.data(), bytes->data(), values_.size() * sizeof(float));
}

const float* ResultValues::Variable(const std::string& name) const {
  const auto& names = header_.nameVars;
  // A name keeps the blank that stands before its unit.
  const auto found =
      std::find_if(names.begin(), names.end(), [&](const std::string& n) { return n == name || n == name + " "; });
  if (found == names.end()) return nullptr;
  const std::int64_t start = header_.GetVariableStart(static_cast<int>(found - names.begin()) + 1);
  return start + header_.GetLayerSize() <= std::int64_t(values_.size()) ? values_.data() + start : nullptr;
}

}  // namespace quorvel
