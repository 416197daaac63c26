#pragma once

#include <map>
#include <string>

namespace quorvel {

// The files that docs/FirstProject.md shows, by their path in a workspace.
std::map<std::string, std::string> FirstProjectFiles();

}  // namespace quorvel
