#pragma once

#include <span>

namespace quorvel {

// What is physically possible for the numbers of descriptions, areas and databases, in the units of their files. The
// bounds are wide: they catch °C for K and a lost sign, not what is merely unusual.

// What becomes of a value outside.
enum class Remedy {
  Default,       // the key counts as missing
  Refusal,       // there is no default that could stand for it
  Own,           // its reader has a rule of its own, which repairs or refuses it
  OwnBelow,      // that for values too small, else the default
  OwnUpToZero,   // that for values up to 0, else the default
  OwnOrRefusal,  // that for values up to 0, else a refusal
};

// Another key of the same element that must have a value.
struct KeyCondition {
  const char* key = nullptr;
  int value = 0;
};

struct PossibleValue {
  const char* elements;  // one or more, with commas
  const char* keys;      // the same
  double least, most;
  const char* unit;
  Remedy remedy = Remedy::Default;
  KeyCondition onlyIf = {};
  int count = 1;  // of the values of a key; 0 = any number
};

std::span<const PossibleValue> PossibleValues();

inline constexpr double MostWind = 150;  // m/s

}  // namespace quorvel
