#include "kernel/boundary/weather/WeatherText.h"

#include <stdexcept>
#include <utility>

#include "common/system/Files.h"
#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "kernel/model/Clock.h"

namespace quorvel {

std::vector<std::string> ReadWeatherLines(const std::string& path) {
  auto lines = ReadTextLines(path);
  if (!lines) throw std::runtime_error("the file is missing or can't be read");
  return std::move(*lines);
}

void ForEachDataLine(const std::vector<std::string>& lines, std::size_t first,
                     const std::function<void(std::string_view)>& read) {
  for (std::size_t n = first; n < lines.size(); ++n) {
    try {
      if (!Trim(lines[n]).empty()) read(lines[n]);
    } catch (const std::runtime_error& error) {
      throw std::runtime_error("line " + std::to_string(n + 1) + ": " + error.what());
    }
  }
}

std::vector<std::string_view> SplitAt(std::string_view line, char separator) {
  std::vector<std::string_view> fields;
  for (std::size_t end; (end = line.find(separator)) != line.npos; line.remove_prefix(end + 1))
    fields.push_back(line.substr(0, end));
  fields.push_back(line);
  return fields;
}

int RequireInteger(std::string_view text, std::string_view meaning) {
  const auto value = StrictInt(Trim(text));
  if (!value) throw std::runtime_error(std::string(meaning) + " is not a whole number");
  return *value;
}

DateTime RequireDay(int day, int month) {
  if (day == 29 && month == 2) throw std::runtime_error("29 February of a leap year can't be used");
  const bool exists =
      day >= 1 && day <= 31 && month >= 1 && month <= 12 && (std::chrono::year{ClockYear} / month / day).ok();
  if (!exists) throw std::runtime_error("there is no day " + IntText(day) + " in month " + IntText(month));
  return MakeDateTime(ClockYear, month, day);
}

std::string DayAndTime(DateTime t) { return DayAndMonthText(t) + " " + TimeText(t).substr(0, 5); }

}  // namespace quorvel
