#pragma once

#include <string>
#include <vector>

namespace quorvel {

// The console kernel. Arguments: workspace folder, project name, simulation file in the project's folder; without them
// it asks for project and simulation. Returns the exit code of the program: 0 when the simulation reached its end with
// all its results or the user left the menu, else 1.
int RunProgram(const std::vector<std::string>& arguments);

}  // namespace quorvel
