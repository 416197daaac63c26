#pragma once

#include <string_view>

#include "viewer/shell/scripts/language/Host.h"

namespace quorvel::script {

// Reads the script and runs it. A fault in it, and a stop that the host asks for, raise a ScriptError; what the script
// has done until then stays.
void RunScript(std::string_view source, Host& host);

}  // namespace quorvel::script
