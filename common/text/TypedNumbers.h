#pragma once

#include <string_view>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

// Numbers as people type them: a comma is a decimal point. See Numbers.h for the rest.

inline double TypedReal(std::string_view text) { return ReadReal(ReplaceAll(text, ",", ".")); }
inline float TypedFloat(std::string_view text) { return ReadFloat(ReplaceAll(text, ",", ".")); }

}  // namespace quorvel
