#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

namespace quorvel {

// A date and a time of day in milliseconds, without a time zone.
using DateTime = std::chrono::sys_time<std::chrono::milliseconds>;

DateTime MakeDateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
DateTime LocalNow();                             // what a clock on the wall shows
DateTime FileDateTime(const std::string& path);  // local time of the last change; 30.12.1899 without a file

std::string DateText(DateTime t);      // dd.mm.yyyy
std::string TimeText(DateTime t);      // hh:mm:ss
std::string DateTimeText(DateTime t);  // both; the date alone at midnight

// The time of a date dd.mm.yyyy and a time hh:mm:ss, whatever their separators; nothing unless both are valid.
std::optional<DateTime> ReadDateTime(std::string_view date, std::string_view time = "00:00:00");

}  // namespace quorvel
