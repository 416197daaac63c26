#pragma once

#include <functional>
#include <string>

#include "viewer/shell/scripts/language/Value.h"

namespace quorvel::script {

using Getter = std::function<Value(Arguments)>;
using Setter = std::function<void(Arguments, const Value&)>;

// All that a script can reach beyond its own variables. The host is asked for a name while the script is read, with
// the name as it is written there; what it returns runs at each use.
class Host {
 public:
  virtual ~Host() = default;

  virtual Getter jvInterpretGetValue(const std::string& identifier) = 0;  // reading or calling
  virtual Setter jvInterpretSetValue(const std::string& identifier) = 0;  // empty when it can't be assigned to

  // Asked every few statements.
  virtual bool StopRequested() = 0;
};

}  // namespace quorvel::script
