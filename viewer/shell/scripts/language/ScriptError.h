#pragma once

#include <stdexcept>
#include <string>

namespace quorvel::script {

// Why a script has stopped, for its author. Operators and functions raise a plain std::runtime_error, to which the
// evaluator adds the line.
struct ScriptError : std::runtime_error {
  ScriptError(int line, const std::string& reason)
      : std::runtime_error("Script stopped in line " + std::to_string(line) + ": " + reason) {}
};

}  // namespace quorvel::script
