#include "kernel/model/Clock.h"

#include <cmath>

#include "common/text/Strings.h"

namespace quorvel {

DateTime ModelDateTime = MakeDateTime(ClockYear, 1, 1);
int ModelYear = ClockYear;
DateTime SimStartDateTime, SimEndDateTime;
int SimHours = 1;
double TotalSimTime = 3600;
double ModelTime = 0;
double DtMain = 1;

std::string ModelTimeStr() { return ColonToDot(TimeText(ModelDateTime)); }
std::string ModelClockStr() { return TimeText(ModelDateTime); }
std::string ModelDateStr() { return DateToModelYearStr(ModelDateTime); }

std::string ModelDateISOStr() { return YearFirst(ModelDateStr()); }

std::string ModelDateStr2018() { return DayAndMonthText(ModelDateTime) + std::to_string(ClockYear); }

std::string TimeToHMSStr(DateTime t) { return TimeText(t); }

// The real year counts on when a run passes New Year.
std::string DateToModelYearStr(DateTime t) {
  return DayAndMonthText(t) + std::to_string(ModelYear + YearOf(t) - ClockYear);
}

std::string DayAndMonthText(DateTime t) { return DateText(t).substr(0, 6); }

std::string YearFirst(const std::string& date, char separator) {
  return date.substr(6) + separator + date.substr(3, 2) + separator + date.substr(0, 2);
}

std::string WallClockText() {
  const DateTime now = LocalNow();
  return DateText(now) + "@" + TimeText(now);
}

std::string DurationStr(DateTime from, DateTime to) {
  const std::chrono::hh_mm_ss time{std::chrono::floor<std::chrono::seconds>(to - from)};
  return std::to_string(time.hours().count()) + "h " + std::to_string(time.minutes().count()) + "min " +
         std::to_string(time.seconds().count()) + "s";
}

DateTime UtcNow() { return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now()); }

DateTime AddSeconds(DateTime t, double seconds) { return t + std::chrono::milliseconds(std::llrint(seconds * 1000)); }

double SecondsBetween(DateTime from, DateTime to) { return std::chrono::duration<double>(to - from).count(); }

int YearOf(DateTime t) { return int(std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(t)).year()); }

DateTime MovedByYears(DateTime t, int count) {
  using namespace std::chrono;
  const auto midnight = floor<days>(t);
  const year_month_day date = year_month_day(midnight) + years(count);
  return (date.ok() ? sys_days(date) : sys_days(date.year() / February / 28)) + (t - midnight);
}

}  // namespace quorvel
