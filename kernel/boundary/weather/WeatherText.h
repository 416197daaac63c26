#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/system/DateTime.h"

namespace quorvel {

// What the readers of weather files share. All of them tell of a file that they can't read with std::runtime_error,
// whose text gives the reason but not the file's name.

std::vector<std::string> ReadWeatherLines(const std::string& path);

// Hands over the lines from an index on, all but the empty ones. An error that `read` raises gets the line's number.
void ForEachDataLine(const std::vector<std::string>& lines, std::size_t first,
                     const std::function<void(std::string_view)>& read);

std::vector<std::string_view> SplitAt(std::string_view line, char separator);  // empty fields are kept

int RequireInteger(std::string_view text, std::string_view meaning);
DateTime RequireDay(int day, int month);  // its midnight in the year of the model clock

std::string DayAndTime(DateTime t);  // dd.mm. hh:mm

}  // namespace quorvel
