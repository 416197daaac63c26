#include "common/system/DateTime.h"

#include <sys/stat.h>

#include <cstdio>
#include <ctime>

#include "common/text/Numbers.h"

namespace quorvel {

using namespace std::chrono;

namespace {

DateTime LocalTime(std::time_t seconds, int milli) {
  std::tm local{};
  localtime_r(&seconds, &local);
  return MakeDateTime(local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min,
                      local.tm_sec) +
         milliseconds(milli);
}

// The number that the characters from `first` on (counted from 0) hold, -1 unless all are digits.
int Digits(std::string_view text, std::size_t first, std::size_t count) {
  if (text.size() < first + count) return -1;
  const std::string_view digits = text.substr(first, count);
  return digits.find_first_not_of("0123456789") == digits.npos ? ReadInt(digits) : -1;
}

}  // namespace

DateTime MakeDateTime(int year, int month, int day, int hour, int minute, int second) {
  return sys_days{std::chrono::year{year} / month / day} + hours(hour) + minutes(minute) + seconds(second);
}

DateTime LocalNow() {
  const auto now = time_point_cast<milliseconds>(system_clock::now());
  const auto whole = floor<seconds>(now);
  return LocalTime(system_clock::to_time_t(whole), static_cast<int>((now - whole).count()));
}

DateTime FileDateTime(const std::string& path) {
  struct stat info;
  return stat(path.c_str(), &info) == 0 ? LocalTime(info.st_mtime, 0) : MakeDateTime(1899, 12, 30);
}

std::string DateText(DateTime t) {
  const year_month_day date = floor<days>(t);
  char text[32];
  std::snprintf(text, sizeof text, "%02u.%02u.%04d", unsigned(date.day()), unsigned(date.month()), int(date.year()));
  return text;
}

std::string TimeText(DateTime t) {
  const hh_mm_ss time{t - floor<days>(t)};
  char text[32];
  std::snprintf(text, sizeof text, "%02d:%02d:%02d", int(time.hours().count()), int(time.minutes().count()),
                int(time.seconds().count()));
  return text;
}

std::string DateTimeText(DateTime t) {
  return floor<seconds>(t) == floor<days>(t) ? DateText(t) : DateText(t) + " " + TimeText(t);
}

std::optional<DateTime> ReadDateTime(std::string_view date, std::string_view time) {
  const int day = Digits(date, 0, 2), month = Digits(date, 3, 2), year = Digits(date, 6, 4);
  const int hour = Digits(time, 0, 2), minute = Digits(time, 3, 2), second = Digits(time, 6, 2);
  const bool valid = day > 0 && month > 0 && year >= 0 && (std::chrono::year{year} / month / day).ok() && hour >= 0 &&
                     hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
  if (!valid) return {};
  return MakeDateTime(year, month, day, hour, minute, second);
}

}  // namespace quorvel
