#pragma once

#include <string>

namespace quorvel {

// Text tables of the three-dimensional plants; `base` begins their file names.

// Once, when the model world is built
void WriteVegetationList(const std::string& base);    // with the legend that names them on maps
void WritePlantFileHeaders(const std::string& base);  // begins the series of the observed plants

// One row for every observed plant; nothing while the output of vegetation is off.
void WritePlantTimeSeries(const std::string& base);

}  // namespace quorvel
