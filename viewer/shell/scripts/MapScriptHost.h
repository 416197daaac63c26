#pragma once

#include <string_view>

#include "viewer/shell/scripts/ScriptTerminal.h"

namespace quorvel {

// Runs a script with the commands that read and change the map in memory. A fault in the script raises; what it has
// changed until then stays.
void RunMapScript(std::string_view source, ScriptTerminal& terminal);

}  // namespace quorvel
