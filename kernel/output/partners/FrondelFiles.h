#pragma once

#include <string>

#include "common/results/QDXFile.h"

namespace quorvel {

// For the greening assessment Frondel: how the air that leaves the area differs from the air that enters it, and
// statistics of ground and plants.

void WriteFrondelFiles(const std::string& base);  // begins the two series
// A pair that shows where the air enters and leaves, and the rows of this time in both series.
void WriteFrondelData(const std::string& name, const std::string& title, tSimFileState state);

}  // namespace quorvel
