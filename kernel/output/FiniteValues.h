#pragma once

#include <span>
#include <string>

namespace quorvel {

// Every number of the results passes one of these. One that is not finite is written as it is, so that it can be found,
// and the run control stops the run.

void WatchValues(std::span<const float> values, const std::string& what);
// FixedText for the text tables.
std::string ResultText(double value, int decimals, int width = 0);
// For numbers that are text already, with nothing but blanks between them.
void WatchValues(const std::string& numbers, const std::string& what);

// What held the first value that was not finite; empty while all were. Cleared for a new run.
extern std::string NotFiniteResult;

}  // namespace quorvel
