#pragma once

#include <ostream>
#include <string>
#include <vector>

namespace quorvel {

// The command that turns a weather file into a forcing file. Returns its exit code.
int ConvertWeather(const std::vector<std::string>& arguments, std::ostream& out, std::ostream& errors);

}  // namespace quorvel
