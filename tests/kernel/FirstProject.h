#pragma once

#include <map>
#include <string>

namespace quorvel {

// The files that docs/FirstProject.md shows, by their path in a workspace.
std::map<std::string, std::string> FirstProjectFiles();

// What docs/ProjectFiles.md shows of single walls and greenings, for the area of the first project.
std::string SingleWallDesign();

}  // namespace quorvel
