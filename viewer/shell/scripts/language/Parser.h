#pragma once

#include <string_view>

#include "viewer/shell/scripts/language/Program.h"

namespace quorvel::script {

// Reads a script in a small Pascal: declarations (var, const, procedures and functions with value parameters), then
// "begin ... end". A name is sought in the script, among the standard functions, and at the host. Raises a ScriptError.
Program Parse(std::string_view source, Host& host);

}  // namespace quorvel::script
