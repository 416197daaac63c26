#pragma once

#include <string>

namespace quorvel {

// What the wind-sector analysis leaves for the Boughway tool: a definition file, and the three that it names with the
// gridded area, its trees, and the wind of all sectors per unit of the reference wind.
void WriteBoughwayDefinition(const std::string& base, const std::string& title);

}  // namespace quorvel
