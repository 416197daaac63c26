#pragma once

#include <string>
#include <string_view>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

// The viewer's conversions between texts and its numbers, which are of single precision. See Numbers.h for the rules.

inline std::string FloatToStrDigits(float value, int precision) { return FixedText(value, precision); }
inline float StrToFloatVal(std::string_view text) { return ReadFloat(text); }
inline int TrimStrToInt(std::string_view text) { return ReadInt(Trim(text)); }
inline float TrimStrToFloat(std::string_view text) { return ReadFloat(Trim(text)); }
inline std::string BlanksToUnderscores(std::string_view text) { return ReplaceAll(text, " ", "_"); }

}  // namespace quorvel
