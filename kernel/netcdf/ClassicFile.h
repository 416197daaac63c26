#pragma once

#include <string>

namespace quorvel {

// Whether a file of a classic NetCDF format ends before its last value. The library reads what is lost as zeros. Files
// of other formats never do: for them the library tells it.
bool IsCutOffClassicFile(const std::string& path);

}  // namespace quorvel
