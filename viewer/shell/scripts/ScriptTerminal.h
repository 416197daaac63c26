#pragma once

#include <string>

namespace quorvel {

// How a running map script meets its user.
class ScriptTerminal {
 public:
  virtual ~ScriptTerminal() = default;

  virtual void WriteLine(const std::string& line) = 0;
  virtual void Clear() = 0;
  virtual float QueryValue(const std::string& title, const std::string& description, float proposal) = 0;
  virtual bool StopRequested() = 0;
};

}  // namespace quorvel
