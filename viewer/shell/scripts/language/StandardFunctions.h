#pragma once

#include <string>

#include "viewer/shell/scripts/language/Host.h"

namespace quorvel::script {

// The function of that name, in any letter case, that every script has; empty when there is none.
Getter StandardFunction(const std::string& name);

}  // namespace quorvel::script
