#pragma once

#include <string>
#include <vector>

#include "common/system/Files.h"

namespace quorvel {

// The values of a binary result file; none when it is missing.
inline std::vector<float> ReadFloats(const std::string& path) {
  const std::string bytes = ReadFileBytes(path).value_or("");
  std::vector<float> values(bytes.size() / sizeof(float));
  bytes.copy(reinterpret_cast<char*>(values.data()), values.size() * sizeof(float));
  return values;
}

}  // namespace quorvel
