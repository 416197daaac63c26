#pragma once

namespace quorvel {

class tVOZOFile;

// Turns a simulation description into the settings of the run: everything goes back to its default, the area input is
// loaded, then each section is checked, corrected and logged, with the forcing, nesting and databases that it names.
// False, with the reason in the log, when the run must not start.
bool ApplyVOZOFile(const tVOZOFile& description);

}  // namespace quorvel
