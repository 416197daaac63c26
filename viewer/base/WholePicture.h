#pragma once

#include <string>

namespace quorvel {

// Raises when a picture or document is missing or ends too early. Qt's printing and gnuplot don't say when the disk was
// full.
void RequireWholePicture(const std::string& path);

}  // namespace quorvel
