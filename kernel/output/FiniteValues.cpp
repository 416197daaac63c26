#include "kernel/output/FiniteValues.h"

#include <cmath>

#include "common/text/Numbers.h"

namespace quorvel {

std::string NotFiniteResult;

namespace {

void Note(const std::string& what) {
  if (NotFiniteResult.empty()) NotFiniteResult = what;
}

}  // namespace

void WatchValues(std::span<const float> values, const std::string& what) {
  int notFinite = 0;  // no early exit, for the vector loop
  for (const float value : values) notFinite |= !std::isfinite(value);
  if (notFinite) Note(what);
}

std::string ResultText(double value, int decimals, int width) {
  if (!std::isfinite(value)) Note("a text table");
  return FixedText(value, decimals, width);
}

void WatchValues(const std::string& numbers, const std::string& what) {
  if (numbers.find("nan") != numbers.npos || numbers.find("inf") != numbers.npos) Note(what);
}

}  // namespace quorvel
