#pragma once

#include <string>

namespace quorvel {

// The status files of the simulation objects, a series for each; `base` begins their names.
void InitStatusFiles(const std::string& base);
// One row for every object; nothing while the output of objects is off.
void SaveObjects(const std::string& base);

}  // namespace quorvel
