#pragma once

#include <string>

namespace quorvel {

class tVOZOFile;

// Turns a simulation description into the settings of the run: everything goes back to its default, the area input is
// loaded, then each section is checked, corrected and logged, with the forcing, nesting and databases that it names.
// False, with the reason in the log, when the run must not start.
bool ApplyVOZOFile(const tVOZOFile& description);

extern std::string FaultyFile;  // after a refusal: the description, the area, the forcing or the nesting file

}  // namespace quorvel
